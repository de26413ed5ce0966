#include "ui/editor/Norx3AudioProcessorEditor.h"
#include "core/Norx3AudioProcessor.h"

namespace norx
{

Norx3AudioProcessorEditor::Norx3AudioProcessorEditor (Norx3AudioProcessor& owner)
    : AudioProcessorEditor (owner), instrument (owner)
{
    setOpaque (true);
    setSize (1280, 640);
}

void Norx3AudioProcessorEditor::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colour (0xff202428));
    auto area = getLocalBounds().withSizeKeepingCentre (getWidth(), 160);

    g.setColour (juce::Colours::white);
    g.setFont (48.0f);
    g.drawText (instrument.getName(), area.removeFromTop (80), juce::Justification::centred);
    g.setFont (20.0f);
    g.drawText ("4.1.0", area.removeFromTop (40), juce::Justification::centred);
    g.setColour (juce::Colours::orange);
    g.drawText (instrument.getStatusText(), area, juce::Justification::centred);
}

}
