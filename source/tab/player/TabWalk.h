#pragma once

#include "tab/song/QvTabSong.h"

#include <optional>

namespace norx
{

/** A beat of a track; both count from 0. */
struct TabPosition
{
    int measure = 0, beat = 0;
    bool operator== (const TabPosition&) const = default;
};

/** The way through a track, with its repeats and alternate endings. Behind the last bar it begins again. */
struct TabWalk
{
    void advanceBeat (const QvTabTrack&) noexcept;
    void jumpTo (const QvTabTrack&, TabPosition) noexcept;

    /** At the first beat, and not because a repeat led there. */
    bool isAtBeginning() const noexcept { return next == TabPosition() && repeatCount == 0 && alternativeCount == 0; }

    TabPosition next;
    int repeatCount = 0, alternativeCount = 0;

private:
    int findEnding (const QvTabTrack&, int firstEnding) noexcept;
};

/** The beat that begins at a position counted in bars, as a host gives it; none between two beats. */
std::optional<TabPosition> findBeatAt (const QvTabTrack&, double measures) noexcept;

}
