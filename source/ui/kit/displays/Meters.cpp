#include "ui/kit/displays/Meters.h"

namespace norx
{

namespace
{

/** Draws a part of the picture, given at its shown size, where it lies in a bar that begins at `origin`. */
void drawPart (juce::Graphics& g, const juce::Image& image, juce::Rectangle<int> part, juce::Point<int> origin)
{
    const auto place = part + origin;

    if (! part.isEmpty())
        drawImageAtHalfSize (g, place.getX(), place.getY(), image.getClippedImage (part * 2));
}

}

FXMeter::FXMeter (const ControlSpec& spec, juce::Range<float> decibels)
    : image (getCachedImage (spec.picture)), values { decibels.getStart(), decibels.getStart() }, range (decibels)
{
    applySpec (*this, spec);
}

void FXMeter::setValues (float first, float second)
{
    if (getLitLength (first) != getLitLength (values[0]) || getLitLength (second) != getLitLength (values[1]))
        repaint();

    values = { first, second };
}

float FXMeter::getProportion (float value) const
{
    return value > range.getStart() ? std::min (1.0f, (value - range.getStart()) / range.getLength()) : 0.0f;
}

int FXMeter::getLitLength (float value) const { return (int) std::ceil (getProportion (value) * (float) getHeight()); }

void FXMeter::paint (juce::Graphics& g)
{
    const juce::Rectangle<int> bar (image.getWidth() / 2, getHeight());

    for (const auto& [value, x] : { std::pair (values[0], 0), { values[1], getWidth() - bar.getWidth() } })
    {
        auto unlit = bar;
        const auto lit = unlit.removeFromBottom (getLitLength (value));
        drawPart (g, image, litImage ? lit : unlit, { x, 0 });
    }
}

//==============================================================================
int FXMeterH::getLitLength (float value) const
{
    return (int) (getProportion (value) * (float) (image.getWidth() / 2));
}

void FXMeterH::paint (juce::Graphics& g)
{
    const auto thickness = image.getHeight() / 2;

    drawPart (g, image, { getLitLength (values[0]), thickness }, {});
    drawPart (g, image, { getLitLength (values[1]), thickness }, { 0, getHeight() - thickness });
}

//==============================================================================
FXMeterHOpaque::FXMeterHOpaque (const ControlSpec& spec, const juce::Image& background)
    : FXMeterH (spec), backgroundImage (background)
{
    setOpaque (true);
}

void FXMeterHOpaque::paint (juce::Graphics& g)
{
    drawImageAtHalfSize (g, 0, 0, backgroundImage);
    FXMeterH::paint (g);
}

}
