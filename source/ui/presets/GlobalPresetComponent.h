#pragma once

#include "ui/kit/PageRoles.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/presets/PresetComponentBase.h"
#include "ui/presets/PresetWindows.h"

namespace norx
{

/** The window's bar for whole sounds, 312 x 26. It also starts the riff, and shows around the name how far that has
    got. A star follows the name while there are unsaved changes. */
class GlobalPresetComponent : public PresetComponentBase,
                              public SaveShortcutListener,
                              private juce::ActionListener,
                              private juce::ChangeListener
{
public:
    explicit GlobalPresetComponent (const PresetContext&, AssignmentWindowOpener* = nullptr);
    ~GlobalPresetComponent() override;

    void saveShortcutPressed (bool saveAs, std::function<void()> goOn) override
    {
        windows.save (saveAs, std::move (goOn));
    }

private:
    void showPresetName();
    void actionListenerCallback (const juce::String&) override { showPresetName(); }
    void changeListenerCallback (juce::ChangeBroadcaster*) override { showPresetName(); }

    const PresetContext context;
    FXStateButton playButton;
    PresetWindows windows;
};

}
