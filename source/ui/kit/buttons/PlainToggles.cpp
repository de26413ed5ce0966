/*
 * Toggle buttons that choose their frame from the toggle state, the mouse or both. The radio
 * button leaves its state to the page, while the switches flip on a click before clicked runs. The
 * one bound to a parameter writes its state in clicked and takes values back through showValue,
 * which sends no notification and so can't cause another write.
 */
#include "ui/kit/buttons/PlainToggles.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Painting.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

FXRadioButton::FXRadioButton (const ControlSpec& spec) : PictureButton (spec) { setToggleable (true); }

void FXRadioButton::paintButton (juce::Graphics& g, bool, bool) { drawHalf (g, getToggleState()); }

//==============================================================================
QvSimpleStateButton::QvSimpleStateButton (const ControlSpec& spec, bool withHoverOverlay)
    : PictureButton (spec), hoverOverlay (withHoverOverlay)
{
    setClickingTogglesState (true);
}

void QvSimpleStateButton::paintButton (juce::Graphics& g, bool highlighted, bool down)
{
    const auto strip = FrameStrip::forHeight (image, getHeight(), { 2, 3 });
    // The strip's frame count decides what is shown: two frames follow the toggle state, three the
    // mouse, with pressed before hovered. The overlay is added just to the first kind, as the
    // second has its own hover frame.
    const auto showsState = strip.size() == 2;

    g.setOpacity (isEnabled() ? 1.0f : Palette::disabledOpacity);
    strip.draw (g, showsState ? (getToggleState() ? 1 : 0) : down ? 2 : highlighted ? 1 : 0, getLocalBounds());

    if (showsState && highlighted && hoverOverlay)
        drawHoverOverlay (g, getLocalBounds());

    if (getButtonText().isEmpty())
        return;

    if (hasWhiteLook (*this))
    {
        g.setFont (baseFontSpec.createFont());

        if (down)
            g.setColour (juce::Colours::white);
    }
    else
    {
        g.setColour (findColour (juce::ToggleButton::textColourId));
    }

    // The button's text is a translation key, looked up at each paint.
    g.drawText (juce::translate (getButtonText()), getLocalBounds(), juce::Justification::centred, true);
}

//==============================================================================
FXStateButton::FXStateButton (ControlContext context, const ControlSpec& spec) : Bound (context, spec, spec)
{
    shortcuts.resetFirst = true;
    setToggleState (getParameterValue() > 0.0f, juce::dontSendNotification);
}

void FXStateButton::showValue (float value) { setToggleState (value >= 0.5f, juce::dontSendNotification); }

// The notification runs clicked, which writes the parameter, but only if the state changes: a
// reset to 1 writes when the switch is off and does nothing when it is on.
void FXStateButton::resetTo (float defaultValue) { setToggleState (defaultValue > 0.0f, juce::sendNotificationSync); }

void FXStateButton::clicked() { writeParameter (getToggleState() ? 1.0f : 0.0f); }

//==============================================================================
QvDualStateButton::QvDualStateButton (const ControlSpec& spec, ImageData pictureWhenOn)
    : PictureButton (spec), imageWhenOn (getCachedImage (pictureWhenOn))
{
    setClickingTogglesState (true);

    // Without bounds from the spec the button takes the size of one frame: a picture of 40 by 60
    // gives 40 by 30.
    if (getBounds().isEmpty())
        setSize (image.getWidth(), image.getHeight() / 2);
}

void QvDualStateButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    // The state picks the picture, the mouse the frame within it.
    FrameStrip (getToggleState() ? imageWhenOn : image, 2).draw (g, highlighted ? 1 : 0, getLocalBounds());
}

}
