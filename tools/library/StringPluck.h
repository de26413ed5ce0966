#pragma once
#include "PickupSignal.h"

namespace norx
{

/** Where a note sounds. */
struct StringNote
{
    StringNote (int stringIndex, int midiNote)
        : string (stringIndex), fret (midiNote - guitar::openNotes[stringIndex]), pitch (midiNote),
          length (scaleLength * std::exp2 (-fret / 12.0))
    {
    }

    int string, fret, pitch;
    double length;               // mm
};

/** How a string is struck. */
struct Stroke
{
    double strength;             // 1 = as hard as it gets
    double fromBridge;           // mm
    double brightness;           // Hz at which the edge of pick or finger rounds off the string's shape
    double bite;                 // Hz above which the knock of the stroke outweighs its pull
    double pullTime;             // seconds from touching the string to letting go
    double noise;                // of the pick on the string
};

/** The side of the hand, which rests on the string at the bridge. */
struct Palm
{
    double reach;                // mm of string that it covers
    double grip;                 // 1/s: what it takes from a partial that moves freely under it
    double perKilohertz;         // and its flesh from what moves fast
};

using StringModes = std::vector<StringMode>;

/** Draws what makes a place on a guitar's neck unlike its neighbours, always the same. */
juce::Random characterOf (const StringNote& note, juce::int64 guitarSeed);

/** The vibration that a stroke leaves behind. The guitar's seed gives each place on the neck its character, the
    generator makes every stroke a little different. */
StringModes pluckString (const StringNote& note, const Stroke& stroke, juce::int64 guitarSeed, juce::Random& random);

/** Makes a vibration die within some seconds (to a thousandth), the more quickly the higher it is. */
void damp (StringModes& modes, double seconds, double perKilohertz = 0);

/** Mutes a vibration with the palm: next to the bridge the lowest partials hardly move, and ring on. */
void rest (StringModes& modes, double length, const Palm& palm);

/** A touch in a node of the string: every n-th partial rests there and rings on, the others die. */
void touchNode (StringModes& modes, int n, double dieAfter);

/** Takes out what stiffness and neck have done to the pitch: harmonics are heard one by one. */
void tuneExactly (StringModes& modes, double fundamental);

/** A value around 1. */
inline double spread (juce::Random& random, double range) { return 1.0 + range * (2.0 * random.nextDouble() - 1.0); }

/** A finger on its way over the frets: the pitch rests on each of them for a moment. */
inline double overFrets (double semitones)
{
    const auto fret = std::floor (semitones);
    return fret + smoothStep ((semitones - fret - 0.25) * 2.0);
}

}
