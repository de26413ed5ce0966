/*
 * Writes tablature onto a juce::Graphics in the colour that it already has: strokes, half
 * ellipses, and texts laid out glyph by glyph. Symbols go through text with another font, so one
 * sight test covers words and signs alike. getShownText prepares a song's raw text beforehand, as
 * text itself draws whatever string it is given.
 */
#include "ui/performance/tab/TabPen.h"

#include "tab/song/QvTabSong.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

TabPen::TabPen (juce::Graphics& graphics)
    : g (graphics), words (11.0f), numbers (mediumFontSpec.createFont().withHeight (12.0f)),
      smallNumbers (numbers.withHeight (9.0f)), signs (tabFontSpec.createFont())
{
}

void TabPen::line (juce::Point<int> from, juce::Point<int> to) const { g.drawLine ({ from.toFloat(), to.toFloat() }); }

void TabPen::arc (juce::Rectangle<int> ellipse, bool lower) const
{
    // The extra pixel makes room for the half of the stroke that lies outside the ellipse.
    if (ellipse.isEmpty() || ! g.clipRegionIntersects (ellipse.expanded (1)))
        return;

    // Angles run clockwise from the top, so halfPi is the right end. The lower half goes on to 3 *
    // halfPi through the bottom, the upper half back to -halfPi through the top.
    constexpr auto right = juce::MathConstants<float>::halfPi, left = 3.0f * right;
    const auto area = ellipse.toFloat();

    juce::Path path;
    path.addArc (area.getX(), area.getY(), area.getWidth(), area.getHeight(), right, lower ? left : -right, true);
    g.strokePath (path, juce::PathStrokeType (1.0f));
}

void TabPen::text (const juce::Font& font, const juce::String& string, juce::Rectangle<int> area,
                   juce::Justification justification) const
{
    // Rests and numerals reach beyond their boxes, and the framework drops a text whose box is out of sight.
    const auto room = area.withY (area.getY() - 40).withHeight (area.getHeight() + 80);
    if (string.isEmpty() || ! g.clipRegionIntersects (room))
        return;

    const auto box = area.toFloat();
    juce::GlyphArrangement arranged;
    // What is wider than the box is cut off without dots.
    arranged.addCurtailedLineOfText (font, string, 0.0f, 0.0f, box.getWidth(), false);
    arranged.justifyGlyphs (0, arranged.getNumGlyphs(), box.getX(), box.getY(), box.getWidth(), box.getHeight(),
                            justification);
    arranged.draw (g);
}

void TabPen::glyphs (float height, const juce::String& characters, juce::Rectangle<int> area,
                     juce::Justification justification) const
{
    text (signs.withHeight (height), characters, area, justification);
}

juce::String getShownText (const juce::String& textWithMarker)
{
    const auto text = withoutMarker (textWithMarker).substring (0, 500);
    // The test sees only what the cut left: one character beyond ASCII among the first 500 empties
    // the whole text, a later one doesn't matter.
    return juce::CharPointer_ASCII::isValidString (text.toRawUTF8(), 500) ? text : juce::String();
}

}
