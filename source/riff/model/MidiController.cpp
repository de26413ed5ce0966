/*
 * Keeps the points of a controller lane sorted by tick and rank, and turns them into MIDI events.
 * Every insertion, removal or sort also renews the previous and next links, because the curves
 * read the neighbour through them. For playing, renderEvents() writes the whole lane into a track,
 * while midiValueAt() gives the single value needed when play starts in the middle. The subclasses
 * only decide how a value becomes a number and a message.
 */
#include "riff/model/MidiController.h"

#include "base/SharedTables.h"

#include <unordered_set>

namespace norx
{

static constexpr int restingExpression = 85;

juce::String getControllerLaneName (int laneId)
{
    return laneId == ControllerLane::velocity ? "Velocity" : midiControllerNames()[laneId];
}

// The controller number is the lane id less one, so the modulation lane 2 sends controller 1. Bend
// and velocity get negative numbers, which their makeMessage() doesn't use.
MidiController::MidiController (int id)
    : laneId (id), controllerNumber (id - 1), minValue (id == ControllerLane::bend ? -100.0f : 0.0f),
      maxValue (id == ControllerLane::bend ? 100.0f : 127.0f)
{
}

//==== changes
static bool isEarlier (const ControlPointPtr& a, const ControlPointPtr& b)
{
    // The rank decides between points of one tick, so their order doesn't hang on std::sort, which
    // is not stable.
    return std::tie (a->tick, a->rank) < std::tie (b->tick, b->rank);
}

static void unlink (ControlPoint& point) { point.previous = point.next = nullptr; }

/** Links the points of a range of places, and the one before it. */
void MidiController::link (size_t first, size_t end)
{
    for (size_t i = first > 0 ? first - 1 : 0; i < std::min (end, points.size()); ++i)
    {
        points[i]->previous = i > 0 ? points[i - 1].get() : nullptr;
        points[i]->next = i + 1 < points.size() ? points[i + 1].get() : nullptr;
    }
}

void MidiController::insertPoint (const ControlPointPtr& point)
{
    if (point->rank == 0)
        point->rank = takeRankAfterAll();

    const auto place = std::ranges::upper_bound (points, point, isEarlier) - points.begin();
    points.insert (points.begin() + place, point);
    // The newcomer and both its neighbours need new links; link() itself steps back to the one
    // before.
    link (place, place + 2);
}

void MidiController::insertPoints (std::span<const ControlPointPtr> run)
{
    // Without this, newcomers would be the end of the list and be dereferenced below.
    if (run.empty())
        return;

    rankBeforeAll (run);
    const auto newcomers = points.insert (points.end(), run.begin(), run.end());
    std::sort (newcomers, points.end(), isEarlier);

    // Points that are not later than the first newcomer stay where they are, so the merge and the
    // relinking can begin after them.
    const auto firstMoved = std::upper_bound (points.begin(), newcomers, *newcomers, isEarlier);
    std::inplace_merge (firstMoved, newcomers, points.end(), isEarlier);
    link (firstMoved - points.begin(), points.size());
}

void MidiController::removePoint (const ControlPointPtr& point)
{
    if (const auto found = findPoint (*point); found != points.end())
    {
        const auto place = found - points.begin();
        // Unlinked before the erase: the reference may lead into this very list, where another
        // point would then have moved into its place.
        unlink (*point);
        points.erase (found);
        link (place, place + 1);
    }
}

void MidiController::removePoints (std::span<const ControlPointPtr> unwanted)
{
    const std::unordered_set<ControlPointPtr> gone (unwanted.begin(), unwanted.end());

    // All links are dropped first, so that the removed points don't keep pointers to neighbours;
    // linkAll() then joins those that remain.
    for (auto& point : points)
        unlink (*point);

    std::erase_if (points, [&] (const auto& point) { return gone.contains (point); });
    linkAll();
}

void MidiController::clearPoints()
{
    points.clear();                      // the links stay for a copy of the riff that shares the points
}

void MidiController::sortPoints()
{
    std::ranges::sort (points, isEarlier);
    linkAll();
}

//==== queries
ControlPointList::const_iterator MidiController::lowerBound (int tick) const
{
    return std::ranges::lower_bound (points, tick, {}, &ControlPoint::tick);
}

ControlPointList::const_iterator MidiController::upperBound (int tick) const
{
    return std::ranges::upper_bound (points, tick, {}, &ControlPoint::tick);
}

ControlPointList::const_iterator MidiController::findPoint (const ControlPoint& point) const
{
    // Finds the point by address among those of its tick. After a tick was changed the search may
    // miss it until sortPoints() has run.
    for (auto place = lowerBound (point.tick); place != points.end() && (*place)->tick == point.tick; ++place)
        if (place->get() == &point)
            return place;
    return points.end();
}

ControlPointPtr MidiController::nextPoint (const ControlPoint& point) const
{
    const auto place = findPoint (point);
    // The distance is 0 for a point that wasn't found and 1 for the last one; neither has a next.
    return points.end() - place > 1 ? place[1] : nullptr;
}

ControlPointPtr MidiController::previousPoint (const ControlPoint& point) const
{
    const auto place = findPoint (point);
    return place != points.end() && place != points.begin() ? place[-1] : nullptr;
}

ControlPointList MidiController::pointsInRange (int first, int last) const
{
    // A reversed range would give iterators in the wrong order, so it counts as empty.
    return first <= last ? ControlPointList (lowerBound (first), upperBound (last)) : ControlPointList();
}

ControlPointList MidiController::pointsInRect (int first, int last, float low, float high) const
{
    auto found = pointsInRange (first, last);
    std::erase_if (found, [=] (const auto& point) { return point->value < low || point->value > high; });
    return found;
}

float MidiController::snapValue (float value) const
{
    // For bend a step is 25, so 40 snaps to 50 and 30 to 25.
    const float step = (maxValue - minValue) / 8.0f;
    return minValue + std::round ((std::clamp (value, minValue, maxValue) - minValue) / step) * step;
}

//==== playing
void MidiController::addEvent (QvMidiTrack& track, int value, int tick) const
{
    track.addEvent (makeMessage (value, 1).withTimeStamp (tick));
}

/** Before its first point a lane has no say, but what is played with the hand begins at rest; -1 for the others. */
int MidiController::getRestingValue() const
{
    switch (laneId)
    {
        case ControllerLane::bend:
        case ControllerLane::modulation:
        case ControllerLane::sustain: return valueToMidi (0.0f, true);
        case ControllerLane::expression: return restingExpression;
        default: return -1;
    }
}

void MidiController::renderEvents (QvMidiTrack& track) const
{
    // A pedal that no riff uses stays the player's own.
    const bool beginsAtRest = points.empty() ? laneId != ControllerLane::sustain : points.front()->tick != 0;
    // A lane whose first point lies on tick 0 sets its own start, and a resting event there would
    // only double it.
    if (const int value = getRestingValue(); beginsAtRest && value >= 0)
        addEvent (track, value, 0);

    for (const auto& point : points)
    {
        addEvent (track, valueToMidi (point->value, true), point->tick);

        if (point->next != nullptr && point->curveType == ControlPoint::curve
            && std::round (point->value) != std::round (point->next->value))
            renderCurve (*point, track);
    }
}

void MidiController::renderCurve (const ControlPoint& from, QvMidiTrack& track) const
{
    // Far beyond any real curve; with more, a step would be lost in the rounding of x and the walk never end.
    constexpr float mostSteps = 65536.0f;

    // About one step for every ten ticks: 480 ticks give 47. Up to 20 ticks give one step at most,
    // and the two points suffice.
    const float steps = std::min ((float) (from.next->tick - from.tick) / 10.0f - 1.0f, mostSteps);
    if (steps <= 1.0f)
        return;

    int last = valueToMidi (from.value, true), tick = from.tick;

    for (float step = 1.0f / steps, x = step; x < 1.0f; x += step)
    {
        const auto place = from.curveAt (x);
        // No snap along the way, or a bend passing through zero would stick at the centre for a
        // moment.
        const int value = valueToMidi (place.value, false);
        tick = std::clamp (place.tick, tick, from.next->tick);       // rounding must not put events out of order

        // Only changes are sent; neighbouring steps often give the same number.
        if (std::exchange (last, value) != value)
            addEvent (track, value, tick);
    }
}

int MidiController::midiValueAt (int tick) const
{
    const auto after = lowerBound (tick);

    if (after == points.end())
        return points.empty() ? -1 : valueToMidi (points.back()->value, true);
    // The point's own event is sent on this tick anyway.
    if ((*after)->tick == tick)
        return -1;
    if (after == points.begin())
        return getRestingValue();

    const auto &from = *after[-1], &to = **after;
    if (from.curveType != ControlPoint::curve)
        return from.curveType == ControlPoint::step ? valueToMidi (from.value, true) : -1;

    // The tick lies strictly between the two points here, since a point on it has returned above,
    // so the divisor can't be zero.
    const float t = (float) (tick - from.tick) / (float) (to.tick - from.tick), u = 1.0f - t;
    const float handle = from.handleFor (to.getPosition()).value;
    const float value = ((t * t * u + u * u * t) * 3.0f * handle + u * u * u * from.value) + t * t * t * to.value;
    return valueToMidi (value, true);
}

//==== the two kinds of lane
static int channelBits (int channel) { return std::clamp (channel - 1, 0, 15); }

juce::MidiMessage CCController::makeMessage (int value, int channel) const
{
    return { 0xb0 + channelBits (channel), controllerNumber & 127, value & 127 };
}

int BendController::valueToMidi (float value, bool snap) const
{
    // A value of 0.4 snaps to the centre 8192; 50 gives 12287, and 100 reaches the top at 16383.
    return snap && std::round (value) == 0.0f ? 8192 : (int) std::clamp (value * 81.91f + 8192.0f, 0.0f, 16383.0f);
}

juce::MidiMessage BendController::makeMessage (int value, int channel) const
{
    // The low seven bits go first, then the high seven: 8192 is sent as 0 and 64.
    return { 0xe0 + channelBits (channel), value & 127, (value >> 7) & 127 };
}

}
