#include "ui/performance/tab/SheetGeometry.h"

#include <algorithm>

namespace norx
{

/** The bar in which x lies; the first or the last beyond the ends. */
static int findMeasureAt (const QvTabTrack& track, int x)
{
    const auto after = std::ranges::upper_bound (track.measures, x, {}, &QvTabMeasure::layoutX);
    return std::max (0, (int) (after - track.measures.begin()) - 1);
}

juce::Range<int> findMeasuresInSight (const QvTabTrack& track, juce::Range<int> xRange)
{
    // Texts run on to the right of their bar; ties and slurs belong to the bar in which they end.
    constexpr int longestText = 210, overhang = 40;

    return { findMeasureAt (track, xRange.getStart() - longestText),
             std::min (findMeasureAt (track, xRange.getEnd() + overhang) + 2, (int) track.measures.size()) };
}

std::optional<TabPosition> findBeatNear (const QvTabTrack& track, int x)
{
    // Beats keep more than seven pixels from the bar lines.
    const auto measure = findMeasureAt (track, x);
    const auto beats = track.measures[(size_t) measure].playedBeats();

    for (size_t beat = 0; beat < beats.size(); ++beat)
        if (std::abs (beats[beat].layoutX - x) <= 7)
            return TabPosition { measure, (int) beat };

    return {};
}

/** The origin that a note names may be one of another string, or the song's first beat: the string itself tells. */
int findTieStartX (const QvTabTrack& track, TabPosition end, int string)
{
    for (auto measure = end.measure; measure >= std::max (0, end.measure - 1); --measure)
    {
        const auto beats = track.measures[(size_t) measure].playedBeats();

        for (auto beat = measure == end.measure ? (size_t) end.beat : beats.size(); beat-- > 0;)
            if (std::ranges::count (beats[beat].notes(), string, &QvTabNote::string) > 0)
                return beats[beat].layoutX;
    }

    return track.measures[(size_t) end.measure].layoutX;
}

int getViewXFollowing (int cursorX, juce::Range<int> view, int sheetWidth) noexcept
{
    constexpr int margin = 40;
    const auto half = view.getLength() / 2;

    if (view.getEnd() - cursorX < margin)
        return cursorX - (sheetWidth - cursorX < half + margin ? margin : half);

    if (cursorX - view.getStart() >= margin)
        return view.getStart();

    return cursorX < half + margin ? 0 : cursorX - half;
}

}
