#pragma once

#include "ui/riff/common/EditTools.h"

namespace norx
{

/** Where a bar's thumb lies along it. Unlike the framework's thumb, it is as short as the visible share says. */
juce::Range<float> getThumbPixelRange (const juce::ScrollBar&);

/** One step of 50, however far the wheel turned. Sideways is none. */
void scrollByWheel (juce::ScrollBar&, const juce::MouseWheelDetails&);

/** Brighter while the pointer is over the bar or holds it. */
juce::Colour getThumbColour (const juce::ScrollBar&);

/** A scroll bar that also zooms: the ends of its thumb can be dragged. It never hides itself. */
class RiffScrollBar : public juce::ScrollBar
{
public:
    explicit RiffScrollBar (bool upright);

    /** The stretch that is to be in view, as fractions of the whole. The bar waits for its owner to zoom. */
    std::function<void (juce::Range<double> stretch, bool startEdge)> onEdgeDrag;
    std::function<void()> onUserScroll;         // before every scroll by hand
    std::function<void()> onDoubleClick;        // on the thumb
    std::function<float()> keyStep;             // how far Up and Down scroll; without it they don't

    void paint (juce::Graphics&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    int along (juce::Point<int> point) const { return isVertical() ? point.y : point.x; }
    float getLength() const { return (float) along ({ getWidth(), getHeight() }); }
    Edge findEdge (const juce::MouseEvent&) const;
    void dragEdge (float distance);
    void scrollTo (double newStart);

    Edge draggedEdge = Edge::none;
    bool draggingThumb = false;
    juce::Range<float> thumbAtPress;
    double visibleStartAtPress = 0.0;
};

}
