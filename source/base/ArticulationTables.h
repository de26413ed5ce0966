#pragma once

#include "base/engine/KeySwitches.h"

#include <cstddef>

namespace norx
{

/** Names of everything that the guitarist can be asked to play, and the key switches that ask for it. */

struct ArticulationName
{
    const char* name;         // as stored in riffs and state documents
    const char* shortName;    // on a note
    const char* key;          // translated for menus
    int keySwitch;            // that plays it
};

// clang-format off
inline constexpr ArticulationName articulationNames[] =
{
    { "Sustain",          "Sus", "__RiffSus",    KeySwitch::sustain },
    { "Pop",              "Pop", "__RiffPop/PH", KeySwitch::sustain },          // at full velocity
    { "Natural Harmonic", "NH",  "__RiffNH",     KeySwitch::naturalHarmonic },
    { "Palm Mute",        "PM",  "__RiffPM",     KeySwitch::palmMute },
    { "Slide In",         "SI",  "__RiffSI",     KeySwitch::slideInOut },
    { "Slide Guitar",     "SG",  "__RiffSG",     KeySwitch::slideGuitar },
    { "Pinch Harmonic",   "PH",  "__RiffPH",     KeySwitch::pinchHarmonic }
};

inline constexpr ArticulationName fxNoiseNames[] =
{
    { "Scratch",            "Scr",  "__RiffFxS1",       KeySwitch::scratch },
    { "Slap",               "Sla",  "__RiffFxSlap",     KeySwitch::slap },
    { "Silent Press",       "M",    "__RiffFxSP",       KeySwitch::silentPress },
    { "Silent Stroke",      "SS",   "__RiffFxSStroke",  KeySwitch::silentStroke },
    { "Downstroke Noise 1", "DN1",  "__RiffFxDStroke1", KeySwitch::downstrokeNoise1 },
    { "Upstroke Noise 1",   "UN1",  "__RiffFxUStroke1", KeySwitch::upstrokeNoise1 },
    { "Downstroke Noise 2", "DN2",  "__RiffFxDStroke2", KeySwitch::downstrokeNoise2 },
    { "Upstroke Noise 2",   "UN2",  "__RiffFxUStroke2", KeySwitch::upstrokeNoise2 },
    { "Raking",             "Rak",  "__RiffFxRaking",   KeySwitch::raking },
    { "Pick Scrape",        "ScrP", "__RiffFxScrape",   KeySwitch::pickScrape },
    { "FX Slide 1",         "FX1",  "__RiffFxFX1",      KeySwitch::slide1 },
    { "FX Slide 2",         "FX2",  "__RiffFxFX2",      KeySwitch::slide2 }
};
// clang-format on

struct MetronomeSound
{
    const char* name;
    const char* key;
    int noiseKind;
};

inline constexpr MetronomeSound metronomeSounds[] = { { "Slap", "__RiffFxSlap", 1 } };

struct LegatoName
{
    const char* name;
    const char* key;
    int keySwitch;            // 0: none
};

// clang-format off
inline constexpr LegatoName legatoNames[] =
{
    { "No Legato",          "__RiffNoLegato",    0 },
    { "Legato Slide",       "__RiffLegatoSlide", KeySwitch::legatoSlide },
    { "Hammer-On/Pull-Off", "__RiffLegatoHP",    KeySwitch::hammerPull }
};
// clang-format on

inline constexpr LegatoName slideOutName { "SO", "__RiffLegatoSO", KeySwitch::slideInOut };

//==== key switches: translation key of the caption of every key, "" for a key without one
inline constexpr int firstCaptionKey = 23, lastCaptionKey = 107;
inline constexpr int numCaptionKeys = lastCaptionKey - firstCaptionKey + 1;

extern const char* const keySwitchCaptions[numCaptionKeys];          // index = note - firstCaptionKey
extern const char* const strumKeySwitchCaptions[numCaptionKeys];     // while strum mode is on

const char* getKeySwitchCaption (int note, bool strumMode) noexcept; // "" outside the range

//==== between a riff's indices and the key switches that play them
int noiseKindToKey (int noiseKind) noexcept;                         // -1: no such noise

}
