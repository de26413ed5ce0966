/*
 * Turns pointer drags in the chord lane into changes of blocks. Dragging an edge writes to the
 * riff at each step, while moving fills just a preview until the release hands its distance to
 * ChordEdits. Both measure from the place of the press, so the steps of a drag don't add up their
 * rounding.
 */
#include "ui/riff/lanes/chords/ChordGestures.h"

#include "ui/riff/lanes/chords/ChordEdits.h"

namespace norx
{

ChordEdgeDrag::ChordEdgeDrag (RiffEditorContext& contextToUse, ChordBlockPtr blockToSize, Edge edgeToDrag, int pressedX)
    : RiffHorizontalComponent (contextToUse), block (std::move (blockToSize)), edge (edgeToDrag), fromX (pressedX),
      fromTick (edge == Edge::first ? block->begin : block->end)
{
}

void ChordEdgeDrag::dragTo (juce::Point<int> pointer)
{
    const int moved = (int) widthToTicks (pointer.x - fromX), tick = std::max (0, fromTick + moved);
    const auto wanted = edge == Edge::first ? findBegin (tick) : findEnd (tick);
    const int target = fromTick + keepDirection (wanted - fromTick, moved);

    // Most pointer moves stay within one grid step; without this, each would restart the
    // transaction.
    if (target == (edge == Edge::first ? block->begin : block->end))
        return;

    context.commands.restartTransaction (edge == Edge::first ? "Change Chord Block Begin" : "Change Chord Block End");

    if (edge == Edge::first)
        context.commands.setChordBlockBegin (block, target);
    else
        context.commands.setChordBlockEnd (block, target);
}

// A block keeps one grid step, unless its neighbour leaves it less.
int ChordEdgeDrag::findBegin (int tick) const
{
    const auto grid = context.riffer.getGrid();
    const auto previous = context.riff.previousChordBlockBefore (block->begin);
    // The neighbour has the last word. With a step of 120, an end at 500 wants a begin of 380 at
    // most, but a previous block that ends at 450 holds it there, which leaves 50 ticks.
    return std::max (previous != nullptr ? previous->end : 0,
                     std::min (grid.quantizeTick (tick), block->end - grid.step.ticks));
}

int ChordEdgeDrag::findEnd (int tick) const
{
    const auto grid = context.riffer.getGrid();
    const auto next = context.riff.chordBlockAtOrAfter (block->end);
    // The mirror of findBegin: without a next block, the riff's end is the limit.
    return std::min (next != nullptr ? next->begin : context.riff.getLengthInTicks(),
                     std::max (grid.quantizeTick (tick), block->begin + grid.step.ticks));
}

//==============================================================================
void ChordMoveDrag::dragTo (juce::Point<int> pointer)
{
    int delta = (int) widthToTicks (pointer.x - fromX);

    // They go only as far as each of them can.
    for (const auto& block : context.selection.chordBlocks)
        delta = keepDirection (ChordEdits::findMovedSpan (context, *block, delta).first - block->begin, delta);

    if (std::exchange (preview.tickDelta, delta) == delta)
        return;

    // Alt counts at the first change of distance; pressing or letting go of it later makes no
    // difference.
    if (! std::exchange (hasLeft, true))
        preview.copy = context.noteTools.isAltDown();

    context.host.repaintChordLane();
}

void ChordMoveDrag::release()
{
    // moveSelected expects an open transaction. The preview still holds the distance here, as it
    // is reset in the destructor.
    context.commands.beginTransaction (preview.copy ? "Copy Move Chord Blocks" : "Move Chord Blocks", true);
    ChordEdits::moveSelected (context, preview.tickDelta, preview.copy);
}

}
