/*
 * Converts between the ticks and values of a lane and the pixels of its strip. Vertical
 * conversions share one linear scale with the highest value at the top margin; horizontal ones
 * come from the base class.
 */
#include "ui/riff/lanes/controllers/LaneGeometry.h"

namespace norx
{

// minValue and maxValue are set by asking isVelocity, so lane has to be declared before them.
LaneGeometry::LaneGeometry (RiffEditorContext& contextToUse, int laneToShow, int stripHeight)
    : RiffHorizontalComponent (contextToUse), lane (laneToShow), height (stripHeight),
      minValue (isVelocity() ? 0.0f : getController().minValue),
      maxValue (isVelocity() ? 127.0f : getController().maxValue)
{
}

juce::String LaneGeometry::nameTransaction (const juce::String& verb, const juce::String& what) const
{
    return verb + " " + getControllerLaneName (lane) + " " + what;
}

void LaneGeometry::beginTransaction (const juce::String& verb, const juce::String& what) const
{
    context.commands.beginTransaction (nameTransaction (verb, what), true);
}

int LaneGeometry::valueToY (float value) const
{
    // With height 112 and a range of 0 to 127, the span is 100 pixels: 127 lies at 6, 0 at 106 and
    // 64 at 56. Reading 56 back gives 63, as both ways round.
    return margin + juce::roundToInt (getSpan() - (value - minValue) / (maxValue - minValue) * getSpan());
}

float LaneGeometry::yToValue (float y) const
{
    return std::clamp (maxValue + std::round (valueDeltaForPixels (y - margin)), minValue, maxValue);
}

float LaneGeometry::valueDeltaForPixels (float dy) const { return (maxValue - minValue) * -dy / getSpan(); }

juce::Point<float> LaneGeometry::pointToScreen (ControlValue at) const
{
    return { tickToX (at.tick), (float) valueToY (at.value) };
}

ControlValue LaneGeometry::screenToPoint (juce::Point<float> at) const
{
    return { (int) xToTick (at.x), yToValue (at.y) };
}

bool LaneGeometry::isInsideRiff (int x) const
{
    return x >= RiffZoom::margin && x < (int) tickToX (context.riff.getLengthInTicks());
}

}
