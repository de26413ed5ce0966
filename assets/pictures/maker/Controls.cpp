/*
 * Draws the controls of the interface, such as faders, switches, meters, pedals, arrows and small
 * symbols, each as a strip of frames or a single picture. A function reads its variant from the
 * row's arguments and hands a painter to drawFrames, which calls it with a frame number; the wheel
 * returns a whole image per frame through stackFrames, and the meter fills one image by itself.
 * The frame number stands for the state: a position along the travel, or off and on as 0 and 1.
 * Painters work from back to front and keep nothing between frames, so each frame can be
 * understood alone.
 */
#include "Controls.h"

#include "Glyphs.h"
#include "Light.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;

namespace
{
constexpr float pi = 3.14159265f;
}

juce::Image drawFader (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        // Runs from 0 in the first frame to 1 in the last, so the row needs at least two frames.
        const float position = (float) frame / (float) (row.frames - 1), thumb = 15.0f;
        // The cap keeps half a pixel free at both ends. In an area 100 high that starts at 0, the
        // middle goes from 92 down to 8, and the cap covers 84.5 to 99.5 at first and 0.5 to 15.5
        // at last.
        const float middle = area.getBottom() - thumb * 0.5f - 0.5f - position * (area.getHeight() - thumb - 1.0f);

        const juce::Rectangle<float> slot (area.getCentreX() - 1.5f, 3, 3, area.getHeight() - 6);
        fillSlope (g, slot, 1.5f, Colour (0xff050606), Colour (0xff1d1f20));
        g.setColour (Colour (0x2cffffff));
        g.drawRoundedRectangle (slot.expanded (0.4f), 1.8f, 0.5f);
        g.setColour (Palette::accent);
        // withTop moves the upper edge and leaves the lower one, so the coloured part reaches from
        // the cap's middle to the bottom of the slot. The cap is painted afterwards and hides its
        // upper end.
        g.fillRoundedRectangle (slot.reduced (0.7f, 1).withTop (middle), 0.8f);

        const juce::Rectangle<float> cap (1.0f, middle - thumb * 0.5f, area.getWidth() - 2, thumb);
        g.setColour (Colour (0x55000000));
        g.fillRoundedRectangle (cap.translated (0, 1.4f).expanded (0.6f), 2.4f);
        juce::ColourGradient skin (Colour (0xffa4abb0), 0, cap.getY(), Colour (0xff2e3134), 0, cap.getBottom(), false);
        skin.addColour (0.12, Colour (0xff7b8288));
        skin.addColour (0.44, Colour (0xff3a3e42));
        skin.addColour (0.56, Colour (0xff5a6066));
        skin.addColour (0.9, Colour (0xff454a4e));
        g.setGradientFill (skin);
        g.fillRoundedRectangle (cap, 2);
        g.setColour (Colour (0xfff4f8fa));
        // Marks the exact position, as the cap is centred on middle.
        g.fillRect (cap.getX(), middle - 0.6f, cap.getWidth(), 1.2f);
    });
}

juce::Image drawWheel (const Row& row)
{
    return stackFrames (row, [&] (int frame) {
        // a ribbed wheel seen through its slot: what passes is the drum's front
        juce::Image image (juce::Image::ARGB, row.width, row.frameHeight(), true);
        const int w = row.width, h = row.frameHeight();
        // The drum turns from -0.95 to 0.95 radians over the frames, level in the middle; two
        // frames are the least that work.
        const float turn = ((float) frame / (float) (row.frames - 1) - 0.5f) * 1.9f;
        juce::Path slot;
        slot.addRoundedRectangle (0.0f, 0.0f, (float) w, (float) h, 6.0f);
        Graphics g (image);
        // The image starts out transparent and the pixels are filled as a plain rectangle, so this
        // clip is what gives the picture its round corners. It also cuts off the outer half of the
        // outline drawn at the end.
        g.reduceClipRegion (slot);
        for (int y = 0; y < h; ++y)
        {
            const float t = ((float) y + 0.5f) / (float) h * 2.0f - 1.0f;
            // Equal steps in height are unequal steps on a round drum, which is why the ribs crowd
            // together at the edges. The 0.96 keeps asin inside its range and stops short of its
            // steep ends.
            const float angle = std::asin (t * 0.96f) + turn;                       // on the drum; up is negative
            // There are 17 ribs to a full turn, about 0.37 radians apart.
            const float rib = std::cos (angle * 17.0f), slope = -std::sin (angle * 17.0f);
            // The mark shows where the drum's angle is near 0. In the first frame that is at asin
            // (t * 0.96) = 0.95, so t is about 0.85, near the bottom; in the last frame it is as
            // far up. The view reaches about 1.29 radians either way, so the mark never leaves the
            // slot.
            const bool mark = std::abs (angle) < 0.055f;
            const float up = -t * 0.96f - slope * 0.45f;
            // The 0.26 is light that even faces turned away receive. The factors below 1 at t * t
            // keep the roots here and below from going negative at the edges.
            const float light = (0.26f + 0.46f * std::max (0.0f, up * 0.62f + std::sqrt (1.0f - t * t * 0.92f) * 0.6f))
                              * (0.75f + 0.25f * rib);
            for (int x = 0; x < w; ++x)
            {
                // The cube keeps the middle even and darkens only towards the sides: halfway out
                // the loss is about 6 percent, at the edge 50.
                const float side = std::abs (((float) x + 0.5f) / (float) w * 2.0f - 1.0f);
                const float v = limit (light * (1.0f - 0.5f * side * side * side)
                                       * (0.55f + 0.45f * std::sqrt (1.0f - t * t * 0.98f)));
                // The mark takes its brightness from the same v, so ribs and shade carry on across
                // it.
                const auto colour = mark ? Palette::accent.withMultipliedBrightness (0.6f + v)
                                         : Colour::fromFloatRGBA (v * 0.97f, v, v * 1.03f, 1.0f);
                g.setColour (colour);
                g.fillRect (x, y, 1, 1);
            }
        }
        g.setColour (Colour (0xb0000000));
        g.strokePath (slot, juce::PathStrokeType (2.0f));
        return image;
    });
}

juce::Image drawRocker (const Row& row)
{
    // Known makes are "lit", "silver" and "tall"; other text gives the plain black switch, which
    // "tall" shares apart from its narrower rim.
    const auto make = row.argument (0);
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        const bool on = frame == 1, lit = make == "lit";
        fillSlope (g, area, 2.5f, make == "silver" ? Colour (0xff8d949a) : Colour (0xff050505),
                   make == "silver" ? Colour (0xffd6dbe0) : Colour (0xff34373a));
        const auto body = area.reduced (make == "tall" ? 2.0f : 3.0f);
        g.setColour (Colours::black);
        g.fillRoundedRectangle (body.expanded (0.8f), 1.8f);

        // the half that is pressed lies in the shade, the other one catches the light
        const auto top = body.withHeight (body.getHeight() * 0.5f), bottom = body.withTop (top.getBottom());
        const Colour base = lit              ? (on ? Colour (0xfff02818) : Colour (0xff5a100a))
                          : make == "silver" ? Colour (0xffe0e4e8)
                                             : Colour (0xff35383b);
        const auto low = base.darker (0.75f), high = base.brighter (lit ? 0.15f : 0.25f);
        // The two halves swap roles. When on, the upper half starts dark as if pushed in and the
        // lower one ends bright; when off, the upper half starts bright and the lower one ends
        // dark.
        g.setGradientFill (juce::ColourGradient::vertical (on ? low : high, top.getY(), on ? base : base.darker (0.1f),
                                                           top.getBottom()));
        g.fillRoundedRectangle (top, 1.2f);
        g.setGradientFill (juce::ColourGradient::vertical (on ? base.brighter (0.12f) : base.darker (0.35f),
                                                           bottom.getY(), on ? high : low, bottom.getBottom()));
        g.fillRoundedRectangle (bottom, 1.2f);
        g.setColour (Colours::white.withAlpha (on ? 0.12f : 0.5f));
        // The bright edge sits on the half that stands out: at the very top when off, at the fold
        // in the middle when on.
        g.fillRect (body.getX() + 1, on ? body.getCentreY() : body.getY() + 0.4f, body.getWidth() - 2, 0.6f);

        const auto ink = make == "silver" ? Colour (0xff303438) : Colours::white.withAlpha (0.85f);
        g.setColour (ink);
        g.fillRect (body.getCentreX() - 0.6f, bottom.getCentreY() - 2.5f, 1.2f, 5.0f);
        g.drawEllipse (body.getCentreX() - 2.2f, top.getCentreY() - 2.2f, 4.4f, 4.4f, 1.0f);
        if (lit && on)
        {
            // The glow goes on last, so that it tints the signs too. It fades to nothing at half
            // the body's height, just at the upper and lower edges.
            g.setGradientFill ({ Colour (0x90ffd0a0), body.getCentre(), Colour (0x00ff6030),
                                 body.getCentre().translated (0, body.getHeight() * 0.5f), true });
            g.fillRoundedRectangle (body, 1.2f);
        }
    });
}

juce::Image drawSlideSwitch (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        const auto slot = area.withSizeKeepingCentre (10, 19);
        fillSlope (g, slot.expanded (1.6f, 0.9f), 3.0f, Colour (0xffc8ced4), Colour (0xff6e757b));
        fillSlope (g, slot, 2.2f, Colour (0xff08090a), Colour (0xff26292b));
        // The travel is 10 however many positions there are: three frames move the nub by 5 each,
        // two by the full 10. A single frame would divide by zero.
        const float step = 10.0f / (float) (row.frames - 1);
        // Frame 0 is the lowest position. The nub is 7.4 high in a slot of 19, which leaves 0.8
        // free below it in the first frame and 0.8 above it in the last.
        const juce::Rectangle<float> nub (slot.getX() + 1, slot.getBottom() - 8.2f - step * (float) frame, 8, 7.4f);
        fillSlope (g, nub, 1.6f, Colour (0xffffffff), Colour (0xffa2a9b0));
        g.setColour (Colour (0x66000000));
        for (const float y : { 2.4f, 4.4f })
            g.fillRect (nub.getX() + 1, nub.getY() + y, 6.0f, 0.6f);
    });
}

juce::Image drawThumb (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int) {
        const auto area = frameOf (row);
        fillSlope (g, area, 1.2f, Colours::white, Colour (0xffb4bcc2));
        g.setColour (Colour (0xff006088));
        g.fillRect (1.5f, 1.6f, area.getWidth() - 3, 0.8f);
    });
}

juce::Image drawMeter (const Row& row)
{
    const auto kind = row.argument (0);
    const bool across = row.argument (1) == "across";
    const Colour low = kind == "reduction" ? Colour (0xffecb000)
                     : kind == "send"      ? Colour (0xff7850ec)
                                           : Colour (0xff00a060),
                 middle = kind == "reduction" ? Colour (0xffec7800)
                        : kind == "send"      ? Colour (0xffb060ec)
                                              : Colour (0xffdcb400),
                 high = kind == "send" ? Colour (0xffec60d0) : Colour (0xffec2800);
    // One picture of the full scale instead of frames. It need not be cleared, because fillAll
    // covers it.
    juce::Image image (juce::Image::RGB, row.width, row.height, false);
    Graphics g (image);
    const auto w = (float) row.width, h = (float) row.height;
    const bool hanging = kind == "reduction";
    // The first point has the low colour. An upright meter starts at the bottom and one that lies
    // across at the left, while an upright reduction meter starts at the top and grows downwards.
    juce::ColourGradient scale (low, 0, across || hanging ? 0 : h, high, across ? w : 0, hanging ? h : 0, false);
    scale.addColour (0.6, fade (low, middle, 0.25f));
    scale.addColour (0.78, middle);
    // From here on the colour stays the same: on an upright meter 100 high, the top 8 pixels are
    // plain high.
    scale.addColour (0.92, high);
    g.setGradientFill (scale);
    g.fillAll();

    // small segments, so that the level can be counted
    g.setColour (Colours::black.withAlpha (0.55f));
    // Four pixels of colour, then two darkened ones. A strip of 100 gets its gaps at 4, 10 and so
    // on up to 94, which makes 16 gaps and 17 segments, the last again four long.
    for (int i = 4; i < (across ? row.width : row.height); i += 6)
        across ? g.fillRect (i, 0, 2, row.height) : g.fillRect (0, i, row.width, 2);
    return image;
}

juce::Image drawPoint (const Row& row)
{
    // The argument is six hex digits for red, green and blue. The top byte is forced to opaque, so
    // "40a0ff" becomes 0xff40a0ff; without it the dot would be invisible.
    const Colour colour (0xff000000u | (juce::uint32) row.argument (0).getHexValue32());
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const juce::Rectangle<float> disc (0.5f, 0.5f, 18, 18);
        g.setColour (colour.withAlpha (frame == 1 ? 0.4f : 0.16f));
        g.fillEllipse (disc);
        // The ring lies wholly inside the disc: its line runs from 0.1 to 1.5 within the edge, so
        // it isn't cut off at the frame's border.
        if (frame == 1)
        {
            g.setColour (Colours::white);
            g.drawEllipse (disc.reduced (0.8f), 1.4f);
        }
        g.setGradientFill (juce::ColourGradient::vertical (colour.brighter (0.45f), 4, colour.darker (0.2f), 15));
        g.fillEllipse (disc.reduced (4));
        g.setColour (Colour (0x80ffffff));
        g.fillEllipse (7.2f, 5.4f, 4.6f, 2.4f);
    });
}

juce::Image drawPedal (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const bool down = frame == 1;
        const juce::Rectangle<float> well (0.5f, 0.5f, 21, 64);
        fillSlope (g, well, 3, Colour (0xff0a0b0c), Colour (0xff25282a));
        // Pressing lowers the upper edge by 2 and shortens the plate by as much, so the lower edge
        // stays at 61.5. The pedal seems to tip about its lower end, and the light, measured from
        // there, does not move between frames.
        const auto plate = juce::Rectangle<float> (3, down ? 5.0f : 3.0f, 16, down ? 56.5f : 58.5f);
        if (! down)
        {
            g.setColour (Colour (0xa0000000));
            g.fillRoundedRectangle (plate.translated (0, 2), 3);
        }
        // Pressed, the shading is turned round: the upper end, bright at rest, becomes the darker
        // one.
        juce::ColourGradient steel (Colour (down ? 0xff6f777d : 0xffc6ced4), 0, plate.getY(),
                                    Colour (down ? 0xff9aa3aa : 0xff70787e), 0, plate.getBottom(), false);
        steel.addColour (0.45, Colour (down ? 0xff848d94 : 0xffa2abb2));
        g.setGradientFill (steel);
        g.fillRoundedRectangle (plate, 3);
        g.setColour (Colour (0xff23272a));
        // The grooves hang from the plate's upper edge and move with it. The last one ends 35.3
        // below that edge, clear of the light's halo even when pressed.
        for (int i = 0; i < 7; ++i)
            g.fillRoundedRectangle (plate.getX() + 3, plate.getY() + 6.0f + 4.6f * (float) i, 10, 1.7f, 0.8f);
        const juce::Rectangle<float> light (plate.getCentreX() - 2.4f, plate.getBottom() - 11, 4.8f, 4.8f);
        if (down)
        {
            g.setColour (Palette::accent.withAlpha (0.35f));
            g.fillEllipse (light.expanded (2.4f));
        }
        g.setColour (down ? Palette::accent.brighter (0.2f) : Colour (0xff2b3236));
        g.fillEllipse (light);
    });
}

juce::Image drawStringMarker (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int) {
        juce::Path flag;
        flag.startNewSubPath (0.8f, 8);
        flag.lineTo (6.4f, 2.2f);
        flag.lineTo (14, 2.2f);
        flag.lineTo (14, 13.8f);
        flag.lineTo (6.4f, 13.8f);
        flag.closeSubPath();
        // Rounded before any painting, so the shadow and the flag share one outline.
        flag = flag.createPathWithRoundedCorners (1.4f);
        g.setColour (Colour (0x90000000));
        g.fillPath (flag, juce::AffineTransform::translation (0, 1));
        g.setGradientFill (
            juce::ColourGradient::vertical (Palette::amber.brighter (0.4f), 2, Palette::amber.darker (0.15f), 14));
        g.fillPath (flag);
        g.setColour (Colour (0xff3a2800));
        g.fillEllipse (7.6f, 5.8f, 4.4f, 4.4f);
    });
}

juce::Image drawArrow (const Row& row)
{
    const bool dark = row.argument (0) == "dark";
    return drawFrames (row, [&] (Graphics& g, int frame) {
        // The last frame is the open state. Only a row of three has a hover frame between closed
        // and open; with two frames, frame 1 is open.
        const bool open = frame == row.frames - 1, hover = row.frames == 3 && frame == 1;
        // y belongs to the two ends and tip to the point between them. Open, the tip is above the
        // ends and the arrow points up; closed, it points down.
        const float y = open ? 15.0f : 11.0f, tip = open ? 10.6f : 15.4f;
        juce::Path arrow;
        arrow.startNewSubPath (5.6f, y);
        arrow.lineTo (10, tip);
        arrow.lineTo (14.4f, y);
        // Hover shows only in the dark variant; the other one looks the same as at rest.
        g.setColour (open   ? (dark ? Palette::deepAccent : Palette::accent)
                     : dark ? (hover ? Colours::black : Palette::ink)
                            : Palette::text);
        g.strokePath (arrow, juce::PathStrokeType (1.5f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded));
    });
}

juce::Image drawBigArrow (const Row& row)
{
    const bool left = row.argument (0) == "left";
    return drawFrames (row, [&] (Graphics& g, int frame) {
        juce::Path arrow;
        arrow.startNewSubPath (left ? 16.5f : 5.5f, 5);
        arrow.lineTo (left ? 5.5f : 16.5f, 19);
        arrow.lineTo (left ? 16.5f : 5.5f, 33);
        g.setColour (Colour (0x80000000));
        // A wider dark line, one pixel lower, goes underneath so that the arrow stands out on
        // bright and dark grounds alike.
        g.strokePath (arrow, juce::PathStrokeType (4, juce::PathStrokeType::curved, juce::PathStrokeType::rounded),
                      juce::AffineTransform::translation (0, 1));
        g.setColour (frame == 1 ? Palette::accent : Colour (0xfff0f2f4));
        g.strokePath (arrow, juce::PathStrokeType (3, juce::PathStrokeType::curved, juce::PathStrokeType::rounded));
    });
}

juce::Image drawResizer (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        g.setColour (frame == 1 ? Palette::accent : Palette::dim.withAlpha (0.7f));
        // Each line joins the lower edge to the right edge at the same distance from the corner at
        // 23, 23; for 4 it runs from 19, 23 to 23, 19.
        for (const float d : { 4.0f, 9.0f, 14.0f })
            g.drawLine (23.0f - d, 23, 23, 23.0f - d, 1.5f);
    });
}

juce::Image drawEye (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        juce::Path lid;
        lid.startNewSubPath (1.2f, 10);
        // A quadratic curve reaches only halfway to its control point, so the lid spans 7 to 13 in
        // height, not 4 to 16.
        lid.quadraticTo (6.5f, 4, 11.8f, 10);
        lid.quadraticTo (6.5f, 16, 1.2f, 10);
        lid.closeSubPath();
        g.setColour (frame == 1 ? Palette::text : Palette::text.withAlpha (0.35f));
        g.strokePath (lid, juce::PathStrokeType (1.1f));
        // Frame 1 is the open eye with its pupil; in frame 0 a stroke crosses the dimmed lid
        // instead.
        frame == 1 ? g.fillEllipse (4.6f, 8.1f, 3.8f, 3.8f) : g.drawLine (2.4f, 14.6f, 10.6f, 5.4f, 1.1f);
    });
}

juce::Image drawPadlock (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const bool closed = frame == 1;
        juce::Path bow;
        bow.startNewSubPath (5.8f, 8.6f);
        bow.lineTo (5.8f, closed ? 6.0f : 5.2f);
        // Open, the bow sits higher and its right leg ends at 5, well above the body at 8.2.
        // Closed, the legs run down to 8.6, a little into the body, so no gap shows.
        bow.cubicTo (5.8f, closed ? 2.4f : 1.6f, 12.2f, closed ? 2.4f : 1.6f, 12.2f, closed ? 6.0f : 5.0f);
        if (closed)
            bow.lineTo (12.2f, 8.6f);
        g.setColour (closed ? Palette::amber : Palette::dim);
        g.strokePath (bow, juce::PathStrokeType (1.5f, juce::PathStrokeType::curved, juce::PathStrokeType::rounded));
        g.fillRoundedRectangle (3.8f, 8.2f, 10.4f, 7.6f, 1.4f);
        g.setColour (Colour (0xff26282a));
        g.fillRoundedRectangle (8.3f, 10.4f, 1.4f, 3.2f, 0.7f);
    });
}

juce::Image drawDetector (const Row& row)
{
    return drawFrames (row, [&] (Graphics& g, int frame) {
        const juce::Rectangle<float> track (0.5f, 3.5f, 59, 19);
        fillSlope (g, track, 3, Colour (0xff151718), Colour (0xff2b2e30));
        // Frame 0 lights the left half and frame 1 the right one. Both halves keep a margin of 1
        // inside the track.
        const auto half = juce::Rectangle<float> (frame == 0 ? 1.5f : 30.5f, 4.5f, 28, 17);
        fillSlope (g, half, 2.4f, Colour (0xff0c85b0), Colour (0xff065874));
        g.setFont (getFace (Face::medium, 12.5f));
        // Both words appear in both frames and only their colour changes. The order of the words
        // has to match the frame numbers, and their boxes have to match the lit half above.
        for (int i = 0; i < 2; ++i)
        {
            g.setColour (i == frame ? Colours::white : Palette::dim);
            g.drawText (i == 0 ? "Peak" : "RMS", juce::Rectangle<float> (i == 0 ? 1.5f : 30.5f, 4.5f, 28, 17),
                        juce::Justification::centred, false);
        }
    });
}
