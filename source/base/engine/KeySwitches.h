#pragma once

#include "base/engine/Neck.h"

#include <array>

namespace norx
{

/** Struck hard, a switch goes on; struck softly, off. */
constexpr bool isHard (int velocity) { return velocity >= 64; }

/** The keys beside the guitar's notes: they tell the guitarist how to play what follows, or make a noise. */
namespace KeySwitch
{
//==== how the next notes are played
inline constexpr int pinchHarmonic = 23, sustain = 24, naturalHarmonic = 25, palmMute = 26, slideInOut = 27,
                     legatoSlide = 28, hammerPull = 29, slideGuitar = 30;

constexpr bool choosesArticulation (int key) { return pinchHarmonic <= key && key <= slideGuitar; }

//==== and where: on which string, and at which fret the hand is
inline constexpr int firstString = 31, lastString = firstString + numStrings - 1;
inline constexpr int capoForce = 37, firstCapoPosition = 40;       // the next key from there on sets the fret

constexpr int ofString (int string) { return firstString + string; }
constexpr bool choosesString (int key) { return firstString <= key && key <= lastString; }

//==== noises
inline constexpr int scratch = 89, slap = 90, silentPress = 91, silentStroke = 92, downstrokeNoise1 = 93,
                     upstrokeNoise1 = 94, downstrokeNoise2 = 95, upstrokeNoise2 = 96, raking = 100, pickScrape = 101,
                     slide1 = 102, slide2 = 103;

/** The pick goes down and up in turn, with two recordings of each. */
constexpr int ofStrokeNoise (int stroke) { return downstrokeNoise1 + stroke % 4; }

//==== how the guitarist behaves
inline constexpr int strumMode = 97, polyRepeater = 98, autoLegato = 99, openStringFirst = 104, capoLogic = 107;
}

/** The keys of strum mode, which take the place of the guitar's notes: they choose a chord and strike it. */
namespace StrumKey
{
inline constexpr int firstChord = 36, lastChord = 59;
inline constexpr int firstTopNote = 48;      // in detect mode, single keys below it change the bass

constexpr bool choosesChord (int key) { return firstChord <= key && key <= lastChord; }

inline constexpr int downFromBass = 72, downOnTreble = 74, up = 76;
inline constexpr int mutedDownFromBass = 79, mutedDownOnTreble = 81, mutedUp = 83;
inline constexpr int mute = 77, silentMute = 78;     // stop the strings, with a stroke or a silent one

// With a deduced type, g++ for Windows would put them into another section in some files, and not link them.
inline constexpr std::array<int, 8> strokes { downFromBass,      downOnTreble,      up,     mute, silentMute,
                                              mutedDownFromBass, mutedDownOnTreble, mutedUp };

inline constexpr std::array<int, 6> strings { 62, 64, 65, 67, 69, 71 }; // one string of the chord, low E first
inline constexpr std::array<int, 8> patterns { 60, 61, 63, 66, 68, 70, 73, 75 }; // of the strum sequencer

inline constexpr int strumTime = 85, chordMode = 86;
}

/** The controller with which riffs and previews tell the guitarist that the notes from here on are strummed: their
    strings are muted as strum mode does it. See MuteMode. */
namespace StrumMark
{
inline constexpr int controller = 118;
inline constexpr int end = 0, begin = 100, beginWithReleaseNoise = 60,
                     stopStrings = 10; // which the last strum has struck
}

/** With the value 127 this controller starts every note's recordings anew, from the first. */
inline constexpr int cycleResetController = 119;

}
