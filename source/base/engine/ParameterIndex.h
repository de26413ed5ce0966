#pragma once

#include "base/parameters/ParameterTable.h"

/** The parameters that engine, guitarist and core read by index. */
namespace norx::Param
{

inline constexpr int accentMode = "M-Acc Mode"_param, fretSound = "M-Fret Sound"_param, capo = "M-Capo"_param,
                     pitchBend = "M-Pitch Bend"_param, strumToggle = "S-Strum Toggle"_param,
                     strumTimeMode = "S-Strum T Mode"_param, strumTime = "S-Strum Time"_param,
                     humanizeStrumTime = "S-Hum ST All"_param, chordMode = "S-Chord Mode"_param,
                     sequencerSync = "S-SEQ Sync Tog"_param,
                     tuner = "Str 6 Tuner"_param,                // string 0 (low E) .. 5
    openStringFirst = "Open Str First"_param, holdPedal = "Hold Pedal Tog"_param, playMode = "Play Mode"_param,
                     autoLegato = "Auto Legato"_param, strokeNoise = "Strok Noise Tog"_param,
                     polyBender = "Poly Bender Tog"_param, cyclePlus = "Cycle Plus Tog"_param,
                     capoLogic = "M-Capo Logic Switch"_param, releaseTime = "M-Release Time"_param,
                     detectedRoot = "S-Dt Chord R"_param, detectedType = "S-Dt Chord T"_param,
                     detectedPosition = "S-Dt Chord P"_param, detectedBass = "S-Dt Chord Bass"_param,
                     detectedTreble = "S-Dt Chord Treble"_param, chordIndex = "S-Chord Index"_param,
                     chordPage = "S-Chord Page"_param, patternIndex = "S-Pattern Index"_param,
                     sequencerTempoMode = "S-TempoMode"_param, sequencerPlay = "S-SEQ Play Tog"_param,
                     riffPlay = "R-Play Toggle"_param, tabPlay = "T-Play Toggle"_param,
                     autoOffVelocity = "Auto Off Velocity"_param,
                     openString = "Open String 6"_param;         // string 0 .. 5

}

/** What the keys play, and how the notes on a string join by themselves: the choices of those two parameters. */
namespace norx::PlayMode
{
enum { guitar, keyboard, solo, powerChords, octaves };
}

namespace norx::AutoLegato
{
enum { off, hammerOnPullOff, slide };
}
