#pragma once

#include "riff/edit/RiffEditCommands.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/riff/page/pane/ScrollingPane.h"

namespace norx
{

/** The riff's history, a row for each step. A click on a row leads to just before that step. Message thread. */
class HistoryPanel final : public juce::Component, private juce::ChangeListener
{
public:
    static constexpr int rowHeight = 26;

    /** The function is called after every move through the history. */
    HistoryPanel (RiffEditCommands&, std::function<void()> afterMove);
    ~HistoryPanel() override;

    void scroll (const juce::MouseWheelDetails& wheel) { scroller.scroll (wheel); }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    class UndoRedoEditor final : public QvViewPortContentComponent
    {
    public:
        explicit UndoRedoEditor (HistoryPanel& owner) : panel (owner) {}

        void paint (juce::Graphics&) override;
        void mouseMove (const juce::MouseEvent&) override;
        void mouseDown (const juce::MouseEvent& e) override { panel.goToTransaction (e.y / rowHeight); }

    private:
        HistoryPanel& panel;
        int hoveredRow = -1;
    };

    /** So many steps are applied afterwards. */
    void goToTransaction (int row);

    void refresh();
    void changeListenerCallback (juce::ChangeBroadcaster*) override { refresh(); }

    RiffEditCommands& commands;
    const std::function<void()> onMoved;
    UndoRedoEditor list { *this };
    ScrollingPane scroller { list };
    FXClickButton undoButton, redoButton;
};

}
