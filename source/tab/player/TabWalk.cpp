#include "tab/player/TabWalk.h"

#include <algorithm>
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

std::optional<TabEntry> findBeatFrom (const QvTabTrack& track, double time, bool isLooped) noexcept
{
    constexpr int mostBeats = 1 << 17;                       // a file may ask for repeats that nobody lives to hear
    constexpr double rounding = 1.0 / 480.0;                 // the host's, of its place in beats

    TabEntry entry;
    for (int count = 0; entry.time < time - rounding; ++count)
    {
        if (count == mostBeats)
            return {};

        const auto& [measure, beat] = entry.walk.next;
        entry.time += tabBeatLengthInQuarters (track.measures[(size_t) measure].beats[(size_t) beat]);
        entry.walk.advanceBeat (track);
        if (! entry.walk.isAtBeginning())
            continue;
        if (! isLooped || entry.time <= 0.0)
            return {};
        entry.time *= std::max (1.0, std::floor ((time - rounding) / entry.time));       // whole rounds
    }
    return entry;
}

}
