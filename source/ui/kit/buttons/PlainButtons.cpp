/*
 * Paints simple buttons and a window's resize corner, choosing frame, overlay and opacity from the
 * mouse state at each paint. For the picture button, hasWhiteLook decides between an outlined
 * hover frame and the overlay or fade used elsewhere. The text button paints in a fixed order: its
 * ground, then colour and font, then the caption, which is measured in the font just set.
 */
#include "ui/kit/buttons/PlainButtons.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Painting.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"

namespace norx
{

FXClickButton::FXClickButton (const ControlSpec& spec) : PictureButton (spec) {}

void FXClickButton::setHoverHighlight (bool shouldHighlight) { hoverHighlight = shouldHighlight; }
void FXClickButton::setOverlayAboveImage() { overlayUnderImage = false; }

void FXClickButton::paintButton (juce::Graphics& g, bool highlighted, bool down)
{
    // Without a picture the overlay is the whole button, hovered or not.
    if (image.isNull())
    {
        drawHoverOverlay (g, getLocalBounds());
        return;
    }

    const auto isWhite = hasWhiteLook (*this);
    // At most one of veiled and faded is true; in the white look both are false, and the frame
    // below marks the hover.
    const auto veiled = highlighted && ! isWhite && hoverHighlight;
    const auto faded = highlighted && ! isWhite && ! hoverHighlight;

    if (highlighted && isWhite)
    {
        const auto area = getLocalBounds().toFloat();
        g.setColour (Palette::paleAccent);
        g.fillRoundedRectangle (area, Palette::cornerSize);
        g.setColour (Palette::accent);
        // Half a pixel of inset puts the line, 1 wide, wholly inside: in a button 40 wide it runs
        // from 0.5 to 39.5.
        g.drawRoundedRectangle (area.reduced (0.5f), Palette::cornerSize, 1.0f);
    }

    if (veiled && overlayUnderImage)
        drawHoverOverlay (g, getLocalBounds());

    // Set after the frame, because setColour replaces the opacity. Being disabled outranks the
    // hover fade.
    g.setOpacity (! isEnabled() ? Palette::disabledOpacity : faded ? Palette::hoverOpacity : 1.0f);
    drawHalf (g, down);

    if (veiled && ! overlayUnderImage)
        drawHoverOverlay (g, getLocalBounds());
}

//==============================================================================
FXClickTextButton::FXClickTextButton (const ControlSpec& spec, const juce::String& buttonText)
    : image (getCachedImage (spec.picture))
{
    applySpec (*this, spec);
    setButtonText (buttonText);
    // The button doesn't own this look.
    setLookAndFeel (&getLookAndFeelWhite());
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

void FXClickTextButton::setTextColour (juce::Colour colour)
{
    customColour = colour;
    repaint();
}

void FXClickTextButton::setFlatStyle() { flat = true; }
void FXClickTextButton::setKeepStar() { keepStar = true; }

void FXClickTextButton::paintButton (juce::Graphics& g, bool highlighted, bool down)
{
    drawGround (g, highlighted, down);

    // The flat ground stays pale while it is pressed: white letters would vanish on it.
    const auto inWhite = down && hasWhiteLook (*this) && (image.isValid() || ! flat);

    // White while pressed outranks the custom colour, which in turn outranks the colour of the
    // look.
    g.setColour (inWhite ? juce::Colours::white : customColour.value_or (findColour (textColourOnId)));
    // Must come before drawCaption, which takes its widths from the current font.
    g.setFont (getLookAndFeel().getTextButtonFont (*this, getHeight()));
    drawCaption (g);
}

void FXClickTextButton::drawGround (juce::Graphics& g, bool highlighted, bool down) const
{
    if (image.isValid())
    {
        const auto strip = FrameStrip::forHeight (image, getHeight(), { 1, 2, 3 });
        // Strips of one or two frames have nothing to show for the hover, so the overlay goes
        // under them instead.
        const auto hasHoverFrame = strip.size() == 3;

        if (highlighted && ! hasHoverFrame)
            drawHoverOverlay (g, getLocalBounds());

        // Pressed is the last frame, whatever the count: 0 of one, 1 of two, 2 of three. With a
        // single frame the picture therefore stays the same.
        strip.draw (g, down ? strip.size() - 1 : highlighted && hasHoverFrame ? 1 : 0, getLocalBounds());
    }
    else if (flat)
    {
        drawWhiteField (g, getLocalBounds(), FieldStyle::flat,
                        down          ? FieldState::active
                        : highlighted ? FieldState::hovered
                                      : FieldState::resting);
    }
    else
    {
        constexpr auto corner = 10.0f;
        const auto area = getLocalBounds().toFloat().reduced (1.0f);

        g.setColour (down ? Palette::accent : highlighted ? Palette::Argb { 0xffffffff } : Palette::field);
        g.fillRoundedRectangle (area, corner);

        if (! down)
        {
            g.setColour (highlighted ? Palette::Argb { 0xff5a5a5a } : Palette::strongOutline);
            g.drawRoundedRectangle (area, corner, 2.0f);
        }
    }
}

void FXClickTextButton::drawCaption (juce::Graphics& g) const
{
    const auto& caption = getButtonText();
    const auto font = g.getCurrentFont();
    const auto starred = keepStar && caption.endsWithChar ('*');
    auto area = getLocalBounds();

    // Too wide for the button: the star gets a strip of its own at the right, and the rest is
    // shortened with an ellipsis in what remains.
    if (starred && font.getStringWidth (caption) > getWidth())
    {
        // removeFromRight also shrinks the area, so the star must be drawn before the text.
        g.drawText ("*", area.removeFromRight (font.getStringWidth ("*") + 2), juce::Justification::centred, false);
        g.drawText (caption.dropLastCharacters (1), area, juce::Justification::centred, true);
    }
    else if (! starred && getName() == "url")
    {
        // The component's name, not its caption, selects this left-aligned form.
        g.drawText (caption, area.withX (6), juce::Justification::left, false);
    }
    else
    {
        g.drawText (caption, area, juce::Justification::centred, false);
    }
}

//==============================================================================
FXImageButton::FXImageButton (const ControlSpec& spec) : PictureButton (spec) {}

void FXImageButton::setImage (const juce::Image& newImage)
{
    // Images share their pixels by reference, so this copies none; drawing into the caller's image
    // later changes this one as well.
    image = newImage;
    repaint();
}

// Stretches the picture to the button's bounds, without keeping its proportions.
void FXImageButton::paintButton (juce::Graphics& g, bool, bool) { g.drawImage (image, getLocalBounds().toFloat()); }

//==============================================================================
QvDStateButton::QvDStateButton (const ControlSpec& spec) : PictureButton (spec) { setTriggeredOnMouseDown (true); }

void QvDStateButton::paintButton (juce::Graphics& g, bool highlighted, bool down)
{
    // Fades under the mouse, but the pressed frame is drawn in full.
    g.setOpacity (highlighted && ! down ? Palette::hoverOpacity : 1.0f);
    drawHalf (g, down);
}

//==============================================================================
CornerResizer::CornerResizer (juce::Component* toResize, juce::ComponentBoundsConstrainer* limits)
    : ResizableCornerComponent (toResize, limits)
{
}

void CornerResizer::paint (juce::Graphics& g)
{
    // Counting the drag keeps the hover frame while the pointer runs ahead of the corner.
    FrameStrip (image, 2).draw (g, isMouseOverOrDragging() ? 1 : 0, getLocalBounds());
}

}
