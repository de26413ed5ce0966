// RiffEditCommands: a vibrato for every long, fretted note.

#include "base/SharedRandom.h"
#include "riff/edit/ElementActions.h"

namespace norx
{

namespace
{

constexpr int afterLegatoMark = 8;                       // in place of an articulation: the finger has moved on

/** A stretch in which one note sounds alone and undisturbed. */
struct Segment
{
    int begin, end, articulation;
    const QvRiffToneNote* note;
};

using Segments = std::vector<Segment>;

struct Envelope
{
    int begin, end, rise, level;
};

/** By begin. */
Segments findSegments (const QvRiff& riff)
{
    auto marks = riff.getLane (RiffLane::legato).getNotes();
    std::erase_if (marks, [] (const auto& mark) { return mark->muted; });

    Segments segments;
    for (const auto& note : riff.collectNotes (false, true))
    {
        const auto& tone = *note->asToneNote();
        Segment rest { tone.begin, tone.getSpan().last, tone.articulation, &tone };

        for (auto mark = firstBeginningAfter (marks, rest.begin); mark != marks.end() && (*mark)->begin < rest.end;
             mark = firstBeginningAfter (marks, rest.begin))
        {
            segments.emplace_back (rest).end = (*mark)->begin;
            rest.begin = (*mark)->begin;
            rest.articulation = afterLegatoMark;
        }
        segments.push_back (rest);
    }

    std::ranges::stable_sort (segments, {}, &Segment::begin);

    for (size_t i = 1; i < segments.size(); ++i)
    {
        auto &earlier = segments[i - 1], &later = segments[i];
        if (later.begin < earlier.end && earlier.begin < later.end)
        {
            earlier.end = later.begin;
            if (earlier.note->string == later.note->string)
                later.articulation = earlier.articulation;
        }
    }
    return segments;
}

std::vector<Envelope> planEnvelopes (const QvRiff& riff, NoteList chosen)
{
    constexpr int levels[] { 15, 20, 30, 40, 50, 60, 70, 80, 90, 100, 110, 120 };

    // The latest end of the first so many notes says whether any of them reaches a segment.
    std::ranges::sort (chosen, {}, [] (const auto& note) { return note->begin; });
    std::vector<int> reach { std::numeric_limits<int>::min() };
    for (const auto& note : chosen)
        reach.push_back (std::max (reach.back(), note->getSpan().last));

    std::vector<Envelope> envelopes;
    for (const auto& segment : findSegments (riff))
    {
        const auto& note = *segment.note;
        const int span = segment.end - segment.begin;
        const int rise = span < 480 ? 60 : span < 960 ? 120 : span < 1440 ? 360 : 480;
        const bool isChosen = reach[firstBeginningFrom (chosen, segment.end) - chosen.begin()] > segment.begin;
        const bool isFretted = note.getMidiNote() > riff.getContext().openStringPitch (note.string);

        if (isChosen && isFretted && note.getSpan().getLength() >= 480 && span > 240 && segment.articulation >= 0
            && segment.articulation <= RiffArticulation::pinchHarmonic)
            envelopes.push_back (
                { segment.begin, segment.end, rise, levels[std::clamp ((note.velocity * 12 + 64) / 128, 0, 11)] });
    }
    return envelopes;
}

int nextAutoModLevel (int level)
{
    const auto oneOf = [] (std::initializer_list<int> list) { return list.begin()[nextSharedRandom() % list.size()]; };

    switch (level)
    {
        case 15: return oneOf ({ 20, 30 });
        case 20: return oneOf ({ 15, 30, 40 });
        case 110: return oneOf ({ 100, 90 });
        case 120: return oneOf ({ 110, 100 });
        default: return std::max (15, level + oneOf ({ -20, -10, 10, 20 }));
    }
}

void appendPoints (ControlPointList& points, RiffContext& context, const Envelope& envelope)
{
    const auto [begin, end, rise, wholeLevel] = envelope;
    const auto level = (float) wholeLevel;

    const auto append = [&] (int tick, float value, int curveType = ControlPoint::curve) {
        return points.emplace_back (context.makeControlPoint (ControllerLane::modulation, tick, value, curveType));
    };

    const auto bend = [] (ControlPoint& from, ControlValue handle, const ControlPoint& to) {
        auto state = stateOf (from);
        state.bendThrough (handle, to.getPosition());
        from.curveTickProportion = state.curveTickProportion;
        from.curveValueProportion = state.curveValueProportion;
    };

    const auto start = append (begin, 0.0f), top = append (begin + rise, level);
    const auto fall = append (end - rise, level), rest = append (end - 1, 0.0f, ControlPoint::step);

    bend (*start, { begin + rise * 65 / 100, level * 0.37f }, *top);
    bend (*fall, { end - rise + (rise - 1) * 57 / 100, level * 0.75f }, *rest);
}

}

void RiffEditCommands::applyCcCurvePreset (const NoteList& notes, const std::vector<TickRange>& ranges)
{
    auto envelopes = planEnvelopes (riff, notes);
    if (envelopes.empty())
        return;

    // No guitarist shakes two notes in a row alike.
    for (size_t i = 0; i + 1 < envelopes.size(); ++i)
        if (envelopes[i].level == envelopes[i + 1].level)
            envelopes[i].level = nextAutoModLevel (envelopes[i].level);

    ControlPointList old, points;
    const auto clear = [&, &lane = *riff.getController (ControllerLane::modulation)] (int first, int last) {
        std::ranges::copy (lane.pointsInRange (first, last), std::back_inserter (old));
    };

    for (const auto range : ranges)
        clear (range.first, range.last);

    for (const auto& envelope : envelopes)
    {
        clear (envelope.begin, envelope.end - 1);        // it may reach beyond the ranges
        appendPoints (points, context, envelope);
    }

    deleteAll (*this, std::move (old));
    addAll (*this, std::move (points));
}

}
