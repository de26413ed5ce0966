#pragma once

#include "ui/kit/ControlSpec.h"
#include "ui/kit/ValueDrag.h"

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

    void paint (juce::Graphics&) override;

private:
    const juce::Image backgroundImage, segmentImages;
    const int numSegments;
    juce::BigInteger litSegments;
};

/** A rating of 0 to 5 stars, clicked or dragged sideways. It sizes itself, and sends a change message when the user
    rates. */
class QvStarsV4 : public juce::Component, public juce::ChangeBroadcaster
{
public:
    QvStarsV4();

    void setRating (int); // tells nobody
    int getRating() const noexcept { return rating; }
    bool isDragging() const noexcept { return dragging; }

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    std::unique_ptr<juce::AccessibilityHandler> createAccessibilityHandler() override;

private:
    static constexpr int maxRating = 5;

    void rate (int);
    juce::Rectangle<int> getStarsBounds() const;

    const juce::Image stars;
    ValueDrag drag;
    int rating = 0;
    bool dragging = false, clearing = false;
};

/** A picture at its shown size, which the mouse passes through. */
class QvSimpleImageComponent : public juce::Component
{
public:
    explicit QvSimpleImageComponent (const juce::Image&);
    explicit QvSimpleImageComponent (const ControlSpec&); // of its bounds, only the position counts

    void paint (juce::Graphics&) override;

private:
    const juce::Image image;
};

/** Gives a part of its parent a tooltip and a cursor; the parent gets its mouse events. */
class QvTransparentComponent : public juce::Component, public juce::SettableTooltipClient
{
public:
    QvTransparentComponent (int width, int height);

    void mouseMove (const juce::MouseEvent& e) override { passOn (&Component::mouseMove, e); }
    void mouseDown (const juce::MouseEvent& e) override { passOn (&Component::mouseDown, e); }
    void mouseDrag (const juce::MouseEvent& e) override { passOn (&Component::mouseDrag, e); }
    void mouseUp (const juce::MouseEvent& e) override { passOn (&Component::mouseUp, e); }
    void mouseDoubleClick (const juce::MouseEvent& e) override { passOn (&Component::mouseDoubleClick, e); }

private:
    void passOn (void (juce::Component::*handler) (const juce::MouseEvent&), const juce::MouseEvent&);
};

/** A handle that its parent drags. Frames: at rest, selected. It sizes itself. */
class FXRoundPoint : public QvTransparentComponent
{
public:
    explicit FXRoundPoint (const juce::Image&);

    void setSelected (bool);
    bool isSelected() const noexcept { return strip.selected; }

    void paint (juce::Graphics&) override;

private:
    ImageStrip strip;
};

}
