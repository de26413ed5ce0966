/*
 * Carries out the chord lane's edits through the context's commands and leaves the selection on
 * the blocks that result. Single edits work out the room or the cut first and return before a
 * transaction begins if there is none. Moving is different: the caller opens the transaction, and
 * the blocks are placed from left to right, each one making room among the others and starting no
 * earlier than the end of the one placed before it.
 */
#include "ui/riff/lanes/chords/ChordEdits.h"

namespace norx
{

// Starts from the whole bar around the tick and trims it by the neighbours. With bars of 960
// ticks, tick 1300 gives 960 to 1920; a block that ends at 1200 and one that begins at 1680 leave
// 1200 to 1680. A tick past the riff's end leaves no length, so null comes back.
ChordBlockPtr ChordEdits::add (RiffEditorContext& context, int tick)
{
    const auto& riff = context.riff;
    const int ticksPerBar = context.riffer.getTicksPerBar();
    tick = std::max (0, tick);

    const int barStart = tick - tick % ticksPerBar;
    TickRange span { barStart, std::min (barStart + ticksPerBar, riff.getLengthInTicks()) };

    // The + 1 lets a block that begins right at the tick count as the previous one.
    if (const auto previous = riff.previousChordBlockBefore (tick + 1))
        span.first = std::max (span.first, previous->end);

    if (const auto next = riff.chordBlockAtOrAfter (span.first))
        span.last = std::min (span.last, next->begin);

    if (span.getLength() <= 0)
        return nullptr;

    const auto block = context.riffer.makeChordBlock (riff.isMajorKey() ? 0 : 1, riff.getKeyRoot(), span);
    context.commands.beginTransaction ("Add Chord Block", true);
    context.commands.addChordBlock (block);
    context.selection.clear();
    context.selection.chordBlocks.add (block);
    return block;
}

void ChordEdits::erase (RiffEditorContext& context, const ChordBlockPtr& block)
{
    // Read before the selection is taken, as the flag may go with it. An unselected block is
    // deleted alone, yet the selection is emptied all the same.
    const bool withOthers = block->selected;
    const auto selected = context.selection.chordBlocks.take();
    context.commands.beginTransaction ("Delete Chord Block", true);
    context.commands.deleteChordBlocks (withOthers ? selected : ChordBlockList { block });
}

ChordBlockPtr ChordEdits::split (RiffEditorContext& context, const ChordBlockPtr& block, int tick)
{
    const auto grid = context.riffer.getGrid();
    const int cut = grid.quantizeTick (tick);

    // Both halves must keep a full grid step. With a step of 120, a block from 0 to 480 cut at 170
    // splits at 120; a cut at 50 rounds to 0 and is refused.
    if (std::min (cut - block->begin, block->end - cut) < grid.step.ticks)
        return nullptr;

    // Cloned while the block still has its full length, so the rest inherits the old end and needs
    // just a new begin.
    const auto rest = block->clone (context.riffer);
    rest->begin = cut;

    context.commands.beginTransaction ("Split Chord Block", true);
    context.commands.setChordBlockEnd (block, cut);
    context.commands.addChordBlock (rest);
    context.selection.chordBlocks.selectOnly (rest);
    return rest;
}

void ChordEdits::glueToNext (RiffEditorContext& context, const ChordBlockPtr& block)
{
    const auto next = context.riff.chordBlockAtOrAfter (block->end);

    if (next == nullptr)
        return;

    // The next block goes before this one grows over its place, so the two don't overlap. A gap
    // between them is swallowed, and the chord of the first block stays.
    context.commands.beginTransaction ("Glue Chord Blocks", true);
    context.commands.deleteChordBlock (next);
    context.commands.setChordBlockEnd (block, next->end);
    context.selection.chordBlocks.selectOnly (block);
}

void ChordEdits::changeChord (RiffEditorContext& context, const ChordBlockPtr& block, const ChordShape& chord)
{
    context.commands.beginTransaction ("Change Chord", true);
    context.commands.updateChord (block, chord);
}

void ChordEdits::applyChordToSelected (RiffEditorContext& context, const ChordShape& chord)
{
    context.commands.beginTransaction ("Update Chords", true);

    for (const auto& block : context.selection.chordBlocks)
        context.commands.updateChord (block, chord);
}

void ChordEdits::transposeChord (RiffEditorContext& context, const ChordBlockPtr& block, const ChordShape& chord)
{
    auto& commands = context.commands;
    commands.beginTransaction ("Transpose Chord", true);

    // The old chord is a copy, so it still tells where the notes came from. The strums are updated
    // even if the fingering is the same, and after the block, because they read its chord.
    if (const auto old = block->chord; ! old.sameFingering (chord))
    {
        commands.transposeNotes (context.riff.stringNotesOf (*block), old.root, chord.root, old.type,
                                 chord.type, old.bass, chord.bass);
        commands.updateChord (block, chord);
    }

    commands.changeStrumBlocksChord (context.riff.strumBlocksOf (*block), block->chord);
}

//==== moving
TickRange ChordEdits::findMovedSpan (const RiffEditorContext& context, const ChordBlock& block, int tickDelta)
{
    // The begin is put on the grid, not the distance: with a step of 120, a block at 50 moved by
    // 100 aims at 150 and lands on 120. Its length stays.
    const auto span = block.getSpan();
    const int onGrid = context.riffer.getGrid().quantizeTick (span.first + tickDelta);
    const int begin = span.first + span.limitMove (onGrid - span.first, context.riff.getLengthInTicks());
    return { begin, begin + span.getLength() };
}

/** Among the blocks that aren't selected. Returns what is left of the span. */
static TickRange makeRoomFor (RiffEditorContext& context, TickRange span)
{
    // For a span from 480 to 960, a block from 240 to 600 is cut to end at 480, one that begins at
    // 480 is deleted, and one that begins at 720 makes the span end there. The span keeps some
    // length, since its end moves just to begins after its own.
    for (const auto& other : context.riff.chordBlocksInRange (span))
        if (other->begin < span.first)
            context.commands.setChordBlockEnd (other, span.first);
        else if (other->begin == span.first)
            context.commands.deleteChordBlock (other);
        else
            span.last = std::min (span.last, other->begin);

    return span;
}

void ChordEdits::moveSelected (RiffEditorContext& context, int tickDelta, bool copy)
{
    auto& selected = context.selection.chordBlocks;
    auto& commands = context.commands;

    if (tickDelta == 0 || selected.isEmpty())
        return;

    auto blocks = copy ? context.selection.cloneChordBlocks() : selected.getList();
    // In order of time, so that the last placed block is the left neighbour of the next one.
    std::ranges::stable_sort (blocks, {}, &ChordBlock::begin);

    if (copy)
        selected.clear();

    ChordBlockList placed;

    for (const auto& block : blocks)
    {
        auto span = findMovedSpan (context, *block, tickDelta);

        // The grid or an end of the riff can push two of them together.
        if (! placed.empty())
            span.first = std::max (span.first, placed.back()->end);

        // Two blocks of 480 ticks at 0 and 480, moved by -240, aim at 0 and 240; the second is
        // pushed to 480 and keeps 240 ticks. One that is covered completely has no length left.
        if (span.getLength() <= 0)
        {
            commands.deleteChordBlock (block);
            continue;
        }

        span = makeRoomFor (context, span);

        // A clone isn't in the riff yet, so its bounds are set directly; a block of the riff
        // changes through commands.
        if (copy)
        {
            block->begin = span.first;
            block->end = span.last;
            commands.addChordBlock (block);
        }
        else
        {
            commands.moveChordBlock (block, span.first - block->begin);
            commands.setChordBlockEnd (block, span.last);
        }

        placed.push_back (block);
    }

    selected.replaceBy (placed);
}

}
