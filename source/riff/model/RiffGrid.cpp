/*
 * Converts between ticks, shown positions, time signature texts and grid steps, in whole ticks of
 * which a whole note has 1920. Beats and bars get their length from the time signature, while a
 * division stays at 120 ticks whatever the beat. A typed position is summed in 64 bits and checked
 * against the longest riff before it becomes an int. Quantizing takes either the plain grid or the
 * points that makeGroovePoints() lays out within one beat.
 */
#include "riff/model/RiffGrid.h"

#include "base/SharedTables.h"

#include <cmath>

namespace norx
{

static constexpr int ticksPerDivision = ticksPerQuarterNote / 4;

juce::String TimeSignature::toText() const { return juce::String (numerator) + "/" + juce::String (denominator); }

// Text without a slash supplies both numbers, so "4" gives 4/4. Text that is no number gives 0, so
// isValidTimeSignature() must accept the result before anything divides by the denominator.
TimeSignature parseTimeSignatureText (const juce::String& text)
{
    return { text.upToFirstOccurrenceOf ("/", false, false).getIntValue(),
             text.fromLastOccurrenceOf ("/", false, false).getIntValue() };
}

bool isValidTimeSignature (int numerator, int denominator)
{
    // The largest denominator that passes is 1024, with a beat of one tick. Above 128 the beat is
    // rounded down: 1920 / 256 gives 7.
    return numerator >= 1 && numerator <= 255 && denominator >= 2 && denominator <= ticksPerWholeNote
        && juce::isPowerOfTwo (denominator);
}

GridValue parseQuantize (int index)
{
    const juce::String text (gridValues[std::clamp (index, 0, (int) std::size (gridValues) - 1)]);
    const int straight = ticksPerWholeNote / text.fromFirstOccurrenceOf ("/", false, false).getIntValue();
    // "1/8" gives 1920 / 8 = 240 ticks; with "Tri" at its end it gives 2 * 240 / 3 = 160.
    return text.endsWith ("Tri") ? GridValue { 2 * straight / 3, true } : GridValue { straight, false };
}

//==== NotePosition
static constexpr int NotePosition::*components[] { &NotePosition::bar, &NotePosition::beat, &NotePosition::division,
                                                   &NotePosition::tick };

static bool isComponent (int component) { return component >= 0 && component <= NotePosition::tickComponent; }
static int shownFrom (int component) { return component >= 0 && component < NotePosition::tickComponent; }

void NotePosition::add (int component, int delta)
{
    // Nothing is carried: in 4/4, beat 3 plus 1 becomes 4, which positionToTick() turns into the
    // start of the next bar.
    if (isComponent (component))
        this->*components[component] += delta;
}

int NotePosition::getValue (int component) const { return isComponent (component) ? this->*components[component] : 0; }

int NotePosition::getShownValue (int component) const { return getValue (component) + shownFrom (component); }

juce::String NotePosition::toText() const
{
    juce::String text;
    return text << bar + 1 << "." << beat + 1 << "." << division + 1 << "." << tick;
}

//==== RiffGrid
int RiffGrid::ceilToGrid (int tick) const
{
    const int line = floorToGrid (tick);
    return line < tick ? line + step.ticks : line;
}

int RiffGrid::quantizeTick (int tick, std::span<const int> groovePoints) const
{
    if (groovePoints.empty())
        return (int) std::lround ((float) tick / (float) step.ticks) * step.ticks;

    const int inBeat = tick % signature.getTicksPerBeat(), beatStart = tick - inBeat;

    // The points must ascend from 0. A tick halfway stays at the earlier point, whereas the plain
    // grid above rounds it up.
    for (size_t i = 0; i + 1 < groovePoints.size(); ++i)
        if (const int before = groovePoints[i], after = groovePoints[i + 1]; before <= inBeat && inBeat < after)
            return beatStart + (after - inBeat < inBeat - before ? after : before);

    return beatStart + groovePoints.back();
}

std::vector<int> RiffGrid::makeGroovePoints (float swingPercent) const
{
    const int beat = signature.getTicksPerBeat(), count = beat / step.ticks;
    if (count < 2)
        return {};

    // At 100 percent the delay is a third of a step: with a step of 120 in a quarter beat, the
    // points are 0, 160, 240, 400 and 480.
    const int delay = (int) ((double) swingPercent * step.ticks * 0.01 / 3.0);
    std::vector<int> points;
    for (int i = 0; i < count; ++i)
        points.push_back (i * step.ticks + (i % 2 == 1 ? delay : 0));

    // With the beat's end as a point, a late tick can move on to the next beat.
    if (points.back() < beat)
        points.push_back (beat);
    return points;
}

/** Wide enough for whatever a user types. */
static juce::int64 toTick (TimeSignature signature, juce::int64 bar, juce::int64 beat, juce::int64 division, int tick)
{
    return bar * signature.getTicksPerBar() + beat * signature.getTicksPerBeat() + division * ticksPerDivision + tick;
}

int RiffGrid::positionToTick (NotePosition position) const
{
    return (int) toTick (signature, position.bar, position.beat, position.division, position.tick);
}

NotePosition RiffGrid::tickToPosition (int tick) const
{
    const int bar = signature.getTicksPerBar(), beat = signature.getTicksPerBeat();
    // In 4/4, tick 6599 is in bar 3, beat 13 % 4 = 1, and 359 ticks into that beat: division 2,
    // tick 119.
    return { tick / bar, tick / beat % signature.numerator, tick % beat / ticksPerDivision,
             tick % beat % ticksPerDivision };
}

std::optional<int> RiffGrid::parsePosition (const juce::String& text) const
{
    const auto parts = juce::StringArray::fromTokens (text, ".", "");
    if (parts.size() != 4)
        return {};

    const auto stored = [&] (int part) { return (juce::int64) parts[part].getIntValue() - 1; };
    const auto tick = toTick (signature, stored (0), stored (1), stored (2), parts[3].getIntValue());
    return isTickInRange (tick) ? std::optional ((int) tick) : std::nullopt;
}

bool RiffGrid::isTickInRange (juce::int64 tick) const
{
    return tick >= 0 && tick < signature.getTicksPerBar() * maxRiffMeasures;
}

}
