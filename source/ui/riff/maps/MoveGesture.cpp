#include "ui/riff/maps/MoveGesture.h"

#include "base/ArticulationTables.h"
#include "riff/model/Fingering.h"

namespace norx
{

template <typename List>
static size_t indexOrFirst (const List& list, const typename List::value_type& element)
{
    const auto found = std::ranges::find (list, element);
    return found != list.end() ? (size_t) (found - list.begin()) : 0;
}

static int fretOrNoiseOf (const QvRiffNote& note)
{
    return note.propertyValue (note.isToneNote() ? RiffPropertyId::fret : RiffPropertyId::fxArticulation);
}

MoveGesture::MoveGesture (RiffMapBase& mapToUse, juce::Point<int> pressed, const NotePtr& note,
                          const StrumBlockPtr& block)
    : MapGesture (mapToUse, pressed), notes (context.selection.notes.getList()),
      blocks (context.selection.strumBlocks.getList()), movedSpan (context.selection.selectionRange()),
      anchorIsNote (! notes.empty() && (note != nullptr || blocks.empty()))
{
    for (const auto& each : notes)
        savedNotes.push_back ({ each->pitchLane, each->isToneNote() ? each->string : -1, fretOrNoiseOf (*each),
                                each->isNaturalHarmonic() });

    anchorIndex = anchorIsNote ? indexOrFirst (notes, note) : indexOrFirst (blocks, block);
    anchorBegin = anchorIsNote ? notes[anchorIndex]->begin : blocks.empty() ? 0 : blocks[anchorIndex]->begin;
}

void MoveGesture::dragTo (juce::Point<int> pointer)
{
    if (! (notes.empty() && blocks.empty()) && (float) pointer.x < map.tickToX (context.riff.getLengthInTicks()))
        step (pointer - press);

    autoScroll (pointer, Axis::both);
}

void MoveGesture::step (juce::Point<int> distance)
{
    int steps = getRowSteps (distance.y), ticks = (int) map.widthToTicks (distance.x);

    if (! started)
    {
        if (steps == 0 && ticks == 0)
            return;

        start (distance);
    }
    else if (context.noteTools.isShiftDown())
    {
        (dragAxisHorizontal ? steps : ticks) = 0;
    }

    const int further = limitTicks (ticks) - ticksMoved;
    const bool soundsDifferent = moveNotes (steps, further);

    if (further != 0)
    {
        copyIfAsked();
        context.commands.moveStrumBlocks (blocks, further, false);
        ticksMoved += further;
    }

    if (soundsDifferent)
        map.auditionNote (notes[anchorIndex]);

    if (soundsDifferent || further != 0)
        selectionWasEdited();
}

void MoveGesture::start (juce::Point<int> distance)
{
    started = true;
    copyMode = context.noteTools.getCurrentTool() == EditTool::CopyMove;
    dragAxisHorizontal = std::abs (distance.x) >= std::abs (distance.y);

    const auto name = nameTransaction (copyMode ? "Copy-Move" : "Move",
                                       { { ! notes.empty(), "Notes" }, { ! blocks.empty(), "Strum" },
                                         { ! context.selection.chordBlocks.isEmpty(), "Chords" },
                                         { context.selection.hasPoints(), "CC" } });
    context.commands.beginTransaction (name, true);
}

int MoveGesture::getRowSteps (int dy) const
{
    const auto rows = map.getRows();
    const auto& keys = context.noteTools;

    // What the rows show takes a row a step; the other dimension has no place on the screen.
    const bool alongRows = rows.isPianoRoll() != keys.isShiftDown();
    const int pixelsPerStep = alongRows ? rows.rowHeight() : ! rows.isPianoRoll() && keys.isCtrlDown() ? 4 : 20;
    return anchorIsNote ? -dy / pixelsPerStep : 0;
}

int MoveGesture::limitTicks (int wanted) const
{
    const auto grid = context.riffer.getGrid();
    const bool snaps = context.riffer.snapToGrid;
    const int end = context.riff.getLengthInTicks();

    int target = std::max (0, std::min (anchorBegin + wanted, end - (snaps ? grid.step.ticks : 1)));

    if (snaps)
        target = grid.quantizeTick (target);

    const int earliest = anchorBegin - movedSpan.first, latest = anchorBegin + end - movedSpan.last;

    if (target < earliest)
        target = snaps && anchorIndex != 0 ? grid.ceilToGrid (earliest) : earliest;
    else if (target > latest)
        target = std::max (earliest, grid.floorToGrid (latest));

    return target - anchorBegin;
}

bool MoveGesture::moveNotes (int steps, int ticks)
{
    if (anchorIsNote)
    {
        const auto kind = notes[anchorIndex]->kind;

        if (kind == RiffElementKind::fxNote && moveThroughNoises (-steps, ticks))
            return true;

        if (kind == RiffElementKind::toneNote && (context.noteTools.isShiftDown() ? moveAcrossStrings (steps, ticks)
                                                  : map.getRows().isPianoRoll()   ? moveInPitch (steps, ticks)
                                                                                  : moveAlongFrets (steps, ticks)))
            return true;
    }

    if (ticks != 0)
    {
        copyIfAsked();
        context.commands.moveNotes (notes, ticks);
    }

    return false;
}

bool MoveGesture::moveAcrossStrings (int steps, int ticks)
{
    for (const auto& saved : savedNotes)
        if (saved.string >= 0)
            steps = std::clamp (steps, -saved.string, numRiffStrings - 1 - saved.string);

    const int change = steps - std::exchange (stringsMoved, steps);

    if (change == 0)
        return false;

    copyIfAsked();

    if (const auto range = context.commands.moveNotesOnStrings (notes, change, ticks); ! range.isEmpty())
        context.commands.notifyRangeChanged (range);

    return true;
}

bool MoveGesture::moveInPitch (int steps, int ticks)
{
    for (const auto& saved : savedNotes)
        if (saved.string >= 0)
            steps = std::clamp (steps, -saved.lane, RiffLane::numPitches - 1 - saved.lane);

    const int change = savedNotes[anchorIndex].lane + steps - notes[anchorIndex]->pitchLane;

    if (change == 0)
        return false;

    copyIfAsked();
    const auto stringOf = [this] (auto&, int index) { return savedNotes[index].string; };
    const auto pitchOf = [this] (auto&, int index, int by) { return lowestRiffNote + savedNotes[index].lane + by; };
    const auto strings = fitNotesToStrings (context.riffer, notes, steps, stringOf, pitchOf);
    context.commands.moveNotesInPitchToStrings (notes, strings, change, ticks);
    stringsMoved = 0;
    return true;
}

bool MoveGesture::moveAlongFrets (int steps, int ticks)
{
    for (const auto& saved : savedNotes)
        if (saved.string >= 0)
        {
            const int room = context.riffer.getMaxFret (saved.string, saved.isHarmonic) - saved.fretOrNoise;
            steps = std::clamp (steps, std::min (0, -saved.fretOrNoise), std::max (0, room));
        }

    // Counted in pitch, which a move across the strings earlier in this drag has kept.
    const int change = savedNotes[anchorIndex].lane + steps - notes[anchorIndex]->pitchLane;

    if (change == 0)
        return false;

    copyIfAsked();
    context.commands.moveNotesInPitchToStrings (notes, {}, change, ticks);
    return true;
}

bool MoveGesture::moveThroughNoises (int steps, int ticks)
{
    constexpr int lastNoise = (int) std::size (fxNoiseNames) - 1;

    for (const auto& saved : savedNotes)
        if (saved.lane == RiffLane::fx)
            steps = std::clamp (steps, -saved.fretOrNoise, lastNoise - saved.fretOrNoise);

    const int change = savedNotes[anchorIndex].fretOrNoise + steps - fretOrNoiseOf (*notes[anchorIndex]);

    if (change == 0)
        return false;

    copyIfAsked();
    context.commands.moveNotesShiftingFxArticulation (notes, change, ticks);
    return true;
}

/** Not before something really moves: a copy on top of its original would go unnoticed. */
void MoveGesture::copyIfAsked()
{
    if (! copyMode || std::exchange (copiesMade, true))
        return;

    for (auto& note : notes)
        note = note->clone (context.riffer);

    blocks = context.selection.cloneStrumBlocks();
    context.commands.addNotes (notes);
    context.commands.addStrumBlocks (blocks);
    context.selection.notes.replaceBy (notes);
    context.selection.strumBlocks.replaceBy (blocks);
}

void MoveGesture::finish()
{
    if (! started)
        return;

    context.commands.updateStrumBlockChords (blocks);

    if (const int ticks = ticksMoved - std::exchange (ticksFollowed, ticksMoved); ticks != 0)
    {
        const bool copy = std::exchange (copyMode, false);
        const auto& slots = context.riff.controllerSlots;

        for (const int lane : context.selection.getLanesWithPoints())
            if (std::ranges::find (slots, lane, &ControllerSlot::controller) != slots.end())
                movePoints (lane, ticks, copy);

        if (! context.selection.chordBlocks.isEmpty())
            context.host.moveSelectedChordBlocks (ticks, copy);

        context.host.repaintControllerLane();
    }

    context.notesWereEdited();
}

void MoveGesture::movePoints (int lane, int ticks, bool copy)
{
    auto& selected = context.selection.pointsOfLane (lane);
    selected.sort();

    const auto moved = context.selection.clonePoints (lane), originals = selected.take();

    for (const auto& point : moved)
        point->tick += ticks;

    if (! copy)
        context.commands.deleteCCPoints (lane, originals);

    context.commands.deleteCCPointsInRange (lane, { moved.front()->tick, moved.back()->tick });
    context.commands.addCCPoints (lane, moved);
    selected.addAll (moved);
}

}
