/*
 * Makes knobs, levers and lamps by describing them as solid bodies and having photograph picture
 * them. A body answers two questions about a point: distance tells how far it is from the surface,
 * and surface tells the material there. For each frame the angle, lean or glow is set, then scale,
 * shadow or halo are painted, and the photograph goes on top. Body sizes are in shown units, while
 * the images have two pixels for each, which is why widths are halved and plain drawing is scaled
 * by 2.
 */
#include "Controls.h"

#include "Relief.h"
#include "Solid.h"

using juce::Colour;
using juce::Graphics;

namespace
{

// The make chooses the material in surface. For the shape only chicken has a branch of its own;
// the others share one and differ by their numbers.
enum class Make { studio, mixer, chicken, skirted, silver, gold, metal, guitar };

constexpr float pi = 3.14159265f;

/** Every knob is a turned body with flutes, a dished top and a pointer. */
struct KnobBody
{
    Make make;
    float angle;                                   // of the pointer, clockwise from the top
    float radius, half;                            // of the grip; half its height
    // round softens the edges, flutes counts the grooves around the grip, and dish is how deep the
    // top is hollowed. skirt is the radius of a flat disc at the foot. A dish or skirt of 0 leaves
    // that part out.
    float round, flutes, fluteDepth, dish, skirt;

    float distance (Vec p) const
    {
        // The point is turned instead of the body, so in q the pointer lies along positive y at
        // any angle. What is measured in q turns with the knob, and what is measured in p stands
        // still.
        const Vec q = turned (p, angle);
        const float r = std::sqrt (q.x * q.x + q.y * q.y);

        float grip;
        if (make == Make::chicken)
        {
            // a disc that carries a tapering wing
            const float width = mix (radius * 0.46f, radius * 0.17f, limit ((q.y + radius * 0.55f) / (radius * 1.65f)));
            // With a radius of 25 the wing reaches from about -20.5 to 28.5 along the pointer, and
            // its half width falls from 11.5 at the blunt end to 4.25 at the tip.
            const float wing =
                box ({ q.x, q.y - radius * 0.16f, p.z - half * 0.3f }, { width, radius * 0.98f, half }, 2.2f);
            grip = join (disc ({ r, 0, p.z + half * 0.5f }, radius * 0.72f, half * 0.55f, 1.6f), wing, 3.0f);
        }
        else
        {
            const float a = std::atan2 (q.x, q.y);
            // Adding the groove to r makes the point seem further out, which cuts into the grip by
            // 0 to fluteDepth. The angle is counted from the pointer, so a groove lies exactly
            // under it. The number of flutes has to be whole, or the pattern would break at the
            // back.
            const float groove = fluteDepth * (0.5f + 0.5f * std::cos (flutes * a));
            // The grip narrows towards the top: nothing at the foot, and 0.05 * 14 = 0.7 at the
            // top of a knob whose half is 7.
            const float taper = 0.05f * (p.z + half);
            grip = disc ({ r + groove + taper, 0, p.z }, radius, half, round);
            // The hollow comes from a ball of radius 60 whose lowest point is at half - dish. With
            // half 7 and dish 1.4 that is z 5.6, and the hollow is about 12.9 in radius, inside a
            // grip of 15.5.
            if (dish > 0)
                grip = cut (grip, sphere (p - Vec { 0, 0, half + 60.0f - dish }, 60.0f), 0.6f);
        }
        if (skirt > 0)
            grip = join (grip, disc ({ r, 0, p.z + half - 1.2f }, skirt, 1.4f, 0.9f), 1.5f);
        // Flutes, taper and blends make this an estimate of the true distance. Scaling it down
        // keeps it cautious, so that steps of this length do not jump through the surface.
        return grip * 0.85f;
    }

    Surface surface (Vec p) const
    {
        const Vec q = turned (p, angle);
        const float r = std::sqrt (q.x * q.x + q.y * q.y);
        // The margin has to be larger than the deepest dish, 1.4 here, or the floor of the hollow
        // would count as the side.
        const bool onTop = p.z > half - 2.6f;
        const auto pointer = [&] (float from, float to, float width) {
            return std::abs (q.x) < width * 0.5f && q.y > radius * from && q.y < radius * to;
        };
        // The noise depends on the distance from the axis alone, so it shows as fine rings, like
        // the marks of turning.
        const float brushed = 0.05f * noise (r * 9.0f, 3.0f);
        // turned metal throws the light back in a cross that stays where it is
        const float ray = std::abs (std::cos (std::atan2 (p.y, p.x) - 1.05f));
        // The brightness is 1.47 along the ray and 1.0 straight across it, and it sinks to about
        // 0.74 half way between (ray 0.5). This gives a strong and a weak streak.
        const float spun = 0.72f + 0.75f * std::pow (ray, 7.0f) + 0.28f * std::pow (1.0f - ray, 4.0f);

        switch (make)
        {
            case Make::studio:
            case Make::mixer:
                // The first test that holds decides, so the smallest mark comes first. The pointer
                // reaches to 0.93 of the radius and crosses the rim, which begins at 0.86; tested
                // later, it would be cut short.
                if (onTop && pointer (0.38f, 0.93f, 1.9f))
                    return { paint (0xf4f8fa), 0, 0.5f, 0.7f };
                if (onTop && r > radius * 0.86f)
                    return { paint (0x8b9196), 0.75f, 0.32f };
                return { onTop ? paint (0x3b3f43) * (1.0f + brushed * 3.0f) : paint (0x25282b), 0.25f,
                         onTop ? 0.42f : 0.5f };
            case Make::chicken:
                if (pointer (0.3f, 1.2f, 1.8f) && p.z > half * 0.6f)
                    return { paint (0x43200f), 0, 0.5f };
                return { paint (0xead9b4), 0, 0.22f };
            case Make::skirted:
                if (r > radius + 1.0f)
                    return { paint (0x1a1a1b), 0, 0.3f };
                if (onTop && r < radius * 0.8f)
                    return { paint (0xc9ced2) * (spun + brushed * 2.0f), 0.95f, 0.28f };
                return { paint (0x1c1c1d), 0, 0.25f };
            case Make::silver:
                if (onTop && pointer (0.2f, 0.96f, 2.4f))
                    return { paint (0xff5436), 0, 0.4f, 0.4f };
                if (onTop && r < radius * 0.86f)
                    return { paint (0x202428), 0.1f, 0.35f };
                return { paint (0xc4cbd2), 0.95f, 0.25f };
            case Make::gold:
                if (onTop && pointer (0.45f, 0.97f, 2.0f))
                    return { paint (0x1c1408), 0, 0.4f };
                if (onTop && r < radius * 0.86f)
                    return { paint (0xe2b860) * (spun + brushed * 2.6f), 0.95f, 0.27f };
                return { paint (0x1b1a18), 0, 0.3f };
            case Make::metal:
                if (onTop && pointer (0.1f, 0.96f, 2.2f))
                    return { paint (0x101214), 0, 0.6f };
                return { paint (0xd2d8de) * (onTop ? spun + brushed * 2.0f : 0.8f), 0.95f, onTop ? 0.22f : 0.3f };
            case Make::guitar:
                if (onTop && pointer (0.5f, 0.95f, 2.0f))
                    return { paint (0x15110a), 0, 0.5f };
                if (onTop)
                    return { paint (0xd8dce0) * (0.15f + 0.85f * spun + brushed), 0.97f, 0.16f };
                return { paint (0xb8bec4), 0.95f, 0.22f };
        }
        return {};
    }
};

float angleOf (int frame, int frames)
{
    // The sweep goes from -135 to 135 degrees, with both ends included. Of 11 frames, frame 5
    // points straight up and frame 6 to 27 degrees. At least two frames are needed, as the divisor
    // is frames - 1.
    return (-135.0f + 270.0f * (float) frame / (float) (frames - 1)) * pi / 180.0f;
}

// radius and drop come in shown units and are doubled here for the image's own pixels.
void dropShadow (juce::Image& image, float radius, float drop, float strength)
{
    juce::Path round;
    const float cx = (float) image.getWidth() * 0.5f, cy = (float) image.getHeight() * 0.5f;
    round.addEllipse (cx - radius * 2, cy - radius * 2, radius * 4, radius * 4);
    castShadow (image, round, 0, drop * 2, drop * 2.2f, strength);
}

/** The scale round a knob: marks, the way it has come in colour, and its end. */
void drawScale (Graphics& g, juce::Point<float> centre, float radius, float angle, Colour colour)
{
    for (int i = 0; i <= 10; ++i)
    {
        const float a = angleOf (i, 11);
        // The small allowance keeps a mark lit when the pointer stands right on it and rounding
        // puts the angle a trifle below.
        const bool reached = a <= angle + 0.01f;
        const float inner = radius + 2.2f, outer = radius + (i % 5 == 0 ? 4.4f : 3.4f);
        g.setColour (reached ? colour.withAlpha (0.9f) : Colour (0x55ffffff));
        g.drawLine ({ centre.getPointOnCircumference (inner, a), centre.getPointOnCircumference (outer, a) }, 1.0f);
    }
    const auto arc = [&] (float to) {
        juce::Path p;
        p.addCentredArc (centre.x, centre.y, radius, radius, 0, -0.75f * pi, to, true);
        return p;
    };
    const juce::PathStrokeType pen (2.0f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded);
    g.setColour (Colour (0x90000000));
    g.strokePath (arc (0.75f * pi), pen);
    // At the lowest position the arc has no length, and its round ends would still leave a
    // coloured dot, so nothing is drawn there.
    if (angle > -0.74f * pi)
    {
        g.setColour (colour.withAlpha (0.18f));
        g.strokePath (arc (angle),
                      juce::PathStrokeType (5.0f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded));
        g.setColour (colour);
        g.strokePath (arc (angle), pen);
    }
}

// The body is taken by value, so setting its angle for each frame changes only this copy. The
// angle given by the callers is a mere filler.
juce::Image turnedKnob (const Row& row, KnobBody body, Colour scale)
{
    return stackFrames (row, [&] (int frame) {
        body.angle = angleOf (frame, row.frames);
        juce::Image image (juce::Image::ARGB, row.width, row.frameHeight(), true);
        // Scale and shadow go by the wider of grip and skirt, so that a skirt does not cover the
        // marks.
        const float reach = std::max (body.radius, body.skirt);
        {
            // The block ends this Graphics, and its scaling with it, before dropShadow works on
            // the same image.
            Graphics g (image);
            g.addTransform (juce::AffineTransform::scale (2.0f));
            if (! scale.isTransparent())
                drawScale (g, { (float) row.width * 0.25f, (float) row.frameHeight() * 0.25f }, reach + 4.2f,
                           body.angle, scale);
        }
        dropShadow (image, reach, 2.6f, 0.75f);
        Graphics g (image);
        g.drawImageAt (photograph (row.width, row.frameHeight(), body, body.half + 4, -body.half - 4), 0, 0);

        if (body.make == Make::skirted) // figures on the skirt: the one at the top is the value
        {
            g.addTransform (juce::AffineTransform::scale (2.0f));
            g.setFont (getFace (Face::bold, 7.4f));
            g.setColour (Colour (0xffd8d8d0));
            const juce::Point<float> centre ((float) row.width * 0.25f, (float) row.frameHeight() * 0.25f);
            for (int i = 0; i < 10; ++i)
            {
                // The figures turn with the knob. At the first frame the angle equals angleOf (0,
                // 10), so 1 stands at the top; at the last frame it is 10. In the middle position
                // the top lies between 5 and 6.
                const float a = body.angle - angleOf (i, 10);
                Graphics::ScopedSaveState state (g);
                g.addTransform (juce::AffineTransform::rotation (a, centre.x, centre.y));
                g.drawText (juce::String (i + 1),
                            juce::Rectangle<float> (centre.x - 8, centre.y - body.skirt + 1.0f, 16, 8),
                            juce::Justification::centred, false);
            }
        }
        return image;
    });
}

}

juce::Image drawKnob (const Row& row)
{
    // The numbers follow the order of KnobBody's fields: make, angle, radius, half, round, flutes,
    // fluteDepth, dish, skirt.
    return turnedKnob (row, { Make::studio, 0, 15.5f, 7, 1.6f, 40, 0.5f, 1.4f, 0 },
                       row.argument (0) == "amber" ? Palette::amber : Palette::accent);
}

juce::Image drawAmpKnob (const Row& row)
{
    const auto make = row.argument (0);
    const auto none = juce::Colours::transparentBlack;
    // clang-format off
    if (make == "chicken")  return turnedKnob (row, { Make::chicken, 0, 25, 9, 2, 0, 0, 0, 0 }, none);
    if (make == "skirted")  return turnedKnob (row, { Make::skirted, 0, 13, 9, 1.2f, 30, 0.5f, 1.0f, 24 }, none);
    if (make == "silver")   return turnedKnob (row, { Make::silver, 0, 20, 9, 1.4f, 36, 0.6f, 0.8f, 0 }, none);
    // With no flutes and no depth the grip is smooth; the skirt stands out 3 units beyond it.
    if (make == "gold")     return turnedKnob (row, { Make::gold, 0, 18.5f, 9, 1.2f, 0, 0, 0.8f, 21.5f }, none);
    if (make == "metal")    return turnedKnob (row, { Make::metal, 0, 14, 8, 2.2f, 28, 0.9f, 0, 0 }, none);
    // clang-format on
    if (make == "mixer")
        return turnedKnob (row, { Make::mixer, 0, 14, 6, 1.5f, 36, 0.5f, 1.2f, 0 }, Palette::accent);
    // Any name not listed above ends up here as the guitar's knob.
    return turnedKnob (row, { Make::guitar, 0, 18, 8, 4.5f, 44, 0.7f, 0, 0 }, none);
}

//======================================================================================================================
namespace
{

/** A switch's lever in its nut, leaning up or down. */
struct LeverBody
{
    float size, lean;

    float nut (Vec p) const
    {
        // The larger of the two terms gives a hexagon with flat sides above and below and corners
        // at left and right. Taking 0.5 off the result afterwards rounds the edges.
        const float hexagon = std::max (std::abs (p.y), std::abs (p.x) * 0.866f + std::abs (p.y) * 0.5f);
        return std::max (hexagon - size * 0.56f, std::abs (p.z) - 2.0f) - 0.5f;
    }
    float lever (Vec p) const
    {
        const Vec foot { 0, 0, 1 }, tip { 0, lean * size * 0.62f, size * 0.95f };
        const float along = limit (dot (p - foot, tip - foot) / dot (tip - foot, tip - foot));
        // The point is matched to the nearest place between foot and tip. Squaring that keeps the
        // lever slim for most of its length: half way it is 0.1575 of the size thick, against 0.24
        // at the tip.
        return rod (p, foot, tip, mix (size * 0.13f, size * 0.24f, along * along));
    }
    float distance (Vec p) const
    {
        const float collar = disc (p - Vec { 0, 0, 2 }, size * 0.36f, 2.2f, 0.6f);
        return join (join (nut (p), collar), lever (p)) * 0.9f;
    }
    Surface surface (Vec p) const
    {
        // On the surface one of the parts has a distance near 0. If it is the lever, its brighter
        // metal is used; otherwise the point belongs to nut or collar.
        return lever (p) < 0.1f ? Surface { paint (0xf4f6f8), 0.9f, 0.38f }
                                : Surface { paint (0xb9bfc6), 0.95f, 0.25f };
    }
};

/** A lens in a metal ring. */
struct LensBody
{
    float radius, glow;
    Vec colour;
    int facets;

    float lens (Vec p) const
    {
        const float a = std::atan2 (p.y, p.x), r = std::sqrt (p.x * p.x + p.y * p.y);
        // The sine's absolute value makes as many bulges round the lens as there are facets, with
        // sharp creases between them. The ramp lets them begin at 0.1 of the radius, so the middle
        // stays smooth.
        const float cutGlass =
            facets == 0 ? 0 : 0.35f * std::abs (std::sin (a * (float) facets * 0.5f)) * ramp (0.1f, 0.8f, r / radius);
        // The ball's centre lies 0.55 of the radius below, so only a shallow cap shows, 0.47 of
        // the radius high.
        return sphere (p + Vec { 0, 0, radius * 0.55f }, radius * 1.02f) + cutGlass;
    }
    float distance (Vec p) const
    {
        const float r = std::sqrt (p.x * p.x + p.y * p.y) - radius * 0.98f;
        const float ring = std::sqrt (r * r + p.z * p.z) - radius * 0.19f;
        return join (lens (p), ring) * 0.8f;
    }
    Surface surface (Vec p) const
    {
        // The ring's tube spans 0.79 to 1.17 of the radius, so beyond 0.82 the point is taken as
        // metal and further in as glass.
        if (std::sqrt (p.x * p.x + p.y * p.y) > radius * 0.82f)
            return { paint (0xd4d9de), 1, 0.14f };
        const float middle = 1.0f - length ({ p.x, p.y, 0 }) / radius;
        // A lit lens whitens towards its middle, and its brightness rises to 0.75 + 0.6 = 1.35
        // there. Unlit, it keeps the same hue at 0.28 of its strength.
        if (glow > 0)
            return { mix (colour, { 1, 0.9f, 0.75f }, middle * middle * 0.55f) * (0.75f + 0.6f * middle), 0, 0.1f,
                     0.82f };
        return { colour * 0.28f, 0, 0.1f };
    }
};

juce::Image drawLens (const Row& row, float radius, int facets)
{
    const auto rgb = (unsigned) row.argument (0).getHexValue32();
    return stackFrames (row, [&] (int frame) {
        juce::Image image (juce::Image::ARGB, row.width, row.frameHeight(), true);
        dropShadow (image, radius * 1.1f, 1.2f, 0.6f);
        Graphics g (image);
        if (frame == 1)
        {
            const juce::Point<float> centre ((float) row.width * 0.5f, (float) row.frameHeight() * 0.5f);
            const Colour colour (0xff000000u | rgb);
            // The halo fades to nothing at half the image's width, so that no square edge shows.
            // It lies over the shadow and under the lamp.
            juce::ColourGradient halo (colour.withAlpha (0.75f), centre, colour.withAlpha (0.0f),
                                       centre.translated ((float) row.width * 0.5f, 0), true);
            halo.addColour (0.55, colour.withAlpha (0.42f));
            g.setGradientFill (halo);
            g.fillRect (image.getBounds());
        }
        const LensBody body { radius, frame == 1 ? 1.0f : 0.0f, paint (rgb), facets };
        g.drawImageAt (photograph (row.width, row.frameHeight(), body, radius, -radius, 4), 0, 0);
        return image;
    });
}

}

juce::Image drawLever (const Row& row)
{
    return stackFrames (row, [&] (int frame) {
        const float size = (float) row.width * 0.5f * 0.72f;
        juce::Image image (juce::Image::ARGB, row.width, row.frameHeight(), true);
        dropShadow (image, size * 0.55f, 1.6f, 0.7f);
        Graphics g (image);
        const LeverBody body { size, frame == 1 ? 1.0f : -1.0f };
        // The lever's tip ends at (0.95 + 0.24) * size = 1.19 * size, and the nut reaches down to
        // -2.5. The limits given here have to enclose both.
        g.drawImageAt (photograph (row.width, row.frameHeight(), body, size * 1.3f, -4, 4), 0, 0);
        return image;
    });
}

juce::Image drawJewel (const Row& row)
{
    // Images wider than 50 pixels get ten facets; at 50 and below the lens stays smooth. The
    // radius grows with the image, while drawLed keeps a fixed one.
    return drawLens (row, (float) row.width * 0.5f * 0.3f, row.width > 50 ? 10 : 0);
}
juce::Image drawLed (const Row& row) { return drawLens (row, 4.2f, 0); }
