#pragma once

#include "dsp/curves/KneeCurve.h"

namespace norx
{

/** The level curve of the compressor: one corner of adjustable width. */
class GainCurve
{
public:
    GainCurve (float xMin, float yMin, float xMax, float yMax, float kneeFactor, float step);

    /** Replaces a point, or appends one when the index is the number of points. */
    void setPoint (int index, float x, float y, bool rebuildNow);
    void rebuild() { knee.rebuild (points); }

    /** Linear gains for levels in dB. */
    std::unique_ptr<CurveLookupTable> sampleGainTable() const;

    const KneeCurve& getKnee() const { return knee; }

private:
    std::vector<CurvePoint> points;
    KneeCurve knee;
    const KneeCurve::Range range;
};

}
