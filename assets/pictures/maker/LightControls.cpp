/*
 * Paints small flat controls as strips of frames. Each function passes drawFrames a callback,
 * which is told the frame number and picks colours and shapes from it, so the frame number alone
 * carries the state of the control. Apart from the text button, which asks frameOf for its area,
 * the shapes use fixed pixel coordinates and do not follow a change of size in the row.
 */
#include "Controls.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;

// The frame number is the count of filled stars: frame 3 fills stars 0 to 2 and outlines 3 and 4,
// so showing none to five takes six frames.
juce::Image drawStars (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        for (int i = 0; i < 5; ++i)
        {
            juce::Path star;
            // The centres lie 15 pixels apart, from 7.5 to 67.5; with an outer radius of 6.6 at
            // least 1.8 pixels stay free between neighbours.
            star.addStar ({ 7.5f + 15.0f * (float) i, 13.4f }, 5, 2.9f, 6.6f, 0);
            star = star.createPathWithRoundedCorners (0.8f);
            g.setColour (i < frame ? Colour (0xfff0a800) : Colour (0xff7d868c));
            if (i < frame)
                g.fillPath (star);
            else
                g.strokePath (star, juce::PathStrokeType (0.9f));                // seen on a selected row too
        }
    });
}

juce::Image drawHandle (const Row& row)
{
    // The argument is written as rrggbb. Without the added top byte its alpha would be 0 and the
    // handle invisible: f0a800 becomes 0xfff0a800.
    const Colour colour (0xff000000u | (juce::uint32) row.argument (0).getHexValue32());
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const juce::Rectangle<float> disc (1.5f, 1.5f, 12, 12);
        if (frame == 1)
        {
            // The halo goes first, so that the white disc covers its middle and leaves a ring of
            // 1.4 pixels. It spans 0.1 to 14.9, which just fits 15 pixels.
            g.setColour (colour.withAlpha (0.3f));
            g.fillEllipse (disc.expanded (1.4f));
        }
        g.setColour (Colours::white);
        g.fillEllipse (disc);
        g.setGradientFill (juce::ColourGradient::vertical (colour.brighter (0.2f), 2, colour.darker (0.15f), 13));
        // The smaller inset in frame 1 widens the coloured disc from 8.4 to 10 pixels and thins
        // the white rim.
        g.fillEllipse (disc.reduced (frame == 1 ? 1.0f : 1.8f));
        g.setColour (Colours::white);
        g.fillEllipse (disc.reduced (4.4f));
    });
}

juce::Image drawTextButton (const Row& row)
{
    // An argument other than "white" gives the dark button.
    const bool white = row.argument (0) == "white";
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // Half a pixel inwards, the outline of width 1 covers whole pixels and stays sharp.
        const auto area = frameOf (row).reduced (0.5f);
        // Frames 0 and 1 are lighter at the top. Frame 2 turns the slope round, darker at the top,
        // so that the button looks sunk in.
        const Colour top = white ? Colour (frame == 2   ? 0xffd8dde0
                                           : frame == 1 ? 0xffffffff
                                                        : 0xfffafafa)
                                 : Colour (frame == 2   ? 0xff25282a
                                           : frame == 1 ? 0xff55595c
                                                        : 0xff474b4e),
                     bottom = white ? Colour (frame == 2   ? 0xffe6eaec
                                              : frame == 1 ? 0xfff0f4f6
                                                           : 0xffe6e6e6)
                                    : Colour (frame == 2   ? 0xff2e3133
                                              : frame == 1 ? 0xff3f4346
                                                           : 0xff323537);
        fillSlope (g, area, 3, top, bottom);
        g.setColour (frame > 0 ? (white ? Palette::deepAccent : Palette::accent).withAlpha (0.8f)
                               : Colour (white ? 0xffb4b4b4 : 0xff1a1b1c));
        g.drawRoundedRectangle (area, 3, 1);
    });
}

juce::Image drawCheckBox (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // The outline lies half outside this square and so reaches from 0.5 to 14.5.
        const juce::Rectangle<float> area (1, 1, 13, 13);
        g.setColour (frame == 1 ? Colour (0xff0098cc) : Colours::white);
        g.fillRoundedRectangle (area, 2.5f);
        g.setColour (frame == 1 ? Palette::deepAccent : Colour (0xff9a9a9a));
        g.drawRoundedRectangle (area, 2.5f, 1);
        if (frame == 1)
        {
            juce::Path tick;
            tick.startNewSubPath (4, 7.8f);
            tick.lineTo (6.6f, 10.4f);
            tick.lineTo (11, 4.8f);
            g.setColour (Colours::white);
            g.strokePath (tick,
                          juce::PathStrokeType (1.7f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded));
        }
    });
}

juce::Image drawRadioButton (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const juce::Rectangle<float> area (1, 1, 13, 13);
        g.setColour (Colours::white);
        g.fillEllipse (area);
        g.setColour (frame == 1 ? Colour (0xff0098cc) : Colour (0xff9a9a9a));
        g.drawEllipse (area, frame == 1 ? 1.5f : 1.0f);
        // The dot takes the blue set for the outline, so a colour set in between would change it
        // too.
        if (frame == 1)
            g.fillEllipse (area.reduced (3.4f));
    });
}

juce::Image drawMakerLogo (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        g.setColour (frame == 1 ? Palette::deepAccent : Colour (0xff3a3a3a));
        juce::Path mark;                                                 // a plectrum with a string's wave cut out
        mark.startNewSubPath (3, 9);
        mark.quadraticTo (12, 3.5f, 21, 9);
        mark.quadraticTo (19.5f, 20, 12, 27);
        mark.quadraticTo (4.5f, 20, 3, 9);
        g.fillPath (mark.createPathWithRoundedCorners (2));
        juce::Path wave;
        // The wave is painted over the mark, not erased from it. It starts and ends two pixels
        // outside the mark, so that the cut reaches both edges.
        wave.startNewSubPath (1, 14);
        wave.cubicTo (8, 8, 16, 20, 23, 14);
        g.setColour (Colour (0xfff6f6f6));
        g.strokePath (wave, juce::PathStrokeType (1.6f));
        // The wave has changed the colour, so the lettering has to set the mark's colour again.
        g.setColour (frame == 1 ? Palette::deepAccent : Colour (0xff3a3a3a));
        g.setFont (getFace (Face::medium, 21).withExtraKerningFactor (0.04f));
        g.drawText ("Vantrel", juce::Rectangle<float> (28, 0, 79, 31), juce::Justification::centredLeft, false);
    });
}
