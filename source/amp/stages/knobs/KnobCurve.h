#pragma once

#include <array>

namespace norx
{

/** The three points of a knob law as the tables write them: { top, middle, bottom } of the knob's travel and what the
    knob gives there. */
struct KnobPoints
{
    std::array<float, 3> knob;
    std::array<float, 3> output;
};

/** A knob law: two straight segments through three points. Beyond its ends the knob gives the end values. */
struct KnobCurve
{
    float knobTop, knobMiddle, knobBottom;
    float outputTop, outputMiddle, outputBottom;
    float topDb, middleDb, bottomDb;

    float evaluate (float knob) const;
    /** Interpolates in decibels, so that equal knob steps give equal ratios: for frequencies and Q. */
    float evaluateDb (float knob) const;
};

KnobCurve makeKnobCurve (const KnobPoints& points);
inline KnobCurve makeKnobCurve (const std::array<float, 3>& knob, const std::array<float, 3>& output)
{
    return makeKnobCurve (KnobPoints { knob, output });
}

/** What the knob adds to the value at its middle position. */
KnobCurve makeRelativeKnobCurve (const KnobCurve& curve);
KnobCurve makeShiftedKnobCurve (const KnobCurve& curve, float offset);

}
