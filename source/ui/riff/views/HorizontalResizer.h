#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The splitter between the note map and the controller lane. It shows nothing, and leaves the moving to its owner. */
class HorizontalResizer final : public juce::Component
{
public:
    explicit HorizontalResizer (std::function<void (int wantedY)> callback) : onDrag (std::move (callback))
    {
        setMouseCursor (juce::MouseCursor::UpDownResizeCursor);
    }

    void mouseDown (const juce::MouseEvent&) override { yAtPress = getY(); }
    void mouseDrag (const juce::MouseEvent& e) override { onDrag (yAtPress + e.getDistanceFromDragStartY()); }

private:
    const std::function<void (int)> onDrag;
    int yAtPress = 0;
};

}
