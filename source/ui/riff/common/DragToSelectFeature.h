#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The rubber band of a map or a lane. What it selects is up to its owner, at the release. */
class DragToSelectFeature
{
public:
    explicit DragToSelectFeature (juce::Component* ownerToUse) : owner (*ownerToUse) {}

    /** Within the owner's bounds; empty while there is none. */
    juce::Rectangle<int> getMarquee() const { return marquee; }

    /** These repaint what they change. */
    void dragMarquee (juce::Point<int> from, juce::Point<int> to);
    void clearMarquee() { dragMarquee ({}, {}); }

    void drawMarquee (juce::Graphics&) const;

private:
    juce::Component& owner;
    juce::Rectangle<int> marquee;
};

}
