// RiffEditCommands: many elements at once. Each command plans all its changes and then makes them in one go.

#include "base/SharedRandom.h"
#include "riff/edit/ElementActions.h"

#include <map>

namespace norx
{

static NoteList allNotesOf (const QvRiff& riff)
{
    return riff.collectNotes (true, false, { RiffLane::fx, RiffLane::legato });
}

//==== rounding
static int roundToFive (int value)
{
    const int rest = value % 5;
    return value - rest + (rest >= 3 ? 5 : 0);
}

/** A note of which rounding leaves nothing is deleted. */
static void roundNotes (RiffEditCommands& commands, int NoteState::*edge)
{
    auto changes = planChanges (allNotesOf (commands.getRiff()),
                                [=] (auto&, NoteState& state) { state.*edge = roundToFive (state.*edge); });
    NoteList vanishing;

    for (auto& [note, before, after] : changes)
    {
        if (after != before && after.end <= after.begin)
        {
            vanishing.push_back (note);
            after = before;
        }
    }

    recordChanges (commands, std::move (changes));
    commands.deleteNotes (vanishing);
}

void RiffEditCommands::roundAllNoteOns()
{
    roundNotes (*this, &NoteState::begin);

    changeEach (*this, riff.getStrumBlocks(), Merge::never, [] (auto& block, StrumState& state) {
        state.begin = roundToFive (block.begin);
        if (state.end < state.begin + block.getLength())
            state.end += state.begin - block.begin;
    });
}

void RiffEditCommands::roundAllNoteOffs()
{
    roundNotes (*this, &NoteState::end);

    changeEach (*this, riff.getStrumBlocks(), Merge::never, [] (auto& block, StrumState& state) {
        if (const int end = roundToFive (block.end); end > block.begin + block.getLength())
            state.end = end;
    });
}

static void mapAllVelocities (RiffEditCommands& commands, int (*map) (int))
{
    const auto edit = [=] (auto&, auto& state) { state.velocity = map (state.velocity); };
    changeEach (commands, allNotesOf (commands.getRiff()), Merge::never, edit);
    changeEach (commands, commands.getRiff().getStrumBlocks(), Merge::never, edit);
}

void RiffEditCommands::roundAllVelocities() { mapAllVelocities (*this, roundToFive); }
void RiffEditCommands::fixAllVelocities() { mapAllVelocities (*this, fixedVelocityFor); }

//==== lengths
void RiffEditCommands::deoverlapAll()
{
    changeEach (*this, allNotesOf (riff), Merge::never, [&] (auto& note, NoteState& state) {
        if (const auto next = riff.nextNoteInPitchLane (note))
            state.end = std::min (state.end, next->begin);
    });

    const auto& blocks = riff.getStrumBlocks();
    size_t next = 0;

    changeEach (*this, blocks, Merge::never, [&] (auto& block, StrumState& state) {
        if (++next < blocks.size() && blocks[next]->begin - block.begin >= block.getLength())
            state.end = std::min (state.end, blocks[next]->begin);
    });
}

void RiffEditCommands::expandNotes (const NoteList& notes)
{
    changeEach (*this, notes, Merge::never, [&, bar = context.getTicksPerBar()] (auto& note, NoteState& state) {
        if (! note.isToneNote())
            return;

        const int barLine = note.end - note.end % bar + bar;
        const auto next = riff.getStringLane (note.string).findNextNote (note.end);
        state.end = next != nullptr ? std::min (next->begin, barLine + bar) : barLine;
    });
}

void RiffEditCommands::restrictNotes (const NoteList& notes)
{
    auto sorted = notes;
    std::ranges::sort (sorted, {}, [] (const auto& note) { return note->begin; });

    changeEach (*this, sorted, Merge::never, [&] (auto& note, NoteState& state) {
        if (const auto next = firstBeginningAfter (sorted, note.begin); next != sorted.end())
            state.end = std::min (state.end, (*next)->begin);
    });
}

NoteList RiffEditCommands::glueNotes (const NoteList& notes)
{
    std::map<std::pair<int, int>, NoteList> byPitchAndString;
    for (const auto& note : notes)
        if (note->isToneNote())
            byPitchAndString[{ note->pitchLane, note->string }].push_back (note);

    NoteList kept, absorbed;
    std::vector<int> ends;

    for (auto& [place, group] : byPitchAndString)
    {
        if (const auto next = riff.nextNoteInPitchLane (*group.front()); group.size() == 1 && next != nullptr)
            if (next->begin < riff.getLengthInTicks())
                group.push_back (next);

        const auto first = std::ranges::min (group, {}, [] (const auto& note) { return note->begin; });
        ends.push_back (std::ranges::max (group, {}, [] (const auto& note) { return note->end; })->end);
        kept.push_back (first);
        std::ranges::remove_copy (group, std::back_inserter (absorbed), first);
    }

    deleteNotes (absorbed);
    changeEach (*this, kept, Merge::never,
                [end = ends.begin()] (auto&, NoteState& state) mutable { state.end = *end++; });
    return kept;
}

NoteList RiffEditCommands::splitNotes (const NoteList& notes, int tick)
{
    if (context.isSnapToGridOn())
        tick = context.getGrid().quantizeTick (tick);

    NoteList result, heads, tails;
    for (const auto& note : notes)
    {
        const bool crosses = note->begin < tick && tick < note->end;
        result.push_back (crosses ? note->clone (context) : note);

        if (crosses)
        {
            result.back()->begin = tick;
            heads.push_back (note);
            tails.push_back (result.back());
        }
    }

    changeEach (*this, heads, Merge::never, [=] (auto&, NoteState& state) { state.end = tick; });
    addNotes (tails);
    return result;
}

//==== quantizing
template <typename State>
static void quantize (State& state, const RiffGrid& grid, bool begins, std::span<const int> groovePoints, int riffEnd)
{
    if (begins)
    {
        // What sounds just before the riff's end stays there: on the end nobody would hear it.
        const int begin = std::max (0, grid.quantizeTick (state.begin, groovePoints));
        if (begin < riffEnd || state.begin >= riffEnd)
            shiftInTime (state, begin - state.begin);
        return;
    }

    const int end = grid.quantizeTick (state.end, groovePoints);
    const bool leavesTooLittle = end < state.end && end - state.begin <= grid.step.ticks / 2;
    state.end = leavesTooLittle ? end + grid.step.ticks : end;
}

void RiffEditCommands::quantizeNotes (const NoteList& notes, bool begins, std::span<const int> groovePoints)
{
    changeEach (*this, notes, Merge::never, [&, grid = context.getGrid()] (auto&, NoteState& state) {
        quantize (state, grid, begins, groovePoints, riff.getLengthInTicks());
    });
}

void RiffEditCommands::quantizeStrumBlock (const StrumBlockPtr& block, bool begins, std::span<const int> groovePoints)
{
    changeOne (*this, block, Merge::never, [&] (StrumState& state) {
        quantize (state, context.getGrid(), begins, groovePoints, riff.getLengthInTicks());
        if (! begins && state.end - state.begin < block->getLength())
            state.end = block->end;
    });
}

//==== stretching
int RiffEditCommands::timeStretch (int numerator, int denominator)
{
    if (numerator <= 0 || denominator <= 0)
        return 0;

    const int riffEnd = riff.getLengthInTicks();
    int latest = 0;
    const auto stretch = [=] (int& tick) {
        const auto stretched = (juce::int64) tick * numerator / denominator;
        return tick = (int) std::clamp<juce::int64> (stretched, -lastRiffTick, lastRiffTick);
    };

    const auto stretchSound = [&] (auto&, auto& state) {
        stretch (state.begin);
        latest = std::max (latest, stretch (state.end));
    };

    // Chords and curves reach up to the last bar line, which asks for no further bar. Those behind it wait there.
    const auto stretchChord = [&] (auto& block, ChordState& state) {
        stretch (state.begin);
        stretch (state.end);
        if (int seenEnd = std::min (block.end, riffEnd); block.begin < riffEnd)
            latest = std::max (latest, stretch (seenEnd) - 1);
    };
    const auto stretchPoint = [&] (auto& point, PointState& state) {
        if (stretch (state.tick); point.tick <= riffEnd)
            latest = std::max (latest, state.tick - 1);
    };

    changeEach (*this, allNotesOf (riff), Merge::never, stretchSound);
    changeEach (*this, riff.getStrumBlocks(), Merge::never, stretchSound);
    changeEach (*this, riff.getChordBlocks(), Merge::never, stretchChord);

    for (int lane = 0; lane < ControllerLane::count; ++lane)
        changeEach (*this, riff.getController (lane)->getPoints(), Merge::never, stretchPoint);

    return latest;
}

//==== humanizing
static int randomOffset (int amount)
{
    amount = std::abs (amount);
    return (int) (nextSharedRandom() % (std::uint32_t) (2 * amount + 1)) - amount;
}

template <typename List>
static void humanizeVelocities (RiffEditCommands& commands, const List& elements, int amount, RiffPropertyId id)
{
    if (amount != 0)
        changeEach (commands, elements, mergeBy (id), [=] (auto&, auto& state) {
            state.velocity = std::clamp (state.velocity + randomOffset (amount), 1, 127);
        });
}

void RiffEditCommands::humanizeNotePositions (const NoteList& notes, int amount)
{
    changeEach (*this, notes, Merge::time, [amount, last = riff.getLengthInTicks() - 1] (auto&, NoteState& state) {
        if (state.begin > last)     // hidden, until the riff gets longer again
            return;

        shiftInTime (state, randomOffset (amount));
        state.begin = std::clamp (state.begin, 0, last);
        state.end = std::max (std::min (state.end, last), state.begin + 1);
    });
}

void RiffEditCommands::moveChangeStrumBlocks (const StrumBlockList& blocks, int amount)
{
    const int last = riff.getLengthInTicks() - 1;

    changeEach (*this, blocks, Merge::time, [=] (auto& block, StrumState& state) {
        if (block.begin > last)
            return;

        const int offset = randomOffset (amount), begin = std::clamp (block.begin + offset, 0, last);
        if (std::min (block.end + offset, last) >= begin + block.getLength())
            shiftInTime (state, begin - block.begin);
    });
}

void RiffEditCommands::humanizeNoteVelocities (const NoteList& notes, int amount)
{
    humanizeVelocities (*this, notes, amount, RiffPropertyId::velocity);
}

void RiffEditCommands::changeStrumBlocksValueProperty (const StrumBlockList& blocks, int amount)
{
    humanizeVelocities (*this, blocks, amount, RiffPropertyId::strumVelocity);
}

}
