/*
 * Holds the shapes and measures that the guitar's pictures share, and paints its separate parts:
 * headstock, tuning pegs, strings, glowing inlays, selector, capo and plectrum. Flat parts are
 * outlines given depth by paintRelief; the pegs and the selector's blade are solids described by a
 * distance function and a surface, which photograph turns into an image. stringY and gauge fix
 * where a string runs and how thick it is, so that wires painted in different pictures meet.
 * Positions are mostly in units of two pixels, doubled either by enlarged or by a scaled context.
 */
#include "GuitarParts.h"

#include "Solid.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;
using namespace norx::InstrumentBounds;

namespace GuitarParts
{

// Takes units to pixels. Use it for paths handed to castShadow, paintRelief or an unscaled
// context; under a context scaled by 2 it would double the size twice.
juce::Path enlarged (juce::Path path)
{
    path.applyTransform (juce::AffineTransform::scale (2.0f));
    return path;
}

juce::Path roundedBox (float x, float y, float w, float h, float corner)
{
    juce::Path path;
    path.addRoundedRectangle (x, y, w, h, corner);
    return path;
}

// Height of string s at x, on a straight line through its marker at the first position and the one
// at the last, x = 870. String 0 is the thickest and reads row 5, as the table is in the opposite
// order. Right of 870 the factor passes 1, which carries the line on to pickups and saddle.
float stringY (int s, float x)
{
    const auto& row = markerCentre[5 - s];
    return mix ((float) row[0], (float) row[numFrets - 1], (x - nut) / (870.0f - nut));
}

// s must be 0 to 5, from thickest to thinnest. Callers treat 0 to 2 as wound.
float gauge (int s)
{
    constexpr float widths[] = { 2.5f, 2.1f, 1.75f, 1.4f, 1.15f, 0.95f };
    return widths[s];
}

// Three strokes in a fixed order: a shadow below, the dark body, and a thin light line a little
// above the middle that makes it look round. For a width of 2.5 the shadow lies 3.9 lower, and the
// light is 1.05 wide and 0.4 higher.
void drawWire (Graphics& g, juce::Line<float> way, float width, bool wound)
{
    g.setColour (Colour (0x66000000));
    g.drawLine (way.getStartX(), way.getStartY() + width + 1.4f, way.getEndX(), way.getEndY() + width + 1.4f, width);
    g.setColour (wound ? Colour (0xff6f6a62) : Colour (0xff777c82));
    g.drawLine (way, width);
    g.setColour (wound ? Colour (0xffd9cfbe) : Colour (0xffe9eef2));
    g.drawLine (way.getStartX(), way.getStartY() - width * 0.16f, way.getEndX(), way.getEndY() - width * 0.16f,
                width * 0.42f);
}

// Position and radius are in units; the function doubles them itself, so it needs no scaled
// context.
void drawScrew (juce::Image& image, float x, float y, float radius)
{
    juce::Path head, slot;
    head.addEllipse (x - radius, y - radius, 2 * radius, 2 * radius);
    paintRelief (image, enlarged (head), radius, radius * 0.5f, [] (float, float, float) {
        return Surface { paint (0x9a968c), 1, 0.3f };
    });
    slot.addLineSegment ({ x - radius * 0.6f, y - radius * 0.35f, x + radius * 0.6f, y + radius * 0.35f },
                         radius * 0.32f);
    Graphics g (image);
    g.setColour (Colour (0xb0101214));
    g.fillPath (enlarged (slot));
}

// A slanted mark centred between a fret and the one before it. fret must be at least 1, since the
// entry before it is read too.
juce::Path inlay (int fret, float middle, float height)
{
    const auto left = (float) fretEnd[fret - 1], right = (float) fretEnd[fret];
    // The width is 38 percent of the gap between the frets. The slant follows the smaller of
    // height and gap, so marks in the narrow upper frets don't lean too far: a height of 44 in a
    // gap of 30 gives a slant of 4.8 and a width of 11.4.
    const float x = (left + right) * 0.5f, w = (right - left) * 0.19f,
                slant = std::min (height * 0.16f, (right - left) * 0.16f);
    juce::Path p;
    p.startNewSubPath (x - w + slant, middle - height * 0.5f);
    p.lineTo (x + w + slant, middle - height * 0.5f);
    p.lineTo (x + w - slant, middle + height * 0.5f);
    p.lineTo (x - w - slant, middle + height * 0.5f);
    p.closeSubPath();
    return p.createPathWithRoundedCorners (1.2f);
}

}

using namespace GuitarParts;

juce::Image drawHeadstock (const Row& row)
{
    juce::Path head;
    head.startNewSubPath (222, 20);
    head.cubicTo (204, 20, 200, 13, 184, 12.5f);
    head.lineTo (46, 7.5f);
    head.cubicTo (30, 7, 18, 3, 8, 6);
    head.cubicTo (1, 9, 4, 20, 10, 30);    // the crest: one wave, taller on the treble side
    head.cubicTo (18, 44, 15, 56, 10, 70);
    head.cubicTo (6, 82, 10, 100, 26, 104);
    head.lineTo (46, 104.5f);
    head.lineTo (184, 99.5f);
    head.cubicTo (200, 99, 204, 84, 222, 84);
    head.closeSubPath();

    juce::Image image (juce::Image::ARGB, row.width, row.height, true);
    paintRelief (image, enlarged (head), 5, 4, [] (float, float, float) {
        return Surface { paint (0xe6dabb), 0, 0.2f };
    });
    // The dark face is the same outline, shrunk by about 3 and 4 percent round a point near its
    // middle, which leaves the pale wood showing as a rim.
    auto face = head;
    face.applyTransform (juce::AffineTransform::scale (0.972f, 0.958f, 118, 56));
    paintRelief (image, enlarged (face), 3, 2, [] (float px, float py, float) {
        Surface s { mix (paint (0x0e0a08), paint (0x24160f), clouds (px * 0.006f, py * 0.2f, 3)), 0, 0.08f };
        s.coat = 0.45f;
        return s;
    });

    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setFont (getFace (Face::script, 24));
    juce::GlyphArrangement name;
    name.addFittedText (g.getCurrentFont(), "Norx", 20, 40, 44, 32, juce::Justification::centred, 1);
    juce::Path lettering;
    name.createPath (lettering);
    g.setGradientFill (juce::ColourGradient::vertical (Colour (0xfff8f4e6), 44, Colour (0xffb9a981), 68));
    g.fillPath (lettering);

    // posts: the three nearest to the nut on each side belong to the outer strings first
    for (int s = 0; s < 6; ++s)
    {
        const auto& tuner = tuners[s];
        // The tuner's place is given on the whole instrument; subtracting the headstock's corner
        // makes it local to this picture. The thick strings have their posts along the lower edge.
        const float x = (float) (tuner.x - headstock.x) + 14.5f, y = s < 3 ? 83.0f : 28.5f;
        juce::Path washer, post;
        washer.addEllipse (x - 9, y - 9, 18, 18);
        post.addEllipse (x - 4.2f, y - 4.2f, 8.4f, 8.4f);
        castShadow (image, enlarged (washer), 0, 3, 3, 0.8f);
        paintRelief (image, enlarged (washer), 4, 3.5f, [] (float, float, float) {
            return Surface { paint (0xd0d4d8), 1, 0.12f };
        });
        castShadow (image, enlarged (post), 0, 3, 3, 0.8f);
        paintRelief (image, enlarged (post), 4, 5, [] (float, float, float) {
            return Surface { paint (0xe4e7ea), 1, 0.1f };
        });

        // The string's height at the nut, made local to this picture, so the wire leaves the head
        // where the one on the neck begins.
        const float slot = stringY (s, nut) - (float) headstock.y;
        // The wire leaves the post on the side facing the middle of the head and ends at 223, just
        // past the head's edge at 222.
        drawWire (g, { x, y + (s < 3 ? -3.8f : 3.8f), 223, slot }, gauge (s) * 0.9f, s < 3);
        g.setColour (Colour (0xffcfc8ba));
        // Three rings with radii 4.6, 4.3 and 4.0, about the post's own radius of 4.2.
        for (int turn = 0; turn < 3; ++turn)                             // its windings round the post
            g.drawEllipse (x - 4.6f + 0.3f * (float) turn, y - 4.6f + 0.3f * (float) turn, 9.2f - 0.6f * (float) turn,
                           9.2f - 0.6f * (float) turn, 0.5f);
    }
    return image;
}

namespace
{

/** A tuning peg that stands out of the head's edge; turning it shows its narrow side. */
struct PegBody
{
    float turn;
    bool upwards;

    // Distance from p to the nearest surface of the peg: a shaft with a collar, joined softly to a
    // flat wing. The wing alone is turned about the shaft, because the other two are round.
    float distance (Vec p) const
    {
        // One model serves both edges of the head; mirroring the point mirrors the peg.
        if (! upwards)
            p.y = -p.y;
        const float shaft = rod (p, { 0, -25, 0 }, { 0, 2, 0 }, 2.3f);
        const float collar = box (p - Vec { 0, -2.5f, 0 }, { 3.8f, 1.6f, 3.8f }, 0.8f);
        const float c = std::cos (turn), s = std::sin (turn);
        const Vec q { p.x * c - p.z * s, p.y - 9.5f, p.x * s + p.z * c };
        // The wing is widest just above its middle and narrows along a parabola: 11.8 at q.y = 1,
        // about 8.6 at the outer end and 6.7 near the shaft.
        const float widest = 11.8f - 0.055f * (q.y - 1.0f) * (q.y - 1.0f);
        // Soft joins and a width that varies with height make this an estimate of the distance.
        // The factor 0.8 keeps it on the short side, so that a ray advancing by it is less likely
        // to step through the thin wing.
        return join (join (shaft, collar, 1.0f), box (q, { widest, 8.6f, 2.9f }, 2.8f), 1.2f) * 0.8f;
    }
    Surface surface (Vec) const { return { paint (0xdfe3e7), 1, 0.1f }; }
};

}

juce::Image drawTuner (const Row& row)
{
    const bool upwards = row.argument (0) == "upper";
    return stackFrames (row, [&] (int frame) {
        // The wing turns by 0.36 radians a frame: 0.84 at frame 0, 0.48 at frame 1 and 0.12 at
        // frame 2, where it is nearly flat to the viewer.
        const PegBody peg { 0.36f * (float) (2 - frame) + 0.12f, upwards };
        return photograph (row.width, row.frameHeight(), peg, 14, -14, 4);
    });
}

juce::Image drawString (const Row& row)
{
    // The argument counts strings as players do, so 6 is the thickest and becomes index 0, and 1
    // becomes 5. Other numbers would read outside the tables.
    const int s = 6 - row.argument (0).getIntValue();
    const auto& place = strings[s];
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto left = (float) place.x, width = (float) place.w, top = (float) place.y;
        // Heights at both ends, relative to the picture's top edge. The right end uses the saddle,
        // where the wires painted by the bridge take over.
        const float from = stringY (s, left) - top, to = stringY (s, saddle) - top;
        // Frame 0 is the string at rest. The others swing as far as the room above and below
        // allows, at most 4.2, times 0.9 in frame 1 and 0.55 otherwise. Taking off 0.3 of the
        // gauge, half the stroke's width, keeps the edge inside that room: the thickest string
        // with full room swings 3.03 in frame 1 and 1.56 after.
        if (frame == 0)
            return drawWire (g, { 0, from, width, to }, gauge (s), s < 3);

                           // swinging: the eye sees both ends of the way and a veil between them
        const float swing =
            juce::jmin (from, (float) place.h - from, 4.2f) * (frame == 1 ? 0.9f : 0.55f) - gauge (s) * 0.3f;
        // One half wave laid on the string's straight line, in 60 steps. The sine is zero at both
        // ends, so the string stays fixed there; a negative height bows it upwards.
        const auto bow = [&] (float height) {
            juce::Path p;
            p.startNewSubPath (0, from);
            for (int i = 1; i <= 60; ++i)
            {
                const float t = (float) i / 60.0f;
                p.lineTo (width * t, mix (from, to, t) + height * std::sin (t * 3.14159f));
            }
            return p;
        };
        const Colour metal = s < 3 ? Colour (0xffe2d8c6) : Colour (0xffeef2f5);
        juce::Path veil = bow (swing);
        // Goes back from right to left along the opposite bow, so that the two curves enclose one
        // area. Going forwards again would make the outline cross itself.
        for (int i = 60; i >= 0; --i)
        {
            const float t = (float) i / 60.0f;
            veil.lineTo (width * t, mix (from, to, t) - swing * std::sin (t * 3.14159f));
        }
        veil.closeSubPath();
        g.setColour (metal.withAlpha (0.26f));
        g.fillPath (veil);
        for (const float side : { -1.0f, 1.0f })
        {
            // The lower edge is the bright one in frame 1 and the upper edge in later swinging
            // frames, so the string seems to change sides.
            g.setColour (metal.withAlpha ((side > 0) == (frame == 1) ? 0.85f : 0.5f));
            g.strokePath (bow (swing * side), juce::PathStrokeType (gauge (s) * 0.6f));
        }
    });
}

juce::Image drawHarmonicInlays (const Row& row)
{
    return drawFrames (row, [] (Graphics& g, int) {
        // Moves the picture's corner to the origin, so that the marks can be placed with the
        // instrument's own coordinates.
        g.addTransform (juce::AffineTransform::translation ((float) (-harmonicInlays.x), (float) (-harmonicInlays.y)));
        for (const int fret : { 3, 5, 7, 9, 12 })
        {
            // The pair at fret 12 is smaller and closer together than on the neck: 20 high and 15
            // from the axis, against 25 and 18.
            juce::Path shape = fret == 12 ? inlay (fret, axis - 15, 20) : inlay (fret, axis, 44);
            if (fret == 12)
                shape.addPath (inlay (fret, axis + 15, 20));
            drawGlowing (g, shape, Colour (0xff00ecb4));
            g.setColour (Colours::white.withAlpha (0.55f));
            // A pale core at half the width and nine tenths of the height. At fret 12 both marks
            // shrink towards the axis as one shape, so their cores sit slightly nearer to it.
            g.fillPath (shape, juce::AffineTransform::scale (0.5f, 0.9f, shape.getBounds().getCentreX(), axis));
        }
    });
}

juce::Image drawSelector (const Row& row)
{
    struct Blade
    {
        float angle;
        float distance (Vec p) const
        {
            // The wing is measured in turned coordinates. The cap is round and can use p as it is.
            const Vec q = turned (p, angle);
            const float cap = disc (p, 12.5f, 3.5f, 1.4f);
            const float wing =
                box (q - Vec { 0, 1.5f, 3.5f }, { mix (4.2f, 1.9f, limit ((q.y + 12.0f) / 26.0f)), 13.5f, 4.0f }, 1.5f);
            return join (cap, wing, 2.0f) * 0.9f;
        }
        Surface surface (Vec p) const
        {
            const Vec q = turned (p, angle);
            // The white pointer line is a matter of colour alone: a narrow strip on the top of the
            // wing's front half, found in the same turned coordinates as the wing.
            if (std::abs (q.x) < 0.9f && q.y > 3 && p.z > 5)
                return { paint (0xffffff), 0, 0.4f, 0.5f };
            return p.z > 3.4f ? Surface { paint (0xe9dfc6), 0, 0.22f } : Surface { paint (0xcfd3d7), 1, 0.14f };
        }
    };

    // Degrees clockwise from straight up, 44 apart. The frame number is the index, so the row may
    // have at most four frames.
    constexpr float places[] = { -66, -22, 22, 66 };
    return stackFrames (row, [&] (int frame) {
        juce::Image image (juce::Image::ARGB, row.width, row.frameHeight(), true);
        juce::Path plate;
        // Plate and cap shadow are given in pixels, round the middle at 53. The dots below use
        // units, where the same middle is 26.5.
        plate.addEllipse (4, 4, 98, 98);
        castShadow (image, plate, 0, 4, 5, 0.6f);
        paintRelief (image, plate, 5, 4, [] (float, float, float) { return Surface { paint (0x141415), 0, 0.2f }; });

        Graphics g (image);
        {
            // The scale has to end with this block, or the blade's image, already in pixels, would
            // be drawn at twice its size.
            Graphics::ScopedSaveState state (g);
            g.addTransform (juce::AffineTransform::scale (2.0f));
            for (int i = 0; i < 4; ++i)
            {
                const auto at =
                    juce::Point<float> (26.5f, 26.5f).getPointOnCircumference (20.2f, places[i] * 3.14159f / 180.0f);
                if (i == frame)
                {
                    g.setColour (Palette::accent.withAlpha (0.35f));
                    g.fillEllipse (juce::Rectangle<float> (7, 7).withCentre (at));
                }
                g.setColour (i == frame ? Palette::accent.brighter (0.3f) : Colour (0xffb0a890));
                g.fillEllipse (juce::Rectangle<float> (3.2f, 3.2f).withCentre (at));
            }
        }
        juce::Path cap;
        cap.addEllipse (26, 26, 54, 54);
        // The blade comes as a separate image, so the shadow under it is cast here, from a circle
        // about the size of its cap.
        castShadow (image, cap, 0, 6, 6, 0.8f);
        const Blade blade { places[frame] * 3.14159f / 180.0f };
        g.drawImageAt (photograph (row.width, row.frameHeight(), blade, 10, -6, 4), 0, 0);
        return image;
    });
}

juce::Image drawCapo (const Row& row)
{
    juce::Image image (juce::Image::ARGB, row.width, row.height, true);
    const auto bar = enlarged (roundedBox (2.5f, 3, 8, 80, 3.5f));
    castShadow (image, bar, 2, 3, 4, 0.7f);
    paintRelief (image, bar, 7, 7, [] (float, float, float) { return Surface { paint (0x26292c), 0.5f, 0.28f }; });
    // The pad reaches 0.3 units beyond the bar's right edge, so a thin dark line of it shows
    // there.
    const auto pad = enlarged (roundedBox (8.2f, 9, 2.6f, 68, 1));
    paintRelief (image, pad, 2, 2, [] (float, float, float) { return Surface { paint (0x0d0d0e), 0, 0.8f }; });
    for (const float y : { 7.0f, 79.0f })
        drawScrew (image, 6.2f, y, 2.4f);
    return image;
}

juce::Image drawPlectrum (const Row& row)
{
    juce::Path pick;                                                     // lies flat, its tip towards the strings
    pick.startNewSubPath (6, 7);
    pick.cubicTo (14, 1.5f, 28, 1.5f, 36, 7);
    pick.cubicTo (39, 10, 38, 17, 35, 23);
    pick.cubicTo (31, 32, 26, 40, 21, 45);
    pick.cubicTo (16, 40, 11, 32, 7, 23);
    pick.cubicTo (4, 17, 3, 10, 6, 7);
    juce::Image image (juce::Image::ARGB, row.width, row.height, true);
    castShadow (image, enlarged (pick), 1, 3, 4, 0.6f);
    paintRelief (image, enlarged (pick), 8, 5, [] (float px, float py, float) {
        // Clouds shift the place where other clouds are read, which pulls the spots into the
        // streaks of tortoiseshell. The narrow ramp then parts dark from amber with fairly sharp
        // edges.
        const float shell = clouds (px * 0.05f + 3.0f * clouds (px * 0.03f, py * 0.03f, 2), py * 0.045f, 3);
        Surface s { mix (paint (0x3c1204), paint (0xd98a2c), ramp (0.34f, 0.62f, shell)), 0, 0.1f };
        s.coat = 1;
        return s;
    });
    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setFont (getFace (Face::script, 12));
    g.setColour (Colour (0xe0fff0d0));
    g.drawText ("Norx", juce::Rectangle<float> (5, 9, 32, 14), juce::Justification::centred, false);
    return image;
}
