/*
 * Turns a list of points into straight lines with rounded corners and samples the result into a
 * table of gains. A rebuild derives segments, then corners, then the drawing pieces, each step
 * reading the one before. Sampling walks the pieces with a pen, whose position is the start of the
 * next piece. The lock covers rebuilding, sampling and copying, so a reader gets one whole curve.
 */
#include "dsp/curves/KneeCurve.h"

#include <algorithm>
#include <cmath>

namespace norx
{

namespace
{
/** One coordinate of a corner's cubic: both of its control points lie at the breakpoint. */
double cornerAt (double t, double from, double control, double to)
{
    // With both control points equal, the two middle terms of the cubic add up to 3ut times the
    // control, because u + t is 1.
    const auto u = 1.0 - t;
    return u * u * u * from + 3.0 * u * t * control + t * t * t * to;
}

/** The height of a corner at x. Its x rises from end to end, so there is one place to find: by Newton's steps, and by
    halving where one would lead out. The search starts at t and leaves its place there for the next x. */
double cornerHeight (double x, CurvePoint pen, const CurvePiece& corner, double& t)
{
    double low = 0.0, high = 1.0;
    for (int i = 0; i < 50; ++i)
    {
        const auto error = cornerAt (t, pen.x, corner.x1, corner.x2) - x;
        if (std::abs (error) < 1.0e-9)
            break;

        (error < 0.0 ? low : high) = t;
        // The derivative of cornerAt() by t. Where it is zero the step becomes infinite, fails the
        // range test below and gives way to halving.
        const auto slope = 3.0 * ((1.0 - 2.0 * t) * corner.x1 + t * t * corner.x2 - (1.0 - t) * (1.0 - t) * pen.x);
        const auto next = t - error / slope;
        t = next > low && next < high ? next : (low + high) / 2.0;
    }
    return cornerAt (t, pen.y, corner.y1, corner.y2);
}
}

KneeCurve::KneeCurve (float minimumX, float maximumX, float kneeFactor, Corners cornerRule)
    : rule (cornerRule), min (minimumX), max (maximumX), kneeWidth ((max - min) * kneeFactor),
      halfKnee (kneeWidth / 2.0f)
{
}

void KneeCurve::rebuild (const std::vector<CurvePoint>& points)
{
    // Too few points leave the previous curve in place.
    if (points.size() < 2)
        return;

    const std::scoped_lock guard (lock);
    segments.clear();
    corners.clear();

    for (std::size_t i = 1; i < points.size(); ++i)
    {
        const auto& from = points[i - 1];
        const auto& to = points[i];
        // A vertical step has no finite slope, so it makes no segment.
        if (std::abs (to.x - from.x) > 1.0e-9f)
            segments.push_back ({ from.x, from.y, to.x, to.y, (to.y - from.y) / (to.x - from.x) });
    }

    for (std::size_t k = 1; k < segments.size(); ++k)
        corners.push_back (makeCorner ({ segments[k].x0, segments[k].y0 }, segments[k - 1].slope, segments[k].slope));

    if (rule == Corners::merged)
        mergeCorners();

    clampCorners();
    rebuildDrawList();
}

KneeCorner KneeCurve::makeCorner (CurvePoint point, float slopeIn, float slopeOut) const
{
    // A range of 60 with factor 0.25 has a half knee of 7.5, cut to 7. For a corner at (-20, -20)
    // with slopes 1 and 0.125, the start is (-27, -27) and the end (-13, -19.125).
    const auto w = std::trunc (halfKnee); // whole steps of the x axis only
    return { point.x - w, point.y - w * slopeIn,  point.x, point.y,
             point.x + w, point.y + w * slopeOut, slopeIn, slopeOut };
}

void KneeCurve::mergeCorners()
{
    for (std::size_t i = 1; i < corners.size(); ++i)
    {
        auto& previous = corners[i - 1];
        auto& corner = corners[i];
        // Overlapping neighbours meet halfway: an end at 10 and a start at 6 both move to 8, and
        // sharing the point keeps the curve unbroken.
        if (previous.endX > corner.startX)
        {
            previous.endX = corner.startX = (previous.endX + corner.startX) / 2.0f;
            previous.endY = corner.startY = (previous.endY + corner.startY) / 2.0f;
        }
    }
}

void KneeCurve::clampCorners()
{
    if (corners.empty())
        return;

    const auto moveStart = [] (KneeCorner& c, float x) {
        c.startX = x;
        // Slides along the corner's own line, so that the straight part still meets the curve.
        c.startY = c.pointY - (c.pointX - x) * c.slopeIn;
    };
    const auto moveEnd = [] (KneeCorner& c, float x) {
        c.endX = x;
        c.endY = c.pointY + (x - c.pointX) * c.slopeOut;
    };

    auto& first = corners.front();
    if (min > first.startX)
    {
        moveStart (first, min);
        // A single corner keeps its full width: with a minimum of -60 and a width of 15 it now
        // runs from -60 to -45.
        if (rule == Corners::single)
            moveEnd (first, min + kneeWidth);
    }

    auto& last = corners.back();
    if (max < last.endX)
    {
        moveEnd (last, max);
        if (rule == Corners::single)
            moveStart (last, max - kneeWidth);
    }
}

void KneeCurve::rebuildDrawList()
{
    using Kind = CurvePiece::Kind;
    pieces.clear();
    if (segments.empty())
        return;

    pieces.push_back ({ Kind::moveTo, segments.front().x0, segments.front().y0 });
    if (corners.empty())
    {
        pieces.push_back ({ Kind::lineTo, segments.front().x1, segments.front().y1 });
        return;
    }

    pieces.push_back ({ Kind::lineTo, corners.front().startX, corners.front().startY });
    auto penX = corners.front().startX;
    // Under the single rule, a line leads from the first corner straight to the end of the last
    // segment.
    const auto drawn = rule == Corners::single ? 1 : corners.size();
    for (std::size_t i = 0; i < drawn; ++i)
    {
        const auto& corner = corners[i];
        if (corner.startX > penX)
            pieces.push_back ({ Kind::lineTo, corner.startX, corner.startY });
        // A knee of no width stays a sharp bend between two lines.
        if (corner.endX != corner.startX)
            pieces.push_back ({ Kind::corner, corner.pointX, corner.pointY, corner.endX, corner.endY });
        penX = corner.endX;
    }
    pieces.push_back ({ Kind::lineTo, segments.back().x1, segments.back().y1 });
}

std::vector<double> KneeCurve::sample (CurvePoint pen, const Range& range) const
{
    const std::scoped_lock guard (lock);
    const auto count = range.countEntries() - 1;
    const double step = range.step;
    const auto tolerance = step * 0.001; // or the steps' rounding would leave out the last entry
    // The entry at xMin is left to sampleGains(). From here x runs on across the pieces, so no
    // position is sampled twice.
    auto x = range.xMin + step;
    std::vector<double> values;
    values.reserve (count + 1);

    for (const auto& piece : pieces)
    {
        if (piece.kind == CurvePiece::Kind::lineTo)
        {
            const auto width = (double) piece.x1 - pen.x;
            // A line without width would divide by zero; it only moves the pen.
            if (std::abs (width) >= 1.0e-10)
                for (; values.size() < count && x <= piece.x1 + tolerance; x += step)
                    values.push_back ((piece.y1 - pen.y) / width * (x - pen.x) + pen.y);
            pen = { piece.x1, piece.y1 };
        }
        else if (piece.kind == CurvePiece::Kind::corner)
        {
            auto t = 0.0;
            for (; values.size() < count && x <= piece.x2 + tolerance; x += step)
                values.push_back (cornerHeight (x, pen, piece, t));
            pen = { piece.x2, piece.y2 };
        }
    }
    return values;
}

std::unique_ptr<CurveLookupTable> KneeCurve::sampleGains (CurvePoint firstPoint, const Range& range) const
{
    const auto toGain = [] (double decibels) { return decibels > -100.0 ? std::pow (10.0, decibels * 0.05) : 0.0; };

    auto gains = sample (firstPoint, range);
    // The gain is output level minus input level, and i + 1 skips the entry at xMin: an output of
    // -19.125 dB at -13 dB gives -6.125 dB, about 0.494.
    for (std::size_t i = 0; i < gains.size(); ++i)
        gains[i] = toGain (gains[i] - (range.xMin + (double) (i + 1) * range.step));

    gains.insert (gains.begin(), toGain (firstPoint.y - firstPoint.x));
    // A curve that ends before the range does is filled up with gains of zero.
    gains.resize (range.countEntries());
    return std::make_unique<CurveLookupTable> (std::move (gains), range.xMin, range.step);
}

std::vector<CurvePiece> KneeCurve::copyPieces() const
{
    // Returns a copy, since a reference would outlive the lock and meet the next rebuild.
    const std::scoped_lock guard (lock);
    return pieces;
}

std::vector<KneeCorner> KneeCurve::getCorners() const
{
    const std::scoped_lock guard (lock);
    return corners;
}

}
