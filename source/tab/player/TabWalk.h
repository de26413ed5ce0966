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

/** A beat on the way through a track, and when it begins: in quarter notes from the track's beginning. */
struct TabEntry
{
    TabWalk walk;
    double time = 0.0;
};

/** The beat that is the next to begin when a track has been played for a time: with its repeats, and with bars that last
    as long as their beats. None when the track is over by then and isn't looped. */
std::optional<TabEntry> findBeatFrom (const QvTabTrack&, double time, bool isLooped) noexcept;

}
