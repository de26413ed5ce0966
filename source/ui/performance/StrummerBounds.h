#pragma once

#include "ui/kit/Bounds.h"

/** The strummer page, 1280 x 310: strum settings, chords, sequencer. */
namespace norx::StrummerBounds
{

inline constexpr Bounds strumMode { 57, 277, 26, 26 }, strumTimeMode { 117, 75, 26, 26 },
    releaseMode { 213, 75, 26, 26 },

    chordMap { 327, 18, 303, 78 }, chordMapScrollBar { 327, 102, 303, 5 }, detectPanel { 327, 117, 303, 127 },
    detectedRoot { 332, 157, 56, 65 }, detectedType { 391, 157, 56, 65 }, detectedBass { 450, 157, 56, 65 },
    detectedTreble { 509, 157, 56, 65 }, detectedPosition { 568, 157, 56, 65 }, chordMode { 327, 277, 26, 26 },
    transpose { 428, 277, 60, 26 }, chordLoad { 498, 277, 26, 26 }, chordSave { 534, 277, 26, 26 },
    chordPage { 570, 277, 60, 26 },

    grid { 668, 29, 288, 224 }, exportPattern { 650, 277, 26, 26 }, loadPattern { 686, 277, 26, 26 },
    savePattern { 722, 277, 26, 26 }, previousPattern { 758, 277, 26, 26 }, play { 794, 277, 26, 26 },
    nextPattern { 830, 277, 26, 26 }, sync { 866, 277, 26, 26 }, toRiff { 902, 277, 26, 26 },
    tempoIcon { 973, 277, 26, 26 }, tempo { 1000, 277, 60, 26 }, newPattern { 1070, 277, 26, 26 },
    copyPattern { 1106, 277, 26, 26 }, insertIcon { 1142, 277, 26, 26 }, defaultVelocity { 1169, 277, 60, 26 },

    sequenceNumber { 979, 32, 130, 26 }, velocity { 979, 53, 130, 26 }, patternName { 979, 86, 130, 26 },
    patternInfo { 979, 105, 130, 26 },

    swingValue { 981, 224, 50, 18 }, quantizeBox { 1077, 224, 50, 18 }, timeSignatureBox { 1173, 224, 50, 18 },

    strumCaptions { 53, 38, 250, 124 }, patternCaptions { 972, 147, 258, 15 }, chordCaptions { 337, 130, 278, 15 };

/** Strum time, release, stroke volume; below them the humanisation of time (all, each string) and velocity. */
constexpr Bounds strumKnob (int i) { return { 55 + 96 * (i % 3), i < 3 ? 62 : 171, 54, 58 }; }
constexpr Bounds strumValue (int i) { return { 57 + 96 * (i % 3), i < 3 ? 115 : 224, 50, 18 }; }

/** Swing, quantize, time signature. */
constexpr Bounds patternKnob (int i) { return { 979 + 96 * i, 171, 54, 58 }; }

constexpr Bounds lane (int i) { return { 650, 29 + 16 * i, 15, 15 }; }
constexpr Bounds patternSlot (int i) { return { 31 * (36 + i % 4), 51 + 36 * (i / 4), 26, 26 }; }

/** The 24 chord slots; both pages of twelve share their places. */
constexpr Bounds chordSelect (int i) { return { 327 + 154 * (i % 2), 117 + 23 * (i % 12 / 2), 20, 20 }; }
constexpr Bounds chordRoot (int i) { return { chordSelect (i).x + 23, chordSelect (i).y, 40, 20 }; }
constexpr Bounds chordType (int i) { return { chordSelect (i).x + 66, chordSelect (i).y, 40, 20 }; }
constexpr Bounds chordPosition (int i) { return { chordSelect (i).x + 109, chordSelect (i).y, 40, 20 }; }

}
