/*
 * Builds the clipping curves once, as tables to look up, and shares them between all users. Each
 * curve starts at zero, follows the input up to a corner and is flatter from there to its last
 * point.
 */
#include "amp/models/rectifier/ClipCurves.h"

#include "dsp/curves/TransferCurve.h"

namespace norx
{

namespace
{
CurveLookupTable makeCurve (float range, CurvePoint corner, CurvePoint last, float knee)
{
    const auto end = range + 0.0001f;    // rounding puts the last sample a hair beyond the range
    TransferCurve curve (0.0f, 0.0f, end, end, knee, 0.05f);
    for (const auto point : { CurvePoint { 0.0f, 0.0f }, corner, last })
        curve.addPoint (point.x, point.y);
    return *curve.sampleTable();
}
}

// The static is made on the first call, and the language lets only one thread make it. The rows
// follow the order of the struct's members, and a swapped pair would still compile. In the first
// row the slope falls from 1 to about 0.57 behind 3.5 V. The clip functions repeat some of the end
// points as limits, so both have to change together.
const ClipCurves& ClipCurves::get()
{
    // clang-format off
    static const ClipCurves curves
    {
        //          range       corner              last point          knee
        makeCurve ( 15.0f,  { 3.5f, 3.5f },     { 15.0f, 10.0f },   1.0f),
        makeCurve (  4.0f,  { 2.4f, 2.4f },     { 4.0f, 2.4f },     1.0f),
        makeCurve ( 30.0f,  { 15.0f, 15.0f },   { 30.0f, 21.0f },   1.0f),
        makeCurve ( 30.0f,  { 3.0f, 3.0f },     { 30.0f, 4.0f },    1.0f),
        makeCurve (150.0f,  { 100.0f, 100.0f }, { 150.0f, 112.0f }, 0.5f),
        makeCurve (100.0f,  { 80.0f, 80.0f },   { 100.0f, 88.0f },  1.0f),
        makeCurve (165.0f,  { 80.0f, 80.0f },   { 165.0f, 140.0f }, 1.0f),
        makeCurve ( 65.0f,  { 1.5f, 1.5f },     { 65.0f, 3.1f },    1.0f)
    };
    // clang-format on
    return curves;
}

}
