/*
 * Paints the fronts of seven amplifier heads, with the names and scales of their controls but not
 * the knobs themselves. drawFaceplate() picks the model, whose function builds up one image from
 * the covered box to the lettering; a later step paints over an earlier one, so the order matters.
 * Positions are in layout units of two pixels each, whereas the texture lambdas get pixels, hence
 * their x * 0.5f and 2 * 286. Control positions come from AmpHeadBounds.h; panels, screws and
 * lettering are placed by numbers here and must be moved by hand to match.
 */
#include "Boxes.h"
#include "Materials.h"
#include "Scenes.h"

#include "ui/editor/amp/AmpHeadBounds.h"

using juce::Colour;
using juce::Graphics;
using norx::Bounds;
using Area = juce::Rectangle<float>;
namespace Amp = norx::AmpHeadBounds;

namespace
{

constexpr float pi = 3.14159265f;

/** One control as it is printed on the panel. */
struct Print
{
    // In layout units. Only its centre counts for a control with a scale; without one, half its
    // height also sets how far away the name is.
    Bounds place;
    const char* name;
    float scale = 0;                        // radius of the figures round a knob, 0 for none
    bool below = false;
    // Used only with a scale. last must be greater than first, as their difference divides the
    // turn into shares.
    int first = 0, last = 10;               // as the knob's parameter runs
};

/** A mark at a share of a knob's turn; returns where its figure belongs. */
juce::Point<float> drawMark (Graphics& g, Bounds knob, float radius, float share)
{
    const auto centre = juce::Rectangle<int> (knob).toFloat().getCentre();
    // A knob turns through 270 degrees, and angle 0 points up: share 0 lies at -135 degrees, 0.5
    // at the top, 1 at +135. The caller has to set the colour and the scaling of g beforehand.
    const float angle = (share - 0.5f) * 1.5f * pi;
    g.drawLine ({ centre.getPointOnCircumference (radius - 3.2f, angle),
                  centre.getPointOnCircumference (radius - 0.6f, angle) },
                0.8f);
    return centre.getPointOnCircumference (radius + 4.0f, angle);
}

// Names the controls and, where scale is set, draws marks and figures round them. It opens a
// Graphics of its own, so its font, colour and transform are gone when it returns and callers set
// up theirs anew. A negative gap is allowed and pulls the name closer to the control.
void drawPrints (juce::Image& image, const std::vector<Print>& prints, Colour ink, Face face, float height, float gap)
{
    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setColour (ink);
    for (const auto& print : prints)
    {
        const auto box = juce::Rectangle<int> (print.place).toFloat();
        // The figures are centred 4 units outside the scale, so the name has to start farther out.
        // With scale 31 and gap 1.5 it begins 39.5 units from the knob's centre.
        const float reach = print.scale > 0 ? print.scale + 7.0f : box.getHeight() * 0.5f;
        const float y = print.below ? box.getCentreY() + reach + gap : box.getCentreY() - reach - gap - height;
        g.setFont (getFace (face, height).withExtraKerningFactor (0.04f));
        g.drawText (print.name, Area (box.getCentreX() - 50, y, 100, height), juce::Justification::centred, false);

        if (print.scale <= 0)
            continue;
        g.setFont (getFace (Face::condensed, height * 0.78f));
        // Small scales have no room for all figures, though each step still gets its mark: 31
        // shows every figure, 26 every second one, 25 only 0, 5 and 10.
        const int figureStep = print.scale > 30 ? 1 : print.scale > 25 ? 2 : 5;
        for (int i = print.first; i <= print.last; ++i)
        {
            // Counted from first, so that a knob running from 1 to 12 has its 1 at the left stop
            // and its 12 at the right one.
            const auto share = (float) (i - print.first) / (float) (print.last - print.first);
            const auto figure = drawMark (g, print.place, print.scale, share);
            if (i % figureStep == 0)
                g.drawText (juce::String (i), Area (12, 8).withCentre (figure), juce::Justification::centred, false);
        }
    }
}

/** The box that all seven stand in, with a strap handle's rivets left out: the picture ends above the lid's edge. */
template <typename Cover>
juce::Image newBox (const Row& row, const Cover& cover, float corner)
{
    // The image starts out cleared, which leaves it transparent outside the box's rounded corners.
    // The box spans 2 to 1066 across and 2 to 527 down; paintCorners() uses the same edges and has
    // to change with them.
    juce::Image image (juce::Image::ARGB, row.width, row.height, true);
    paintRelief (image, boxPath ({ 2, 2, 1064, 525 }, corner), 16, 13,
                 [&] (float x, float y, float) { return cover (x, y); });
    return image;
}

// Weave is whatever returns a Surface for a pixel: a Materials::Cloth or a lambda. The recess is
// shaded second, because it has to darken cloth that is already there. Callers then lay a slightly
// larger frame over the edge.
template <typename Weave>
void paintGrille (juce::Image& image, Area r, float corner, const Weave& cloth, float depth = 13)
{
    paintRelief (image, boxPath (r, corner), 1, 0, [&] (float x, float y, float) { return cloth (x, y); });
    shadeRecess (image, r, corner, depth);
}

// The shadow goes first: it falls on what lies behind, and the panel then covers the part beneath
// itself. One outline serves both, so they can't drift apart.
template <typename Plate>
void paintPanel (juce::Image& image, Area r, float corner, const Plate& plate)
{
    const auto outline = boxPath (r, corner);
    castShadow (image, outline, 0, 5, 6, 0.7f);
    paintRelief (image, outline, 3, 2.4f, [&] (float x, float y, float) { return plate (x, y); });
}

void paintCorners (juce::Image& image, float size, unsigned rgb)
{
    for (const bool right : { false, true })
        for (const bool bottom : { false, true })
        {
            // The upper left corner of the square that the cap fills, in layout units.
            const float x = right ? 1066 - size : 2, y = bottom ? 527 - size : 2;
            juce::Path cap;
            cap.startNewSubPath (0, 0);
            cap.lineTo (size, 0);
            cap.quadraticTo (size * 0.98f, size * 0.34f, size * 0.62f, size * 0.62f);
            cap.quadraticTo (size * 0.34f, size * 0.98f, 0, size);
            cap.closeSubPath();
            cap = cap.createPathWithRoundedCorners (6);
            // The cap is drawn for the upper left corner and mirrored for the others by a negative
            // scale. A mirrored cap extends backwards from its origin, so the origin moves to the
            // far edge: with size 44, a right cap starts at 2 * 1066 = 2132 pixels and reaches
            // back to 2044.
            cap.applyTransform (juce::AffineTransform::scale (right ? -2.0f : 2.0f, bottom ? -2.0f : 2.0f)
                                    .translated (2 * (right ? x + size : x), 2 * (bottom ? y + size : y)));
            castShadow (image, cap, 0, 3, 4, 0.7f);
            paintRelief (image, cap, 12, 9, [rgb] (float, float, float) {
                return Surface { paint (rgb), 0.9f, 0.2f };
            });
            // The screw keeps 0.3 of the size from the two outer edges, hence 0.7 on the mirrored
            // sides.
            paintScrew (image, x + size * (right ? 0.7f : 0.3f), y + size * (bottom ? 0.7f : 0.3f), 3);
        }
}

//======================================================================================================================
juce::Image delight57 (const Row& row)
{
    auto image = newBox (row, Materials::tweed, 16);
    const Area grille (70, 44, 928, 206);
    paintGrille (image, grille, 10, Materials::Cloth { 0x5b2417, 0x6f3420, 0xc9a050, 5, 9 });
    paintFrame (image, grille.expanded (3), 12, 4, [] (float, float, float) {
        return Surface { paint (0x4a2412), 0, 0.4f };
    });
    paintBadge (image, "57 Delight", getFace (Face::script, 60), { 374, 112, 320, 74 }, 0xf2ead2, 0.15f, 0.1f, 0.04f);

    const Area panel (262, 268, 560, 152);
    paintPanel (image, panel, 6, [] (float x, float y) { return Materials::brushed (x, y, 0xdfe3e6, 0.12f); });
    // 12 units inside the panel's edges, which lie at 262 and 822 across, 268 and 420 down.
    for (const float x : { 274.0f, 810.0f })
        for (const float y : { 280.0f, 408.0f })
            paintScrew (image, x, y, 3.4f);

    using namespace Amp::Delight57;
    // The two switches have no scale, so their names keep to half their height. The knobs run from
    // 1 to 12 instead of 0 to 10, and with scale 31 each of the twelve figures is printed.
    drawPrints (image,
                { { preOverdrive, "DRIVE", 0, true },
                  { power, "POWER", 0, true },
                  { knob (0), "TONE", 31, true, 1, 12 },
                  { knob (1), "GAIN", 31, true, 1, 12 },
                  { knob (2), "MASTER", 31, true, 1, 12 } },
                Colour (0xff2a1710), Face::bold, 10.5f, 1.5f);
    // A new Graphics has no scaling yet; without the transform the lettering would come out at
    // half its size and in the wrong place.
    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setColour (Colour (0xff5a1d12));
    g.setFont (getFace (Face::script, 27));
    g.drawText ("Fifty-Seven", Area (688, 322, 126, 34), juce::Justification::centred, false);
    g.setFont (getFace (Face::condensed, 9).withExtraKerningFactor (0.2f));
    g.drawText ("ALL TUBE", Area (688, 354, 126, 11), juce::Justification::centred, false);
    return image;
}

juce::Image twin65 (const Row& row, bool twang)
{
    const unsigned cover = twang ? 0x1f3f46 : 0x8a6a42;
    auto image = newBox (
        row, [cover] (float x, float y) { return Materials::leather (x, y, cover, 1.2f); }, 12);

    const Area panel (196, 56, 772, 118);
    if (twang)
        paintPanel (image, panel, 4, [] (float x, float y) {
            // The pattern changes 80 times more slowly along x than along y, which draws it out
            // into horizontal streaks.
            return Surface { paint (0x17181a) * (0.92f + 0.12f * clouds (x * 0.01f, y * 0.8f, 2)), 0.35f, 0.35f };
        });
    else
        paintPanel (image, panel, 4, [] (float x, float y) {
            return Surface { paint (0x4a2c1c) * (0.92f + 0.14f * clouds (x * 0.01f, y * 0.8f, 2)), 0.3f, 0.35f };
        });
    // Reduced rather than expanded as with the grille: this trim lies on the panel, just inside
    // its edge.
    paintFrame (image, panel.reduced (2.5f), 3, 1, [] (float, float, float) {
        return Surface { paint (0xd4d8dc), 1, 0.15f };
    });

    const Area grille (48, 206, 972, 300);
    if (twang)
        paintGrille (image, grille, 6, Materials::Cloth { 0xaab4b6, 0x4d5a60, 0xe6f2f4, 4, 6 });
    else
        paintGrille (image, grille, 6, Materials::Cloth { 0xdcc79c, 0xa98a58, 0x7a3a24, 5, 8 });
    paintFrame (image, grille.expanded (2.5f), 8, 4, [twang] (float, float, float) {
        return Surface { paint (twang ? 0xd8dcdf : 0x3c2414), twang ? 1.0f : 0.0f, 0.2f };
    });
    paintBadge (image, twang ? "65 Twang" : "65 Delight", getFace (Face::script, 60), { 84, 236, 276, 76 }, 0xe6eaee, 1,
                0.12f, 0.05f);

    using namespace Amp::Twin65;
    // Names stand above these controls. The knobs get no scale here, because their figures are on
    // the skirts; only the index lines further down belong to the panel.
    std::vector<Print> prints { { bright, "BRIGHT" }, { preOverdrive, "DRIVE" }, { power, "POWER" } };
    const char* names[] = { "VOLUME", "TREBLE", "MIDDLE", "BASS", "DRIVE", "LEVEL", "MASTER" };
    for (int i = 0; i < 7; ++i)
        prints.push_back ({ knob (i), names[i] });
    // Light in both variants, since both panels are dark. The names, the index lines and the
    // lettering share it.
    const Colour ink (twang ? 0xffe4e8ea : 0xfff0dfc0);
    drawPrints (image, prints, ink, Face::condensed, 10, 1.5f);

    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setColour (ink);
    for (int i = 0; i < 7; ++i) // where the skirts' figures are read
        g.fillRect ((float) knob (i).centreX() - 0.6f, 86.5f, 1.2f, 3.6f);
    g.setFont (getFace (Face::script, 24));
    g.drawText ("Sixty-Five", Area (776, 98, 112, 30), juce::Justification::centred, false);
    return image;
}

juce::Image jazz120 (const Row& row)
{
    auto image = newBox (
        row, [] (float x, float y) { return Materials::leather (x, y, 0x2b2d30, 0.9f); }, 8);
    const Area panel (36, 92, 996, 150);
    paintPanel (image, panel, 3, [] (float x, float y) {
        // Two stripes, 3 units high each, as line is either 0 or 1. The factor 2 turns layout
        // units into the pixels that y is given in.
        const float line = y > 2 * 105.0f && y < 2 * 108.0f ? 1.0f : y > 2 * 225.0f && y < 2 * 228.0f ? 1.0f : 0.0f;
        auto s = Materials::brushed (x, y, 0xb9c2ca, 0.32f);
        // Only the colour is exchanged, so the stripes keep the relief and shine of the brushed
        // metal.
        s.colour = mix (s.colour, paint (0x1b5f9c), line);
        return s;
    });
    const Area grille (36, 262, 996, 244);
    paintGrille (image, grille, 3, Materials::Cloth { 0x2b3035, 0x3d454d, 0x5d6a76, 4, 0 });
    paintFrame (image, grille.expanded (2), 4, 3, [] (float, float, float) {
        return Surface { paint (0xc8d0d8), 1, 0.2f };
    });
    paintBadge (image, "JAZZ 120", getFace (Face::bold, 50).withExtraKerningFactor (0.1f), { 66, 288, 210, 34 },
                0xdde3e8, 1);
    paintBadge (image, "STEREO CHORUS", getFace (Face::condensed, 30).withExtraKerningFactor (0.22f),
                { 68, 328, 206, 12 }, 0x2f8fd8, 0.2f);
    paintCorners (image, 44, 0x34383c);
    // Halfway down the panel, 92 + 150 / 2 = 167, and 12 units inside its left and right edges.
    for (const float x : { 48.0f, 1020.0f })
        paintScrew (image, x, 167, 4);

    using namespace Amp::Jazz120;
    std::vector<Print> prints { { bright, "BRIGHT" }, { power, "POWER" } };
    const char* names[] = { "VOLUME", "TREBLE", "MIDDLE", "BASS", "MASTER", "DISTORTION", "SPEED", "DEPTH", "CHORUS" };
    // Only the first eight have a scale from 0 to 10. The ninth is a switch with two positions and
    // gets its marks separately.
    for (int i = 0; i < 8; ++i)
        prints.push_back ({ knob (i), names[i], 25 });
    // Raising the place by 5 lifts the name alone and makes room for ON and OFF; the marks below
    // use the knob's true position.
    prints.push_back ({ knob (8).moved (0, -5), names[8] });
    drawPrints (image, prints, Colour (0xff14202c), Face::condensed, 10, 0.5f);
    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setColour (Colour (0xff14202c));
    g.setFont (getFace (Face::condensed, 7.8f));
    // drawMark() does two jobs within this call: it draws the mark and returns the spot for the
    // word. Shares 0.4 and 0.6 lie 27 degrees to the left and right of the top.
    for (const bool on : { false, true })
        g.drawText (on ? "ON" : "OFF", Area (20, 8).withCentre (drawMark (g, knob (8), 25, on ? 0.6f : 0.4f)),
                    juce::Justification::centred, false);
    g.setFont (getFace (Face::bold, 21).withExtraKerningFactor (0.06f));
    g.drawText ("JAZZ 120", Area (60, 148, 140, 24), juce::Justification::centred, false);
    g.setFont (getFace (Face::condensed, 9.5f).withExtraKerningFactor (0.12f));
    g.drawText ("SOLID STATE STEREO", Area (60, 172, 140, 12), juce::Justification::centred, false);
    return image;
}

juce::Image lead800 (const Row& row)
{
    auto image = newBox (
        row, [] (float x, float y) { return Materials::leather (x, y, 0x4a1418, 1.3f); }, 10);
    const Area front (52, 44, 964, 232);
    paintGrille (image, front, 5, Materials::Cloth { 0x1a1a1b, 0x3a3632, 0x6d5a34, 4, 0 }, 11);
    paintFrame (image, front.expanded (2), 6, 3, [] (float, float, float) {
        return Surface { paint (0xd9ae55), 1, 0.2f };
    });
    // Both inner ends move 14.5 units to the left with each row, so the gap slants: it runs from
    // 352 to 762 in the first row and from 294 to 704 in the last. The badge, from 374 to 684,
    // fits between them in all five.
    for (int i = 0; i < 5; ++i) // speed lines that carry the name
    {
        const float y = 110.0f + 21.0f * (float) i, reach = 58.0f * (float) i;
        // Takes layout units. The shadow precedes the metal so that it doesn't darken the bar
        // itself.
        const auto bar = [&] (Area r) {
            castShadow (image, boxPath (r, 1.5f), 0, 3, 3, 0.8f);
            paintRelief (image, boxPath (r, 1.5f), 3, 2.6f,
                         [] (float px, float py, float) { return Materials::brushed (px, py, 0xe0b55c, 0.2f); });
        };
        bar (Area::leftTopRightBottom (84, y, 352 - reach * 0.25f, y + 6));
        bar (Area::leftTopRightBottom (762 - reach * 0.25f, y, 984, y + 6));
    }
    paintBadge (image, "LEAD", getFace (Face::bold, 90).withExtraKerningFactor (0.06f), { 374, 108, 310, 94 }, 0xe6bc62,
                1, 0.24f);

    const Area panel (74, 292, 920, 116);
    paintPanel (image, panel, 3, [] (float x, float y) { return Materials::brushed (x, y, 0xe0b55c, 0.25f); });
    paintFrame (image, panel.expanded (4), 5, 3, [] (float, float, float) {
        return Surface { paint (0xf0ece0), 0, 0.35f };
    });
    paintCorners (image, 46, 0xc99c48);
    // 10 units inside the panel's edges, which lie at 74 and 994 across, 292 and 408 down.
    for (const float x : { 84.0f, 984.0f })
        for (const float y : { 302.0f, 398.0f })
            paintScrew (image, x, y, 3, 0xb08a40);

    using namespace Amp::Lead800;
    std::vector<Print> prints { { power, "POWER", 0, true }, { preOverdrive, "DRIVE", 0, true } };
    const char* names[] = { "PRESENCE", "BASS", "MIDDLE", "TREBLE", "MASTER", "PREAMP" };
    // Scale 26 is just above the limit of 25 in drawPrints(), so the figures are 0, 2, 4 and so
    // on; at 25 only 0, 5 and 10 would remain.
    for (int i = 0; i < 6; ++i)
        prints.push_back ({ knob (i), names[i], 26, true });
    drawPrints (image, prints, Colour (0xff1c1206), Face::bold, 9.5f, 0.5f);
    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setColour (Colour (0xff1c1206));
    g.setFont (getFace (Face::bold, 24).withExtraKerningFactor (0.02f));
    g.drawText ("LEAD 800", Area (236, 326, 160, 26), juce::Justification::centred, false);
    g.setFont (getFace (Face::condensed, 9.5f).withExtraKerningFactor (0.14f));
    g.drawText ("MASTER VOLUME", Area (236, 352, 160, 12), juce::Justification::centred, false);
    g.drawText ("100 WATT", Area (842, 340, 150, 12), juce::Justification::centred, false);
    return image;
}

// Draws two models with the same layout; treble selects the grille, the colours and the name. What
// is changed in the layout changes in both.
juce::Image metal (const Row& row, bool treble)
{
    auto image = newBox (
        row, [treble] (float x, float y) { return Materials::leather (x, y, treble ? 0x1b1c1e : 0x202123, 1.0f); }, 10);
    const Area front (40, 40, 988, 222);
    if (treble)
        paintGrille (
            image, front, 4, [] (float x, float y) { return Materials::fins (x, y, 1068); }, 12);
    else
    {
        // valves glow behind a pierced sheet
        paintGrille (
            image, front, 4,
            [] (float x, float y) {
                // The sum of four bell curves, one for each valve. Their centres are in layout
                // units, so the pixels are halved first. In the middle of a valve heat is about 1,
                // and a neighbour 170 units away adds practically nothing.
                float heat = 0;
                for (const float cx : { 250.0f, 420.0f, 648.0f, 818.0f })
                {
                    const float dx = (x * 0.5f - cx) / 34.0f, dy = (y * 0.5f - 168.0f) / 62.0f;
                    heat += std::exp (-dx * dx * 1.6f - dy * dy);
                }
                // Holes 15 pixels apart, with every other row shifted by half a pitch. dx and dy
                // are the distance from the middle of a cell, from -0.5 to 0.5.
                const float pitch = 15.0f, v = y / pitch, shift = ((int) std::floor (v) & 1) != 0 ? 0.5f : 0.0f;
                const float u = x / pitch + shift, dx = u - std::floor (u) - 0.5f, dy = v - std::floor (v) - 0.5f;
                // The edges are given in descending order, so hole is 1 inside and 0 outside. The
                // soft rim between 0.3 and 0.36 of the pitch, 4.5 to 5.4 pixels, avoids jagged
                // holes.
                const float hole = ramp (0.36f, 0.3f, std::sqrt (dx * dx + dy * dy));
                Surface s { mix (paint (0x34373a), mix (paint (0x050505), paint (0xff7a1c), limit (heat)), hole),
                            0.5f * (1 - hole), 0.35f };
                // Multiplying by hole confines the light to the openings and leaves the sheet
                // between them unlit.
                s.glow = hole * limit (heat * 1.1f);
                s.height = -1.6f * hole;
                return s;
            },
            12);
    }
    paintFrame (image, front.expanded (2), 5, 3.4f, [] (float, float, float) {
        return Surface { paint (0xc4cad0), 1, 0.18f };
    });

    // Centred on the box, whose middle is at 534. The letters get what remains after reducing it:
    // 208 by 32 units.
    const Area badge (404, 118, 260, 66);
    const auto plate = boxPath (badge, 8);
    castShadow (image, plate, 0, 6, 8, 0.9f);
    paintRelief (image, plate, 5, 4, [] (float, float, float) { return Surface { paint (0x111214), 0.2f, 0.2f }; });
    paintFrame (image, badge.reduced (3), 6, 1.2f, [] (float, float, float) {
        return Surface { paint (0xd8dde2), 1, 0.15f };
    });
    paintBadge (image, treble ? "TREBLE" : "DOUBLE", getFace (Face::bold, 50).withExtraKerningFactor (0.08f),
                badge.reduced (26, 17), treble ? 0xe23a2c : 0xe8ecf0, treble ? 0.1f : 1.0f, 0.1f);

    const Area panel (36, 276, 996, 136);
    paintPanel (image, panel, 4, [treble] (float x, float y) {
        auto s = Materials::brushed (x, y, treble ? 0x2c2e31 : 0xaab1b8, 0.34f);
        // Four lines, 209 units apart, bound three equal fields, one for each channel. They are 1
        // unit wide and end 10 units short of the panel's upper and lower edges. The dark panel
        // needs them brighter, the light one darker.
        for (const float edge : { 333.5f, 542.5f, 751.5f, 960.5f })
            if (std::abs (x * 0.5f - edge) < 0.5f && y > 2 * 286 && y < 2 * 402)
                s.colour = s.colour * (treble ? 3.0f : 0.2f);
        return s;
    });
    paintCorners (image, 46, treble ? 0xb4bac0 : 0x2a2c2f);

    using namespace Amp::Metal;
    std::vector<Print> prints { { power.moved (0, 6), "POWER", 0, true } };
    const char* names[] = { "PRESENCE", "MASTER", "GAIN", "BASS", "MIDDLE", "TREBLE" };
    // Each group of three knobs belongs together: the first nine repeat PRESENCE, MASTER, GAIN,
    // the last nine BASS, MIDDLE, TREBLE. Knob 4 takes names[1], MASTER; knob 11 takes names[5],
    // TREBLE. The scale is 0 because these knobs get marks without figures below.
    for (int i = 0; i < 18; ++i)
        prints.push_back ({ knob (i), names[i % 3 + (i < 9 ? 0 : 3)], 0 });
    const Colour ink (treble ? 0xffe6eaee : 0xff101316);
    drawPrints (image, prints, ink, Face::condensed, 9, -3.5f);

    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    g.setColour (ink);
    // Eleven marks per knob, 27 degrees apart. The returned place for a figure isn't needed.
    for (int i = 0; i < 18; ++i)
        for (int mark = 0; mark <= 10; ++mark)
            drawMark (g, knob (i), 18.6f, (float) mark / 10.0f);

    g.setFont (getFace (Face::bold, 11));
    for (int channel = 0; channel < 3; ++channel)
    {
        // The switches are counted the other way round, but as all three get the same word, the
        // pairing doesn't show in the picture.
        const auto button = channelButton (channel), mode = modeSwitch (2 - channel);
        g.drawText ("CH " + juce::String (channel + 1), Area ((float) button.centreX() - 20, 290, 40, 12),
                    juce::Justification::centred, false);
        g.setFont (getFace (Face::condensed, 9));
        g.drawText ("MODE", Area ((float) mode.centreX() - 20, (float) mode.bottom() + 3, 40, 10),
                    juce::Justification::centred, false);
        // g holds one font at a time; without this the next channel's heading would be set in the
        // small one for MODE.
        g.setFont (getFace (Face::bold, 11));
    }
    g.setFont (getFace (Face::bold, 19).withExtraKerningFactor (0.05f));
    g.drawText ("METAL", Area (182, 318, 130, 20), juce::Justification::centred, false);
    g.setFont (getFace (Face::condensed, 10).withExtraKerningFactor (0.18f));
    g.drawText (treble ? "TREBLE" : "DOUBLE", Area (182, 338, 130, 12), juce::Justification::centred, false);
    g.drawText ("THREE CHANNELS", Area (182, 352, 130, 12), juce::Justification::centred, false);
    return image;
}

}

juce::Image drawFaceplate (const Row& row)
{
    // The row's first argument is the model's number. Text that isn't a number reads as 0 and
    // gives the first head; 6 and whatever else lies outside 0 to 5 gives the last.
    switch (row.argument (0).getIntValue())
    {
        case 0: return delight57 (row);
        case 1: return twin65 (row, true);
        case 2: return twin65 (row, false);
        case 3: return jazz120 (row);
        case 4: return lead800 (row);
        case 5: return metal (row, true);
        default: return metal (row, false);
    }
}
