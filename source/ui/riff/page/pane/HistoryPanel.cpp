/*
 * Lists the transactions of the riff's undo history and moves through them. Row clicks and both
 * buttons end in goToTransaction, which undoes or redoes step by step. The change message from the
 * commands then brings refresh, which fits the list to the new number of rows and repaints it.
 */
#include "ui/riff/page/pane/HistoryPanel.h"

#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

static constexpr int buttonBarHeight = 32;

HistoryPanel::HistoryPanel (RiffEditCommands& history, std::function<void()> afterMove)
    : commands (history), onMoved (std::move (afterMove)), undoButton ({ BinaryData::PianoUndo_png, {}, "__RiffUndo" }),
      redoButton ({ BinaryData::PianoRedo_png, {}, "__RiffRedo" })
{
    setOpaque (true);
    addAndMakeVisible (scroller);
    addAndMakeVisible (undoButton);
    addAndMakeVisible (redoButton);

    undoButton.onClick = [this] { goToTransaction (commands.getHistoryPosition() - 1); };
    redoButton.onClick = [this] { goToTransaction (commands.getHistoryPosition() + 1); };
    commands.addChangeListener (this);
}

// The commands hold a plain pointer to this listener, so it has to be taken out before the panel
// goes.
HistoryPanel::~HistoryPanel() { commands.removeChangeListener (this); }

void HistoryPanel::goToTransaction (int row)
{
    const int before = commands.getHistoryPosition();

    // From position 5, row 3 takes two undos and leaves steps 0 to 2 applied. A refused undo or
    // redo ends its loop, so the buttons may ask for a row before the first or past the last.
    while (commands.getHistoryPosition() > row && commands.undo()) {}
    while (commands.getHistoryPosition() < row && commands.redo()) {}

    // A click on the row where the history already stands reports no move.
    if (commands.getHistoryPosition() != before)
        onMoved();
}

void HistoryPanel::refresh()
{
    // The empty row at the end is the way back to the latest state.
    list.setSize (136, std::max (scroller.getHeight(), (commands.getNumTransactions() + 1) * rowHeight));
    scroller.updateRange();
    list.repaint();
}

void HistoryPanel::resized()
{
    scroller.setBounds (getLocalBounds().withTrimmedBottom (buttonBarHeight));
    undoButton.setBounds (getWidth() - 65, getHeight() - 29, 26, 26);
    redoButton.setBounds (undoButton.getBounds().translated (36, 0));
    // The list is at least as high as the scroller, so a new scroller height means a new list
    // height.
    refresh();
}

void HistoryPanel::paint (juce::Graphics& g)
{
    g.fillAll (Palette::darkGround);
    g.setColour (juce::Colour (0xff1e1e1e));
    g.fillRect (getLocalBounds().removeFromBottom (buttonBarHeight));
}

//==============================================================================
void HistoryPanel::UndoRedoEditor::mouseMove (const juce::MouseEvent& e)
{
    // Repaints when the pointer enters another row, not on each movement within one.
    if (const int row = e.y / rowHeight; std::exchange (hoveredRow, row) != row)
        repaint();
}

void HistoryPanel::UndoRedoEditor::paint (juce::Graphics& g)
{
    const auto clip = g.getClipBounds();
    const int next = panel.commands.getHistoryPosition();
    // Only rows in the clip are drawn: a clip bottom at 60 gives 60 / 26 + 1 = 3, so rows 0 to 2.
    // The extra empty row has no name to draw and is left out.
    const int end = std::min (panel.commands.getNumTransactions(), clip.getBottom() / rowHeight + 1);

    g.fillAll (Palette::darkGround);
    g.setFont (getBodyFont());

    for (int row = std::max (0, clip.getY() / rowHeight); row < end; ++row)
    {
        const juce::Rectangle area (0, row * rowHeight, getWidth(), rowHeight);

        if (row == hoveredRow || row == next)
        {
            g.setColour (row == hoveredRow ? Palette::darkPanel : Palette::deepAccent);
            g.fillRect (area);
        }

        g.setColour (row < next ? juce::Colours::white : juce::Colours::grey);
        g.drawText (panel.commands.getTransactionName (row), area.withTrimmedLeft (9),
                    juce::Justification::centredLeft);
    }
}

}
