/*
 * Keeps and draws a selection rectangle, clipped to its owner.
 */
#include "ui/riff/common/DragToSelectFeature.h"

namespace norx
{

void DragToSelectFeature::dragMarquee (juce::Point<int> from, juce::Point<int> to)
{
    // The union with the old rectangle also repaints what a shrinking one uncovers; two equal
    // points give an empty one.
    const auto old = std::exchange (marquee, owner.getLocalBounds().getIntersection ({ from, to }));
    owner.repaint (old.getUnion (marquee));
}

void DragToSelectFeature::drawMarquee (juce::Graphics& g) const
{
    if (marquee.isEmpty())
        return;

    g.setColour (juce::Colour (0x17ffffff));
    g.fillRect (marquee);
    g.setColour (juce::Colour (0xccffffff));
    g.drawRect (marquee);
}

}
