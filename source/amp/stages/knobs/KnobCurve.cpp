/*
 * Evaluates knob laws made of two segments and derives shifted versions of them. makeKnobCurve()
 * stores each output both as given and in decibels, so that evaluateDb() converts only its result.
 * The knob points must ascend from bottom to top, because the end tests assume that order.
 */
#include "amp/stages/knobs/KnobCurve.h"

#include "dsp/Decibels.h"

namespace norx
{

namespace
{
/** Goes from the bottom over the middle to the top. The ends are tested before, so no width is zero here. */
float interpolate (const KnobCurve& curve, float knob, float bottom, float middle, float top)
{
    // With knob points { 10, 5, 0 } and outputs { -5, -15, -25 }, a knob at 7.5 takes the upper
    // segment and gives -10.
    if (knob <= curve.knobMiddle)
        return bottom + (knob - curve.knobBottom) / (curve.knobMiddle - curve.knobBottom) * (middle - bottom);

    return middle + (knob - curve.knobMiddle) / (curve.knobTop - curve.knobMiddle) * (top - middle);
}
}

float KnobCurve::evaluate (float knob) const
{
    if (knob <= knobBottom)
        return outputBottom;
    if (knob >= knobTop)
        return outputTop;
    return interpolate (*this, knob, outputBottom, outputMiddle, outputTop);
}

float KnobCurve::evaluateDb (float knob) const
{
    // The ends return the stored outputs themselves, free of rounding from a trip through
    // decibels.
    if (knob <= knobBottom)
        return outputBottom;
    if (knob >= knobTop)
        return outputTop;
    // Halfway between 400 and 1600 this gives 800, where evaluate() would give 1000. The outputs
    // must be positive for that.
    return gainFromDecibels (interpolate (*this, knob, bottomDb, middleDb, topDb));
}

KnobCurve makeKnobCurve (const KnobPoints& points)
{
    const auto& [knob, output] = points;
    return { knob[0],
             knob[1],
             knob[2],
             output[0],
             output[1],
             output[2],
             decibelsFromGain (output[0]),
             decibelsFromGain (output[1]),
             decibelsFromGain (output[2]) };
}

KnobCurve makeShiftedKnobCurve (const KnobCurve& curve, float offset)
{
    // Goes through makeKnobCurve() so that the decibel fields match the shifted outputs.
    return makeKnobCurve ({ curve.knobTop, curve.knobMiddle, curve.knobBottom },
                          { curve.outputTop + offset, curve.outputMiddle + offset, curve.outputBottom + offset });
}

// Outputs { -5, -15, -25 } become { 10, 0, -10 }. Zero and negative outputs have no decibel value
// as a gain, so such a curve suits evaluate() only.
KnobCurve makeRelativeKnobCurve (const KnobCurve& curve) { return makeShiftedKnobCurve (curve, -curve.outputMiddle); }

}
