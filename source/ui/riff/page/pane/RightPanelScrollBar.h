#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The plain vertical bar of the right pane's pages. It hides itself while everything fits. */
class RightPanelScrollBar final : public juce::ScrollBar
{
public:
    RightPanelScrollBar() : ScrollBar (true) { setOpaque (true); }

    void paint (juce::Graphics&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
};

}
