/*
 * Models microphones as distance formulas and makes pictures of them with a shadow. MicrophoneBody
 * measures how far a point is from the body, grille, ring and holder; distance joins these into
 * one shape, and surface compares the same measures to choose the material. Both have to scale,
 * mirror and turn the point in the same way, or the colours would slip off the shape. The two draw
 * functions hand a body to photograph and its picture to withShadow.
 */
#include "Relief.h"
#include "Scenes.h"
#include "Solid.h"

using juce::Colour;
using juce::Graphics;

namespace
{

// The table gives the kind as a number that is cast to this enum, so the order is part of the
// table's format: 0 is slim, 7 is ball. Add new kinds at the end.
enum Kind { slim, broad, flat, tall, square, squareBlack, ribbon, ball };

/** A microphone on its stand. Some are spoken into from the end, others from the side; all look into the speaker,
    that is away from the viewer and to the right. In its own space x is its side, y its length, z its other side. */
struct MicrophoneBody
{
    Kind kind;
    bool stand, mirrored;
    // Points are multiplied by this, so a larger value gives a smaller microphone: 2 halves it.
    float scale;

    bool lies() const { return kind == slim || kind == broad || kind == ball; }

    Vec own (Vec p) const
    {
        // The length and a rough facing direction fix the tilt. The two need not be at right
        // angles: side is made perpendicular to both, and other to side and length. The three axes
        // are then unit vectors at right angles, so the turn keeps distances as they are.
        const Vec length = lies() ? unit ({ 0.86f, 0.12f, -0.46f }) : unit ({ 0.08f, 1.0f, 0.1f });
        const Vec facing = lies() ? unit ({ 0.4f, 0.3f, 0.85f }) : unit ({ 0.62f, 0.0f, 0.78f });
        const Vec side = unit ({ length.y * facing.z - length.z * facing.y, length.z * facing.x - length.x * facing.z,
                                 length.x * facing.y - length.y * facing.x });
        const Vec other { side.y * length.z - side.z * length.y, side.z * length.x - side.x * length.z,
                          side.x * length.y - side.y * length.x };
        // On a stand the microphone's origin moves to where the boom holds it; without one it
        // stays in the middle.
        const Vec q = p - (stand ? (lies() ? Vec { 62, 62, 0 } : Vec { 88, 52, 0 }) : Vec {});
        return { dot (q, side), dot (q, length), dot (q, other) };
    }

    /** A turned part along y, its radius running from one end to the other. */
    static float tube (Vec q, float from, float to, float start, float end, float round = 1.5f)
    {
        // The limit keeps the end radii beyond both ends. For the slim grille, from 24 to 50 with
        // radii 13 to 13.6, the radius at y 37 is 13.3.
        const float radius = mix (start, end, limit ((q.y - from) / (to - from)));
        // Subtracting the radius and adding 30 puts each point of the wall at 30, the radius given
        // to disc, so one disc of fixed size serves for a tapering part.
        return disc ({ std::sqrt (q.x * q.x + q.z * q.z) - radius + 30.0f, 0, q.y - (from + to) * 0.5f }, 30.0f,
                     (to - from) * 0.5f, round);
    }

    static float block (Vec q, float y, Vec half, float round) { return box (q - Vec { 0, y, 0 }, half, round); }

    float grille (Vec q) const
    {
        // Used by tall alone. It is zero where |z| is 17.5 at y 40 and 9.5 at y 65, so this limit
        // closes in towards the top.
        const float wedge = std::abs (q.z) + (q.y - 40.0f) * 0.32f - 17.5f;
        switch (kind)
        {
            case slim: return tube (q, 24, 50, 13, 13.6f, 4);
            case broad: return block (q, 34, { 15.5f, 21, 19 }, 9);
            case flat: return box (q - Vec { 0, 2, -4 }, { 17.5f, 26, 7 }, 4);
            case tall: return common (block (q, 40, { 23, 25, 19 }, 9), wedge, 6);
            case square:
            case squareBlack: return block (q, 36, { 21, 22, 16 }, 8);
            case ribbon: return tube (q, 4, 50, 13, 13, 5);
            case ball: return sphere (q - Vec { 0, 40, 0 }, 17.5f);
        }
        return 0;
    }

    // Parts overlap along y so that no gap opens between them. For slim the shaft ends at 18, the
    // collar runs from 16 to 26 and the grille starts at 24.
    float body (Vec q) const
    {
        switch (kind)
        {
            case slim: return join (tube (q, -62, 18, 8.5f, 11.6f), tube (q, 16, 26, 12.8f, 13.4f), 0.6f);
            case broad: return join (block (q, -18, { 15, 34, 18.5f }, 8), tube (q, -62, -44, 8, 9.5f), 2);
            case flat: return join (box (q - Vec { 0, 0, 3.5f }, { 19, 29, 7 }, 4), tube (q, -46, -26, 7, 7), 1);
            case tall: return join (tube (q, -46, 17, 20, 23, 4), tube (q, -54, -44, 11, 13), 1.5f);
            case square:
            case squareBlack: return join (block (q, -14, { 20, 30, 15 }, 6), tube (q, -54, -42, 9, 10), 1.5f);
            case ribbon: return join (tube (q, -50, 6, 13, 13, 3), tube (q, 2, 5, 14, 14, 0.8f), 0.5f);
            case ball: return join (tube (q, -62, 24, 7.2f, 9.5f), tube (q, 22, 28, 14.5f, 15, 1), 1.5f);
        }
        return 0;
    }

    float ringAround (Vec q) const                                       // condensers hang in one
    {
        // A distance so large that the ring never wins against the other parts.
        if (kind != tall && kind != square && kind != squareBlack)
            return 1000;
        // Distance outwards from a circle of radius 33 around the length; both rings, at y -4 and
        // -34, are built on it.
        const float r = std::sqrt (q.x * q.x + q.z * q.z) - 33.0f;
        const float upper = std::sqrt (r * r + (q.y + 4) * (q.y + 4)) - 2.6f,
                    lower = std::sqrt (r * r + (q.y + 34) * (q.y + 34)) - 2.6f;
        const float strut = rod (q, { -33, -34, 0 }, { -33, -4, 0 }, 2.2f);
        // The elastic exists only within 0.3 radians of four directions, the two along x and the
        // two along z. Elsewhere 40 is added, which takes it out of reach.
        const float a = std::abs (std::atan2 (q.z, q.x)),
                    band = std::abs (a - 1.5707963f) < 0.3f || a < 0.3f || a > 2.84f ? 0.0f : 40.0f;
        // The square root of the square is an absolute value. The band slopes from y -4 at the
        // ring, radius 33, down to -11.2 at radius 21.
        const float elastic = band
                            + std::max (std::sqrt (std::pow (q.y + 4.0f + std::abs (r) * 0.6f, 2.0f)) - 0.9f,
                                        std::abs (r + 6.0f) - 6.0f);
        return join (join (join (upper, lower), strut, 1), std::max (elastic, 0.2f));
    }

    // Measured in the scaled space of the scene, since the stand does not tilt with the
    // microphone; only the clips that enclose a body go through own.
    float holder (Vec p) const
    {
        if (! stand)
            return 1000;
        const float pole = rod (p, { -86, -190, -20 }, { -86, 8, -20 }, 4.2f);
        const float clutch =
            join (disc ({ p.x + 86, p.z + 20, p.y - 6 }, 8, 13, 2), disc (p - Vec { -86, 8, -8 }, 8.5f, 7, 2), 2);
        const Vec end = lies()         ? Vec { 24, 44, -8 }
                      : kind == flat   ? Vec { 83, 11, 0 }
                      : kind == ribbon ? Vec { 72, 24, 0 }
                                       : Vec { 58, 26, -8 };
        const float boom = rod (p, { -119, -13, -10 }, end, 3.1f);
        const float weight = rod (p, { -119, -13, -10 }, { -104, -6.5f, -10 }, 8);
        // The clip has to be wider than the body or it would vanish inside it: for broad, 17.5
        // against 15 and 21 against 18.5.
        const float clip = lies()         ? box (own (p) - Vec { 0, -26, 0 },
                                                 { kind == broad ? 17.5f : 12.6f, 9, kind == broad ? 21.0f : 12.6f }, 5)
                         : kind == ribbon ? tube (own (p), -34, -24, 15, 15)
                                          : sphere (p - end, 7);
        return join (join (join (pole, clutch, 1.5f), join (boom, weight, 1.5f), 1),
                     join (clip, sphere (p - end, 6), 2));
    }

    float distance (Vec p) const
    {
        p = p * scale;
        if (mirrored)
            p.x = -p.x;
        const Vec q = own (p);
        // Dividing by scale turns the result back into the caller's units. The factor 0.82 leaves
        // a margin for formulas that are not true distances: the sloping elastic changes by up to
        // 1.17 per unit, which becomes 0.96.
        return join (join (join (body (q), grille (q)), ringAround (q)), holder (p)) * 0.82f / scale;
    }

    Surface surface (Vec p) const
    {
        p = p * scale;
        if (mirrored)
            p.x = -p.x;
        const Vec q = own (p);
        const float b = body (q), m = grille (q);

        // The nearest part gives the material, with the holder asked first, then the ring, then
        // grille against body. Only the pole below y -12 is bright steel; the rest of the holder
        // is dark.
        if (holder (p) < std::min (b, m))
            return std::abs (p.x + 86) < 5 && p.y < -12 ? Surface { paint (0xb4bac0), 0.95f, 0.2f }
                                                        : Surface { paint (0x2a2c2f), 0.3f, 0.35f };
        if (ringAround (q) < std::min (b, m))
            return { paint (0x1e2022), 0.2f, 0.4f };

        if (m < b)                                                       // wire cloth, slots or a ball of mesh
        {
            // The angle becomes a length around a radius of 15.
            const float a = std::atan2 (q.z, q.x) * 15.0f;
            // Broad and ribbon get slots across the length, the others a mesh of two waves
            // slanting against each other. Those make 15 x 1.5 = 22.5 waves per turn, so both
            // sines change sign where the angle jumps and their product runs on without a seam.
            // Another factor may show one.
            const float wire = kind == broad || kind == ribbon
                                 ? std::sin (q.y * (kind == ribbon ? 0.9f : 1.25f))
                                 : std::sin (a * 1.5f + q.y * 1.4f) * std::sin (a * 1.5f - q.y * 1.4f) * 1.8f;
            const float lit = ramp (-0.35f, 0.35f, wire);
            const Vec metal = kind == slim        ? paint (0x7b8186)
                            : kind == broad       ? paint (0x4c5054)
                            : kind == squareBlack ? paint (0xd6ac58)
                            : kind == ball        ? paint (0x8f969c)
                                                  : paint (0xc9cfd4);
            return { mix (metal * 0.12f, metal, lit), 0.6f, 0.32f };
        }
        // These marks are only painted, by position. They ignore z, so they appear on the front
        // and the back alike.
        const bool badge = std::abs (q.x) < 5 && std::abs (q.y + 8) < 2;
        const bool plate = std::abs (q.x) < 13 && std::abs (q.y - 3) < 19;
        const bool line = std::abs (q.y + 40) < 1 || std::abs (q.y - 12) < 1;
        switch (kind)
        {
            case slim: return { paint (q.y > 15 ? 0x1a1b1d : 0x4d5257), 0.4f, 0.42f };
            case broad: return { paint (std::abs (q.y + 4) < 1 ? 0x8d949a : 0x232527), 0.1f, 0.34f };
            case flat: return { paint (plate ? 0x26292c : 0xb4bbc1), plate ? 0.1f : 0.8f, 0.3f };
            case tall: return { paint (line ? 0x6c7278 : 0xc3c4bd), 0.85f, 0.34f };
            case square: return { paint (badge ? 0x20262c : 0xaab1b8), 0.75f, 0.32f };
            case squareBlack: return { paint (badge ? 0xd6ac58 : 0x24262a), 0.2f, 0.34f };
            case ribbon: return { paint (0xd2d6da), 0.95f, 0.2f };
            case ball: return { paint (0x222427), 0.25f, 0.3f };
        }
        return {};
    }
};

/** The shadow that the picture's own shape throws on what will lie behind it. */
juce::Image withShadow (const juce::Image& picture, int dx, int dy, float radius, float strength)
{
    juce::Image result (juce::Image::ARGB, picture.getWidth(), picture.getHeight(), true);
    Field shade (picture.getWidth(), picture.getHeight());
    {
        const juce::Image::BitmapData from (picture, juce::Image::BitmapData::readOnly);
        // Each pixel takes the alpha found dx to the left and dy above. dx may have either sign,
        // but dy must not be negative, as the lower edge is not checked. The cast needs a picture
        // in ARGB format.
        for (int y = 0; y < shade.height; ++y)
            for (int x = 0; x < shade.width; ++x)
                if (x - dx >= 0 && x - dx < shade.width && y - dy >= 0)
                    shade.at (x, y) =
                        (float) (reinterpret_cast<const juce::PixelARGB*> (from.getPixelPointer (x - dx, y - dy))
                                     ->getAlpha())
                        / 255.0f;
        blur (shade, radius);
        // Black stays zero when multiplied by its alpha, so only the alpha has to be worked out:
        // full shade at strength 0.55 gives 140.
        juce::Image::BitmapData to (result, juce::Image::BitmapData::writeOnly);
        for (int y = 0; y < shade.height; ++y)
            for (int x = 0; x < shade.width; ++x)
                reinterpret_cast<juce::PixelARGB*> (to.getPixelPointer (x, y))
                    ->setARGB ((juce::uint8) (shade.at (x, y) * strength * 255.0f), 0, 0, 0);
    }
    // The picture goes on last, so that its own shadow lies beneath it.
    Graphics g (result);
    g.drawImageAt (picture, 0, 0);
    return result;
}

}

juce::Image drawMicrophone (const Row& row)
{
    const bool right = row.argument (1) == "right";
    const MicrophoneBody body { static_cast<Kind> (row.argument (0).getIntValue()), true, right, 0.85f };
    // The shadow's sideways shift turns round with the mirrored microphone.
    return withShadow (photograph (row.width, row.height, body, 60, -60, 2), right ? -6 : 6, 34, 12, 0.55f);
}

juce::Image drawMicrophoneItem (const Row& row)
{
    const auto kind = static_cast<Kind> (row.argument (0).getIntValue());
    const MicrophoneBody body { kind, false, false, kind == flat ? 2.0f : 2.35f };
    // Taken once, outside the callback, and used again for each frame; the frame number is
    // ignored, so the frames look alike.
    const auto picture = withShadow (photograph (row.width, row.height, body, 30, -30, 4), 0, 5, 4, 0.6f);
    return drawFrames (row, [&] (Graphics& g, int) {
        g.setGradientFill (juce::ColourGradient::vertical (Colour (0xff505457), 0, Colour (0xff24272a), 56));
        g.fillRoundedRectangle (0.5f, 0.5f, 55, 55, 4);
        g.setColour (Colour (0x34ffffff));
        g.drawRoundedRectangle (0.5f, 0.5f, 55, 55, 4, 1);
        // drawImage follows the current opacity, and the outline's faint white would leave the
        // microphone nearly transparent.
        g.setOpacity (1);
        g.drawImage (picture, { 0, 0, 56, 56 });
    });
}
