#include "ui/kit/displays/QvPeakMeterV4.h"

#include "ui/kit/looks/Palette.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

namespace
{
constexpr Palette::Argb unlit { 0xff585b5c }, lowColour { 0xff039a50 }, middleColour { 0xffdaa503 },
    highColour { 0xffd93a03 };
constexpr int lastLowSegment = 8, lastMiddleSegment = 11;
}

QvPeakMeterLine::QvPeakMeterLine (int width, int height) : colour (unlit.value)
{
    setSize (width, height);
    setOpaque (true);
}

void QvPeakMeterLine::setColour (juce::Colour newColour)
{
    if (std::exchange (colour, newColour) != newColour)
        repaint();
}

//==============================================================================
QvPeakMeterV4::QvPeakMeterV4 (std::function<float (int)> levelSource, Layout sizes)
    : getLevel (std::move (levelSource)), layout (sizes)
{
    for (auto& column : columns)
        for (int i = 0; i < layout.segmentCount; ++i)
            addAndMakeVisible (column.add (new QvPeakMeterLine (layout.segmentWidth, layout.segmentHeight)));

    setSize (2 * layout.segmentWidth + layout.columnGap, getHeightOfColumns());
}

int QvPeakMeterV4::getHeightOfColumns() const noexcept
{
    return layout.segmentCount * (layout.segmentHeight + layout.segmentGap) - layout.segmentGap;
}

void QvPeakMeterV4::resized()
{
    for (int i = 0; i < layout.segmentCount; ++i)
    {
        const auto y = getHeight() - i * (layout.segmentHeight + layout.segmentGap) - layout.segmentHeight;
        columns[0][i]->setTopLeftPosition (0, y);
        columns[1][i]->setTopLeftPosition (layout.segmentWidth + layout.columnGap, y);
    }
}

int QvPeakMeterV4::getLevelY (float gain) const
{
    if (! (gain > juce::Decibels::decibelsToGain (layout.bottomDecibels)))
        return getHeightOfColumns();

    const auto belowTop = std::max (0.0f, layout.topDecibels - juce::Decibels::gainToDecibels (gain));
    return (int) (belowTop / (layout.topDecibels - layout.bottomDecibels) * (float) getHeightOfColumns());
}

void QvPeakMeterV4::timerCallback()
{
    for (int channel = 0; channel < 2; ++channel)
    {
        const auto levelY = getLevelY (std::abs (getLevel (channel)));

        for (int i = 0; i < layout.segmentCount; ++i)
        {
            auto& segment = *columns[(size_t) channel][i];
            const auto lit = i <= lastLowSegment ? lowColour : i <= lastMiddleSegment ? middleColour : highColour;
            segment.setColour (segment.getY() < levelY ? unlit : lit);
        }
    }
}

}
