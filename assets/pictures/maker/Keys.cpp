/*
 * Draws one piano key of the keyboard view, at rest in frame 0 and held down in frame 1. The row
 * names the set, the tint and the shape. The outline is built first, then the set and the tint
 * choose a top and a bottom colour, and a held key blends both towards the accent. Light and shade
 * are then laid over the fill, clipped to the outline, so the outline has to be complete before
 * anything is painted.
 */
#include "Controls.h"

using juce::Colour;
using juce::Graphics;
namespace Colours = juce::Colours;

juce::Image drawKeyboardKey (const Row& row)
{
    const auto set = row.argument (0).getIntValue();                     // 2 control, 3 soft, 4 dark keys
    const auto tint = row.argument (1), shape = row.argument (2);
    // The first letter tells black keys from white ones, and the number after it says which
    // neighbours a white key has. Black keys and the soft set do not use the number.
    const bool black = shape.startsWithChar ('b') || shape.startsWithChar ('B');
    const int form = shape.substring (1).getIntValue();

    const Colour hue = tint == "blue"   ? Colour (0xff2f9fe0)
                     : tint == "yellow" ? Colour (0xffecb830)
                     : tint == "green"  ? Colour (0xff38b868)
                     : tint == "red"    ? Colour (0xffe04848)
                                        : Colour (0xfff4f2ec);
    const bool plain = tint == "white", dead = tint == "black";

    return drawFrames (row, [&] (Graphics& g, int frame) {
        const auto area = frameOf (row);
        const bool down = frame == 1;
        const float w = area.getWidth(), h = area.getHeight();
        juce::Path key;

        // The box begins 4 units above the picture, which hides the upper corners of a black key
        // and leaves its top straight. Its lower edge is at -4 + h + 3.4 = h - 0.6, level with
        // that of the cut keys.
        if (black || set == 3)
            key.addRoundedRectangle (0.4f, -4.0f, w - 0.8f, h + 3.4f,
                                     black && set != 3 ? 1.6f
                                     : set == 3        ? 6.0f
                                                       : 2.0f);
        else
        {
            // room for the black keys, which lie off the middle: C F, D, E B, a spare one, G, A
            constexpr std::pair<int, int> cuts[] = { { 0, 7 }, { 3, 3 }, { 7, 0 }, { 3, 5 }, { 3, 5 }, { 5, 3 } };
            // 0 means no black key on that side and stays 0; other cuts are adjusted to the set. A
            // cut of 3 becomes 3.8 in set 2 and 2.8 in set 4.
            const auto room = [set] (int cut) { return cut == 0 ? 0.0f : (float) cut + (set == 4 ? -0.2f : 0.8f); };
            // The form counts from 1 and has to lie between 1 and 6 here, as it picks an entry of
            // cuts directly.
            const float inLeft = room (cuts[form - 1].first), right = room (cuts[form - 1].second),
                        notch = set == 2 ? 68.0f : 64.0f;
            key.startNewSubPath (0.4f + inLeft, 0);
            key.lineTo (w - 0.4f - right, 0);
            // On a side without a cut the notch height becomes 0, so the extra points fall
            // together in the upper corner and the side runs straight down.
            key.lineTo (w - 0.4f - right, right > 0 ? notch : 0.0f);
            key.lineTo (w - 0.4f, right > 0 ? notch : 0.0f);
            key.lineTo (w - 0.4f, h - 3);
            key.quadraticTo (w - 0.4f, h - 0.6f, w - 2.8f, h - 0.6f);
            key.lineTo (2.8f, h - 0.6f);
            key.quadraticTo (0.4f, h - 0.6f, 0.4f, h - 3);
            key.lineTo (0.4f, inLeft > 0 ? notch : 0.0f);
            key.lineTo (0.4f + inLeft, inLeft > 0 ? notch : 0.0f);
            key.closeSubPath();
        }

        Colour top, bottom;
        if (set == 2)
        {
            const Colour body = black ? (plain  ? Colour (0xff1c1d1f)
                                         : dead ? Colour (0xff3a3b3d)
                                                : hue.darker (1.1f))
                              : dead  ? Colour (0xff6a6c6e)
                              : plain ? hue
                                      : fade (hue, Colour (0xfff4f2ec), 0.3f);
            top = black         ? body.darker (0.35f)
                : plain || dead ? body.darker (0.18f)
                                : fade (hue, Colour (0xffe8e6e0), 0.62f).darker (0.12f);
            bottom = black ? body.brighter (0.16f) : body;
        }
        else if (set == 3)
        {
            const Colour ground (black ? 0xff17181a : dead ? 0xff8d9093 : 0xffdbdad6);
            // Tinted keys are blended from the set's own ground, so they keep its character. Black
            // keys take less of the hue, 0.45 against 0.6, and stay recognisable as black.
            const Colour body = plain || dead ? ground : fade (ground, hue, black ? 0.45f : 0.6f);
            top = body.darker (0.35f);
            bottom = body;
        }
        else
        {
            const Colour body = dead  ? Colour (0xff1a1b1c)
                              : plain ? Colour (black ? 0xff0c0d0e : 0xff44484b)
                                      : fade (Colour (black ? 0xff0c0d0e : 0xff3a3e41), hue, black ? 0.45f : 0.55f);
            top = body.darker (0.35f);
            bottom = body;
        }
        // Holding is blended over the finished colours, so it works alike for every set and tint.
        // The bottom takes more of the accent than the top.
        if (down)
        {
            top = fade (top, Palette::accent, 0.55f);
            bottom = fade (bottom, Palette::accent, 0.75f);
        }
        juce::ColourGradient skin (top, 0, 0, bottom, 0, h, false);
        skin.addColour (0.25, fade (top, bottom, 0.7f));
        g.setGradientFill (skin);
        g.fillPath (key);

        Graphics::ScopedSaveState state (g);
        // The lights below are plain rectangles. Without this clip they would spill into the
        // notches and past the rounded corners.
        g.reduceClipRegion (key);
        if (set == 3)                                                    // soft waves: light along the ridge
        {
            const Colour ridge = Colours::white.withAlpha (down    ? 0.31f
                                                           : black ? 0.2f
                                                                   : 0.35f),
                         valley = Colours::black.withAlpha (black ? 0.0f : 0.28f);
            juce::ColourGradient wave (valley, 0, 0, valley, w, 0, false);
            // Dark and light both fade to nothing before they meet, at 0.22 and 0.24. The change
            // from black to white thus happens while transparent and leaves no grey band.
            wave.addColour (0.22, valley.withAlpha (0.0f));
            wave.addColour (0.24, ridge.withAlpha (0.0f));
            wave.addColour (0.5, ridge);
            wave.addColour (0.76, ridge.withAlpha (0.0f));
            wave.addColour (0.78, valley.withAlpha (0.0f));
            g.setGradientFill (wave);
            g.fillRect (0.0f, 0.0f, w, h);
        }
        else if (black)
        {
            const float lip = down ? 3.0f : 7.0f;                        // the front edge, seen from above
            g.setGradientFill (
                juce::ColourGradient::vertical (Colour (0x58ffffff), h - lip - 2, Colour (0x10ffffff), h));
            g.fillRoundedRectangle (1.6f, h - lip - 1.4f, w - 3.2f, lip - 0.4f, 1);
            g.setColour (Colour (0x30ffffff));
            g.fillRect (1.4f, 0.0f, 0.7f, h - lip - 1);
        }
        else
        {
            g.setColour (Colour (set == 4 ? 0x30ffffff : 0x70ffffff));
            g.fillRect (0.4f, 0.0f, 0.7f, h);
            g.setColour (Colour (0x30000000));
            g.fillRect (w - 1.1f, 0.0f, 0.7f, h);
            // The dark line at the front edge belongs to a raised key, so a held one goes without
            // it.
            if (! down)
            {
                g.setGradientFill (juce::ColourGradient::vertical (Colour (0x00000000), h - 5, Colour (0x48000000), h));
                g.fillRect (0.0f, h - 5, w, 5.0f);
            }
        }
        // The shadow at the top grows from 7 to 12 units when the key is held, as if it had sunk
        // below its surroundings.
        g.setGradientFill (
            juce::ColourGradient::vertical (Colour (0x70000000), 0, Colour (0x00000000), down ? 12.0f : 7.0f));
        g.fillRect (0.0f, 0.0f, w, down ? 12.0f : 7.0f);
        g.setColour (Colour (0x70000000));
        // The clip still holds, so only the inner half of this line is seen, 0.3 wide.
        g.strokePath (key, juce::PathStrokeType (0.6f));
    });
}
