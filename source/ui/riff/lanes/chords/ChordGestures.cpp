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
    const auto grid = context.riffer.getGrid();
    const int tick = std::max (0, fromTick + (int) widthToTicks (pointer.x - fromX));
    const auto before = block->getSpan();

    // A block keeps one grid step, unless its neighbour leaves it less.
    if (edge == Edge::first)
    {
        const auto previous = context.riff.previousChordBlockBefore (block->begin);
        context.commands.beginTransaction ("Change Chord Block Begin");
        context.commands.setChordBlockBegin (block, std::max (previous != nullptr ? previous->end : 0,
                                                              std::min (grid.floorToGrid (tick),
                                                                        block->end - grid.step.ticks)));
    }
    else
    {
        const auto next = context.riff.chordBlockAtOrAfter (block->end);
        context.commands.beginTransaction ("Change Chord Block End");
        context.commands.setChordBlockEnd (block, std::min (next != nullptr ? next->begin
                                                                            : context.riff.getLengthInTicks(),
                                                            std::max (grid.quantizeTick (tick),
                                                                      block->begin + grid.step.ticks)));
    }

    if (block->getSpan() != before)
        ChordEdits::announce (context);
}

//==============================================================================
void ChordMoveDrag::dragTo (juce::Point<int> pointer)
{
    int delta = (int) widthToTicks (pointer.x - fromX);

    // They go only as far as each of them can.
    for (const auto& block : context.selection.chordBlocks)
        delta = ChordEdits::findMovedSpan (context, *block, delta).first - block->begin;

    if (std::exchange (preview.tickDelta, delta) == delta)
        return;

    if (! std::exchange (hasLeft, true))
        preview.copy = context.noteTools.isAltDown();

    context.host.repaintChordLane();
}

void ChordMoveDrag::release()
{
    context.commands.beginTransaction (preview.copy ? "Copy Move Chord Blocks" : "Move Chord Blocks", true);
    ChordEdits::moveSelected (context, preview.tickDelta, preview.copy);
}

}
