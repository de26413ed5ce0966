/*
 * Turns evenly written notes and strums into a played performance by changing their velocities and
 * then their times. Velocities come first because accents, phrases and joined notes are judged by
 * the written ticks, which the last step moves. All variation is computed from positions, so equal
 * input gives equal output.
 */
#include "RiffHands.h"

#include <string_view>

namespace norx::content
{

static constexpr int hardest = 126;         // one more is a pop or a pinch harmonic

/** From -range to range; always the same for the same place. */
static int wander (int place, int range)
{
    // Unsigned arithmetic wraps, so a large product is no problem. With a range of 2 the remainder
    // runs from 0 to 4, and the result from -2 to 2.
    const auto mixed = (unsigned) place * 2654435761u;
    return (int) ((mixed >> 16) % (unsigned) (2 * range + 1)) - range;
}

int RiffHands::getAccent (int tick) const
{
    const std::string_view accents (feel.accents);
    const int bar = context.getTicksPerBar();
    // Each character covers an equal share of the bar, and each step away from '5' is worth 3: '9'
    // adds 12, '3' takes away 6. The text needs at least one character.
    return 3 * (accents[(size_t) (tick % bar) * accents.size() / (size_t) bar] - '5');
}

int RiffHands::getPlace (int tick) const
{
    // A note that reaches over into the next begins to end with it.
    constexpr int step = ticksPerQuarterNote / 12;
    // Rounds to the nearest twelfth of a quarter note, a grid that holds both sixteenths and
    // triplets.
    const int written = (tick + step / 2) / step * step, beat = context.getTicksPerBeat();
    const int late = written % beat != 0 ? feel.between : written / beat % 2 != 0 ? feel.backbeat : 0;

    // At a tempo of 120 a quarter note lasts 500 milliseconds, so this is a five-hundredth of its
    // ticks.
    const auto ticksPerMillisecond = context.getTempo() * ticksPerQuarterNote / 60000.0f;
    const auto shift = (float) (late + wander (written / step, 2)) * ticksPerMillisecond;
    // The shift is added to the tick itself, not to the rounded one, so small written offsets
    // survive. Nothing leaves the riff.
    return std::clamp (tick + juce::roundToInt (shift), 0, length);
}

void RiffHands::moveInTime (QvRiffElementBase& element) const
{
    element.begin = getPlace (element.begin);
    // Keeps at least one tick when both ends land on the same place.
    element.end = std::max (element.begin + 1, getPlace (element.end));
}

void RiffHands::playPhrases (const std::vector<QvRiffToneNote*>& tones) const
{
    const int bar = context.getTicksPerBar();
    for (auto first = tones.begin(); first != tones.end();)
    {
        // A phrase is the run of notes that begin in one bar, which requires the notes to be in
        // order of time.
        const auto last =
            std::find_if (first, tones.end(), [&] (auto& n) { return n->begin / bar != (*first)->begin / bar; });
        const auto [lowest, highest] =
            std::minmax_element (first, last, [] (auto& a, auto& b) { return a->pitchLane < b->pitchLane; });
        // At least 12, which rules out a division by zero and keeps narrow phrases nearly level.
        // Over a range of 12, the lowest note loses 4 and the highest gains 6.
        const int low = (*lowest)->pitchLane, range = std::max (12, (*highest)->pitchLane - low);

        for (; first != last; ++first)
            if ((*first)->velocity < hardest)
                (*first)->velocity += 10 * ((*first)->pitchLane - low) / range - 4;
    }
}

void RiffHands::play (const NoteList& notes, const StrumBlockList& strums) const
{
    std::vector<QvRiffToneNote*> tones;
    for (const auto& note : notes)
        if (note->isToneNote())
            tones.push_back (note->asToneNote());
    playPhrases (tones);

    std::array<const QvRiffToneNote*, numRiffStrings> before {};
    int previous = 0;
    for (auto* tone : tones)
    {
        if (tone->velocity >= hardest)
            continue;

        // A finger that is hammered on or pulled off is weaker than the pick, above all on the way down.
        auto& joined = before[(size_t) tone->string];
        // Only a note that lasted until this one on the same string can be joined to it.
        if (joined != nullptr && joined->legato == RiffLegato::hammerOnPullOff && joined->end >= tone->begin)
            tone->velocity -= joined->pitchLane > tone->pitchLane ? 14 : 7;
        joined = tone;

        // The string is part of the place, so that the notes of a chord differ from each other.
        const int velocity = tone->velocity + getAccent (tone->begin) + wander (tone->begin + 7 * tone->string, 3);
        tone->velocity = std::clamp (velocity == previous ? velocity + 2 : velocity, 40, hardest);
        previous = tone->velocity;
    }

    for (const auto& strum : strums)
        strum->velocity =
            std::clamp (strum->velocity + getAccent (strum->begin) + wander (strum->begin, 3), 40, hardest);

    for (const auto& note : notes)
        moveInTime (*note);
    for (const auto& strum : strums)
        moveInTime (*strum);
}

}
