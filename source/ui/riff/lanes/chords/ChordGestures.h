#pragma once

#include "ui/riff/common/RiffHorizontalComponent.h"
#include "ui/riff/lanes/LaneGesture.h"

namespace norx
{

/** Drags a block's begin or end, as far as its neighbour. */
class ChordEdgeDrag final : public LaneGesture, private RiffHorizontalComponent
{
public:
    ChordEdgeDrag (RiffEditorContext&, ChordBlockPtr, Edge, int pressedX);
    void dragTo (juce::Point<int>) override;

private:
    int findBegin (int tick) const;
    int findEnd (int tick) const;

    const ChordBlockPtr block;
    const Edge edge;
    const int fromX, fromTick;
};

/** How far from their places the selected blocks are shown. */
struct ChordMovePreview
{
    int tickDelta = 0;
    bool copy = false;
};

/** Moves the selected blocks or, if Alt is held as they leave their places, copies them. The riff changes only at the
    release. */
class ChordMoveDrag final : public LaneGesture, private RiffHorizontalComponent
{
public:
    ChordMoveDrag (RiffEditorContext& contextToUse, ChordMovePreview& previewToFill, int pressedX)
        : RiffHorizontalComponent (contextToUse), preview (previewToFill), fromX (pressedX)
    {
    }

    ~ChordMoveDrag() override { preview = {}; }

    void dragTo (juce::Point<int>) override;
    void release() override;

private:
    ChordMovePreview& preview;
    const int fromX;
    bool hasLeft = false;
};

}
