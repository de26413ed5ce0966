#include "ui/riff/maps/panes/StringViewLeftPane.h"

namespace norx
{

StringViewLeftPane::StringViewLeftPane (RiffEditorContext& context) : stringDots (context)
{
    setOpaque (true);
    setInterceptsMouseClicks (false, true);
    addAndMakeVisible (rowStrip);
    addAndMakeVisible (stringDots);
    setSize (89, 222);
}

StringViewLeftPane::~StringViewLeftPane() = default;

void StringViewLeftPane::setVerticalScale (float wanted)
{
    const auto scale = wanted < 1.5f ? wanted : 1.5f;
    stringDots.setRowScale (scale);
    rowStrip.setScale (scale);
    resized();
}

MapRows StringViewLeftPane::getRows() const
{
    return { stringDots.getLayout(), stringDots.getY(), rowStrip.getLayout(), getHeight() };
}

void StringViewLeftPane::paint (juce::Graphics& g) { g.fillAll (Palette::darkGround); }

void StringViewLeftPane::resized()
{
    rowStrip.setTopRightPosition (getWidth(), getHeight() - rowStrip.getHeight());
    stringDots.setTopRightPosition (getWidth(), std::max (0, rowStrip.getY() - stringDots.getHeight()) / 2);
}

}
