#pragma once

#include "dsp/curves/KneeCurve.h"

namespace norx
{

/** An input-to-output curve of breakpoints with rounded corners: the clip curves of the amplifiers. */
class TransferCurve
{
public:
    TransferCurve (float xMin, float yMin, float xMax, float yMax, float kneeFactor, float step);

    void addPoint (float x, float y);

    /** Output levels. */
    std::unique_ptr<CurveLookupTable> sampleTable() const;
    /** Linear gains, for a curve in dB. */
    std::unique_ptr<CurveLookupTable> sampleGainTable() const;

    const KneeCurve& getKnee() const { return knee; }

private:
    std::vector<CurvePoint> points;
    KneeCurve knee;
    const KneeCurve::Range range;
};

}
