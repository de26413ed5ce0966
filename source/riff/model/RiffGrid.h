#pragma once

#include "riff/model/TickRange.h"

#include <juce_core/juce_core.h>

#include <optional>
#include <span>
#include <vector>

namespace norx
{

inline constexpr int maxRiffMeasures = 256;

struct TimeSignature
{
    int numerator = 4, denominator = 4;

    int getTicksPerBeat() const { return ticksPerWholeNote / denominator; }
    int getTicksPerBar() const { return getTicksPerBeat() * numerator; }
    juce::String toText() const;                         // "7/8"

    bool operator== (const TimeSignature&) const = default;
};

TimeSignature parseTimeSignatureText (const juce::String& text);

/** 1 to 255 beats of a half note or less, a power of two and at least one tick long. */
bool isValidTimeSignature (int numerator, int denominator);

struct GridValue
{
    int ticks = 120;
    bool triplet = false;
};

/** A row of gridValues; the nearest row for an index outside the table. */
GridValue parseQuantize (int index);

/** A place as musicians count it. Stored from 0; bar, beat and division (a sixteenth) are shown from 1. */
struct NotePosition
{
    enum Component { barComponent, beatComponent, divisionComponent, tickComponent };

    int bar = 0, beat = 0, division = 0, tick = 0;

    void add (int component, int delta);
    int getValue (int component) const;
    int getShownValue (int component) const;
    juce::String toText() const;                         // "4.2.3.119"

    bool operator== (const NotePosition&) const = default;
};

/** Bars, beats and grid lines: the arithmetic of one time signature and one grid. */
struct RiffGrid
{
    TimeSignature signature;
    GridValue step;

    int floorToGrid (int tick) const { return tick - tick % step.ticks; }
    int ceilToGrid (int tick) const;

    /** The nearest grid line or, where there are groove points, the nearest of these. */
    int quantizeTick (int tick, std::span<const int> groovePoints = {}) const;

    /** The grid lines within one beat, every second one late by the swing. None when a beat holds fewer than two. */
    std::vector<int> makeGroovePoints (float swingPercent) const;

    int positionToTick (NotePosition position) const;
    NotePosition tickToPosition (int tick) const;

    /** The tick of a text such as "1.1.1.0", if it lies within the longest riff. */
    std::optional<int> parsePosition (const juce::String& text) const;
    bool isTickInRange (juce::int64 tick) const;
};

}
