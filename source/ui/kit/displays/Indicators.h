#pragma once

#include "ui/kit/ControlSpec.h"

namespace norx
{

/** A circle whose segments light up, each a transparent frame over the background. It sizes itself. */
class QvCircleV4 : public juce::Component
{
public:
    QvCircleV4 (ImageData background, ImageData segments, int segmentCount);

    void lightSegment (int);            // those that are lit stay so
    void clearSegments();
    bool isLit (int segment) const;
    int getCurrentSegment() const noexcept;
};

/** A rating of 0 to 5 stars, dragged sideways. It sizes itself, and sends a change message when the user rates. */
class QvStarsV4 : public juce::Component,
                  public juce::ChangeBroadcaster
{
public:
    QvStarsV4();

    void setRating (int);               // tells nobody
    int getRating() const noexcept;
    bool isDragging() const noexcept;
};

/** A picture at its shown size, which the mouse passes through. */
class QvSimpleImageComponent : public juce::Component
{
public:
    explicit QvSimpleImageComponent (const juce::Image&);
    explicit QvSimpleImageComponent (const ControlSpec&);       // of its bounds, only the position counts
};

/** Gives a part of its parent a tooltip and a cursor; the parent gets its mouse events. */
class QvTransparentComponent : public juce::Component,
                               public juce::SettableTooltipClient
{
public:
    QvTransparentComponent (int width, int height);
};

/** A handle that its parent drags. Frames: at rest, selected. It sizes itself. */
class FXRoundPoint : public QvTransparentComponent
{
public:
    explicit FXRoundPoint (const juce::Image&);

    void setSelected (bool);
    bool isSelected() const noexcept;
    int getRadius() const noexcept;
};

}
