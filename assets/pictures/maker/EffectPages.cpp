/*
 * Paints the fixed background of an effect's page: panel, grooves, sunken wells, grids, scales and
 * captions. drawEffectPage paints the parts common to all kinds first, then takes one branch by
 * the row's first argument. The two helpers serve several branches: drawMeterColumns paints level
 * meters with their scale, and drawGridLine picks the colour for the line that follows. Positions
 * are in units of two pixels, since the context is scaled by 2 before anything is painted.
 */
#include "Panels.h"
#include "Scenes.h"

using juce::Colour;
using juce::Graphics;

namespace
{

// A meter is a pair of columns, 10 wide, at x and x + 25, in wells one unit larger all round. The
// caption is centred on the pair at x + 17.5. The scale is linear, with 0 dB at top and -60 at
// bottom: from 40 to 265, ten decibels take 37.5 units and -30 dB sits at 152.5.
void drawMeterColumns (Graphics& g, std::initializer_list<std::pair<float, const char*>> meters, float top,
                       float bottom)
{
    for (const auto& [x, name] : meters)
    {
        drawLabel (g, name, x + 17.5f, 24);
        drawWell (g, { x - 1, top - 1, 12, bottom - top + 2 }, 1.5f, 0.6f);
        drawWell (g, { x + 24, top - 1, 12, bottom - top + 2 }, 1.5f, 0.6f);
        for (int db = 0; db <= 60; db += 10)
        {
            const float y = top + (bottom - top) * (float) db / 60.0f;
            g.setColour (Colour (0x46ffffff));
            // The ticks fill the gap between the two wells. The last one would start on the bottom
            // edge, so it is held half a unit higher.
            g.fillRect (x + 13.0f, juce::jmin (y, bottom - 0.5f), 9.0f, 0.5f);
        }
    }
    // The numbers appear once, to the left of the first meter listed, so the list must not be
    // empty and its leftmost meter has to come first.
    const float x = meters.begin()->first - 4;
    for (int db = 0; db <= 60; db += 10)
        drawLabel (g, juce::String (-db), x, top + (bottom - top) * (float) db / 60.0f - 5, 9,
                   Palette::dim.withAlpha (0.8f), juce::Justification::centredRight);
}

// Sets the colour and draws nothing; the fill or stroke after it makes the line. Call it again
// after anything that changes the colour, such as a label.
void drawGridLine (Graphics& g, bool strong) { g.setColour (Colour (strong ? 0x48ffffff : 0x1cffffff)); }

}

juce::Image drawEffectPage (const Row& row)
{
    juce::Image image (juce::Image::ARGB, row.width, row.height, true);
    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    // An argument that matches none of the three names below gets the last branch.
    const auto kind = row.argument (0);

    drawPanel (g, { 3, 12, 1276, 294 });
    drawGroove (g, 58, 40, 220);
    drawGroove (g, 117, 40, 220);

    if (kind == "compressor")
    {
        // Six steps of 10 dB over a height of 209. The upright lines use the same step, so the
        // grid's left part is a square of 209 by 209, while the level lines run on over the full
        // 875.
        const float step = 209.0f / 6;
        drawWell (g, { 132, 45, 875, 209 }, 0, 0.5f);
        for (int i = 0; i <= 6; ++i)
        {
            drawGridLine (g, i == 0 || i == 6);
            g.fillRect (132.0f, 45.0f + step * (float) i, 875.0f, 0.5f);
            g.fillRect (132.0f + step * (float) i, 45.0f, 0.5f, 209.0f);
        }
        // The square's diagonal, where the level coming out equals the level going in.
        g.setColour (Colour (0x28ffffff));
        g.drawLine (132, 254, 341, 45, 0.7f);
        // Labels run from 0 to -50; the bottom line, -60, gets none.
        for (int i = 0; i < 6; ++i)
            drawLabel (g, juce::String (-10 * i), 1030, 41 + step * (float) i, 9, Palette::dim.withAlpha (0.8f),
                       juce::Justification::centredRight);
        drawLabel (g, "ATTACK", 1089, 55);
        drawLabel (g, "RELEASE", 1089, 143);
        drawMeterColumns (g, { { 1150.0f, "IN" }, { 1196.0f, "GR" }, { 1242.0f, "OUT" } }, 40, 265);
        for (const float x : { 498.0f, 561.0f, 624.0f, 687.0f })
            drawWell (g, { x, 269, 60, 26 });
        drawWell (g, { 1242, 279, 33, 24 });
    }
    else if (kind == "equaliser")
    {
        drawWell (g, { 130, 44, 1032, 211 }, 0, 0.5f);
        for (int i = 0; i <= 6; ++i)
        {
            const float y = 44.0f + 35.0f * (float) i;
            drawGridLine (g, i == 3);
            g.fillRect (130.0f, y, 1032.0f, 0.5f);
            // Lines are 6 dB apart from +18 down to -18, so i = 3 is 0 dB and gets the strong line
            // at y = 149.
            const int gain = 18 - 6 * i;
            drawLabel (g, (gain > 0 ? "+" : "") + juce::String (gain), 1182, y - 5, 9.5f, Palette::dim,
                       juce::Justification::centredRight);
        }
        // Three decades, 20 Hz to 20 kHz, spread logarithmically over 1031 units: 200 Hz lands a
        // third of the way along, near 475, and 1 kHz near 715.
        for (const int hz : { 20, 50, 100, 200, 500, 1000, 2000, 5000, 10000, 20000 })
            drawLabel (g, hz < 1000 ? juce::String (hz) : juce::String (hz / 1000) + "k",
                       131.0f + 1031.0f * std::log10 ((float) hz / 20.0f) / 3.0f, 256.5f, 9.5f);
        drawMeterColumns (g, { { 1242.0f, "OUT" } }, 40, 265);
        for (const float x : { 603.0f, 666.0f, 729.0f })
            drawWell (g, { x, 269, 60, 26 });
        drawWell (g, { 1242, 279, 33, 24 });
    }
    else if (kind == "echo")
    {
        // Angles are radians clockwise from the top, so the upper half runs from -90 to 90 degrees
        // and the lower from 90 to 270. The stroke takes the current colour, so drawGridLine has
        // to come first.
        const auto halfCircle = [&g] (float x, float y, float radius, bool above) {
            juce::Path arc;
            constexpr float quarter = 1.5707963f;
            arc.addCentredArc (x, y, radius, radius, 0, above ? -quarter : quarter, above ? quarter : 3 * quarter,
                               true);
            g.strokePath (arc, juce::PathStrokeType (0.6f));
        };
        for (const float x : { 344.0f, 909.0f })    // output levels hang from the top
        {
            juce::Path field;
            // The lower half of a ring round (x, 30), with a hole of radius 24 that matches the
            // smallest arc below.
            field.addPieSegment (x - 176, 30 - 176, 352, 352, 1.5707963f, 4.712389f, 24.0f / 176.0f);
            g.setColour (Colour (0x58000000));
            g.fillPath (field);
            for (const float radius : { 24.0f, 62.0f, 100.0f, 176.0f })
            {
                drawGridLine (g, radius > 170);
                halfCircle (x, 30, radius, false);
            }
        }
        juce::Path taps;
        taps.addPieSegment (626 - 200, 242 - 200, 400, 400, -1.5707963f, 1.5707963f, 0);
        g.setColour (Colour (0x88141618));
        g.fillPath (taps);
        for (int i = 1; i <= 8; ++i)
        {
            drawGridLine (g, i == 8 || i == 4);
            // Arcs are 25 apart up to the rim of the half disc at 200. The first three are drawn
            // one unit smaller, at 24, 49 and 74.
            halfCircle (626, 242, 25.0f * (float) i - (i < 4 ? 1.0f : 0.0f), true);
            drawLabel (g, juce::String (i), 626, 242.0f - 25.0f * (float) i + 1.0f, 8.5f,
                       Palette::dim.withAlpha (0.7f));
        }
        drawGridLine (g, true);
        g.fillRect (420.0f, 242.0f, 412.0f, 0.5f);
        g.fillRect (626.0f, 42.0f, 0.5f, 200.0f);
        drawLabel (g, "L", 414, 236, 12);
        drawLabel (g, "R", 838, 236, 12);
        drawMeterColumns (g, { { 1150.0f, "IN" }, { 1196.0f, "REV" }, { 1242.0f, "SEND" } }, 40, 265);
        for (const float x : { 392.0f, 487.0f, 582.0f, 677.0f, 772.0f, 867.0f })
            drawWell (g, { x, 269, 60, 26 });
        // Naming the type in the first element lets the others be bare braces.
        for (const auto& field : { juce::Rectangle<float> (284, 232, 60, 26),
                                   { 936, 232, 60, 26 },
                                   { 1150, 279, 35, 24 },
                                   { 1196, 279, 35, 24 } })
            drawWell (g, field);
    }
    else
    {
        drawWell (g, { 385, 50, 479, 180 }, 0, 0.5f);
        for (int i = 0; i <= 6; ++i)
        {
            drawGridLine (g, i == 0 || i == 6);
            g.fillRect (385.0f, 50.0f + 30.0f * (float) i, 479.0f, 0.5f);
        }
        drawLabel (g, "SIZE", 972, 74);
        drawLabel (g, "PRE-DELAY", 972, 162);
        drawLabel (g, "BASS", 1058, 74);
        drawLabel (g, "TREBLE", 1058, 162);
        // These meters start at 64 instead of 40, so ten decibels take 33.5 units here.
        drawMeterColumns (g, { { 1196.0f, "IN" }, { 1242.0f, "OUT" } }, 64, 265);
        for (const float x : { 463.0f, 558.0f, 653.0f, 748.0f, 843.0f })
            drawWell (g, { x, 269, 60, 26 });
        drawWell (g, { 1206, 279, 60, 24 });
    }
    return image;
}
