#pragma once

#include "riff/model/RiffGrid.h"

namespace norx
{

/** Time counted in steps, as strum patterns and the riff files before version 2 do. A plain value. */
struct StepGridConversion
{
    /** Takes a row of timeSignatures ("4/4Tri") and one of noteValues ("1/8"); 4/4 and sixteenths stand in for texts
        that make no sense. */
    StepGridConversion (const juce::String& timeSignatureText, const juce::String& gridText, int measures);

    int stepToTicks (int step) const;
    TickRange stepsToTicks (int begin, int end) const { return makeTickRange (stepToTicks (begin), stepToTicks (end)); }

    TimeSignature timeSignature;
    int quantize = 4; // row of gridValues
    int gridTicks = 120;
    int stepCount = 0;
    int ratio = 1; // whole sixteenths in a step

private:
    int stepsPerWholeNote = 16;
    bool triplets = false;
};

}
