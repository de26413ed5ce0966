#pragma once

#include "riff/model/HarmonicStrings.h"
#include "riff/model/RiffContext.h"

#include <optional>

namespace norx
{

/** Where a note is played. The three only make sense together. */
struct NotePlace
{
    int pitchLane = 0, string = -1, fret = -1;

    int getPitch() const { return pitchLane + lowestRiffNote; }
    bool operator== (const NotePlace&) const = default;
};

//==== which string a note takes, when it is new or moves
/** On its usual string, or on the lowest where it has none. A harmonic's fret is its lane. */
NotePlace placeHarmonic (int pitchLane);

/** None when the string doesn't exist or the pitch has no lane. */
std::optional<NotePlace> placeOnFret (const RiffContext& context, int string, int fret);

/** The first string from this one on that can play the pitch, or -1. */
int nearestStringFor (const RiffContext& context, bool upwards, int string, int pitch);

/** On this string, or else on the nearest that can play it. */
std::optional<NotePlace> placeNearString (const RiffContext& context, int string, int pitch);

/** The string for a note that leaves its own by some semitones to arrive at a pitch: about one string for each fourth,
    so that the hand stays where it is. -1 when none fits. */
int fitToString (const RiffContext& context, int string, int pitch, int delta);

/** The same for a list; -1 also for what is no fretted tone note. */
std::vector<int> fitNotesToStrings (const RiffContext& context, const NoteList& notes, int delta);

/** Keeps the pitch where the string has it, else the pitch class. */
NotePlace moveToString (const RiffContext& context, NotePlace from, int string);

}
