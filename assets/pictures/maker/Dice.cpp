/*
 * Draws a die button, and a ring of twelve note names with its lit state. The ring and the lit
 * segments are separate pictures that both take their shape from stepSegment, with the same radii
 * 42 and 72. A lit frame laid over the ring therefore fits on its note, and a changed radius has
 * to change in both.
 */
#include "Controls.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;

namespace
{
constexpr float pi = 3.14159265f;
}

// The cube is a flat hexagon of radius 17, cut into three rhombi that meet at its middle c. Frame
// 1 is the pressed state: the whole cube sinks by 0.6 and its faces take on the accent colour.
juce::Image drawDice (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const bool down = frame == 1;
        const juce::Point<float> c (23, down ? 23.6f : 23.0f);
        const auto corner = [&] (float angle, float r) { return c.getPointOnCircumference (r, angle * pi / 180.0f); };
        const Colour faces[] = { Colour (0xffe9eef1), Colour (0xff8e979e), Colour (0xffb9c2c8) };
        const float r = 17;
        for (int side = 0; side < 3; ++side)                             // top, left, right
        {
            // Angles are degrees clockwise from twelve o'clock, and a points at the face's outer
            // corner. The left face has a = 240, so its other corners lie at 180 and 300.
            const float a = side == 0 ? 0.0f : side == 1 ? 240.0f : 120.0f;
            juce::Path face;
            const auto p1 = corner (a - 60, r), p2 = corner (a, r), p3 = corner (a + 60, r);
            face.addQuadrilateral (c.x, c.y, p1.x, p1.y, p2.x, p2.y, p3.x, p3.y);
            face = face.createPathWithRoundedCorners (2.4f);
            g.setColour (down ? fade (faces[side], Palette::accent, 0.45f) : faces[side]);
            g.fillPath (face);

            // u and v run from c along the two inner edges, so equal values stay on the face's
            // diagonal and (0.5, 0.5) is its middle.
            const auto spot = [&] (float u, float v) {
                const auto at = c + (p1 - c) * u + (p3 - c) * v;
                g.setColour (Colour (0xff20262a));
                g.fillEllipse (
                    juce::Rectangle<float> (side == 0 ? 4.4f : 3.6f, side == 0 ? 2.8f : 3.8f).withCentre (at));
            };
            if (side == 0)
                spot (0.5f, 0.5f);
            else if (side == 1)
            {
                spot (0.27f, 0.27f);
                spot (0.73f, 0.73f);
            }
            else
            {
                spot (0.25f, 0.25f);
                spot (0.5f, 0.5f);
                spot (0.75f, 0.75f);
            }
        }
    });
}

namespace
{
juce::Path stepSegment (int pitchClass, float inner, float outer)
{
    // A segment is 30 degrees wide and centred on its note: pitch class 0 points straight up and 3
    // points right. Cutting 0.03 radians off both ends leaves a gap of 0.06 between neighbours.
    const float width = 2 * pi / 12, start = width * ((float) pitchClass - 0.5f) + 0.03f;
    juce::Path segment;
    segment.addPieSegment (74 - outer, 74 - outer, 2 * outer, 2 * outer, start, start + width - 0.06f, inner / outer);
    return segment;
}
}

juce::Image drawStepCircle (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int) {
        static const char* names[] = { "C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B" };
        g.setFont (getFace (Face::medium, 12));
        for (int i = 0; i < 12; ++i)
        {
            const bool sharp = juce::String (names[i]).length() > 1;
            // The gradient spans the whole picture, 0 to 148, so the ring is shaded as one body.
            g.setGradientFill (juce::ColourGradient::vertical (Colour (sharp ? 0xff2b2e30 : 0xff4c5154), 0,
                                                               Colour (sharp ? 0xff1e2022 : 0xff36393c), 148));
            g.fillPath (stepSegment (i, 42, 72));
            // 57 is halfway between the radii 42 and 72.
            const auto at = juce::Point<float> (74, 74).getPointOnCircumference (57, 2 * pi * (float) i / 12);
            g.setColour (Palette::text.withAlpha (sharp ? 0.6f : 0.95f));
            g.drawText (names[i], juce::Rectangle<float> (24, 16).withCentre (at), juce::Justification::centred, false);
        }
    });
}

juce::Image drawStepSegments (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // The frame number is the pitch class.
        const auto segment = stepSegment (frame, 42, 72);
        g.setColour (Palette::accent.withAlpha (0.42f));
        g.fillPath (segment);
        g.setColour (Palette::accent);
        g.strokePath (segment, juce::PathStrokeType (1.5f));
    });
}
