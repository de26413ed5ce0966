#pragma once

#include "base/engine/ParameterAccess.h"
#include "base/engine/PerformanceState.h"
#include "ui/guitar/InstrumentBounds.h"
#include "ui/kit/Pictures.h"

namespace norx
{

/** What the neck shows at one moment. The audio thread goes on playing meanwhile, so it is read once and drawn from
    this copy. Strings count from 0, the lowest. */
struct NeckView
{
    static constexpr int numStrings = 6;

    struct Note
    {
        int string, fret, pitch;
        BinaryData::Picture marker;         // noPicture for a noise
        std::int64_t startMs;

        bool looksLike (const Note&) const noexcept;
    };

    struct Hand
    {
        int firstFret = 0, lastFret = 0, capo = 0;
        bool operator== (const Hand&) const = default;
    };

    static NeckView read (const PerformanceState&, const ParameterAccess&);

    bool isSounding (int string) const;

    /** The string of the newest note; -1 if there is none from the last minute. */
    int getLastPlayedString (std::int64_t nowMs) const;

    std::vector<Note> notes;                // by string, then by fret
    Hand hand;
    bool showsHarmonics = false;
};

}
