#include "ui/riff/views/InstrumentBodyContainer.h"

#include "ui/kit/Pictures.h"
#include "ui/riff/views/RiffViewerLayout.h"

namespace norx
{

InstrumentBodyContainer::InstrumentBodyContainer (juce::Component& bodyToShow) : body (bodyToShow)
{
    setOpaque (true);
    setInterceptsMouseClicks (false, true);
    addAndMakeVisible (body);
}

void InstrumentBodyContainer::paint (juce::Graphics& g)
{
    const auto stage = getCachedImage (BinaryData::RifferInsBG01_png);

    g.fillAll (juce::Colours::black);
    drawImageAtHalfSize (g, (getWidth() - stage.getWidth() / 2) / 2, 0, stage);
}

void InstrumentBodyContainer::resized()
{
    // On a low display pegs, neck and the note's name stay in view.
    const int missing = RiffViewerLayout::guitarHeight - getHeight();
    body.setTopLeftPosition (std::max (0, getWidth() - body.getWidth()) / 2, -54 - missing * 4 / 5);
}

}
