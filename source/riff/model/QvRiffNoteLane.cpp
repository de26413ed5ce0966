/*
 * Keeps a lane's notes in one sorted order and answers questions by tick from it. Whoever changes
 * a note's begin, pitch lane or rank must restore the order before the next search, because the
 * searches halve the list. Ends are in no order, so questions about them walk from the point that
 * the halving found.
 */
#include "riff/model/QvRiffNoteLane.h"

namespace norx
{

static bool standsBefore (const NotePtr& a, const NotePtr& b)
{
    return std::tie (a->begin, a->pitchLane, a->rank) < std::tie (b->begin, b->pitchLane, b->rank);
}

void QvRiffNoteLane::insertNote (const NotePtr& note)
{
    notes.insert (std::ranges::lower_bound (notes, note, standsBefore), note);
}

// Only this one note may be out of place: both searches need the others sorted. With begins 0, 10,
// 20, 30, a note moved from 10 to 25 finds nothing later before it, so it is rotated to just
// before 30.
void QvRiffNoteLane::moveToItsPlace (Position changed)
{
    const auto note = notes.begin() + (changed - begin());

    if (const auto earlier = std::upper_bound (notes.begin(), note, *note, standsBefore); earlier != note)
        std::rotate (earlier, note, note + 1);
    else
        std::rotate (note, note + 1, std::lower_bound (note + 1, notes.end(), *note, standsBefore));
}

void QvRiffNoteLane::sort()
{
    if (! std::ranges::is_sorted (notes, standsBefore))
        std::ranges::sort (notes, standsBefore);
}

QvRiffNoteLane::Position QvRiffNoteLane::findNotePosition (const QvRiffNote& note) const
{
    const auto found = std::partition_point (begin(), end(), [&] (const auto& other) {
        return std::tie (other->begin, other->pitchLane, other->rank)
             < std::tie (note.begin, note.pitchLane, note.rank);
    });
    // The key finds the place and the address confirms it, so an equal key on another note isn't a
    // match.
    return found != end() && found->get() == &note ? found : end();
}

NotePtr QvRiffNoteLane::findNoteAtTick (int tick) const
{
    // With notes 0 to 10 and 10 to 20, tick 10 gives the second, as the walk goes back from the
    // latest begin.
    for (auto note = firstBeginningAfter (notes, tick); note != begin();)
        if ((*--note)->end >= tick)
            return *note;
    return nullptr;
}

template <typename Iterator>
static NotePtr firstWanted (Iterator note, Iterator end, bool skipHarmonics, const QvRiffNote* exclude)
{
    for (; note != end; ++note)
        if (note->get() != exclude && ! (skipHarmonics && (*note)->isNaturalHarmonic()))
            return *note;
    return nullptr;
}

NotePtr QvRiffNoteLane::findNextNote (int tick, bool skipHarmonics, const QvRiffNote* exclude) const
{
    return firstWanted (firstBeginningFrom (notes, tick), end(), skipHarmonics, exclude);
}

NotePtr QvRiffNoteLane::findPreviousNote (int tick, bool skipHarmonics, const QvRiffNote* exclude) const
{
    // The reversed iterator starts one note before the found place, so a note that begins on the
    // tick is left out; chooseString() passes tick + 1 to include it.
    return firstWanted (std::reverse_iterator (firstBeginningFrom (notes, tick)), notes.rend(), skipHarmonics, exclude);
}

bool QvRiffNoteLane::intersects (int from, int to) const
{
    // Touching doesn't count: a note from 0 to 10 doesn't intersect 10 to 20.
    return std::any_of (std::reverse_iterator (firstBeginningFrom (notes, to)), notes.rend(),
                        [from] (const auto& note) { return note->end > from; });
}

int QvRiffNoteLane::maxEndTick() const
{
    int latest = 0;
    for (const auto& note : notes)
        latest = std::max (latest, note->end);
    return latest;
}

std::vector<TickRange> findOverlapRanges (std::vector<TickRange> spans)
{
    std::ranges::sort (spans, {}, &TickRange::first);

    std::vector<TickRange> overlaps;
    int soundingUntil = std::numeric_limits<int>::min();

    for (const auto span : spans)
    {
        // Spans 0 to 10, 4 to 6 and 5 to 12 give first 4 to 6, then 5 to 10, which is joined to it
        // as 4 to 10.
        if (const int last = std::min (span.last, soundingUntil); span.first < last)
        {
            if (! overlaps.empty() && overlaps.back().last >= span.first)
                overlaps.back().last = std::max (overlaps.back().last, last);
            else
                overlaps.push_back ({ span.first, last });
        }
        soundingUntil = std::max (soundingUntil, span.last);
    }
    return overlaps;
}

}
