/*
 * Draws the parts that pages are built from: raised panels, sunken wells, grooves and labels. Each
 * is layered from translucent fills and gradients, so the order of the calls within a function
 * matters. Nothing is kept between calls, but the colour, gradient or font set last stays on the
 * Graphics.
 */
#include "Panels.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;

void drawPanel (Graphics& g, juce::Rectangle<float> r)
{
    // Five widening layers make a soft shadow, about 0.21 black where all overlap. The opaque pane
    // then hides its middle.
    for (int i = 5; i > 0; --i)
    {
        g.setColour (Colours::black.withAlpha (0.045f));
        g.fillRoundedRectangle (r.expanded ((float) i).translated (0, 2), 5.0f + (float) i);
    }
    juce::ColourGradient pane (Colour (0xff34383b), 0, r.getY(), Colour (0xff1a1c1e), 0, r.getBottom(), false);
    pane.addColour (0.08, Colour (0xff2c2f32));
    pane.addColour (0.4, Colour (0xff25282a));
    g.setGradientFill (pane);
    g.fillRoundedRectangle (r, 5);
    g.setGradientFill (juce::ColourGradient::vertical (Colour (0x50ffffff), r.getY(), Colour (0x0affffff),
                                                       r.getY() + r.getHeight() * 0.5f));
    // Reduced by half the line's width, so the outline stays inside the panel.
    g.drawRoundedRectangle (r.reduced (0.5f), 5, 1);
}

void drawWell (Graphics& g, juce::Rectangle<float> r, float corner, float depth)
{
    g.setColour (Colours::black.withAlpha (depth));
    g.fillRoundedRectangle (r, corner);
    // A shadow under the upper edge, gone after 4 pixels whatever the height; below that the
    // gradient stays transparent.
    g.setGradientFill (juce::ColourGradient::vertical (Colours::black.withAlpha (0.45f), r.getY(),
                                                       Colours::black.withAlpha (0.0f), r.getY() + 4));
    g.fillRoundedRectangle (r, corner);
    g.setGradientFill (
        juce::ColourGradient::vertical (Colour (0x00ffffff), r.getY(), Colour (0x2cffffff), r.getBottom()));
    g.drawRoundedRectangle (r.expanded (0.25f), corner, 0.5f);
}

void drawGroove (Graphics& g, float x, float y, float height)
{
    // Clear at both ends and strongest in the middle, so the groove fades out. Dark and light are
    // half a shown pixel each, side by side.
    const juce::ColourGradient dark = [&] {
        juce::ColourGradient c (Colour (0x00000000), x, y, Colour (0x00000000), x, y + height, false);
        c.addColour (0.5, Colour (0x80000000));
        return c;
    }();
    const juce::ColourGradient light = [&] {
        juce::ColourGradient c (Colour (0x00ffffff), x, y, Colour (0x00ffffff), x, y + height, false);
        c.addColour (0.5, Colour (0x22ffffff));
        return c;
    }();
    g.setGradientFill (dark);
    g.fillRect (x, y, 0.5f, height);
    g.setGradientFill (light);
    g.fillRect (x + 0.5f, y, 0.5f, height);
}

void drawLabel (Graphics& g, const juce::String& text, float centre, float y, float height, Colour colour,
                juce::Justification where)
{
    g.setFont (getFace (Face::condensed, height).withExtraKerningFactor (0.03f));
    g.setColour (colour);
    // For centre = 200 a right-justified text gets the box 140 to 200 and ends at 200, while
    // others get 140 to 260.
    const auto box = where.testFlags (juce::Justification::right)
                       ? juce::Rectangle<float> (centre - 60, y, 60, height + 1)
                       : juce::Rectangle<float> (centre - 60, y, 120, height + 1);
    g.drawText (text, box, where, false);
}
