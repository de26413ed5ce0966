#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/DragToSelectFeature.h"
#include "ui/riff/common/RiffHorizontalComponent.h"

namespace norx
{

/** The chord lane. It lives in a viewport, and the viewer gives it its size.

    The chord selector is its own affair: it opens and places it, carries out its results, and closes it when its block
    leaves the riff, whoever removed that. */
class ChordComponent final : public QvViewPortContentComponent,
                             public RiffHorizontalComponent,
                             public DragToSelectFeature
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
};

}
