/*
 * Translates the steps of a strum pattern into strum blocks and notes of a riff. addPattern turns
 * columns into ticks and opens the transaction, addStep picks the kind of event by the step's key,
 * and the remaining methods build it and hand it to the commands. A stroke that reaches one string
 * becomes a note like a single string's. Bars are counted in the riff's own length, steps in the
 * pattern's grid.
 */
#include "ui/performance/strum/StrumPatternInserter.h"

#include "performance/generators/StrokeKeys.h"

namespace norx
{

namespace
{

constexpr int noiseStrumTime = 15, longestStrumTime = 1000;

// Rounds up: with a unit of 1920, 1920 ticks make 1 and 1921 make 2, while 0 stays 0.
int countWhole (int ticks, int unit) { return (ticks + unit - 1) / unit; }

}

int findFirstFreeBar (const QvRiff& riff)
{
    // Lanes and strum blocks are kept apart, so both are searched. An empty riff gives bar 0, and
    // an end exactly on a bar line gives the bar that starts there.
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
    // 16 steps of 120 ticks are 1920 ticks and take two bars of 1440.
    return countWhole (grid.stepCount * grid.gridTicks, context.getTicksPerBar());
}

bool StrumPatternInserter::addPattern (const std::vector<StrumStep>& steps, int bar) const
{
    // Refused before the transaction begins, so that no empty undo step is left behind.
    if (steps.empty() || bar >= maxRiffMeasures)
        return false;

    commands.beginTransaction ("Add Pattern", true);

    // Steps that begin outside the pattern are left out, and later ends are cut at its last step.
    // Both ends count: 2 to 4 is three steps long.
    for (const auto& step : steps)
        if (juce::isPositiveAndBelow (step.begin, grid.stepCount))
            addStep (step, bar * context.getTicksPerBar() + step.begin * grid.gridTicks,
                     std::clamp (step.end, step.begin, grid.stepCount - 1) - step.begin + 1);

    return true;
}

void StrumPatternInserter::addStep (const StrumStep& step, int start, int lengthSteps) const
{
    // The first match decides; a key of none of these kinds adds nothing.
    const auto stroke = std::ranges::find (strokeKeys, step.note, &StrokeKey::key);
    const auto string = std::ranges::find (StrumKey::strings, step.note);

    if (stroke != strokeKeys.end())
        addStroke (stroke->direction, step.velocity, stroke->muted, start, lengthSteps);
    else if (string != StrumKey::strings.end())
        addStringNote ((int) (string - StrumKey::strings.begin()), start, lengthSteps);
    else if (step.note == StrumKey::mute)
        addNoise (StrumType::strokeNoise, step.velocity, start);
    else if (step.note == StrumKey::silentMute)
        addNoise (StrumType::silentStroke, step.velocity, start);
}

void StrumPatternInserter::addStroke (int direction, int velocity, bool palmMuted, int start, int lengthSteps) const
{
    const auto strings = chord.soundingStrings();
    const auto count = (int) strings.size();
    // A range of places in the list of sounding strings, not of string numbers; strings translates
    // it.
    const auto struck = QvStrummer::getStruckStrings (direction, velocity, count);

    if (struck.getLength() == 1)
        addStringNote (strings[(size_t) struck.getStart()], start, lengthSteps);
    if (struck.getLength() < 2)
        return;

    // In each mode the time is that of one gap: 20 ms over 4 strings make 60 ms in all.
    const auto time = juce::jlimit (0, longestStrumTime, strumTime * (eachMode ? struck.getLength() - 1 : 1));
    const auto block = commands.getRiff().makeStrumBlock (
        direction == QvStrummer::up ? StrumType::up : StrumType::down, time, velocity, 0,
        palmMuted ? RiffArticulation::palmMute : RiffArticulation::sustain, RiffLegato::none, start);
    // The block lasts at least as long as its own strum, rounded up to the riff's grid, even where
    // the step is shorter.
    block->setEnd (
        std::max (start + grid.stepToTicks (lengthSteps), context.getGrid().ceilToGrid (start + block->getLength())));
    if (! palmMuted)                             // which is always released muted
        block->setReleaseType (releaseType);
    block->setChord (chord);
    // The limits are the nearest sounding strings outside the struck ones, or -1 and numStrings
    // where there are none.
    block->setStringRange (struck.getStart() > 0 ? strings[(size_t) struck.getStart() - 1] : -1,
                           struck.getEnd() < count ? strings[(size_t) struck.getEnd()] : ChordShape::numStrings);
    commands.addStrumBlock (block);
}

void StrumPatternInserter::addNoise (int strumType, int velocity, int start) const
{
    const auto block = commands.getRiff().makeStrumBlock (strumType, noiseStrumTime, velocity, 0,
                                                          RiffArticulation::sustain, RiffLegato::none, start);
    // One step long, however far the step was drawn.
    block->setEnd (start + grid.gridTicks);
    block->setReleaseType (releaseType);
    commands.addStrumBlock (block);
}

void StrumPatternInserter::addStringNote (int string, int start, int lengthSteps) const
{
    // Of a chord without a name nobody knows what its muted strings would play.
    const auto fret = chord.type == ChordShape::userType ? chord.frets[(size_t) string] : chord.deadNoteFret (string);
    // A negative fret means that the string has nothing to play. The note below takes the riff's
    // default velocity, not the step's.
    if (fret < 0)
        return;

    const auto note = context.makeToneNoteOnString (start, context.getDefaultVelocity(), string, fret);
    note->end = start + lengthSteps * grid.gridTicks;
    commands.addNote (note);
}

}
