#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Collects the repaints, as a window does. It belongs to the component that it is given to. */
struct DirtyAreas : juce::CachedComponentImage
{
    bool invalidate (const juce::Rectangle<int>& area) override
    {
        list.add (area);
        return true;
    }
    bool invalidateAll() override { return invalidate ({ 4000, 4000 }); }
    void paint (juce::Graphics&) override {}
    void releaseResources() override {}

    /** Only what was asked for since the last time. */
    void paintInto (juce::Image& screen, juce::Component& owner)
    {
        juce::Graphics g (screen);
        g.reduceClipRegion (std::exchange (list, {}));

        if (! g.isClipEmpty())
            owner.paintEntireComponent (g, true);
    }

    juce::RectangleList<int> list;
};

}
