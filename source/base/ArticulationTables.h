#pragma once

#include <cstddef>

namespace norx
{

/** Names of everything that the guitarist can be asked to play, and the key switches that ask for it. */

struct ArticulationName
{
    const char* name;         // as stored in riffs and state documents
    const char* shortName;    // on a note
    const char* key;          // translated for menus
};

inline constexpr ArticulationName articulationNames[] =
{
    { "Sustain",          "Sus", "__RiffSus" },
    { "Pop",              "Pop", "__RiffPop/PH" },
    { "Natural Harmonic", "NH",  "__RiffNH" },
    { "Palm Mute",        "PM",  "__RiffPM" },
    { "Slide In",         "SI",  "__RiffSI" },
    { "Slide Guitar",     "SG",  "__RiffSG" },
    { "Pinch Harmonic",   "PH",  "__RiffPH" }
};

inline constexpr ArticulationName fxNoiseNames[] =
{
    { "Scratch",            "Scr",  "__RiffFxS1" },
    { "Slap",               "Sla",  "__RiffFxSlap" },
    { "Silent Press",       "M",    "__RiffFxSP" },
    { "Silent Stroke",      "SS",   "__RiffFxSStroke" },
    { "Downstroke Noise 1", "DN1",  "__RiffFxDStroke1" },
    { "Upstroke Noise 1",   "UN1",  "__RiffFxUStroke1" },
    { "Downstroke Noise 2", "DN2",  "__RiffFxDStroke2" },
    { "Upstroke Noise 2",   "UN2",  "__RiffFxUStroke2" },
    { "Raking",             "Rak",  "__RiffFxRaking" },
    { "Pick Scrape",        "ScrP", "__RiffFxScrape" },
    { "FX Slide 1",         "FX1",  "__RiffFxFX1" },
    { "FX Slide 2",         "FX2",  "__RiffFxFX2" }
};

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
};

inline constexpr LegatoName legatoNames[] =
{
    { "No Legato",          "__RiffNoLegato" },
    { "Legato Slide",       "__RiffLegatoSlide" },
    { "Hammer-On/Pull-Off", "__RiffLegatoHP" }
};

inline constexpr LegatoName slideOutName { "SO", "__RiffLegatoSO" };

//==== key switches: translation key of the caption of every key, "" for a key without one
inline constexpr int firstCaptionKey = 23, lastCaptionKey = 107;
inline constexpr int numCaptionKeys = lastCaptionKey - firstCaptionKey + 1;

extern const char* const keySwitchCaptions[numCaptionKeys];          // index = note - firstCaptionKey
extern const char* const strumKeySwitchCaptions[numCaptionKeys];     // while strum mode is on

const char* getKeySwitchCaption (int note, bool strumMode) noexcept; // "" outside the range

/** Whether a sample group holds noises, which don't follow the pitch bend. */
bool isSpecialArticulationId (int id) noexcept;

//==== between a riff's indices and the key switches that play them
inline constexpr int popArticulation = 1;

int articulationAtVelocity (int articulation, int velocity) noexcept;     // what a note of this velocity really plays
int noiseKindToKey (int noiseKind) noexcept;                              // -1: no such noise
inline constexpr int slideOutKey = 27;

}
