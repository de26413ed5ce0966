#include "tab/player/TabWalk.h"

#include <cmath>

namespace norx
{

static const QvTabMeasureHeader& headerOf (const QvTabTrack& track, int measure) noexcept
{
    return track.measures[(size_t) measure].header;
}

void TabWalk::advanceBeat (const QvTabTrack& track) noexcept
{
    auto& [measure, beat] = next;
    if (++beat < track.measures[(size_t) measure].numPlayedBeats)
        return;

    beat = 0;
    const auto& left = headerOf (track, measure);
    if (repeatCount < left.repeatClose)
    {
        while (measure > 0 && ! headerOf (track, measure).repeatOpen)
            --measure;
        ++repeatCount;
        return;
    }

    const auto numMeasures = (int) track.measures.size();
    if (++measure < numMeasures)
    {
        const auto endings = headerOf (track, measure).repeatAlternative;
        const bool endingGoesOn = endings == left.repeatAlternative && left.repeatClose <= 0;
        if (endings != 0 && ! endingGoesOn)
            measure = findEnding (track, measure);
    }
    jumpTo (track, { measure < numMeasures ? measure : 0, 0 });
}

/** The ending for this pass, or what follows the repeat when it has none. */
int TabWalk::findEnding (const QvTabTrack& track, int firstEnding) noexcept
{
    const auto thisPass = 1u << (alternativeCount % 32);
    auto measure = firstEnding;
    for (; measure < (int) track.measures.size(); ++measure)
    {
        if (((unsigned) headerOf (track, measure).repeatAlternative & thisPass) != 0)
        {
            ++alternativeCount;
            break;
        }
        if (measure > firstEnding && headerOf (track, measure - 1).repeatClose > 0)
            break;
    }
    return measure;
}

void TabWalk::jumpTo (const QvTabTrack& track, TabPosition position) noexcept
{
    next = position;
    if (position == TabPosition() || headerOf (track, position.measure).repeatOpen)
        repeatCount = alternativeCount = 0;
}

std::optional<TabPosition> findBeatAt (const QvTabTrack& track, double measures) noexcept
{
    constexpr double tolerance = 0.005;
    if (! (measures >= -tolerance && measures + tolerance < (double) track.measures.size()))
        return {};

    const auto index = (int) (measures + tolerance);
    const auto& measure = track.measures[(size_t) index];
    const auto quartersInBar = measure.header.lengthInTicks() / (double) tabTicksPerQuarter;

    auto start = (double) index;
    for (int beat = 0; beat < measure.numPlayedBeats; ++beat)
    {
        if (std::abs (start - measures) <= tolerance)
            return TabPosition { index, beat };
        start += tabBeatLengthInQuarters (measure.beats[(size_t) beat]) / quartersInBar;
    }
    return {};
}

}
