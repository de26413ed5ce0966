/*
 * Draws signs for light windows, cursors, note markers and spare pictures. The row's first
 * argument picks the glyph or the kind of marker, and apart from one plain case the drawing is a
 * lambda that drawFrames calls for each frame. Coordinates are shown pixels from the frame's top
 * left. Where states differ, the frame number chooses the colours.
 */
#include "Signs.h"

#include "Glyphs.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;

// Only frame 1 is blue; frame 0 and any after 1 share the grey.
juce::Image drawWhite (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        g.setColour (frame == 1 ? Palette::deepAccent : Palette::ink);
        g.fillPath (placeGlyph (row.argument (0), 0, 0, frameOf (row).getWidth(), 1.5f));
    });
}

juce::Image drawWhiteTab (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto ring = frameOf (row).reduced (1);
        if (frame == 1)
        {
            // The gradient's end and the glyph's place below are fixed numbers, not taken from the
            // row, so a tab of another size needs them changed too.
            g.setGradientFill (juce::ColourGradient::vertical (Palette::accent, 0, Colour (0xff0088bc), 27));
            g.fillEllipse (ring);
        }
        g.setColour (frame == 1 ? Colours::white : Palette::ink);
        g.fillPath (placeGlyph (row.argument (0), 4, 4, 19, 1.35f));
    });
}

juce::Image drawCursor (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int) {
        // turned and moved so that the tool's tip lies on the hot spot that the map gives it
        auto sign = placeGlyph (row.argument (0), 0, 0, 26, 1.6f);
        const auto number = [&row] (int i) { return row.argument (i).getFloatValue(); };
        // Turns by argument 1, in degrees, around (13, 13), half of the 26 above, and only then
        // shifts by arguments 2 and 3, so the shift isn't turned along. Missing arguments read as
        // 0.
        sign.applyTransform (juce::AffineTransform::rotation (juce::degreesToRadians (number (1)), 13, 13)
                                 .translated (number (2), number (3)));
        g.setColour (Colours::white);
        // The stroke goes first: the fill then covers its inner half and leaves a white rim of 1.3
        // pixels, which keeps the dark cursor visible on dark ground.
        g.strokePath (sign, juce::PathStrokeType (2.6f, juce::PathStrokeType::beveled));
        g.setColour (Colour (0xff101214));
        g.fillPath (sign);
    });
}

juce::Image drawMark (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int) {
        g.setColour (Colour (0xfff0f0f0));
        g.fillPath (placeGlyph (row.argument (0), -1.6f, -1.6f, 13.2f, 1.0f));
    });
}

juce::Image drawMarker (const Row& row)
{
    // a sounding note on the neck: colour by technique, so that it can be told at ten pixels
    const auto sign = row.argument (0);
    // hammer, pulloff and unknown names fall through to the last colour; the test for slide covers
    // slideup and slidedown alike.
    const auto colour = sign == "sustain"                       ? 0xff00b0ec
                      : sign == "palmmute"                      ? 0xffec7800
                      : sign == "harmonic"                      ? 0xff00ecb4
                      : sign == "pinch" || sign == "artificial" ? 0xffb0ec00
                      : sign == "pop"                           ? 0xffec0038
                      : sign == "bottleneck"                    ? 0xffa078ff
                      : sign.startsWith ("slide")               ? 0xffecb400
                                                                : 0xffec50b0;
    return drawFrames (row, [&] (Graphics& g, int) {
        const bool diamond = sign == "harmonic" || sign == "pinch" || sign == "artificial";
        juce::Path shape;
        if (diamond)
            shape.addPolygon ({ 5, 5 }, 4, 4.9f, 0);
        else
            shape.addEllipse (0.6f, 0.6f, 8.8f, 8.8f);
        // Drawn before the fill, so only the outer half of the 1.2 wide stroke shows. The circle
        // runs from 0.6 to 9.4, and its rim thus ends at 0 and 10.
        g.setColour (Colours::black.withAlpha (0.55f));
        g.strokePath (shape, juce::PathStrokeType (1.2f));
        g.setGradientFill (
            juce::ColourGradient::vertical (Colour (colour).brighter (0.35f), 0, Colour (colour).darker (0.15f), 10));
        g.fillPath (shape);

        // hammer and slideup share a triangle, as do pulloff and slidedown; the colour tells them
        // apart. sustain, pop and harmonic end at the round dot.
        juce::Path detail;
        if (sign == "hammer" || sign == "slideup")
            detail.addTriangle (5, 2.6f, 7.4f, 6.6f, 2.6f, 6.6f);
        else if (sign == "pulloff" || sign == "slidedown")
            detail.addTriangle (5, 7.4f, 7.4f, 3.4f, 2.6f, 3.4f);
        else if (sign == "palmmute")
        {
            detail.addLineSegment ({ 3, 3, 7, 7 }, 1.3f);
            detail.addLineSegment ({ 7, 3, 3, 7 }, 1.3f);
        }
        // clang-format off
        else if (sign == "bottleneck")                      detail.addRoundedRectangle (4, 2.4f, 2, 5.2f, 1);
        else if (sign == "artificial")                      detail.addLineSegment ({ 5, 2.6f, 5, 7.4f }, 1.2f);
        else if (sign == "pinch")                           detail.addEllipse (3.8f, 3.8f, 2.4f, 2.4f);
        // clang-format on
        else
            detail.addEllipse (3.6f, 3.6f, 2.8f, 2.8f);
        g.setColour (Colours::white);
        g.fillPath (detail);
    });
}

juce::Image drawSpare (const Row& row)
{
    const auto kind = row.argument (0);
    if (kind == "plain")
    {
        // Fills the whole picture in its own pixels, without frames or transparency. The memory
        // may start uncleared because clear sets every pixel.
        juce::Image image (juce::Image::RGB, row.width, row.height, false);
        image.clear (image.getBounds(), Palette::ground);
        return image;
    }
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        g.setColour (frame == 0 ? Palette::dim : Palette::accent);
        g.fillPath (placeGlyph (kind, 0, 0, juce::jmin (area.getWidth(), area.getHeight())));
    });
}
