#pragma once

#include "base/engine/Neck.h"
#include "tab/song/QvTabSong.h"

#include <array>

namespace norx
{

/** How this guitar takes up a track's tuning and capo. Its pegs reach from standard tuning two semitones down and none
    up: a string that the tab tunes higher is fretted higher instead. Low E string first. */
struct TabTuning
{
    TabTuning() = default;
    explicit TabTuning (const QvTabTrack&) noexcept;

    std::array<int, numStrings> pegs {};         // 0 to -2, as the tuners' parameters count
    std::array<int, numStrings> openFrets {};    // where the tab's fret 0 lies
};

}
