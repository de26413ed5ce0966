/*
 * Paints a translucent dark plate with a light outline, then lets the text slider draw its number
 * over it in type 14 pixels high.
 */
#include "ui/guitar/GuitarKnob.h"

#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

GuitarKnob::GuitarKnob (ControlContext context, const ControlSpec& spec) : QvTextSlider (context, spec)
{
    setFont (baseFontSpec.createFont().withHeight (14.0f));
}

void GuitarKnob::paint (juce::Graphics& g)
{
    const auto area = getLocalBounds().toFloat();

    g.setColour (juce::Colour (0x73000000));
    g.fillRoundedRectangle (area.reduced (1.0f), Palette::cornerSize);
    g.setColour (juce::Colour (0x80ffffff));
    g.drawRoundedRectangle (area.reduced (0.5f), Palette::cornerSize, 1.0f);
    // The base class paints last, or the plate would dim the number.
    QvTextSlider::paint (g);
}

}
