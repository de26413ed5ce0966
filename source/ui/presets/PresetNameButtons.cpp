#include "ui/presets/PresetNameButtons.h"

#include "riff/player/QvRiffer.h"
#include "ui/kit/ControlSpec.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{
constexpr auto cornerRadius = 13.0f, lineThickness = 2.0f;
constexpr auto pi = juce::MathConstants<float>::pi;
}

PresetLoadButton::PresetLoadButton()
{
    applySpec (*this, {});
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
    setLookAndFeel (&getLookAndFeelV1());
}

void PresetLoadButton::drawGround (juce::Graphics& g, juce::Rectangle<int> area)
{
    g.setColour (juce::Colour (0x40000000));
    g.fillRoundedRectangle (area.toFloat(), cornerRadius);
}

void PresetLoadButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    drawGround (g, getLocalBounds());

    if (highlighted)
    {
        g.setColour (Palette::hoverOverlay);
        g.fillRoundedRectangle (getLocalBounds().toFloat(), cornerRadius);
    }

    auto caption = getButtonText();
    auto area = getLocalBounds().reduced (6, 0);
    const auto font = getFontForText (caption, getLookAndFeel().getTextButtonFont (*this, getHeight()));

    g.setFont (font);
    g.setColour (juce::Colours::white);

    if (caption.endsWithChar ('*') && font.getStringWidth (caption) > area.getWidth())
    {
        g.drawText ("*", area.removeFromRight (font.getStringWidth ("*") + 2), juce::Justification::centred, false);
        caption = caption.dropLastCharacters (1);
    }

    g.drawText (caption, area, juce::Justification::centred, true);
}

//==============================================================================
PresetMenuButton::PresetMenuButton (const QvRiffer& rifferToWatch) : riffer (rifferToWatch) { startTimer (100); }

void PresetMenuButton::timerCallback()
{
    const auto length = riffer.getLengthInTicks();
    const auto now = length > 0 ? juce::jlimit (0.0f, 1.0f, (float) riffer.currentTick() / (float) length) : 0.0f;
    const auto perimeter = 2.0f * (pi * cornerRadius + (float) (getWidth() - getHeight()));
    const auto pixelsMoved = std::abs (now - progress) * perimeter;

    if (pixelsMoved >= 0.5f || (pixelsMoved > 0.0f && (now <= 0.0f || now >= 1.0f)))
    {
        progress = now;
        repaint();
    }
}

void PresetMenuButton::paintButton (juce::Graphics& g, bool highlighted, bool down)
{
    PresetLoadButton::paintButton (g, highlighted, down);

    if (progress > 0.0f)
        drawProgressOutline (g);
}

void PresetMenuButton::drawProgressOutline (juce::Graphics& g) const
{
    const auto area = getLocalBounds().toFloat().reduced (lineThickness / 2.0f);
    const auto radius = area.getHeight() / 2.0f;

    juce::Path outline;
    outline.startNewSubPath (area.getCentreX(), area.getY());
    outline.addCentredArc (area.getRight() - radius, area.getCentreY(), radius, radius, 0.0f, 0.0f, pi);
    outline.addCentredArc (area.getX() + radius, area.getCentreY(), radius, radius, 0.0f, pi, 2.0f * pi);
    outline.lineTo (area.getCentreX(), area.getY());

    const auto length = outline.getLength();
    const float dashAndGap[] { progress * length, 2.0f * length };

    juce::Path line;
    juce::PathStrokeType (lineThickness).createDashedStroke (line, outline, dashAndGap, 2);
    g.setColour (Palette::deepAccent);
    g.fillPath (line);
}

}
