#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/DragToSelectFeature.h"
#include "ui/riff/common/RiffHorizontalComponent.h"
#include "ui/riff/lanes/chords/ChordGestures.h"

namespace norx
{

class ChordSelector;

/** The chord lane. It lives in a viewport, and the viewer gives it its size.

    The chord selector is its own affair: it opens and places it, carries out its results, and closes it when its block
    leaves the riff, whoever removed that. */
class ChordComponent final : public QvViewPortContentComponent,
                             public RiffHorizontalComponent,
                             public DragToSelectFeature,
                             private juce::ChangeListener
{
public:
    static constexpr int preferredHeight = 20;

    /** The selector floats over the whole editor, as a child of the component given here. */
    ChordComponent (RiffEditorContext&, juce::Component& selectorParent);
    ~ChordComponent() override;

    /** Fits them, or copies of them, among the other blocks, in the transaction that is open. */
    void moveSelectedChordBlocks (int tickDelta, bool copy);

    /** An open selector shows its block's chord again, or closes if the block has gone. Repaints. */
    void refreshChordSelector();

    /** Repaints only the blocks that began or ceased to play since the position was the old one. */
    void playPositionMoved (int oldTick);

    /** Another riff takes over: forgets the gesture under way and closes the selector. */
    void cancelGesture();

    void paint (juce::Graphics&) override;
    juce::MouseCursor getMouseCursor() override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    void changeListenerCallback (juce::ChangeBroadcaster*) override;

    ChordBlockPtr getHovered() const { return context.noteTools.getHover().chordBlock; }
    void setHovered (const ChordBlockPtr&, Edge = Edge::none);
    Edge getEdgeInReach() const;            // of the hovered block, if the tool can drag it
    void repaintBlock (const ChordBlockPtr&);
    void drawBlock (juce::Graphics&, const ChordBlock&, TickRange span, bool selected) const;

    /** These return the block that the press took, if it took one. */
    ChordBlockPtr pressOnce (const juce::MouseEvent&);
    ChordBlockPtr pressTwice (const juce::MouseEvent&);
    ChordBlockPtr pressBlock (const ChordBlockPtr&, const juce::MouseEvent&);

    void selectInMarquee (juce::Rectangle<int>);
    void showMenu (const ChordBlockPtr&);
    void selectionWasChanged();

    bool isSelectorOpen() const;
    void openChordSelector (const ChordBlockPtr&);
    void closeSelectorIfOrphaned();

    juce::Component& selectorHolder;
    std::unique_ptr<ChordSelector> selector;

    Edge hoveredEdge = Edge::none;
    ChordMovePreview preview;
    std::unique_ptr<LaneGesture> gesture;
};

}
