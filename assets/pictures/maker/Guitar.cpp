/*
 * Paints the guitar's still picture, body and neck, from back to front. drawGuitar lays down the
 * body with its pale binding, blends the maple top inside it, then adds neck, pickups and bridge,
 * so later parts cover earlier ones and cast their shadows on them. Outlines are in units of two
 * pixels and pass through enlarged before painting, while the colour functions receive pixels and
 * halve them where they need units. String heights come from stringY throughout, which keeps pole
 * pieces, saddles and wires in line.
 */
#include "GuitarParts.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;
using namespace norx::InstrumentBounds;
using namespace GuitarParts;

namespace
{

//======================================================================================================================
juce::Path bodyOutline()
{
    // Runs from the neck along the lower edge to the end and back along the upper one. The curve
    // rises to y = -24, so part of the upper edge lies outside the picture and is cut off there.
    juce::Path p;
    p.startNewSubPath (786, 236);
    p.cubicTo (776, 300, 794, 402, 888, 403); // shoulder on the bass side
    p.cubicTo (946, 403, 962, 364, 1016, 363); // waist
    p.cubicTo (1076, 362, 1108, 436, 1204, 436);
    p.cubicTo (1312, 436, 1364, 330, 1364, 222); // the end
    p.cubicTo (1364, 96, 1304, -24, 1188, -24);
    p.cubicTo (1096, -24, 1066, 40, 1002, 43);
    p.cubicTo (962, 44, 944, 20, 904, 22); // horn over the cutaway
    p.cubicTo (862, 24, 828, 52, 816, 86);
    p.cubicTo (812, 99, 820, 106, 832, 105);
    p.cubicTo (864, 101, 880, 122, 871, 172);
    p.lineTo (862, 236);
    p.closeSubPath();
    return p;
}

/** Flamed maple, book-matched along the middle, under a burst of lacquer that darkens towards the rim. */
Surface mapleTop (float px, float py, float rim)
{
    // Taking the distance from the axis gives both halves the same pattern, which makes the mirror
    // image of a book-matched top.
    const float x = px * 0.5f, y = std::abs (py * 0.5f - axis);
    const float wander = clouds (x * 0.011f + 4.0f, y * 0.014f, 3);
    const float patches = ramp (0.3f, 0.62f, clouds (x * 0.018f, y * 0.02f + 9.0f, 2));
    // Two sines along the length make stripes across the body, the main one about 16 units apart.
    // The clouds inside their phase bend the stripes, and patches weakens them in places to about
    // a third.
    const float wave =
        std::sin (x * 0.40f + wander * 17.0f + y * 0.085f) + 0.45f * std::sin (x * 0.93f + wander * 31.0f - y * 0.05f);
    const float flame = wave * (0.35f + 0.65f * patches) * 0.2f;
    // Changes slowly along x and quickly along y, so the grain runs lengthwise.
    const float grain = clouds (x * 0.02f, y * 1.1f, 3) - 0.5f;

    // rim grows inwards from the edge, and the burst reaches its lightest tone 150 units in.
    // Without flame, 30 units in gives t = 0.2, still in the darkest band, and 82.5 gives 0.55,
    // where the last blend starts. Neighbouring bands share a colour at 0.22 and 0.55, so no seam
    // shows; a new colour has to be changed on both sides of its limit.
    const float t = limit (rim * 0.5f / 150.0f + flame * 0.06f);
    Vec colour = t < 0.22f ? mix (paint (0x1b0803), paint (0x5a1a08), ramp (0.03f, 0.22f, t))
               : t < 0.55f ? mix (paint (0x5a1a08), paint (0xb65414), ramp (0.22f, 0.55f, t))
                           : mix (paint (0xb65414), paint (0xe29a35), ramp (0.55f, 1.0f, t));
    colour = colour * (1.0f + 1.25f * flame + 0.3f * grain);
    Surface s { colour, 0, 0.06f };
    s.coat = 0.8f;
    return s;
}

// x is the middle of the pickup. Ring, cover, screws and slugs are painted in that order because
// they lie on top of one another.
void drawPickup (juce::Image& image, float x)
{
    const auto ring = enlarged (roundedBox (x - 31, axis - 56, 62, 112, 5));
    castShadow (image, ring, 0, 7, 9, 0.65f);
    paintRelief (image, ring, 7, 5, [] (float, float, float) { return Surface { paint (0x131314), 0, 0.22f }; });

    const auto cover = enlarged (roundedBox (x - 24, axis - 48, 48, 96, 4.5f));
    castShadow (image, cover, 0, 4, 4, 0.8f);
    // The noise changes fast across x and hardly along y, which gives the metal fine streaks down
    // its length.
    paintRelief (image, cover, 11, 9, [] (float px, float py, float) {
        Surface s { paint (0xc9c6be) * (0.95f + 0.08f * noise (px * 0.9f, py * 0.02f)), 1, 0.16f };
        return s;
    });
    for (int s = 0; s < 6; ++s)
    {
        // The strings spread towards the bridge, so screws and slugs, 22 units apart, each ask for
        // the string's height at their own x.
        const float y = stringY (s, x - 11);
        drawScrew (image, x - 11, y, 3.1f);
        juce::Path slug;
        slug.addEllipse (x + 8, stringY (s, x + 11) - 3, 6, 6);
        paintRelief (image, enlarged (slug), 2, -1.2f, [] (float, float, float) {
            return Surface { paint (0xb9b6ae), 1, 0.22f };
        });
    }
}

void drawBridge (juce::Image& image)
{
    const auto chrome = [] (float px, float py, float) {
        return Surface { paint (0xd6dade) * (0.97f + 0.04f * noise (px * 0.7f, py * 0.7f)), 1, 0.1f };
    };

    // The posts come first, so that the bar and the stop laid over them leave just their edges in
    // view.
    for (const float y : { axis - 58.0f, axis + 58.0f }) // posts
        for (const float x : { saddle + 3.0f, tailpiece + 4.0f })
        {
            juce::Path post;
            // The size depends on the position alone: a post to the right of 1150 gets the larger
            // radius. Keep that limit between the two pairs if the layout moves.
            const float r = x > 1150 ? 9.5f : 8.0f;
            post.addEllipse (x - r, y - r, 2 * r, 2 * r);
            castShadow (image, enlarged (post), 0, 6, 6, 0.7f);
            paintRelief (image, enlarged (post), 7, 6, chrome);
        }

    const auto bar = enlarged (roundedBox (saddle - 9, axis - 60, 24, 120, 7));
    castShadow (image, bar, 0, 9, 9, 0.75f);
    paintRelief (image, bar, 10, 9, chrome);
    // The height is negative here, unlike that of the bar, so the tray reads as a hollow in which
    // the blocks sit.
    const auto tray = enlarged (roundedBox (saddle - 5, axis - 46, 16, 92, 2));
    paintRelief (image, tray, 3, -3, [] (float, float, float) { return Surface { paint (0x2e3134), 0.6f, 0.4f }; });

    const auto stop = enlarged (roundedBox (tailpiece - 6, axis - 60, 21, 120, 9));
    castShadow (image, stop, 0, 10, 10, 0.75f);
    paintRelief (image, stop, 19, 15, chrome);

    Graphics g (image);
    for (int s = 0; s < 6; ++s)
    {
        const float y = stringY (s, saddle);
        // The blocks step back by 0, 0.9 and 1.8 units within each group of three strings.
        const auto block = enlarged (roundedBox (saddle - 4 + (float) (s % 3) * 0.9f, y - 5.2f, 12, 10.4f, 1.4f));
        paintRelief (image, block, 4, 4, [] (float, float, float) { return Surface { paint (0xc8a458), 1, 0.2f }; });
    }
    g.addTransform (juce::AffineTransform::scale (2.0f));
    // Both ends use the height at the saddle, so the strings run level behind the bridge instead
    // of spreading further.
    for (int s = 0; s < 6; ++s)
        drawWire (g, { saddle - 0.5f, stringY (s, saddle), tailpiece - 3, stringY (s, saddle) }, gauge (s), s < 3);
}

//======================================================================================================================
juce::Path neckOutline (float overhang)
{
    // overhang moves the two long edges outwards, or inwards when negative; the x positions stay
    // as they are. The edges spread evenly from 175 and 237 at x = 237 to 166 and 246 at x = 870,
    // so the neck grows from 62 to 80 units wide.
    juce::Path p;
    p.startNewSubPath (nut, (float) stringLines[0][0] - overhang);
    for (int f = 1; f < numFrets; ++f)
        p.lineTo ((float) fretEnd[f], mix (175, 166, (float) (fretEnd[f] - 237) / 633.0f) - overhang);
    p.lineTo (882, 165.8f - overhang);
    // The control point lies 4 units further right, so the end bulges by 2 in the middle.
    p.quadraticTo (886, 206, 882, 246.2f + overhang);
    for (int f = numFrets - 1; f >= 0; --f)
        p.lineTo ((float) fretEnd[f], mix (237, 246, (float) (fretEnd[f] - 237) / 633.0f) + overhang);
    p.closeSubPath();
    return p;
}

constexpr int inlaidFrets[] = { 3, 5, 7, 9, 12, 15, 17, 19, 21 };

void drawNeck (juce::Image& image)
{
    // The pale binding is the whole neck painted 1.6 units too wide. The board comes over it at
    // 0.4 less than the true width, so a stripe of 2 units stays visible along both long edges.
    const auto whole = enlarged (neckOutline (1.6f));
    castShadow (image, whole, 0, 8, 10, 0.7f);
    paintRelief (image, whole, 4, 3, [] (float, float, float) { return Surface { paint (0xe9dcbc), 0, 0.2f }; });

    const auto board = enlarged (neckOutline (-0.4f));
    paintRelief (image, board, 2, 1, [] (float px, float py, float) {
        // dark rosewood with open pores along the grain; the board is arched, so its middle catches the light
        const float x = px * 0.5f, y = py * 0.5f, across = (y - axis) / 40.0f;
        const float grain = clouds (x * 0.012f, y * 0.75f, 4), streak = clouds (x * 0.004f + 3.0f, y * 0.22f, 2);
        // A pore darkens the wood by up to 0.4 and also lowers the surface, so that it looks like
        // a pit and not a painted speck.
        const float pore = ramp (0.66f, 0.8f, noise (x * 0.11f, y * 2.1f)) * 0.4f;
        Surface s { mix (paint (0x2a1610), paint (0x5b3320), limit (grain * 0.9f + streak * 0.5f - 0.3f))
                        * (1.05f - pore - 0.25f * across * across),
                    0, 0.5f };
        s.height = -pore * 0.6f + across * -1.2f;
        return s;
    });

    for (const int fret : inlaidFrets)
    {
        const auto pearl = [] (float px, float py, float) {
            const float shimmer = clouds (px * 0.045f, py * 0.03f, 3);
            Surface s { mix (paint (0xcfd8d6), mix (paint (0xf6f1e6), paint (0xd8c8de), shimmer),
                             ramp (0.3f, 0.7f, clouds (px * 0.03f + 8.0f, py * 0.05f, 2))),
                        0, 0.15f };
            s.coat = 0.6f;
            return s;
        };
        // The twelfth fret carries two short marks, 18 units to either side of the axis, in place
        // of one tall one.
        if (fret == 12)
        {
            paintRelief (image, enlarged (inlay (fret, axis - 18, 25)), 1, 0.3f, pearl);
            paintRelief (image, enlarged (inlay (fret, axis + 18, 25)), 1, 0.3f, pearl);
        }
        else
            paintRelief (image, enlarged (inlay (fret, axis, 44)), 1, 0.3f, pearl);
    }

    for (int f = 1; f < numFrets; ++f)
    {
        const auto x = (float) fretEnd[f], grow = (x - nut) / 633.0f;
        // These numbers are the board's edges at an overhang of -0.4: 175.4 to 236.6 at the nut
        // and 166.4 to 245.6 at x = 870. A change to neckOutline has to be repeated here, or the
        // frets will stick out or fall short.
        const auto wire =
            enlarged (roundedBox (x - 1.5f, mix (175.4f, 166.4f, grow), 3.0f, mix (61.2f, 79.2f, grow), 1.2f));
        castShadow (image, wire, 1.4f, 2, 2.5f, 0.6f);
        paintRelief (image, wire, 3, 3.2f, [] (float, float, float) { return Surface { paint (0xdfe2e4), 1, 0.14f }; });
    }

    const auto bone = enlarged (roundedBox (nut - 1, 173.6f, 8, 64.8f, 1.5f));
    castShadow (image, bone, 2, 2, 3, 0.6f);
    paintRelief (image, bone, 4, 3, [] (float px, float py, float) {
        return Surface { paint (0xf1ead6) * (0.95f + 0.08f * noise (px * 0.2f, py * 0.4f)), 0, 0.3f };
    });
    Graphics g (image);
    g.addTransform (juce::AffineTransform::scale (2.0f));
    // Just the short piece by the nut belongs to this picture; drawString paints the strings as
    // pictures of their own.
    for (int s = 0; s < 6; ++s)
        drawWire (g, { nut - 2, stringY (s, nut), 246, stringY (s, 246) }, gauge (s), s < 3);
}

}

juce::Image drawGuitar (const Row& row)
{
    juce::Image image (juce::Image::ARGB, row.width, row.height, true);
    const auto body = enlarged (bodyOutline());
    castShadow (image, body, 0, 16, 26, 0.75f);

    // The binding colour fills the entire body; the top then covers all but the rim.
    paintRelief (image, body, 6, 5, [] (float, float, float) {
        return Surface { paint (0xeadfc2), 0, 0.18f, 0, 0.4f };
    }); // binding
    juce::Path top;
    {
        // the top begins where the binding ends
        juce::Path rim;
        // The stroke is 9 pixels wide and centred on the outline, so 4.5 pixels of it lie inside
        // the body. That strip is what remains of the binding.
        juce::PathStrokeType (9.0f, juce::PathStrokeType::curved).createStrokedPath (rim, body, {}, 2.0f);
        const auto all = coverage (body, image.getBounds()), edge = coverage (rim, image.getBounds());
        // The top gets an image of its own so that it can be masked before it is blended. Both
        // images must stay ARGB, because the loop reads their pixels as PixelARGB.
        juce::Image carved (juce::Image::ARGB, row.width, row.height, true);
        paintRelief (carved, body, 300, 62, mapleTop, 1.2f);
        juce::Image::BitmapData from (carved, juce::Image::BitmapData::readWrite),
            to (image, juce::Image::BitmapData::readWrite);
        for (int y = 0; y < row.height; ++y)
            for (int x = 0; x < row.width; ++x)
            {
                // Full inside the body, nothing on the rim, and a fraction where either edge
                // crosses a pixel. At 0.5 the top covers half of the binding's colour, which keeps
                // the seam smooth.
                const float inside = all.at (x, y) * (1.0f - edge.at (x, y));
                if (inside <= 0)
                    continue;
                auto pixel = *reinterpret_cast<juce::PixelARGB*> (from.getPixelPointer (x, y));
                pixel.multiplyAlpha (inside);
                reinterpret_cast<juce::PixelARGB*> (to.getPixelPointer (x, y))->blend (pixel);
            }
    }

    // The neck goes over the finished top, and the bridge comes last with its pieces of string.
    // The block above has ended by now, which releases the pixel access to image before it is
    // painted on again.
    drawNeck (image);
    drawPickup (image, 921);
    drawPickup (image, 1058);
    drawBridge (image);
    return image;
}
