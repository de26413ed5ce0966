/*
 * Looks up the caption of a key switch by its note, in one of two tables chosen by strum mode, and
 * turns a noise's index into the key that plays it. The tables are indexed by position alone, so
 * an entry added or dropped shifts the captions after it. The strings are literals, so callers
 * neither own nor free them.
 */
#include "base/ArticulationTables.h"

#include <iterator>

namespace norx
{

// Both lists begin at note 23. The first row holds the articulation keys.

// clang-format off
const char* const keySwitchCaptions[numCaptionKeys] =
{
    /*  23 */ "PHC", "SusC", "NHC", "PMC", "SIOC", "LSC", "HPC", "SGC",
    /*  31 */ "StringForce6C", "StringForce5C", "StringForce4C", "StringForce3C", "StringForce2C", "StringForce1C",
    /*  37 */ "CapoForceC_NORX",
    /*  38 */ "", "", "", "", "", "", "", "", "", "",
    /*  48 */ "", "", "", "", "", "", "", "", "", "",
    /*  58 */ "", "", "", "", "", "", "", "", "", "",
    /*  68 */ "", "", "", "", "", "", "", "", "", "",
    /*  78 */ "", "", "", "", "", "", "", "", "", "", "",
    /*  89 */ "ScratchC", "SlapC", "SilentPressC", "SilentStrokeC",
    /*  93 */ "DownstrokeNoise1C", "UpstrokeNoise1C", "DownstrokeNoise2C", "UpstrokeNoise2C",
    /*  97 */ "StrumModeToggleC", "PolyRepeater1C", "AutoLegatoModeSwitchC", "RakingC",
    /* 101 */ "PickScrapeC", "FXSlide1C", "FXSlide2C", "OpenStringFirstC",
    /* 105 */ "", "", "CapoLogicModeC"
};

// Notes 23 to 30 and 89 to 107 have the same captions as in the list above, so a change there
// belongs in both. Keys without a caption need an explicit "": it keeps the later entries in
// place, and a list that ended early would be filled up with null pointers.
const char* const strumKeySwitchCaptions[numCaptionKeys] =
{
    /*  23 */ "PHC", "SusC", "NHC", "PMC", "SIOC", "LSC", "HPC", "SGC",
    /*  31 */ "", "", "", "", "",
    /*  36 */ "StrumChord1", "StrumChord2", "StrumChord3", "StrumChord4", "StrumChord5", "StrumChord6",
    /*  42 */ "StrumChord7", "StrumChord8", "StrumChord9", "StrumChord10", "StrumChord11", "StrumChord12",
    /*  48 */ "StrumChord13", "StrumChord14", "StrumChord15", "StrumChord16", "StrumChord17", "StrumChord18",
    /*  54 */ "StrumChord19", "StrumChord20", "StrumChord21", "StrumChord22", "StrumChord23", "StrumChord24",
    /*  60 */ "StrumPlaySEQ1", "StrumPlaySEQ2", "ArpStr6", "StrumPlaySEQ3", "ArpStr5", "ArpStr4",
    /*  66 */ "StrumPlaySEQ4", "ArpStr3", "StrumPlaySEQ5", "ArpStr2", "StrumPlaySEQ6", "ArpStr1",
    /*  72 */ "StrumDSBassOpen", "StrumPlaySEQ7", "StrumDSTrebleOpen", "StrumPlaySEQ8", "StrumUSOpen",
    /*  77 */ "StrumMute1", "StrumMute2", "StrumDSBassMute", "", "StrumDSTrebleMute", "", "StrumUSMute", "",
    /*  85 */ "StrumTimeC", "ChordModeC", "", "",
    /*  89 */ "ScratchC", "SlapC", "SilentPressC", "SilentStrokeC",
    /*  93 */ "DownstrokeNoise1C", "UpstrokeNoise1C", "DownstrokeNoise2C", "UpstrokeNoise2C",
    /*  97 */ "StrumModeToggleC", "PolyRepeater1C", "AutoLegatoModeSwitchC", "RakingC",
    /* 101 */ "PickScrapeC", "FXSlide1C", "FXSlide2C", "OpenStringFirstC",
    /* 105 */ "", "", "CapoLogicModeC"
};
// clang-format on

const char* getKeySwitchCaption (int note, bool strumMode) noexcept
{
    // Both ends are valid notes. The test must precede the lookup, as a note of 22 would give
    // index -1.
    if (note < firstCaptionKey || note > lastCaptionKey)
        return "";

    // Note 36 gives index 13: "StrumChord1" in strum mode, "StringForce1C" otherwise.
    return (strumMode ? strumKeySwitchCaptions : keySwitchCaptions)[note - firstCaptionKey];
}

//==== conversions
int noiseKindToKey (int noiseKind) noexcept
{
    // The index is the position in fxNoiseNames, so reordering that table changes what a stored
    // index plays. Its twelve entries allow 0 to 11; 1 gives the slap key, while 12 and negative
    // values give -1. The cast keeps the comparison between signed numbers.
    return noiseKind >= 0 && noiseKind < (int) std::size (fxNoiseNames) ? fxNoiseNames[noiseKind].keySwitch : -1;
}

}
