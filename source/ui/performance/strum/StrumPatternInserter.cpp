#include "ui/performance/strum/StrumPatternInserter.h"

#include "performance/generators/QvStrummer.h"

namespace norx
{

namespace
{

struct StrokeKey { int note, kind; bool palmMuted; };

constexpr StrokeKey strokeKeys[]
{
    { 72, QvStrummer::downFromBass, false }, { 74, QvStrummer::downOnTreble, false }, { 76, QvStrummer::up, false },
    { 79, QvStrummer::downFromBass, true },  { 81, QvStrummer::downOnTreble, true },  { 83, QvStrummer::up, true }
};

constexpr int stringKeys[] { 62, 64, 65, 67, 69, 71 };          // low E string first
constexpr int strokeNoiseKey = 77, silentStrokeKey = 78, noiseStrumTime = 15, longestStrumTime = 1000;

/** Which of a chord's sounding strings a stroke strikes, counted from the lowest: soft ones reach fewer. */
juce::Range<int> getStruckStrings (int kind, int velocity, int count)
{
    const auto reach = std::min (count, velocity >= 96 ? 6 : velocity >= 64 ? 4 : 3);

    if (kind == QvStrummer::downFromBass)
        return { 0, reach };

    if (kind == QvStrummer::up && velocity >= 32)
        return { count - reach, count };

    const auto belowTop = count > 2 ? count - 1 : count, topFour = std::max (0, count - 4);

    if (kind == QvStrummer::up || velocity < 64)
        return { topFour, belowTop };

    return velocity >= 96 ? juce::Range (topFour, count) : juce::Range (count == 6 ? 1 : 0, belowTop);
}

int countWhole (int ticks, int unit)
{
    return (ticks + unit - 1) / unit;
}

}

int findFirstFreeBar (const QvRiff& riff)
{
    int end = 0;
    for (int lane = 0; lane < RiffLane::count; ++lane)
        end = std::max (end, riff.getLane (lane).maxEndTick());
    for (const auto& block : riff.getStrumBlocks())
        end = std::max (end, block->end);

    return countWhole (end, riff.getContext().getTicksPerBar());
}

bool StrumPatternInserter::fitsRiff() const
{
    return context.getTimeSignature().denominator == grid.timeSignature.denominator
        && commands.getRiff().quantize == grid.quantize;
}

int StrumPatternInserter::countBars() const
{
    return countWhole (grid.stepCount * grid.gridTicks, context.getTicksPerBar());
}

bool StrumPatternInserter::addPattern (const std::vector<StrumStep>& steps, int bar) const
{
    if (steps.empty() || bar >= maxRiffMeasures)
        return false;

    commands.beginTransaction ("Add Pattern", true);

    for (const auto& step : steps)
        if (juce::isPositiveAndBelow (step.begin, grid.stepCount))
            addStep (step, bar * context.getTicksPerBar() + step.begin * grid.gridTicks,
                     std::clamp (step.end, step.begin, grid.stepCount - 1) - step.begin + 1);

    return true;
}

void StrumPatternInserter::addStep (const StrumStep& step, int start, int lengthSteps) const
{
    const auto stroke = std::ranges::find (strokeKeys, step.note, &StrokeKey::note);
    const auto string = std::ranges::find (stringKeys, step.note);

    if (stroke != std::end (strokeKeys))
        addStroke (stroke->kind, step.velocity, stroke->palmMuted, start, lengthSteps);
    else if (string != std::end (stringKeys))
        addStringNote ((int) (string - stringKeys), start, lengthSteps);
    else if (step.note == strokeNoiseKey)
        addNoise (StrumType::strokeNoise, step.velocity, start);
    else if (step.note == silentStrokeKey)
        addNoise (StrumType::silentStroke, step.velocity, start);
}

void StrumPatternInserter::addStroke (int kind, int velocity, bool palmMuted, int start, int lengthSteps) const
{
    const auto strings = chord.soundingStrings();
    const auto count = (int) strings.size();
    const auto struck = getStruckStrings (kind, velocity, count);

    if (struck.getLength() == 1)
        addStringNote (strings[(size_t) struck.getStart()], start, lengthSteps);
    if (struck.getLength() < 2)
        return;

    const auto time = juce::jlimit (0, longestStrumTime, strumTime * (eachMode ? struck.getLength() - 1 : 1));
    const auto block = commands.getRiff().makeStrumBlock (kind == QvStrummer::up ? StrumType::up : StrumType::down,
                                                          time, velocity, 0,
                                                          palmMuted ? RiffArticulation::palmMute
                                                                    : RiffArticulation::sustain,
                                                          RiffLegato::none, start);
    block->setEnd (std::max (start + grid.stepToTicks (lengthSteps),
                             context.getGrid().ceilToGrid (start + block->getLength())));
    block->setReleaseType (releaseType);
    block->setChord (chord);
    block->setStringRange (struck.getStart() > 0 ? strings[(size_t) struck.getStart() - 1] : -1,
                           struck.getEnd() < count ? strings[(size_t) struck.getEnd()] : ChordShape::numStrings, true);
    commands.addStrumBlock (block);
}

void StrumPatternInserter::addNoise (int strumType, int velocity, int start) const
{
    const auto block = commands.getRiff().makeStrumBlock (strumType, noiseStrumTime, velocity, 0,
                                                          RiffArticulation::sustain, RiffLegato::none, start);
    block->setEnd (start + grid.gridTicks);
    block->setReleaseType (releaseType);
    commands.addStrumBlock (block);
}

void StrumPatternInserter::addStringNote (int string, int start, int lengthSteps) const
{
    // Of a chord without a name nobody knows what its muted strings would play.
    const auto fret = chord.type == ChordShape::userType ? chord.frets[(size_t) string] : chord.deadNoteFret (string);
    if (fret < 0)
        return;

    const auto note = context.makeToneNoteOnString (start, context.getDefaultVelocity(), string, fret);
    note->end = start + lengthSteps * grid.gridTicks;
    commands.addNote (note);
}

}
