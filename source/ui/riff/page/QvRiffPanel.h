#pragma once

#include "ui/guitar/InstrumentBody.h"
#include "ui/kit/PageRoles.h"
#include "ui/riff/page/RiffInfoBar.h"
#include "ui/riff/page/RiffToolbar.h"
#include "ui/riff/page/RiffViewButtons.h"
#include "ui/riff/page/pane/RifferRightPane.h"

namespace norx
{

/** The riff page: the info bar, the editor's view with the guitar and the right pane, and the toolbar. It owns these
    parts and carries the news between them. It fills the window, behind the tabs. Message thread. */
class QvRiffPanel final : public juce::Component,
                          public EditorUpdateListener,
                          public RiffPageAccess,
                          public SaveShortcutListener,
                          public KeyboardPage,
                          private juce::ChangeListener,
                          private juce::ActionListener,
                          private juce::Timer
{
public:
    explicit QvRiffPanel (const RiffPageContext&);
    ~QvRiffPanel() override;

    void editorUpdated (EditorUpdate) override;
    void saveShortcutPressed (bool saveAs, std::function<void()> goOn) override;
    bool useKey (const juce::KeyPress&) override;

    void refreshRiffTitle() override { infoBar.refreshTitle(); }
    void showRiffAtBar (int bar) override;
    void openAsRiff (const juce::MidiFile& events, const juce::File& file, const Pegs&) override;

    void paint (juce::Graphics&) override;
    void resized() override;
    void parentHierarchyChanged() override;
    void modifierKeysChanged (const juce::ModifierKeys& keys) override { viewer.modifierKeysChanged (keys); }

private:
    /** From the most to the least that may have changed: another riff, anything in it, an edit or the selection. */
    void updateFromRiffer();
    void riffChanged();
    void refreshControls();

    void applyViewSettings();
    void changeListenerCallback (juce::ChangeBroadcaster*) override { refreshControls(); }
    void actionListenerCallback (const juce::String& stringAndFret) override;
    void timerCallback() override;

    const RiffPageContext context;
    InstrumentBody guitar;
    RiffViewer viewer;
    std::unique_ptr<RifferRightPane> rightPane;
    RiffInfoBar infoBar { viewer };
    RiffFileCommands files { *this, context };
    RiffToolbar toolbar { *this, context, viewer, files };
    RiffViewButtons viewButtons;
    ShowingWatcher screen;
    int looksLeft = 0; // at the display on which the window lies

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (QvRiffPanel)
};

}
