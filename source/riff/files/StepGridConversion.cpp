/*
 * Derives the length of a step from the texts of a time signature and a grid when constructed, and
 * then turns step numbers into ticks.
 */
#include "riff/files/StepGridConversion.h"

#include "base/SharedTables.h"

namespace norx
{

/** In the order of timeSignatures. */
static constexpr int stepsPerMeasure[] { 8, 12, 16, 12, 12, 9, 20, 24, 28, 32, 24 };

StepGridConversion::StepGridConversion (const juce::String& timeSignatureText, const juce::String& gridText,
                                        int measures)
    : triplets (timeSignatureText.substring (3).equalsIgnoreCase ("Tri"))
{
    const int row = toStringArray (timeSignatures).indexOf (timeSignatureText, true);
    stepCount = measures * stepsPerMeasure[std::max (0, row)];

    if (const int steps = gridText.fromLastOccurrenceOf ("/", false, false).getIntValue(); steps > 0)
        stepsPerWholeNote = steps;
    // A 1/8 grid gives 2. Grids finer than sixteenths give 0, which is why stepToTicks divides for
    // them.
    ratio = 16 / stepsPerWholeNote;

    quantize = indexOf (gridValues, triplets ? gridText + "Tri" : gridText, quantize);
    gridTicks = parseQuantize (quantize).ticks;

    if (const auto read = parseTimeSignatureText (timeSignatureText);
        isValidTimeSignature (read.numerator, read.denominator))
        timeSignature = read;
}

int StepGridConversion::stepToTicks (int step) const
{
    // Step 3 of a 1/8 grid is six sixteenths, or four with triplets. 64 bits keep the product from
    // overflowing before the clamp.
    auto ticks = (juce::int64) step * (ticksPerWholeNote / 16);
    ticks = stepsPerWholeNote > 16 ? ticks / (stepsPerWholeNote / 16) : ticks * ratio;
    return (int) std::clamp<juce::int64> (triplets ? ticks * 2 / 3 : ticks, -lastRiffTick, lastRiffTick);
}

}
