#pragma once

#include "dsp/curves/CurveLookupTable.h"

#include <memory>
#include <mutex>

namespace norx
{

struct CurvePoint
{
    float x, y;
};

/** A straight piece between two breakpoints. */
struct CurveSegment
{
    float x0, y0, x1, y1, slope;
};

/** The rounded corner at an inner breakpoint, which is its control point. */
struct KneeCorner
{
    float startX, startY, pointX, pointY, endX, endY, slopeIn, slopeOut;
};

/** One instruction for drawing a curve. A corner is a cubic from the pen to (x2, y2) whose control points both lie
    at (x1, y1). */
struct CurvePiece
{
    enum class Kind { moveTo, lineTo, corner };

    Kind kind;
    float x1, y1;
    float x2 = 0.0f, y2 = 0.0f;
};

/** Straight lines through breakpoints, with rounded corners. Curves are edited and sampled off the audio thread; the
    lock lets a display copy the pieces meanwhile. */
class KneeCurve
{
public:
    /** Whether corners are merged where they overlap and cut at the range's ends, or the single corner keeps its
        full width. */
    enum class Corners { merged, single };

    KneeCurve (float minimumX, float maximumX, float kneeFactor, Corners cornerRule);

    /** With fewer than two points everything stays as it was. */
    void rebuild (const std::vector<CurvePoint>& points);

    std::vector<CurvePiece> copyPieces() const;
    std::vector<KneeCorner> getCorners() const;

    /** Where a table reads the curve: from xMin to xMax, which may lie beyond the curve's ends. */
    struct Range
    {
        float xMin, xMax, step;
        std::size_t countEntries() const { return (std::size_t) ((xMax - xMin) / step) + 1; }
    };

    /** The curve's values from the second entry on: fewer than the table has when the curve ends before. */
    std::vector<double> sample (CurvePoint firstPoint, const Range& range) const;
    /** A table of linear gains, for a curve from dB to dB; 0 where the curve doesn't reach. */
    std::unique_ptr<CurveLookupTable> sampleGains (CurvePoint firstPoint, const Range& range) const;

private:
    KneeCorner makeCorner (CurvePoint point, float slopeIn, float slopeOut) const;
    void mergeCorners();
    void clampCorners();
    void rebuildDrawList();

    mutable std::mutex lock;
    std::vector<CurveSegment> segments;
    std::vector<KneeCorner> corners;
    std::vector<CurvePiece> pieces;
    const Corners rule;
    const float min, max, kneeWidth, halfKnee;
};

}
