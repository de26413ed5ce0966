#pragma once

#include "ui/kit/buttons/StateButtons.h"
#include "ui/riff/page/pane/HistoryPanel.h"
#include "ui/riff/page/pane/MidiWidgets.h"
#include "ui/riff/page/pane/RifferOptionPanel.h"

namespace norx
{

/** History, MIDI tools and options, one at a time. The page builds it when it is first wanted and lends it to the
    viewer, which places it. It keeps the wheel to itself, and its timer runs only while it shows. */
class RifferRightPane final : public juce::Component
{
public:
    RifferRightPane (RiffEditorContext&, DocumentValues&);

    /** The options show what is set now. */
    void refreshOptions() { options.showValues(); }

    /** After a move through the history, the dice or a stretch: anything in the riff may differ. */
    std::function<void()> onRiffChanged;
    std::function<void (int amount)> onSwingQuantize;

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;

private:
    void showPage (int index);

    UserSettings& settings;
    HistoryPanel history;
    MidiWidgets midiTools;
    ScrollingPane midiPanel { midiTools };
    RifferOptionPanel options;
    const std::array<juce::Component*, 3> pages { &history, &midiPanel, &options };

    QvRadioGroup tabs;
    ControlSet controls { *this };
};

}
