#include "ui/riff/page/SelectionEdits.h"

#include "riff/model/Fingering.h"
#include "ui/riff/maps/MoveGesture.h"
#include "ui/riff/views/SelectionCommands.h"

namespace norx
{

namespace
{
struct HarmonicPlace
{
    int pitch, string, fret;
};

/** Where the natural harmonics lie, by the pitch with which they are written in standard tuning. */
// clang-format off
constexpr HarmonicPlace harmonicPlaces[]
{
    { 40, 0, 12 }, { 45, 1, 12 }, { 50, 2, 12 }, { 55, 3, 12 }, { 59, 4, 12 }, { 64, 5, 12 },
    { 47, 0, 7 },  { 52, 1, 7 },  { 57, 2, 7 },  { 62, 3, 7 },  { 66, 4, 7 },  { 71, 5, 7 },
    { 52, 0, 5 },  { 57, 1, 5 },  { 62, 2, 5 },  { 67, 3, 5 },  { 71, 4, 5 },  { 76, 5, 5 },
    { 56, 0, 9 },  { 61, 1, 9 },                                { 75, 4, 9 },  { 80, 5, 9 },
                                  { 69, 2, 3 },  { 74, 3, 3 },  { 78, 4, 3 },  { 83, 5, 3 }
};
// clang-format on

TickRange getRangeOfPoints (const SortedSelectedElements& selection)
{
    auto range = TickRange::empty();

    for (const int lane : selection.getLanesWithPoints())
        range.unite (selection.pointsOfLane (lane).range());

    return range;
}
}

//==== in time
int moveSelectionTo (RiffEditorContext& context, int begin)
{
    const auto& selection = context.selection;
    const auto* leader = selection.findLeadingElement();

    if (leader == nullptr)
        return 0;

    context.commands.restartTransaction (nameMove (selection, "Move", false));

    // What begins behind the riff's end could be neither seen nor heard.
    const int length = context.riff.getLengthInTicks();
    const int wanted = selection.rangeOfBegins().limitMove (begin - leader->begin, length - 1);
    moveAllButChords (context, getRangeOfPoints (selection).limitMove (wanted, length));

    return leader->begin;
}

int moveSelectionEndTo (RiffEditorContext& context, int end)
{
    const auto& notes = context.selection.notes.getList();
    const auto& blocks = context.selection.strumBlocks.getList();
    const auto* leader = context.selection.findLeadingElement();

    if (leader == nullptr)
        return 0;

    context.commands.restartTransaction (
        nameTransaction ("Change", { { ! notes.empty(), "Note" }, { ! blocks.empty(), "Strum" } }) + " End");

    int delta = std::min (end, maxRiffMeasures * context.riffer.getTicksPerBar()) - leader->end, latestEnd = 0;

    const auto keep = [&] (const QvRiffElementBase& element, int shortest) {
        delta = std::max (delta, std::min (0, element.begin + shortest - element.end));
        latestEnd = std::max (latestEnd, element.end);
    };

    for (const auto& note : notes)
        keep (*note, 1);
    for (const auto& block : blocks)
        keep (*block, block->getLength());

    if (delta != 0)
    {
        context.commands.shiftNotesEnd (notes, delta);
        context.commands.setStrumBlocksValue (blocks, RiffPropertyId::strumEnd, (float) delta);
        growRiffToHold (context, latestEnd + delta);
    }

    return leader->end;
}

int moveSelectedPointsTo (RiffEditorContext& context, int tick)
{
    const auto& selection = context.selection;
    const auto& points = selection.pointsOfLane (context.getCurrentLane());
    const auto first = points.getFirst();

    if (first == nullptr)
        return 0;

    context.commands.restartTransaction (selection.notes.isEmpty() ? "Move CC Points" : "Move Notes & CC Points");

    const int length = context.riff.getLengthInTicks();
    const int wanted = selection.rangeOfBegins().limitMove (std::clamp (tick, 0, length - 1) - first->tick, length - 1);
    const int delta = getRangeOfPoints (selection)
                          .united (selection.notes.range())
                          .limitMove (points.range().limitMove (wanted, length - 1), length);

    moveAllButChords (context, delta);

    return first->tick;
}

//==== on the neck
bool hasNaturalHarmonic (int string, int pitchLane)
{
    return string == getHarmonicStrings (pitchLane).usual
        || std::ranges::any_of (harmonicPlaces, [=] (const HarmonicPlace& place) {
               return place.string == string && place.pitch == pitchLane + lowestRiffNote;
           });
}

void moveSelectionToString (RiffEditorContext& context, int string)
{
    const auto& notes = context.selection.notes.getList();

    if (notes.empty())
        return;

    context.commands.beginTransaction ("Change Note's String", true);

    if (const auto harmonics = collectNaturalHarmonicNotes (notes); ! harmonics.empty())
        context.commands.forceStringAndFret (harmonics, { string }, { -1 });

    if (const int step = string - notes.front()->string; step != 0)
        context.commands.moveNotesOnStrings (notes, step, 0);
}

void moveNoteToFret (RiffEditorContext& context, int string, int fret)
{
    const auto note = context.selection.notes.getFirst();

    if (note == nullptr || ! note->isToneNote() || ! juce::isPositiveAndBelow (string, numRiffStrings))
        return;

    const bool harmonic = note->isNaturalHarmonic();
    const int pitch =
        harmonic ? context.riffer.getIntervalPitch (string, fret) : context.riffer.openStringPitch (string) + fret;
    const int storedFret = harmonic ? pitch - lowestRiffNote : fret;

    const auto isThisPlace = [=] (const HarmonicPlace& place) {
        return place.pitch == pitch && place.string == string && place.fret == fret;
    };

    if (! (harmonic ? std::ranges::any_of (harmonicPlaces, isThisPlace) : context.riffer.isFretPlayable (string, fret))
        || (string == note->string && storedFret == note->asToneNote()->fret))
        return;

    context.commands.beginTransaction ("Update Note", true);

    if (string == note->string && ! harmonic)
    {
        context.commands.setNoteFret (note, fret);
        return;
    }

    const auto moved = note->clone (context.riffer);
    moved->setMidiNote (pitch, string);
    moved->asToneNote()->fret = storedFret;

    context.commands.deleteNote (note);
    context.commands.addNote (moved);
    context.selection.notes.remove (note);
    context.selection.notes.add (moved);
}

}
