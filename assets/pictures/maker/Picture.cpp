/*
 * Holds the shared drawing tools: stacking frames into one picture, loading typefaces, and drawing
 * signs and glowing shapes. drawFrames hands each frame a scaled Graphics and relies on
 * stackFrames to place the results.
 */
#include "Picture.h"

#include "Glyphs.h"
#include "ui/kit/looks/ChineseTypeface.h"

#include <embedded/lettering.h>
#include <embedded/typefaces.h>

#include <juce_events/juce_events.h>
#include <array>

juce::Image drawFrames (const Row& row, const std::function<void (juce::Graphics&, int)>& draw)
{
    return stackFrames (row, [&] (int frame) {
        // Each frame has its own cleared picture, so drawing past its edge cannot reach a
        // neighbour.
        juce::Image image (juce::Image::ARGB, row.width, row.frameHeight(), true);
        juce::Graphics g (image);
        g.addTransform (juce::AffineTransform::scale (2.0f));
        draw (g, frame);
        return image;
    });
}

juce::Image stackFrames (const Row& row, const std::function<juce::Image (int)>& make)
{
    juce::Image image (juce::Image::ARGB, row.width, row.height, true);
    juce::Graphics g (image);
    // Frame n starts at n times the frame height, from the top down.
    for (int frame = 0; frame < row.frames; ++frame)
        g.drawImageAt (make (frame), 0, frame * row.frameHeight());
    return image;
}

juce::Font getFace (Face face, float height)
{
    // JUCE deletes this at its shutdown, which releases the typefaces then and not during static
    // destruction.
    struct Loaded : private juce::DeletedAtShutdown, public std::array<juce::Typeface::Ptr, 6>
    {
    };
    static auto& loaded = *new Loaded();
    // Indexed by the value of Face, so the order must match that enum.
    static constexpr const char* files[] = { "Roboto-Regular.ttf",        "Roboto-Medium.ttf",
                                             "Roboto-Bold.ttf",           "RobotoCondensed-Medium.ttf",
                                             "DroidSansFallbackFull.ttf", "KaushanScript-Regular.otf" };
    const auto index = (size_t) face;
    if (loaded[index] == nullptr)
    {
        for (auto list : { norx::embedded::typefaces(), norx::embedded::lettering() })
            for (const auto& file : list)
                if (juce::String (files[index]) == file.name)
                    loaded[index] = juce::Typeface::createSystemTypefaceFor (file.data, file.size);
        // Wraps the file just loaded together with the regular face. The inner call asks for
        // another face, so it goes no deeper.
        if (face == Face::chinese)
            loaded[index] = new norx::ChineseTypeface (loaded[index], getFace (Face::regular, height).getTypefacePtr());
    }
    return juce::Font (loaded[index]).withHeight (height);
}

void drawSign (juce::Graphics& g, const juce::String& name, juce::Rectangle<float> area, juce::Colour colour, float pen)
{
    // Signs are scaled by width alone, from 26 units. Dividing the pen by the scale cancels the
    // later scaling: at width 18 a pen of 1.1 becomes about 1.59 and ends as 1.1 again.
    const float scale = area.getWidth() / 26.0f;
    auto outline = getGlyph (name).outline (pen / scale);
    outline.applyTransform (juce::AffineTransform::scale (scale).translated (area.getX(), area.getY()));
    g.setColour (colour);
    g.fillPath (outline);
}

void fillSlope (juce::Graphics& g, juce::Rectangle<float> area, float corner, juce::Colour top, juce::Colour bottom)
{
    g.setGradientFill (juce::ColourGradient::vertical (top, area.getY(), bottom, area.getBottom()));
    g.fillRoundedRectangle (area, corner);
}

void drawGlowing (juce::Graphics& g, const juce::Path& outline, juce::Colour colour)
{
    // The strokes overlap, so the glow is strongest near the edge; the fill comes last to cover
    // their inner halves.
    for (const float width : { 7.0f, 5.0f, 3.0f })
    {
        g.setColour (colour.withMultipliedAlpha (0.07f));
        g.strokePath (outline, juce::PathStrokeType (width, juce::PathStrokeType::beveled));
    }
    g.setColour (colour);
    g.fillPath (outline);
}
