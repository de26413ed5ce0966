#include "ui/kit/Painting.h"

namespace norx
{

void drawHoverOverlay (juce::Graphics& g, juce::Rectangle<int> area)
{
    const juce::Graphics::ScopedSaveState saved (g);
    g.setColour (Palette::hoverOverlay);
    g.fillRoundedRectangle (area.toFloat(), Palette::cornerSize);
}

void drawWhiteField (juce::Graphics& g, juce::Rectangle<int> area, FieldStyle style, FieldState state)
{
    const juce::Graphics::ScopedSaveState saved (g);
    const auto isHovered = state == FieldState::hovered;

    if (isHovered || style == FieldStyle::flat)
    {
        g.setColour (isHovered ? juce::Colours::white : Palette::field);
        g.fillRoundedRectangle (area.toFloat(), Palette::cornerSize);
    }

    const auto drawOutline = [&] (juce::Colour colour, float thickness) {
        g.setColour (colour);
        g.drawRoundedRectangle (area.toFloat().reduced (thickness / 2.0f), Palette::cornerSize, thickness);
    };

    if (state == FieldState::active)
        drawOutline (Palette::accent, 2.0f);
    else if (style == FieldStyle::outlined)
        drawOutline (isHovered ? Palette::strongOutline : Palette::outline, 1.0f);
}

juce::String translateItemText (const juce::String& text)
{
    if (! text.startsWith ("__"))
        return text;

    const auto translated = juce::translate (text);
    return translated != text ? translated : juce::translate (text.replace ("Win", ""), text);
}

}
