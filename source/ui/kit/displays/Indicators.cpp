#include "ui/kit/displays/Indicators.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/ReadOnlyHandler.h"

namespace norx
{

QvCircleV4::QvCircleV4 (ImageData background, ImageData segments, int segmentCount)
    : backgroundImage (getCachedImage (background)), segmentImages (getCachedImage (segments)),
      numSegments (segmentCount)
{
    setSize (backgroundImage.getWidth() / 2, backgroundImage.getHeight() / 2);
}

void QvCircleV4::lightSegment (int segment)
{
    if (juce::isPositiveAndBelow (segment, numSegments) && ! isLit (segment))
    {
        litSegments.setBit (segment);
        repaint();
    }
}

void QvCircleV4::clearSegments()
{
    litSegments.clear();
    repaint();
}

bool QvCircleV4::isLit (int segment) const { return litSegments[segment]; }

void QvCircleV4::paint (juce::Graphics& g)
{
    drawImageAtHalfSize (g, 0, 0, backgroundImage);
    const auto strip = FrameStrip::forHeight (segmentImages, getHeight());

    for (int segment = 0; segment < numSegments; ++segment)
        if (isLit (segment))
            strip.draw (g, segment, strip.getShownSize());
}

//==============================================================================
QvStarsV4::QvStarsV4() : stars (getCachedImage (BinaryData::WhiteIconSStar2_png))
{
    setBounds (FrameStrip (stars, maxRating + 1).getShownSize());
    setWantsKeyboardFocus (true);
    setTitle ("Rating");
}

void QvStarsV4::setRating (int newRating)
{
    if (const auto old = std::exchange (rating, juce::jlimit (0, maxRating, newRating)); old != rating)
        repaint();
}

void QvStarsV4::rate (int newRating)
{
    if (newRating != rating)
    {
        setRating (newRating);
        sendChangeMessage();
    }
}

juce::Rectangle<int> QvStarsV4::getStarsBounds() const
{
    const auto size = FrameStrip (stars, maxRating + 1).getShownSize();
    return size.withPosition (std::max (0, (getWidth() - size.getWidth()) / 2),
                              std::max (0, (getHeight() - size.getHeight()) / 2));
}

void QvStarsV4::paint (juce::Graphics& g) { FrameStrip (stars, maxRating + 1).draw (g, rating, getStarsBounds()); }

void QvStarsV4::mouseDown (const juce::MouseEvent& e)
{
    clearing = e.mods.isRightButtonDown() || e.mods.isAltDown();
    if (clearing)
        rate (0);

    drag = { .start = (double) rating, .maximum = maxRating, .extent = stars.getWidth() / 2.0 };
}

void QvStarsV4::mouseDrag (const juce::MouseEvent& e)
{
    dragging = true;
    rate (juce::roundToInt (drag.getValue (e.getDistanceFromDragStartX())));
}

void QvStarsV4::mouseUp (const juce::MouseEvent& e)
{
    dragging = false;

    // However long it was held: what moved by less than half a star, and so dragged nothing, is a click.
    const auto area = getStarsBounds();
    const auto isClick = 2 * maxRating * std::abs (e.getDistanceFromDragStartX()) < area.getWidth();

    if (isClick && ! clearing && area.contains (e.getPosition()))
        rate (1 + (e.x - area.getX()) * maxRating / area.getWidth());
}

std::unique_ptr<juce::AccessibilityHandler> QvStarsV4::createAccessibilityHandler()
{
    return createReadOnlyHandler (*this, [this] { return juce::String (rating) + " Stars"; });
}

//==============================================================================
QvSimpleImageComponent::QvSimpleImageComponent (const juce::Image& shown) : image (shown)
{
    setSize (image.getWidth() / 2, image.getHeight() / 2);
    setInterceptsMouseClicks (false, false);
}

QvSimpleImageComponent::QvSimpleImageComponent (const ControlSpec& spec)
    : QvSimpleImageComponent (getCachedImage (spec.picture))
{
    const auto place = getLocalBounds().withPosition (spec.bounds.x, spec.bounds.y);
    applySpec (*this, spec);
    setBounds (place);
}

void QvSimpleImageComponent::paint (juce::Graphics& g) { drawImageAtHalfSize (g, 0, 0, image); }

//==============================================================================
QvTransparentComponent::QvTransparentComponent (int width, int height)
{
    setSize (width, height);
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

void QvTransparentComponent::passOn (void (juce::Component::*handler) (const juce::MouseEvent&),
                                     const juce::MouseEvent& e)
{
    if (auto* parent = getParentComponent())
        (parent->*handler) (e.getEventRelativeTo (parent));
}

FXRoundPoint::FXRoundPoint (const juce::Image& image)
    : QvTransparentComponent (image.getWidth() / 2, image.getWidth() / 2), strip (ImageStrip::fromImage (image))
{
}

void FXRoundPoint::setSelected (bool shouldBeSelected)
{
    if (std::exchange (strip.selected, shouldBeSelected) != shouldBeSelected)
        repaint();
}

void FXRoundPoint::paint (juce::Graphics& g) { strip.draw (g, {}); }

}
