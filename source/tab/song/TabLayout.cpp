#include "tab/song/TabLayout.h"

#include <algorithm>

namespace norx
{

namespace
{
int ticksOf (const QvTabMeasure& measure, int beat) { return tabBeatTicks (measure.beats[(size_t) beat]); }

const QvTabDuration& durationOf (const QvTabMeasure& measure, int beat)
{
    return measure.beats[(size_t) beat].voices[0].duration;
}

int ticksWithoutTuplet (const QvTabMeasure& measure, int beat)
{
    auto duration = durationOf (measure, beat);
    duration.tupletEnters = duration.tupletTimes = 1;
    return tabDurationTicks (duration);
}

/** The beat with which two or more, from `first` on, fill the unit exactly; -1 when they don't. */
int findEndOfUnit (const QvTabMeasure& measure, int first, int last, int unit,
                   int (*lengthOf) (const QvTabMeasure&, int))
{
    auto sum = lengthOf (measure, first);
    for (auto beat = first + 1; beat <= last; ++beat)
        if ((sum += lengthOf (measure, beat)) >= unit)
            return sum == unit ? beat : -1;
    return -1;
}

void beamRange (QvTabMeasure& measure, int first, int last)
{
    auto previous = -1;
    for (auto index = first; index <= last; ++index)
    {
        auto& beat = measure.beats[(size_t) index];
        if (beat.notes().empty() || tabBeatTicks (beat) >= tabTicksPerQuarter)
            continue;

        if (previous >= 0)
        {
            if (beat.beamed)
                continue;

            auto& from = measure.beats[(size_t) previous];
            from.beamStart = beat.beamed = true;
            for (auto* end : { &from, &beat })
                if (end->beamGroup < 0)
                    end->beamGroup = (int) measure.beamGroups.size();
            measure.beamGroups.emplace_back (previous, index);
        }
        previous = beat.beamStart ? -1 : index;
    }
}

void beamByUnit (QvTabMeasure& measure, int unit)
{
    const auto& header = measure.header;
    const auto last = measure.numPlayedBeats - 1;
    const auto swingingUnit = header.tripletFeel == 1 ? 960 : header.tripletFeel == 2 ? 480 : 0;

    for (int first = 0; first < last; ++first)
    {
        if ((measure.beats[(size_t) first].start - header.start) % unit != 0)
            continue;
        const auto end = findEndOfUnit (measure, first, last, unit, ticksOf);
        if (end < 0)
            continue;

        if (unit == swingingUnit && ticksOf (measure, first) == unit / 2 && ticksOf (measure, end) == unit / 2)
        {
            measure.beats[(size_t) first].feel = QvTabBeat::swungLong;
            measure.beats[(size_t) end].feel = QvTabBeat::swungShort;
        }
        if (unit != 960 || header.timeSignature.denominator.value != 8)
            beamRange (measure, first, end);
        first = end;
    }
}

void beamTuplets (QvTabMeasure& measure, int first, int last)
{
    for (const auto unit : { 120, 240, 480, 960 })
    {
        for (int start = first, before = 0; start < last;)
        {
            const auto end = before % unit == 0 ? findEndOfUnit (measure, start, last, unit, ticksWithoutTuplet) : -1;
            if (end >= 0)
                beamRange (measure, start, end);
            before += end >= 0 ? unit : ticksWithoutTuplet (measure, start);
            start = std::max (start, end) + 1;
        }
    }
}

void groupTuplets (QvTabMeasure& measure)
{
    for (int first = 0; first < measure.numPlayedBeats - 1; ++first)
    {
        const auto& tuplet = durationOf (measure, first);
        if (tuplet.tupletEnters == 1)
            continue;

        auto last = first;
        while (last + 1 < measure.numPlayedBeats && durationOf (measure, last + 1).tupletEnters == tuplet.tupletEnters
               && durationOf (measure, last + 1).tupletTimes == tuplet.tupletTimes)
            ++last;

        beamTuplets (measure, first, last);
        measure.tupletGroups.emplace_back (first, last);
        first = last + 1;       // the beat behind a bracket opens none
    }
}

int getEffectWidth (const QvTabBeat& beat)
{
    return (beat.anyBend ? 6 : 0) + (beat.anyGhost ? 3 : 0) + (beat.anyTrill ? 10 : 0);
}
}

int tabDurationWidth (int ticks) noexcept
{
    static constexpr int steps[] { 60, 90, 120, 180, 240, 360, 480, 720, 960, 1440, 1960, 2880 };
    return 13 + (int) (std::ranges::lower_bound (steps, ticks) - steps);
}

void groupBeats (QvTabMeasure& measure)
{
    groupTuplets (measure);

    const auto& signature = measure.header.timeSignature;
    for (int unit = 120; unit <= tabDurationTicks (signature.denominator); unit *= 2)
        beamByUnit (measure, unit);

    if (signature.denominator.value == 8 && (signature.numerator == 6 || signature.numerator == 12))
    {
        beamByUnit (measure, 1440);
        if (measure.header.tripletFeel == 1)
            beamByUnit (measure, 960);
    }
}

void layOutTrack (QvTabTrack& track)
{
    int x = 8;
    const QvTabMeasureHeader* previous = nullptr;

    for (auto& measure : track.measures)
    {
        groupBeats (measure);

        const auto& header = measure.header;
        const bool showsSignature = previous == nullptr
                                 || previous->timeSignature.numerator != header.timeSignature.numerator
                                 || previous->timeSignature.denominator.value != header.timeSignature.denominator.value;
        measure.layoutX = x;
        x += (header.repeatOpen ? 8 : previous == nullptr ? 3 : 0) + (showsSignature ? 20 : 0) + 20;

        for (auto& beat : std::span (measure.beats).first ((size_t) measure.numPlayedBeats))
        {
            beat.layoutX = x;
            x += tabDurationWidth (tabBeatTicks (beat)) + getEffectWidth (beat);
        }

        x += header.repeatClose > 0 ? 8 : 0;
        previous = &header;
    }
    track.layoutWidth = x + (previous != nullptr && previous->repeatClose > 0 ? 8 : 11);
}

}
