#pragma once

#include "performance/generators/QvMidiTrack.h"
#include "riff/model/ControlPoint.h"

#include <span>

namespace norx
{

/** The ids of the controller lanes: controller n has lane n + 1. */
struct ControllerLane
{
    static constexpr int velocity = -1, bend = 0, modulation = 2, volume = 8, expression = 12, sustain = 65;
    static constexpr int count = 129;        // without the velocity lane
};

/** "Velocity", "Bend", "1.Mod"; empty for an id that no lane has. */
juce::String getControllerLaneName (int laneId);

/** A lane of points, sorted by tick and joined by steps or curves. Changed only under a QvRiff::ScopedEdit. */
class MidiController
{
public:
    virtual ~MidiController() = default;

    const int laneId, controllerNumber;
    const float minValue, maxValue;

    /** With snap, a bend that is nearly at rest is at rest. */
    virtual int valueToMidi (float value, bool snap) const = 0;
    virtual juce::MidiMessage makeMessage (int value, int channel) const = 0;

    //==== changes
    /** A new point goes after those of its tick, a new run before them; what was in a lane before finds its place. */
    void insertPoint (const ControlPointPtr& point);
    void insertPoints (std::span<const ControlPointPtr> run);

    void removePoint (const ControlPointPtr& point);
    void removePoints (std::span<const ControlPointPtr> unwanted);
    void clearPoints();

    /** After ticks were changed. */
    void sortPoints();

    //==== queries; ranges include both ends
    const ControlPointList& getPoints() const { return points; }
    ControlPointList::const_iterator lowerBound (int tick) const;
    ControlPointList::const_iterator findPoint (const ControlPoint& point) const;
    ControlPointPtr nextPoint (const ControlPoint& point) const;
    ControlPointPtr previousPoint (const ControlPoint& point) const;
    ControlPointList pointsInRange (int first, int last) const;
    ControlPointList pointsInRect (int first, int last, float low, float high) const;

    /** The nearest eighth of the lane's range. */
    float snapValue (float value) const;

    //==== playing
    /** Appends the lane's events: its points, and the changes along its curves about every ten ticks. */
    void renderEvents (QvMidiTrack& track) const;

    /** What must be sent when play begins at a tick; -1 for nothing, as where a point lies on that very tick. */
    int midiValueAt (int tick) const;

protected:
    explicit MidiController (int id);

private:
    friend class QvRiff; // its copies share the points

    ControlPointList::const_iterator upperBound (int tick) const;
    void link (size_t first, size_t end);
    void linkAll() { link (0, points.size()); }
    int getRestingValue() const;
    void renderCurve (const ControlPoint& from, QvMidiTrack& track) const;
    void addEvent (QvMidiTrack& track, int value, int tick) const;

    ControlPointList points;
};

class CCController final : public MidiController
{
public:
    explicit CCController (int id) : MidiController (id) {}

    int valueToMidi (float value, bool) const override { return (int) value; }
    juce::MidiMessage makeMessage (int value, int channel) const override;
};

/** From -100 to 100. */
class BendController final : public MidiController
{
public:
    BendController() : MidiController (ControllerLane::bend) {}

    int valueToMidi (float value, bool snap) const override;
    juce::MidiMessage makeMessage (int value, int channel) const override;
};

constexpr float bendValueFromMidi (int value) { return (float) value / 16383.0f * 200.0f - 100.0f; }

}
