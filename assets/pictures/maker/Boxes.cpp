/*
 * Paints the small parts that box pictures are built from: the shade in a recess, raised lettering
 * and screws. Callers give places in shown pixels and the functions double them, since the image
 * holds two pixels for each shown one. Badge and screw both go from a path through castShadow to
 * paintRelief, while the recess is shaded with plain translucent fills.
 */
#include "Boxes.h"

void shadeRecess (juce::Image& image, juce::Rectangle<float> r, float corner, float depth)
{
    juce::Graphics g (image);
    g.reduceClipRegion (boxPath (r, corner));
    for (int i = 0; i < 14; ++i)    // the frame's shadow: deep below the upper edge, thin at the others
    {
        juce::Path frame = boxPath (r.expanded (30), corner);
        const float reach = depth * (float) i / 14.0f;
        frame.addPath (boxPath (r.withTrimmedTop (reach)
                                    .withTrimmedLeft (reach * 0.3f)
                                    .withTrimmedRight (reach * 0.3f)
                                    .withTrimmedBottom (reach * 0.12f),
                                corner));
        // Even-odd filling leaves the inner box open, so only the rim darkens. At a depth of 14, a
        // spot 5 below the upper edge lies under passes 6 to 13.
        frame.setUsingNonZeroWinding (false);
        g.setColour (juce::Colours::black.withAlpha (0.085f));
        g.fillPath (frame);
    }
}

void paintBadge (juce::Image& image, const juce::String& text, const juce::Font& font, juce::Rectangle<float> r,
                 unsigned rgb, float metal, float slant, float rise)
{
    juce::GlyphArrangement glyphs;
    glyphs.addLineOfText (font, text, 0, 0);
    juce::Path letters;
    glyphs.createPath (letters);
    letters.setUsingNonZeroWinding (true);
    letters.applyTransform (juce::AffineTransform::shear (-slant, 0).rotated (-rise));
    // Fitted after slant and turn, so the finished lettering stays inside r and the font's size
    // has no effect.
    letters.applyTransform (
        letters.getTransformToScaleToFit (r.getX() * 2, r.getY() * 2, r.getWidth() * 2, r.getHeight() * 2, true));
    castShadow (image, letters, 0, 4, 4, 0.85f);
    paintRelief (image, letters, 4, 3.4f, [=] (float, float, float) { return Surface { paint (rgb), metal, 0.16f }; });
}

void paintScrew (juce::Image& image, float x, float y, float radius, unsigned rgb)
{
    juce::Path head;
    head.addEllipse ((x - radius) * 2, (y - radius) * 2, radius * 4, radius * 4);
    castShadow (image, head, 0, 2, 2, 0.6f);
    paintRelief (image, head, radius * 1.6f, radius * 1.1f, [rgb] (float, float, float) {
        return Surface { paint (rgb), 1, 0.2f };
    });
    juce::Graphics g (image);
    g.setColour (juce::Colour (0xc0101214));
    // The angle comes from the place, so screws differ while a picture repeats exactly.
    const float a = std::fmod (x * 1.7f + y, 3.1f), c = std::cos (a) * radius * 1.2f, s = std::sin (a) * radius * 1.2f;
    g.drawLine (x * 2 - c, y * 2 - s, x * 2 + c, y * 2 + s, radius * 0.5f);
    g.drawLine (x * 2 + s, y * 2 - c, x * 2 - s, y * 2 + c, radius * 0.5f);
}
