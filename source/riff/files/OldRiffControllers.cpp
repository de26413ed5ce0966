/*
 * Turns the bends, vibrato and sustain that old files keep in their notes into points on three
 * controller lanes. Bends and sustain become points as soon as a note is read, while vibratos are
 * only noted down, because overlapping ones can be settled only when all are known. addToRiff then
 * inserts everything within one edit, so the riff's lanes stay untouched until it is called.
 */
#include "riff/files/OldRiffControllers.h"

#include "base/Utilities.h"
#include "riff/files/RiffXmlValues.h"

namespace norx
{

using namespace riffxml;

static constexpr const char* bendTypes[] { "No Bend", "Bend", "Bend/Release", "Release" };

ControlPointPtr OldRiffControllers::makePoint (int lane, int tick, float value) const
{
    return riff.getContext().makeControlPoint (lane, std::max (0, tick), value, ControlPoint::step);
}

void OldRiffControllers::addSustain (TickRange span)
{
    sustains.push_back (makePoint (ControllerLane::sustain, span.first, 127.0f));
    sustains.push_back (makePoint (ControllerLane::sustain, span.last, 0.0f));
}

void OldRiffControllers::readOldBendAndVibrato (const juce::XmlElement& note, TickRange span)
{
    if (row (note, "Bend-Type", bendTypes, 0) != 0)
        readBend (note, span);

    if (const int percentage = integer (note, "Vibrato-Percentage", 0, 100);
        percentage > 0 && ! note.compareAttribute ("Vibrato-Type", "NV"))
        vibratos.push_back ({ percentage, span });
}

void OldRiffControllers::readBend (const juce::XmlElement& note, TickRange span)
{
    struct Node
    {
        double position, quarterSteps;
    };
    std::vector<Node> nodes;
    for (const auto* child : note.getChildIterator())
        nodes.push_back ({ number (*child, "Position", 0.0, 1.0), (double) integer (*child, "Value", 0, 100) });

    // A note that comes when more than 262144 bend points are there already adds no bend, so a
    // huge file can't fill the memory.
    constexpr size_t mostPoints = 1 << 18;       // far more than a riff of nothing but bends has
    if (nodes.empty() || bends.size() > mostPoints)
        return;
    std::ranges::stable_sort (nodes, {}, &Node::position);

    const auto quarterStepsAt = [&nodes] (double position) {
        const auto next = std::ranges::upper_bound (nodes, position, {}, &Node::position);
        if (next == nodes.begin())
            return next->quarterSteps;

        const auto& from = next[-1];
        if (next == nodes.end() || next->quarterSteps == from.quarterSteps)
            return from.quarterSteps;
        // The divisor can't be zero: upper_bound puts next strictly beyond the position, and from
        // is at or before it.
        return signedLogInterpolate (from.quarterSteps, next->quarterSteps,
                                     (position - from.position) / (next->position - from.position));
    };

    // Long notes are sampled more coarsely to bound the number of points: 960 ticks are read every
    // 10, 40960 every 20.
    const int length = span.getLength(), stride = std::max (10, length / 2048);
    float last = 0.0f;
    for (int offset = 0; offset < length; offset += stride)
    {
        // Two quarter steps give 50; four or more give the full 100.
        const float value = std::min (100.0f, (float) (quarterStepsAt ((double) offset / length) * 25.0));
        // Only a change makes a point, and as last starts at 0, an unbent beginning makes none.
        if (std::exchange (last, value) != value)
            bends.push_back (makePoint (ControllerLane::bend, span.first + offset, value));
    }
    // The points are steps that hold their value, so a bend that stays up is taken back one tick
    // before a following note can begin.
    if (last != 0.0f)
        bends.push_back (makePoint (ControllerLane::bend, span.last - 1, 0.0f));
}

ControlPointList OldRiffControllers::makeModulation()
{
    std::ranges::stable_sort (vibratos, {}, [] (const Vibrato& vibrato) { return vibrato.span.first; });

    ControlPointList points;
    TickRange previous;
    // Spans 0 to 960 and 480 to 1440 give points at 0, 480 and 1439: the second start replaces the
    // first one's end. Of two that begin together, the first in the file keeps its depth.
    for (const auto& [percentage, span] : vibratos)
    {
        const auto start = makePoint (ControllerLane::modulation, span.first, (float) percentage * 127.0f / 100.0f);
        if (span.first >= previous.last)
            points.push_back (start);
        else if (span.first > previous.first)
            points.back() = start;               // it takes over before the other has ended

        points.push_back (makePoint (ControllerLane::modulation, std::max (span.first, span.last - 1), 0.0f));
        previous = span;
    }
    return points;
}

void OldRiffControllers::addToRiff()
{
    const QvRiff::ScopedEdit edit (riff);
    riff.getController (ControllerLane::bend)->insertPoints (bends);
    riff.getController (ControllerLane::modulation)->insertPoints (makeModulation());
    riff.getController (ControllerLane::sustain)->insertPoints (sustains);
}

}
