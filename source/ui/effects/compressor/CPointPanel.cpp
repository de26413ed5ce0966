/*
 * Draws the compressor's gain curve and lets the user drag two points on it, one for the threshold
 * and one for the ratio. refresh reads the parameters, places the points and rebuilds the path. A
 * drag goes the other way: the mouse row becomes a level, the level a parameter value, and the
 * points themselves move only when refresh is called again. Which point is selected between
 * mouseDown and mouseUp decides what the drag changes.
 */
#include "ui/effects/compressor/CPointPanel.h"

#include "amp/fx/QvCompressorV1.h"
#include "ui/effects/common/EffectColours.h"

namespace norx
{

namespace
{

constexpr int thresholdIndex = "FX-Comp-Thres"_param, ratioIndex = "FX-Comp-Ratio"_param;
constexpr float lowestThresholdDb = -59.9f, highestRatio = 8.0f;

constexpr int margin = 9;                           // half a point
// Makes 60 dB fit between the margins: 0 dB lies at row 9 and -60 dB at row h - 10.
constexpr float pixelsPerDb = (CPointPanel::area.h - 2 * margin - 1) / 60.0f;

// The inverse of the vertical part of levelsToPoint: row 9 gives 0 dB, and lower rows give
// negative levels.
float rowToLevel (int row) { return (float) (margin - row) / pixelsPerDb; }
int getRow (const FXRoundPoint& point) { return point.getY() + margin; }

void place (FXRoundPoint& point, float inputDb, float outputDb, const juce::String& tooltip)
{
    const auto centre = CPointPanel::levelsToPoint (inputDb, outputDb);
    point.setTopLeftPosition ((int) centre.x - margin, (int) centre.y - margin);
    point.setTooltip (tooltip);
}

}

CPointPanel::CPointPanel (EffectParameters& parameters)
    : values (parameters), thresholdPoint (getCachedImage (BinaryData::FXPoint01_png)),
      ratioPoint (getCachedImage (BinaryData::FXPoint01_png))
{
    setBounds (area);
    addAndMakeVisible (thresholdPoint);
    addAndMakeVisible (ratioPoint);
}

juce::Point<float> CPointPanel::levelsToPoint (float inputDb, float outputDb)
{
    // The height also sets the horizontal scale, so a decibel is equally long in both directions.
    return { area.h - margin + inputDb * pixelsPerDb, margin - outputDb * pixelsPerDb };
}

void CPointPanel::refresh()
{
    // Limits only what is drawn; the parameters keep their values.
    const auto threshold = std::clamp (values.get (thresholdIndex), lowestThresholdDb, 0.0f);
    const auto ratio = std::clamp (values.get (ratioIndex), 1.0f, highestRatio);

    place (thresholdPoint, threshold, threshold, TRANS ("Threshold") + ":" + juce::String (threshold, 1) + "dB");
    // The ratio point sits at an input of 0 dB. With a threshold of -40 dB and a ratio of 4, the
    // output there is -40 + 10 = -30 dB.
    place (ratioPoint, 0.0f, threshold - threshold / ratio, TRANS ("Ratio") + ":" + juce::String (ratio, 1));
    rebuildPath (threshold, ratio);
}

void CPointPanel::rebuildPath (float thresholdDb, float ratio)
{
    const auto gainCurve = QvCompressorV1::makeCurve (thresholdDb, ratio, values.isOn ("FX-Comp-SoftKnee"_param));
    juce::Path path;

    for (const auto& piece : gainCurve->getKnee().copyPieces())
    {
        const auto point = levelsToPoint (piece.x1, piece.y1);

        switch (piece.kind)
        {
            case CurvePiece::Kind::moveTo: path.startNewSubPath (point); break;
            case CurvePiece::Kind::lineTo: path.lineTo (point); break;
            // Both control points are the corner itself, which rounds the bend towards it; the
            // piece ends at x2, y2.
            case CurvePiece::Kind::corner: path.cubicTo (point, point, levelsToPoint (piece.x2, piece.y2)); break;
        }
    }

    if (path != curve)
    {
        curve.swapWithPath (path);
        repaint();
    }
}

void CPointPanel::paint (juce::Graphics& g)
{
    g.setColour (curveColour);
    g.strokePath (curve, juce::PathStrokeType (2.0f));
}

void CPointPanel::paintOverChildren (juce::Graphics& g)
{
    const auto drawDashes = [&g] (int row, juce::Colour colour) {
        constexpr int dash = 4, gap = 2;
        g.setColour (colour);

        for (int x = margin; x < area.w - margin; x += dash + gap)
            g.fillRect (x, row, dash, 1);
    };

    drawDashes (getRow (thresholdPoint), Palette::accent);
    drawDashes (getRow (ratioPoint), juce::Colours::white);
}

//==============================================================================
void CPointPanel::mouseDown (const juce::MouseEvent& e)
{
    // At a threshold of 0 dB both points lie in the same place. The threshold comes first, so it
    // is the one that can be pulled away.
    for (const auto& [point, index] : { std::pair (&thresholdPoint, thresholdIndex), { &ratioPoint, ratioIndex } })
    {
        if (point->getBounds().contains (e.getPosition()))
        {
            point->setSelected (true);
            // Held until mouseUp, so the whole drag is one gesture for the host.
            values.hold ({ index });
            return;
        }
    }
}

void CPointPanel::mouseDrag (const juce::MouseEvent& e)
{
    // A press is seldom exactly on the centre, so without this a mere click could shift the value.
    if (e.getOffsetFromDragStart().isOrigin())
        return;

    if (thresholdPoint.isSelected())
        dragThresholdTo (e.y);
    else if (ratioPoint.isSelected())
        dragRatioTo (e.y);
}

void CPointPanel::mouseUp (const juce::MouseEvent&)
{
    values.letGo();
    thresholdPoint.setSelected (false);
    ratioPoint.setSelected (false);
}

void CPointPanel::dragThresholdTo (int row)
{
    // Rows outside the range are ignored, and the parameter keeps the last level set.
    if (const auto level = rowToLevel (row); level <= 0.0f && level >= lowestThresholdDb)
        values.set (thresholdIndex, level);
}

void CPointPanel::dragRatioTo (int row)
{
    const auto threshold = values.get (thresholdIndex), level = rowToLevel (row);

    // At a threshold of 0 dB, every ratio has the same curve.
    if (row > getRow (thresholdPoint) || level > 0.0f || threshold >= 0.0f)
        return;

    // Solves level = threshold - threshold / ratio for the ratio: -40 dB and a level of -30 dB
    // give -40 / -10 = 4. At the threshold the divisor would be 0, so the highest ratio is taken
    // there.
    const auto ratio =
        level > threshold ? std::clamp (threshold / (threshold - level), 1.0f, highestRatio) : highestRatio;

    // Avoids repeated writes while the mouse moves on and the ratio stays at a limit.
    if (ratio != values.get (ratioIndex))
        values.set (ratioIndex, ratio);
}

}
