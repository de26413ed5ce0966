#include "ui/riff/maps/MoveGesture.h"

#include "base/ArticulationTables.h"
#include "riff/model/Fingering.h"

namespace norx
{

juce::String nameMove (const SortedSelectedElements& selection, const juce::String& verb, bool withChords)
{
    return nameTransaction (verb, { { ! selection.notes.isEmpty(), "Notes" },
                                    { ! selection.strumBlocks.isEmpty(), "Strum" },
                                    { withChords && ! selection.chordBlocks.isEmpty(), "Chords" },
                                    { selection.hasPoints(), "CC" } });
}

void moveAllButChords (RiffEditorContext& context, int ticks)
{
    if (ticks == 0)
        return;

    auto& commands = context.commands;
    const auto& selection = context.selection;
    auto blocks = selection.strumBlocks.getList();
    commands.moveNotes (selection.notes.getList(), ticks);
    commands.moveStrumBlocks (blocks, ticks, false);

    for (const int lane : selection.getLanesWithPoints())
        commands.moveCCPointsInTime (lane, selection.pointsOfLane (lane).getList(), ticks);

    // The lane no longer says what is played: the chords that belong to the strums are left behind.
    if (! selection.chordBlocks.isEmpty())
        return;

    // Under the same chord as before, a strum keeps one of its own.
    std::erase_if (blocks, [&riff = context.riff, ticks] (const auto& block) {
        return riff.getChordBlockOf (*block) == riff.getChordBlockOf (*block, -ticks);
    });
    commands.updateStrumBlockChords (blocks);
}

static void movePoints (RiffEditorContext& context, int lane, int ticks, bool copies)
{
    auto& selected = context.selection.pointsOfLane (lane);
    selected.sort();

    const auto moved = context.selection.clonePoints (lane), originals = selected.take();

    for (const auto& point : moved)
        point->tick += ticks;

    if (! copies)
        context.commands.deleteCCPoints (lane, originals);

    context.commands.pasteCCPoints (moved, moved.front()->tick, lane);
    selected.addAll (moved);
}

/** The selected points and chords follow the notes and strum blocks. */
static void moveCompanions (RiffEditorContext& context, int ticks, bool copies)
{
    const auto& slots = context.riff.controllerSlots;

    for (const int lane : context.selection.getLanesWithPoints())
        if (std::ranges::find (slots, lane, &ControllerSlot::controller) != slots.end())
            movePoints (context, lane, ticks, copies);

    // The strums take the chords that they lie under now, their own among them.
    if (! context.selection.chordBlocks.isEmpty())
        context.host.moveSelectedChordBlocks (ticks, copies);

    context.commands.updateStrumBlockChords (context.selection.strumBlocks.getList());
}

//==============================================================================
template <typename List>
static size_t indexOrFirst (const List& list, const typename List::value_type& element)
{
    const auto found = std::ranges::find (list, element);
    return found != list.end() ? (size_t) (found - list.begin()) : 0;
}

static int noiseOf (const QvRiffNote& note) { return note.propertyValue (RiffPropertyId::fxArticulation); }

using Sound = std::tuple<int, int, int>;
static Sound soundOf (const QvRiffNote& note) { return { note.string, note.pitchLane, noiseOf (note) }; }

MoveGesture::MoveGesture (RiffMapBase& mapToUse, juce::Point<int> pressed, const NotePtr& note,
                          const StrumBlockPtr& block)
    : MapGesture (mapToUse, pressed), notes (context.selection.notes.getList()),
      blocks (context.selection.strumBlocks.getList()), span (context.selection.selectionRange()),
      anchorIsNote (! notes.empty() && (note != nullptr || blocks.empty()))
{
    anchorIndex = anchorIsNote ? indexOrFirst (notes, note) : indexOrFirst (blocks, block);
    anchorBegin = anchorIsNote ? notes[anchorIndex]->begin : blocks.empty() ? 0 : blocks[anchorIndex]->begin;

    if (anchorIsNote && notes[anchorIndex]->isToneNote())
        anchorString = notes[anchorIndex]->string;
}

void MoveGesture::dragTo (juce::Point<int> pointer)
{
    if (! (notes.empty() && blocks.empty()))
        if (const auto wanted = findMove (pointer - press); std::exchange (move, wanted) != wanted)
            carryOut();

    autoScroll (pointer, Axis::both);
}

MoveGesture::Move MoveGesture::findMove (juce::Point<int> distance)
{
    const auto& keys = context.noteTools;
    const auto rows = map.getRows();
    const bool sideways = startedSideways.value_or (std::abs (distance.x) >= std::abs (distance.y));

    constexpr int enoughToTell = 4;     // after a long press a drag begins with the first pixel

    if (std::max (std::abs (distance.x), std::abs (distance.y)) >= enoughToTell)
        startedSideways = sideways;

    Move wanted { .ticks = map.getTicksDragged (anchorBegin, span, distance), .acrossStrings = keys.isShiftDown() };

    // What the rows show takes a row a step; the other dimension has no place on the screen.
    if (anchorIsNote)
        wanted.steps = rows.isPianoRoll() && ! keys.isShiftDown() ? -distance.y / rows.rowHeight()
                     : ! rows.isPianoRoll() && keys.isShiftDown() ? findStringSteps (distance.y)
                     : ! rows.isPianoRoll() && keys.isCtrlDown()  ? -distance.y / 4
                                                                  : -distance.y / 20;
    if (keys.isShiftDown())
        (sideways ? wanted.steps : wanted.ticks) = 0;

    return wanted;
}

/** To the string that the pointer is nearest to; a noise has none, and goes to the next noise with each row. */
int MoveGesture::findStringSteps (int dy) const
{
    const auto rows = map.getRows();

    if (anchorString < 0)
        return -dy / rows.rowHeight();

    const auto topOf = [&] (int string) { return rows.laneBounds (RiffLane::ofString (string)).getStart(); };
    const int y = topOf (anchorString) + dy;
    int nearest = anchorString;

    for (int string = 0; string < numRiffStrings; ++string)
        if (std::abs (y - topOf (string)) < std::abs (y - topOf (nearest)))
            nearest = string;

    return nearest - anchorString;
}

void MoveGesture::start()
{
    copies = context.noteTools.getCurrentTool() == EditTool::CopyMove;
    transaction = nameMove (context.selection, copies ? "Copy-Move" : "Move", true);
}

void MoveGesture::carryOut()
{
    if (transaction.isEmpty())
        start();

    auto& selection = context.selection;
    const auto soundOfAnchor = [&] {
        return anchorIsNote ? soundOf (*selection.notes.getList()[anchorIndex]) : Sound();
    };

    const auto lastSound = soundOfAnchor();

    // With the last step its copies have gone.
    context.commands.restartTransaction (transaction);

    if (copies)
    {
        selection.notes.replaceBy (notes);
        selection.strumBlocks.replaceBy (blocks);
    }

    if (! move.isNone())
    {
        if (copies)
            copySelection();

        moveNotes (selection.notes.getList());
        context.commands.moveStrumBlocks (selection.strumBlocks.getList(), move.ticks, false);
    }

    if (soundOfAnchor() != lastSound)
        map.auditionNote (selection.notes.getList()[anchorIndex]);

    selectionWasEdited();
}

void MoveGesture::copySelection()
{
    const auto noteCopies = context.selection.cloneNotes();
    const auto blockCopies = context.selection.cloneStrumBlocks();
    context.commands.addNotes (noteCopies);
    context.commands.addStrumBlocks (blockCopies);
    context.selection.notes.replaceBy (noteCopies);
    context.selection.strumBlocks.replaceBy (blockCopies);
}

void MoveGesture::moveNotes (const NoteList& moved) const
{
    auto& commands = context.commands;
    const auto& riffer = context.riffer;
    const auto kind = anchorIsNote ? moved[anchorIndex]->kind : RiffElementKind::strumBlock;
    const bool inPitch = map.getRows().isPianoRoll();
    int steps = kind == RiffElementKind::fxNote ? -move.steps : move.steps;

    // All go as far as each of them can.
    const auto limit = [&] (int place, int last) {
        steps = std::clamp (steps, std::min (0, -place), std::max (0, last - place));
    };

    for (const auto& note : moved)
    {
        if (note->kind != kind)
            continue;

        if (const auto* tone = note->asToneNote(); tone == nullptr)
            limit (noiseOf (*note), (int) std::size (fxNoiseNames) - 1);
        else if (move.acrossStrings)
            limit (tone->string, numRiffStrings - 1);
        else if (inPitch)
            limit (tone->pitchLane, RiffLane::numPitches - 1);
        else
            limit (tone->fret, riffer.getMaxFret (tone->string, tone->isNaturalHarmonic()));
    }

    if (kind == RiffElementKind::fxNote)
        commands.moveNotesShiftingFxArticulation (moved, steps, move.ticks);
    else if (kind != RiffElementKind::toneNote || steps == 0)
        commands.moveNotes (moved, move.ticks);
    else if (move.acrossStrings)
        commands.moveNotesOnStrings (moved, steps, move.ticks);
    else
        commands.moveNotesInPitchToStrings (
            moved, inPitch ? fitNotesToStrings (riffer, moved, steps) : std::vector<int>(), steps, move.ticks);
}

void MoveGesture::finish()
{
    if (move.ticks != 0)
        moveCompanions (context, move.ticks, copies);
}

}
