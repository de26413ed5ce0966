#pragma once

#include "ui/presets/PresetComponentBase.h"
#include "ui/presets/PresetWindows.h"

namespace norx
{

/** The preset bar of an effect editor or the amp page, 284 x 26. It steps, browses and saves by itself:

        PresetComponent presetBar { context.presets, PresetKind::FxEcho };
        addAndMakeVisible (presetBar);
        presetBar.setTopLeftPosition (x, y);

    The name button has the kind's tooltip already. */
class PresetComponent : public PresetComponentBase, private juce::ActionListener
{
public:
    PresetComponent (const PresetContext&, PresetKind);
    ~PresetComponent() override;

    const PresetWindows& getWindows() const noexcept { return windows; }

    void paint (juce::Graphics&) override;

private:
    void showPresetName();
    void actionListenerCallback (const juce::String&) override { showPresetName(); }

    PresetWindows windows;
};

}
