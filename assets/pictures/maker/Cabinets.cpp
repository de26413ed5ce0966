/*
 * Draws speaker cabinets from the front, as large pictures and as small item tiles. A row's first
 * argument picks an entry of a fixed table, and drawBox paints that entry from back to front:
 * covering, cloth, shade, frame, badge, corner caps with screws, handles. Later steps lie over
 * earlier ones, so their order matters. drawCabinet returns the result as it is, while
 * drawCabinetItem shrinks it onto a tile. The table is in shown pixels, but the image and the
 * coordinates handed to the textures count twice as many.
 */
#include "Boxes.h"
#include "Materials.h"
#include "Scenes.h"

using juce::Colour;
using juce::Graphics;
using Area = juce::Rectangle<float>;

namespace
{

constexpr float width = 598, height = 557;

struct Speaker
{
    float x, y, radius;
};

enum class Cover { tweed, leather };
enum class Fittings { none, metal, black, brass };

// The table below fills this by position, so a field that is added or moved here has to be added
// or moved in each entry too.
struct Cabinet
{
    Cover cover;
    // Read only when cover is leather; the tweed entry leaves it at 0.
    unsigned leather;
    Materials::Cloth cloth;
    Area grille;
    float corner;
    std::vector<Speaker> speakers;
    unsigned frame;                     // piping or trim round the grille
    float frameMetal, frameWidth;
    Fittings fittings;
    const char* badge;
    Face badgeFace;
    Area badgePlace;
    unsigned badgeColour;
    float badgeMetal;
    // Works as a switch: drawBox only asks whether it is above 0, so 0.5 and 1 give the same
    // picture.
    float lean;                         // how far the upper half leans back: its light is weaker
    bool handles;
};

// These must stand above the table, which copies them while the program starts; within one source
// file such objects are built in the order they are written.
const std::vector<Speaker> one { { 299, 270, 150 } }, two { { 166, 268, 122 }, { 432, 268, 122 } },
    four { { 170, 158, 110 }, { 428, 158, 110 }, { 170, 400, 110 }, { 428, 400, 110 } };

// Rows refer to entries by index, 0 to 7, so a new cabinet belongs at the end; inserting one would
// shift the pictures of those after it.
const Cabinet cabinets[] = {
    { Cover::tweed,
      0,
      { 0x5b2417, 0x6f3420, 0xc9a050, 5, 9 },
      { 66, 60, 466, 420 },
      14,
      one,
      0x4a2412,
      0,
      4,
      Fittings::none,
      "57 Delight",
      Face::script,
      { 88, 410, 164, 46 },
      0xf2ead2,
      0.15f,
      0,
      false },
    { Cover::leather,
      0x1f3f46,
      { 0xaab4b6, 0x4d5a60, 0xe6f2f4, 4, 6 },
      { 30, 40, 538, 460 },
      8,
      two,
      0xd8dcdf,
      1,
      3.4f,
      Fittings::metal,
      "65 Twang",
      Face::script,
      { 52, 60, 154, 46 },
      0xe6eaee,
      1,
      0,
      false },
    { Cover::leather,
      0x8a6a42,
      { 0xdcc79c, 0xa98a58, 0x7a3a24, 5, 8 },
      { 44, 48, 510, 444 },
      12,
      one,
      0x3c2414,
      0,
      4,
      Fittings::none,
      "65 Delight",
      Face::script,
      { 66, 66, 168, 48 },
      0xe6eaee,
      1,
      0,
      false },
    { Cover::leather,
      0x2b2d30,
      { 0x2b3035, 0x3d454d, 0x5d6a76, 4, 0 },
      { 24, 30, 550, 486 },
      4,
      two,
      0xc8d0d8,
      1,
      3,
      Fittings::black,
      "JAZZ 120",
      Face::bold,
      { 46, 50, 118, 19 },
      0xdde3e8,
      1,
      0,
      true },
    { Cover::leather,
      0x4a1418,
      { 0x1a1a1b, 0x3a3632, 0x6d5a34, 4, 0 },
      { 28, 28, 542, 500 },
      5,
      four,
      0xd9ae55,
      1,
      3,
      Fittings::brass,
      "LEAD",
      Face::bold,
      { 250, 46, 98, 28 },
      0xe6bc62,
      1,
      1,
      true },
    { Cover::leather,
      0x4a1418,
      { 0xc4b088, 0x94805a, 0x5a1a1c, 4, 12 },
      { 28, 28, 542, 500 },
      5,
      four,
      0xd9ae55,
      1,
      3,
      Fittings::brass,
      "LEAD",
      Face::bold,
      { 250, 46, 98, 28 },
      0x4a1418,
      0.2f,
      0,
      true },
    { Cover::leather,
      0x1b1c1e,
      { 0x141516, 0x1e2022, 0x9c2a20, 5, 14 },
      { 34, 34, 530, 488 },
      3,
      four,
      0xc4cad0,
      1,
      4,
      Fittings::metal,
      "METAL",
      Face::bold,
      { 238, 264, 122, 25 },
      0xe23a2c,
      0.1f,
      0,
      false },
    { Cover::leather,
      0x202123,
      { 0x8d7a54, 0x6d5c3c, 0xc8b484, 4, 10 },
      { 34, 34, 530, 488 },
      3,
      four,
      0x101112,
      0.1f,
      4,
      Fittings::metal,
      "METAL",
      Face::bold,
      { 238, 264, 122, 25 },
      0xe8ecf0,
      1,
      0,
      false },
};

/** What can be guessed of a speaker through the cloth: the hole, the cone's slope and its cap. */
float behindCloth (const Cabinet& cabinet, float x, float y)
{
    float light = 1;
    for (const auto& speaker : cabinet.speakers)
    {
        // Distance in units of the speaker's radius, so 1 is the rim of the hole; up is positive
        // above the centre. The speakers in the table stand far enough apart that a point is
        // within 1.05 of one at most: a pair of radius 122 is 266 apart, and 2 * 1.05 * 122 is
        // about 256.
        const float r = std::hypot (x - speaker.x, y - speaker.y) / speaker.radius,
                    up = (speaker.y - y) / speaker.radius;
        if (r > 1.05f)
            continue;
        const float hole = ramp (1.04f, 0.98f, r), surround = std::exp (-std::pow ((r - 0.9f) / 0.05f, 2.0f));
        // The cone is hollow and the cap bulges, so their shading runs opposite ways. With cap at
        // 0, an up of 0.6 gives about 0.40 and -0.6 gives about 0.60; with cap at 1 the centre
        // gives 0.62 and gets brighter upwards.
        const float cap = ramp (0.34f, 0.3f, r), cone = 0.5f - 0.16f * up * (1 - cap) + 0.2f * cap * (0.6f + up);
        light = mix (light, cone + 0.13f * surround, hole);
    }
    return light;
}

juce::Image drawBox (const Cabinet& cabinet)
{
    juce::Image image (juce::Image::ARGB, (int) width * 2, (int) height * 2, true);
    paintRelief (image, boxPath ({ 4, 4, width - 8, height - 8 }, cabinet.corner), 16, 13,
                 [&] (float x, float y, float) {
                     return cabinet.cover == Cover::tweed ? Materials::tweed (x, y)
                                                          : Materials::leather (x, y, cabinet.leather, 1.2f);
                 });

    paintRelief (image, boxPath (cabinet.grille, cabinet.corner * 0.7f), 1, 0, [&] (float x, float y, float) {
        auto s = cabinet.cloth (x, y);
        // y counts image pixels, two to a shown one, so y < height is the upper half. The factor
        // climbs from 0.74 at the top to 0.94 just above the bend and is 1 below it.
        const float upper = cabinet.lean > 0 && y < height ? 0.74f + 0.2f * y / height : 1.0f;
        s.colour = s.colour * (behindCloth (cabinet, x * 0.5f, y * 0.5f) * upper);
        return s;
    });
    shadeRecess (image, cabinet.grille, cabinet.corner * 0.7f, 14);
    if (cabinet.lean > 0)                                                // the edge where the front bends back
    {
        Graphics g (image);
        // The image is 2 * height tall, so the plain value height is its middle row: five bright
        // rows end there and 26 rows of fading shadow follow.
        g.setGradientFill (
            juce::ColourGradient::vertical (Colour (0x00ffffff), height - 5, Colour (0x70ffffff), height));
        g.fillRect (cabinet.grille.getX() * 2, height - 5, cabinet.grille.getWidth() * 2, 5.0f);
        g.setGradientFill (
            juce::ColourGradient::vertical (Colour (0x70000000), height, Colour (0x00000000), height + 26));
        g.fillRect (cabinet.grille.getX() * 2, height, cabinet.grille.getWidth() * 2, 26.0f);
    }
    // The line runs 0.6 widths outside the grille and reaches half a width to either side, so it
    // covers 0.1 to 1.1 widths beyond the edge and leaves the recess shade uncovered.
    paintFrame (image, cabinet.grille.expanded (cabinet.frameWidth * 0.6f), cabinet.corner * 0.8f, cabinet.frameWidth,
                [&] (float, float, float) {
                    return Surface { paint (cabinet.frame), cabinet.frameMetal, 0.22f };
                });

    // Only a badge in the middle of four speakers gets a plate. The y test leaves out four-speaker
    // cabinets with the badge at the top, and the count leaves out the one-speaker cabinet whose
    // badge sits at y 410.
    if (cabinet.badgePlace.getY() > 200 && cabinet.speakers.size() == 4)
    {
        const auto plate = boxPath (cabinet.badgePlace.expanded (16, 11), 5);
        castShadow (image, plate, 0, 5, 7, 0.9f);
        paintRelief (image, plate, 5, 4, [] (float, float, float) { return Surface { paint (0x111214), 0.2f, 0.2f }; });
    }
    // The 60 only sets the size of the outlines, as paintBadge scales them to badgePlace. Script
    // lettering leans and climbs, bold lettering is spaced wider.
    paintBadge (image, cabinet.badge,
                getFace (cabinet.badgeFace, 60).withExtraKerningFactor (cabinet.badgeFace == Face::bold ? 0.08f : 0),
                cabinet.badgePlace, cabinet.badgeColour, cabinet.badgeMetal,
                cabinet.badgeFace == Face::script ? 0.12f : 0, cabinet.badgeFace == Face::script ? 0.05f : 0);

    if (cabinet.fittings != Fittings::none)
    {
        const float size = cabinet.fittings == Fittings::metal ? 40.0f : 34.0f;
        const unsigned rgb = cabinet.fittings == Fittings::metal ? 0xc4cad0
                           : cabinet.fittings == Fittings::brass ? 0xc99c48
                                                                 : 0x1a1b1c;
        for (const bool right : { false, true })
            for (const bool bottom : { false, true })
            {
                // Built anew for each corner, because the transform below changes the path itself.
                juce::Path cap;                                          // a folded corner with three lobes
                cap.startNewSubPath (0, 0);
                cap.lineTo (size, 0);
                cap.cubicTo (size, size * 0.3f, size * 0.62f, size * 0.22f, size * 0.56f, size * 0.56f);
                cap.cubicTo (size * 0.22f, size * 0.62f, size * 0.3f, size, 0, size);
                cap.closeSubPath();
                cap = cap.createPathWithRoundedCorners (5);
                // A negative scale mirrors the upper left shape for the other corners; the shift
                // comes afterwards and puts its tip 3 shown pixels inside the image's edges.
                cap.applyTransform (juce::AffineTransform::scale (right ? -2.0f : 2.0f, bottom ? -2.0f : 2.0f)
                                        .translated (right ? (width - 3) * 2 : 6, bottom ? (height - 3) * 2 : 6));
                castShadow (image, cap, 0, 3, 4, 0.7f);
                paintRelief (image, cap, 12, 9, [rgb] (float, float, float) {
                    return Surface { paint (rgb), 0.9f, 0.22f };
                });
                // One screw in each outer lobe. With a size of 40, the first one at the upper left
                // sits at 3 + 24 = 27 across and 3 + 6.8 = 9.8 down.
                for (const auto& [dx, dy] : { std::pair (0.6f, 0.17f), std::pair (0.17f, 0.6f) })
                    paintScrew (image, right ? width - 3 - size * dx : 3 + size * dx,
                                bottom ? height - 3 - size * dy : 3 + size * dy, 2.4f);
            }
    }
    // The cups are 12 wide, so the right one ends at width - 9 and mirrors the left one.
    if (cabinet.handles)
        for (const float x : { 9.0f, width - 21.0f })
        {
            const auto cup = boxPath ({ x, 236, 12, 86 }, 5);
            paintRelief (image, cup, 5, -4, [] (float, float, float) { return Surface { paint (0x0c0c0d), 0, 0.4f }; });
        }
    return image;
}

}

juce::Image drawCabinet (const Row& row) { return drawBox (cabinets[row.argument (0).getIntValue()]); }

juce::Image drawCabinetItem (const Row& row)
{
    // Painted once, outside the painter, because the full picture is costly and is the same for
    // each frame.
    const auto box = drawBox (cabinets[row.argument (0).getIntValue()]);
    return drawFrames (row, [&] (Graphics& g, int) {
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff46494c), 0, Colour (0xff202224), 56));
        g.fillRoundedRectangle (0.5f, 0.5f, 55, 55, 4);
        g.setColour (Colour (0x34ffffff));
        g.drawRoundedRectangle (0.5f, 0.5f, 55, 55, 4, 1);
        g.setColour (Colour (0x70000000));
        g.fillRoundedRectangle (5, 8, 46, 43, 2);
        g.setImageResamplingQuality (Graphics::highResamplingQuality);
        // Images are drawn with the current opacity, and the colour set above would leave the
        // cabinet at 0x70 of 0xff, about 44 percent.
        g.setOpacity (1);
        // Shrunk in two steps, first to 299 by 278 and then into the target, whose 47 to 43.8
        // keeps the cabinet's proportions.
        auto small = box.rescaled (box.getWidth() / 4, box.getHeight() / 4, Graphics::highResamplingQuality);
        g.drawImage (small, Area (4.5f, 6.5f, 47, 43.8f));
    });
}
