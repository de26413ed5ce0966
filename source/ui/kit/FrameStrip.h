#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** A picture as the frames that are stacked in it, top first. Cheap enough to be made in every paint.

    Without a picture there are no frames and nothing is drawn. So it is with one of the wrong proportions, which is a
    mistake in a page's table: checked builds assert. */
class FrameStrip
{
public:
    /** So many frames, whatever the size of the control. */
    FrameStrip (const juce::Image&, int numFrames);

    /** Frames of twice the control's height: any number of them, or one of those that the control knows. */
    static FrameStrip forHeight (const juce::Image&, int controlHeight, std::initializer_list<int> allowed = {});

    int size() const noexcept { return count; }
    juce::Rectangle<int> getShownSize() const noexcept;             // of a frame, at (0, 0)
    juce::Image getFrame (int index) const;                         // null outside the strip

    /** The frame for a position 0..1; only 1 itself reaches the last. */
    int getFrameAt (double proportion) const noexcept;

    /** Fills the area with a frame, at the context's opacity. An index outside the strip draws nothing. */
    void draw (juce::Graphics&, int index, juce::Rectangle<int> area) const;

private:
    juce::Image image;
    int count = 0;
};

}
