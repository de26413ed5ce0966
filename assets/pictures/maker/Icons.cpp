/*
 * Paints the button pictures of the dark windows. A draw function reads the row's arguments once,
 * then hands drawFrames a function that paints one frame, told apart by its number. Frame 1 is the
 * lit, pressed or hovered look in most of them, while a few use the number to choose a sign.
 * Within a frame the ground comes first, often from drawKey, and the sign from placeGlyph goes
 * over it, so the order of the fills decides what stays visible. Nothing is kept between frames
 * apart from what was read from the row.
 */
#include "Icons.h"

#include "Glyphs.h"

using juce::Colour;
using juce::Graphics;

namespace
{

/** The key that a sign stands on in dark windows, like the buttons that the windows draw themselves. */
void drawKey (Graphics& g, juce::Rectangle<float> area, bool lit)
{
    // A lit key turns the light round. At rest a white veil fades from 0x1c to 0x0c downwards, so
    // the key seems raised; lit, a black veil grows from 0x1a to 0x30, so it seems sunk. Both are
    // translucent and let whatever was painted before show through.
    g.setGradientFill (juce::ColourGradient::vertical (Colour (lit ? 0x1a000000 : 0x1cffffff), 0,
                                                       Colour (lit ? 0x30000000 : 0x0cffffff), area.getBottom()));
    g.fillRoundedRectangle (area, 3.0f);
    g.setColour (Colour (lit ? 0x38000000 : 0x24ffffff));
    // The edge line stops 2.5 short of either side because the corners are rounded by 3; a full
    // line would stick out past them. With its middle at 0.25 and a width of 0.5 it fills exactly
    // the top half unit.
    g.drawLine (area.getX() + 2.5f, area.getY() + 0.25f, area.getRight() - 2.5f, area.getY() + 0.25f, 0.5f);
}

}

// Both frames show the same sign in the same place, and frame 1 differs by the sunk key and the
// glow. The sign is as wide as the whole frame.
juce::Image drawToggle (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        drawKey (g, area, frame == 1);
        // "playstop" is the one name that changes its sign: frame 0 asks for the glyph "playstop"
        // and frame 1 for "stop". Other names are used as they are in both frames.
        const auto name = row.argument (0) == "playstop" && frame == 1 ? "stop" : row.argument (0);
        const auto sign = placeGlyph (name, 0, 0, area.getWidth());
        if (frame == 1)
            drawGlowing (g, sign, Palette::accent);
        else
        {
            g.setColour (Palette::text.withMultipliedAlpha (0.82f));
            g.fillPath (sign);
        }
    });
}

juce::Image drawPush (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        drawKey (g, frameOf (row), frame == 1);
        g.setColour (frame == 1 ? Palette::accent : Palette::text);
        // The pressed sign moves down by half a unit to follow the key. Its size is fixed at 26
        // and does not come from the frame, unlike in drawToggle.
        g.fillPath (placeGlyph (row.argument (0), 0, frame == 1 ? 0.5f : 0, 26));
    });
}

// The frame number is ignored, so a row with several frames gets the same icon in each.
juce::Image drawIcon (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int) {
        const float size = frameOf (row).getWidth();
        g.setColour (Palette::dim);
        // Small icons get a lower last value so that their details do not run together: a width of
        // 24 gives 1.2, while 26 already gives 1.4.
        g.fillPath (placeGlyph (row.argument (0), 0, 0, size, size < 26 ? 1.2f : 1.4f));
    });
}

juce::Image drawPower (const Row& row)
{
    const bool rack = row.argument (0) == "rack";
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const juce::Rectangle<float> ring (2, 2, 22, 22);
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff4a4d50), 2, Colour (0xff1e2022), 24));
        g.fillEllipse (ring);
        // The inner disc runs from dark to light, against the outer one, which runs from light to
        // dark. The two opposite gradients make the button look like a dish within a raised rim.
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff26282a), 3, Colour (0xff34373a), 23));
        g.fillEllipse (ring.reduced (1.2f));
        // The signs are centred on the ring, whose middle is 2 + 11 = 13. The rack sign gives 5.5
        // + 7.5 = 13 both ways; the others give 5 + 8 = 13 across and 12.8 down, so they sit
        // slightly high.
        const auto sign =
            placeGlyph (row.argument (0), rack ? 5.5f : 5.0f, rack ? 5.5f : 4.8f, rack ? 15.0f : 16.0f, 1.5f);
        if (frame == 1)
        {
            g.setColour (Palette::accent.withAlpha (0.85f));
            // A line of 1.2 along a path 0.6 inside the edge covers the rim from 0 to 1.2, which
            // is just the band that the inner disc leaves free. Change the three numbers together.
            g.drawEllipse (ring.reduced (0.6f), 1.2f);
            drawGlowing (g, sign, Palette::accent);
        }
        else
        {
            g.setColour (Palette::dim);
            g.fillPath (sign);
        }
    });
}

// The argument holds the text and its colour, parted by a comma. The key stays unlit in both
// frames, since in frame 1 a coloured plate covers its middle.
juce::Image drawLetter (const Row& row)
{
    const auto parts = juce::StringArray::fromTokens (row.argument (0), ",", "");
    // The colour is written as six hex digits without opacity, so full opacity is added here:
    // "A,ff8000" gives 0xffff8000. With no second token the value reads as 0 and the plate becomes
    // black.
    const Colour colour (0xff000000u | (juce::uint32) parts[1].getHexValue32());
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        drawKey (g, area, false);
        if (frame == 1)
        {
            g.setGradientFill (juce::ColourGradient::vertical (colour.brighter (0.15f), 3, colour.darker (0.25f), 23));
            g.fillRoundedRectangle (area.reduced (3), 3);
        }
        g.setFont (getFace (Face::bold, 15));
        // The letter turns almost black on the coloured plate and stays light on the dark key, so
        // it needs plate colours that are not too dark.
        g.setColour (frame == 1 ? Colours::black.withAlpha (0.85f) : Palette::text.withMultipliedAlpha (0.82f));
        g.drawText (parts[0], area, juce::Justification::centred, false);
    });
}

juce::Image drawTab (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // The inset is half of the lit ring's width of 1.5, so the thicker line still ends exactly
        // at the frame's edge and is not cut off.
        const auto ring = frameOf (row).reduced (0.75f);
        g.setGradientFill (juce::ColourGradient::vertical (Colour (frame == 1 ? 0xff10546f : 0xff3f4346), 0,
                                                           Colour (frame == 1 ? 0xff06303f : 0xff26292b), 27));
        g.fillEllipse (ring);
        g.setColour (frame == 1 ? Palette::accent : Colour (0x33ffffff));
        g.drawEllipse (ring, frame == 1 ? 1.5f : 1.0f);
        g.setColour (frame == 1 ? Colours::white : Palette::text.withMultipliedAlpha (0.85f));
        // 4.75 + 17.5 + 4.75 = 27, the height that the gradient runs over, so the sign sits in the
        // middle of a tab of that size.
        g.fillPath (placeGlyph (row.argument (0), 4.75f, 4.75f, 17.5f, 1.25f));
    });
}

juce::Image drawArticulation (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // a pointed-up hexagon, so that the eight buttons close up like a honeycomb
        juce::Path cell;
        // A radius of 14.2 about 15 reaches from 0.8 to 29.2, and the outline adds half its width,
        // so the cell stays between 0.3 and 29.7. From flat side to flat side it is only about
        // 24.6 wide.
        cell.addPolygon ({ 15, 15 }, 6, 14.2f, 0);
        cell = cell.createPathWithRoundedCorners (3);
        // Three looks are told apart here: 0 is the plain one, 1 only lightens body and outline,
        // and 2 is on. Frame 1 therefore does not mean on, as it does in most of the other
        // buttons.
        const bool on = frame == 2;
        g.setGradientFill (juce::ColourGradient::vertical (Colour (on           ? 0xff0c85b0
                                                                   : frame == 1 ? 0xff55595c
                                                                                : 0xff43474a),
                                                           1, Colour (on ? 0xff054a63 : 0xff27292b), 29));
        g.fillPath (cell);
        g.setColour (on ? Palette::accent.brighter (0.3f) : Colour (frame == 1 ? 0x80ffffff : 0x3cffffff));
        g.strokePath (cell, juce::PathStrokeType (1.0f));
        g.setColour (on ? Colours::white : Palette::text);
        g.fillPath (placeGlyph (row.argument (0), 5, 5, 20, 1.35f));
    });
}

juce::Image drawFilter (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        drawKey (g, frameOf (row), frame == 1);
        auto curve = getGlyph (row.argument (0)).lines;
        // The glyph's bare lines are stretched about their middle at (13, 13) and moved to (25,
        // 13): the corner (0, 0) lands at (0.3, 1.04) and (26, 26) at (49.7, 24.96). This has to
        // come before the stroke is made, or the pen would be stretched too and its width would
        // vary with the direction of the line.
        curve.applyTransform (juce::AffineTransform::translation (-13, -13).scaled (1.9f, 0.92f).translated (25, 13));
        juce::Path line;
        juce::PathStrokeType (1.5f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded)
            .createStrokedPath (line, curve);
        // Where the stroke's outline overlaps itself, the overlap has to stay filled; with
        // even-odd filling it would become a hole.
        line.setUsingNonZeroWinding (true);
        if (frame == 1)
            return drawGlowing (g, line, Palette::accent);
        g.setColour (Palette::text.withMultipliedAlpha (0.85f));
        g.fillPath (line);
    });
}

juce::Image drawEffect (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // The half unit of inset keeps the border, which is 1 wide and centred on this edge,
        // within the frame.
        const auto area = frameOf (row).reduced (0.5f);
        g.setGradientFill (juce::ColourGradient::vertical (Colour (frame == 1 ? 0xff0e5f7e : 0xff45494c), 0,
                                                           Colour (frame == 1 ? 0xff073444 : 0xff25282a), 35));
        g.fillRoundedRectangle (area, 3);
        g.setColour (frame == 1 ? Palette::accent : Colour (0x30ffffff));
        g.drawRoundedRectangle (area, 3, 1);
        g.setColour (frame == 1 ? Colours::white : Palette::text.withMultipliedAlpha (0.85f));
        // 4.5 + 26 + 4.5 = 35, the length of the gradient, so the sign is centred in a button of
        // that size.
        g.fillPath (placeGlyph (row.argument (0), 4.5f, 4.5f, 26, 1.5f));
    });
}

juce::Image drawRoom (const Row& row)
{
    // The size is a small whole number that shrinks the back wall and sets the number of column
    // pairs. 0 gives a wall of 34 by 26 without columns, 3 one of 13 by 11. It has to stay below
    // 5, where the width would come to 34 - 35 = -1.
    const int size = row.argument (0).getIntValue();
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row).reduced (0.5f);
        const bool on = frame == 1;
        g.setGradientFill (juce::ColourGradient::vertical (Colour (on ? 0xff0b4258 : 0xff2e3133), 0,
                                                           Colour (on ? 0xff06222e : 0xff1c1e1f), 60));
        g.fillRoundedRectangle (area, 3);

        // a room seen from its door: the further away the back wall, the larger it is
        const auto back = juce::Rectangle<float> (60, 60)
                              .withSizeKeepingCentre (34.0f - 7.0f * (float) size, 26.0f - 5.0f * (float) size)
                              .translated (0, -2.0f);
        const auto line = on ? Palette::accent : Palette::dim;
        juce::Path floor;
        // The floor ends in the points (5, 54) and (55, 54), where the lower two edge lines below
        // also end. If one is moved, the other must follow.
        floor.addQuadrilateral (back.getX(), back.getBottom(), back.getRight(), back.getBottom(), 55, 54, 5, 54);
        g.setGradientFill (
            juce::ColourGradient::vertical (line.withAlpha (0.08f), back.getBottom(), line.withAlpha (0.34f), 54));
        g.fillPath (floor);
        g.setColour (line.withAlpha (0.16f));
        g.fillRect (back);
        g.setColour (line);
        g.drawRect (back, 1.2f);
        for (const auto& [from, to] : { std::pair (back.getTopLeft(), juce::Point<float> (5, 6)),
                                        std::pair (back.getTopRight(), juce::Point<float> (55, 6)),
                                        std::pair (back.getBottomLeft(), juce::Point<float> (5, 54)),
                                        std::pair (back.getBottomRight(), juce::Point<float> (55, 54)) })
            g.drawLine ({ from, to }, 1.2f);
        for (int i = 1; i <= size; ++i)                       // columns tell the halls apart
        {
            // t says how far a column stands from the back wall (0) towards the front (1): 0.62,
            // 0.38 and 0.24 for the first three. The shrinking gaps make the perspective.
            const float t = std::pow (0.62f, (float) i);
            const auto x = [&] (float wall, float edge) { return wall + (edge - wall) * t; };
            g.setColour (line.withAlpha (0.65f));
            for (const bool left : { true, false })
            {
                const float px = x (left ? back.getX() : back.getRight(), left ? 5.0f : 55.0f);
                // One t serves for both directions, so a column ends exactly on the slanting edges
                // of ceiling and floor. With size 1 the back wall starts at x 16.5 and spans y
                // 17.5 to 38.5; its left column stands at x 9.37 and runs from 10.37 to 48.11.
                g.drawLine (px, x (back.getY(), 6), px, x (back.getBottom(), 54), 1.0f);
            }
        }
        g.setColour (on ? Palette::accent : Colour (0x30ffffff));
        g.drawRoundedRectangle (area, 3, 1);
    });
}

juce::Image drawLibrary (const Row& row)
{
    const auto kind = row.argument (0);
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row).reduced (0.5f);
        g.setGradientFill (
            juce::ColourGradient::vertical (Colour (frame == 1 ? 0xff54585b : 0xff3f4346), 0, Colour (0xff26292b), 27));
        g.fillRoundedRectangle (area, 3);
        g.setColour (Colour (frame == 1 ? 0x70ffffff : 0x33ffffff));
        g.drawRoundedRectangle (area, 3, 1);

        // six strings over two pickups; the one that sounds is lit
        g.setColour (Palette::dim.withAlpha (0.55f));
        for (int i = 0; i < 6; ++i)
            g.fillRect (5.0f, 6.0f + 3.0f * (float) i, 34.0f, 0.6f);
        for (const bool neck : { true, false })
        {
            // For "neck" the last comparison lights the left pickup. Any word other than "both",
            // "finger" and "neck" makes it false == neck, which lights the right one, so an
            // unknown kind looks like the bridge pickup alone.
            const bool lit = kind == "both" || kind == "finger" || (kind == "neck") == neck;
            const juce::Rectangle<float> pickup (neck ? 12.0f : 26.5f, 4.5f, 5.5f, 18.0f);
            g.setColour (lit ? (kind == "finger" ? Palette::amber : Palette::accent) : Colour (0xff6c7073));
            g.fillRoundedRectangle (pickup, 1.5f);
            g.setColour (Colours::black.withAlpha (0.45f));
            // The dots are centred on the strings: 5.4 + 0.9 = 6.3 is also the middle of the first
            // string at 6.0 + 0.3, and both go on in steps of 3.
            for (int i = 0; i < 6; ++i)
                g.fillEllipse (pickup.getCentreX() - 0.9f, 5.4f + 3.0f * (float) i, 1.8f, 1.8f);
        }
        if (kind == "finger")                                  // a finger's tip from the right
        {
            juce::Path tip;
            // The finger is painted after strings and pickups because it has to cover them.
            tip.addRoundedRectangle (20.5f, 9.5f, 24, 8, 4);
            g.setColour (Colour (0xfff0d8c0));
            g.fillPath (tip);
            g.setColour (Colour (0xffc8a58a));
            g.fillRoundedRectangle (22.5f, 11.2f, 4.5f, 4.6f, 2);
        }
    });
}

juce::Image drawModes (const Row& row)
{
    const auto modes = juce::StringArray::fromTokens (row.argument (0), ",", "");
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // Each frame shows its own mode, and frames beyond the list repeat the last one: with two
        // modes, frame 2 shows the second again. An empty argument gives an empty mode, which
        // matches no branch and leaves the key bare.
        const auto mode = modes[juce::jmin (frame, modes.size() - 1)];
        // A row with a single mode is a plain switch, so frame 1 is the same sign lit. With
        // several modes the frame number already tells which one is chosen, and the key stays
        // unlit in all of them.
        const bool single = modes.size() == 1, on = single && frame == 1;
        const auto area = frameOf (row).reduced (1, 2);
        drawKey (g, area, on);
        const auto ink = on ? Palette::accent : Palette::text.withMultipliedAlpha (single ? 0.8f : 1.0f);
        g.setColour (ink);

        // x and y are the middle of the note's head. The hollow head is drawn on a smaller ellipse
        // because its line adds 0.6 on each side, which makes it about as large as the filled one.
        const auto note = [&] (float x, float y, bool filled = true) {
            if (filled)
                g.fillEllipse (x - 2.8f, y - 2.3f, 5.6f, 4.6f);
            else
                g.drawEllipse (x - 2.4f, y - 1.9f, 4.8f, 3.8f, 1.2f);
        };
        // The control point lies at the full rise, but a quadratic curve only gets half way to it.
        // The large slur from y 17 with a rise of 14 therefore peaks at y 10.
        const auto arc = [&] (float from, float to, float y, float rise) {
            juce::Path p;
            p.startNewSubPath (from, y);
            p.quadraticTo ((from + to) * 0.5f, y - rise, to, y);
            g.strokePath (p, juce::PathStrokeType (1.5f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded));
        };

        if (mode == "guitar" || mode == "keyboard")
        {
            if (mode == "guitar")
                return drawSign (g, "guitar", { 12, 3, 28, 28 }, ink, 1.5f);
            g.drawRoundedRectangle (13, 8, 26, 18, 2, 1.5f);
            for (int i = 1; i < 5; ++i)
            {
                const float x = 13.0f + 5.2f * (float) i;
                g.fillRect (x - 0.5f, 8.0f, 1.0f, 18.0f);
                // Four lines at 18.2, 23.4, 28.6 and 33.8 part five white keys. The third gets no
                // black key, which leaves the gap known from between E and F.
                if (i != 3)
                    g.fillRect (x - 1.7f, 8.0f, 3.4f, 10.5f);
            }
        }
        else if (mode == "solo")
        {
            note (24, 22);
            g.fillRect (25.6f, 8.0f, 1.4f, 14.0f);
        }
        else if (mode == "fifth" || mode == "octave")
        {
            const float gap = mode == "fifth" ? 6.5f : 11.0f;
            note (23, 24);
            note (23, 24 - gap);
            g.fillRect (24.8f, 7.0f, 1.4f, 17.0f);
            g.setFont (getFace (Face::bold, 12));
            g.drawText (mode == "fifth" ? "5" : "8", juce::Rectangle<float> (30, 10, 10, 14),
                        juce::Justification::centred, false);
        }
        else if (mode.startsWith ("legato"))
        {
            note (15, 23);
            // The second head is hollow for "legato1" only. "legato0" has dots in place of the
            // slur, and "legato2" adds a middle note with two small slurs under the large one.
            note (37, 23, mode != "legato1");
            if (mode == "legato0")
            {
                g.setColour (ink.withMultipliedAlpha (0.5f));
                for (int i = 0; i < 4; ++i)
                    g.fillEllipse (18.5f + 4.4f * (float) i, 13.5f, 1.8f, 1.8f);
            }
            else
                arc (15, 37, 17, 14);
            if (mode == "legato2")
            {
                note (26, 23);
                arc (15, 26, 18.5f, 7);
                arc (26, 37, 18.5f, 7);
            }
        }
        else if (mode == "openstring")
        {
            for (int i = 0; i < 4; ++i)
                g.fillRect (15.0f, 9.0f + 5.0f * (float) i, 26.0f, 1.2f);
            g.fillRect (14.0f, 7.5f, 3.0f, 18.4f);
            g.drawEllipse (7.6f, 7.2f, 4.4f, 4.4f, 1.4f);
        }
        else if (mode == "strokenoise")
        {
            juce::Path pick;
            pick.startNewSubPath (11, 9);
            pick.quadraticTo (18, 5.5f, 25, 9);
            pick.quadraticTo (24, 19, 18, 26);
            pick.quadraticTo (12, 19, 11, 9);
            g.strokePath (pick.createPathWithRoundedCorners (2), juce::PathStrokeType (1.5f));
            // The three bars share the middle line y 17 and shrink with their distance from the
            // pick: 16, 10.72 and 5.44 high, like a sound that dies away.
            for (const float r : { 0.0f, 4.4f, 8.8f })
                g.fillRect (29.0f + r, 17.0f - (8.0f - r * 0.6f), 1.5f, 2.0f * (8.0f - r * 0.6f));
        }
    });
}

juce::Image drawChoice (const Row& row)
{
    const auto signs = juce::StringArray::fromTokens (row.argument (0), ",", "");
    return drawFrames (row, [&] (Graphics& g, int frame) {
        drawKey (g, frameOf (row), false);
        g.setColour (frame == 1 ? Palette::accent : Palette::text);
        // The argument lists one sign for each frame. The frame number is not limited to the list
        // as in drawModes, so the list needs as many signs as the row has frames.
        g.fillPath (placeGlyph (signs[frame], 1.5f, 1.5f, 23, 1.1f));
    });
}

juce::Image drawLane (const Row& row)
{
    // what a lane of the sequencer plays: a stroke's direction, its strings (bar above or below) and its muting (cross)
    const auto kind = row.argument (0);
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const juce::Rectangle<float> area (0, 0, 15, 15);
        g.setGradientFill (juce::ColourGradient::vertical (Colour (frame == 1 ? 0xff0a7ea6 : 0xff484c4f), 0,
                                                           Colour (frame == 1 ? 0xff064c64 : 0xff303335), 15));
        g.fillRoundedRectangle (area, 3);
        // "muted" also begins with "mute", so it is told apart first. Muted strokes go on to the
        // arrow below, in amber at rest, and only the other words with "mute" get the cross.
        const bool muted = kind.startsWith ("muted");
        g.setColour (frame == 1 ? Colours::white : muted ? Palette::amber : Palette::text);
        // Words read as 0 and pass on to the signs below; only a kind that starts with a number
        // above 0 is written as text.
        if (kind.getIntValue() > 0)
        {
            g.setFont (getFace (Face::medium, 12.5f));
            return g.drawText (kind, area, juce::Justification::centred, false);
        }
        if (kind.startsWith ("mute") && ! muted)
        {
            g.setColour (frame == 1 ? Colours::white : Palette::red.brighter (0.3f));
            g.drawLine (4, 4, 11, 11, 1.6f);
            g.drawLine (11, 4, 4, 11, 1.6f);
            if (kind == "mute2")
                g.fillRect (3.0f, 12.4f, 9.0f, 1.3f);
            return;
        }
        const bool down = kind.contains ("down");
        // Tip and tail are mirrored about 7.5, the middle of the tile. The sign of back turns the
        // barbs towards the tail: down they end at 12.2 - 3.6 = 8.6, up at 2.8 + 3.6 = 6.4. A kind
        // without "down" points up.
        const float tip = down ? 12.2f : 2.8f, tail = down ? 2.8f : 12.2f, back = down ? -3.6f : 3.6f;
        g.drawLine (7.5f, tail, 7.5f, tip, 1.5f);
        g.drawLine (7.5f, tip, 4.4f, tip + back, 1.5f);
        g.drawLine (7.5f, tip, 10.6f, tip + back, 1.5f);
        // The bar stands beside the shaft near the top, on the left for "bass" and on the right
        // for "treble". A kind with neither ending gets no bar.
        if (kind.endsWith ("bass"))
            g.fillRect (2.0f, 2.6f, 3.2f, 1.5f);
        if (kind.endsWith ("treble"))
            g.fillRect (9.8f, 2.6f, 3.2f, 1.5f);
    });
}

juce::Image drawSlot (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        // The key looks the same in both frames; the chosen slot is told by its amber border and
        // text alone.
        drawKey (g, area, false);
        if (frame == 1)
        {
            g.setColour (Palette::amber);
            g.drawRoundedRectangle (area.reduced (0.5f), 3, 1);
        }
        g.setFont (getFace (Face::medium, 15));
        g.setColour (frame == 1 ? Palette::amber : Palette::text.withMultipliedAlpha (0.85f));
        g.drawText (row.argument (0), area, juce::Justification::centred, false);
    });
}
