/*
 * Converts between band settings and pixels of the curve area, and works out what a drag does to a
 * band. Frequency runs logarithmically across, gain linearly from +18 dB at the top to -18 dB at
 * the bottom. Nothing is stored here: Drag holds the band as it was at the press, and the caller
 * passes in the current one.
 */
#include "ui/effects/equaliser/EqGeometry.h"

namespace norx::EqGeometry
{

namespace
{

constexpr float leftX = 10.0f, rightX = 1041.0f, topY = 9.0f, bottomY = 219.0f;
constexpr float greatestGainDb = 18.0f, fineGainPerPixel = 0.36f;

juce::Point<int> keepInside (juce::Point<int> point)
{
    return { std::clamp (point.x, pointArea.x, pointArea.right() - 1),
             std::clamp (point.y, pointArea.y, pointArea.bottom() - 1) };
}

/** A hundred pixels cross the range, most of them at the low values. */
float dragQ (float start, int distanceDown)
{
    // The tenth root of the share is what moves evenly: from Q 40, fifty pixels down give 0.1 +
    // 39.9 * 0.5^10, about 0.14. A start below 0.1 has no such root.
    constexpr float lowest = 0.1f, range = 39.9f, skew = 10.0f;
    const auto position = std::pow ((start - lowest) / range, 1.0f / skew) - 0.01f * (float) distanceDown;
    return lowest + range * std::pow (std::clamp (position, 0.0f, 1.0f), skew);
}

}

float frequencyToX (float hz)
{
    return juce::jmap (juce::mapFromLog10 (hz, EqBand::lowestHz, EqBand::highestHz), leftX, rightX);
}

float xToFrequency (int x)
{
    const auto share = std::clamp (((float) x - leftX) / (rightX - leftX), 0.0f, 1.0f);
    return EqBand::lowestHz * std::pow (EqBand::highestHz / EqBand::lowestHz, share);
}

float gainToY (float decibels) { return juce::jmap (decibels, greatestGainDb, -greatestGainDb, topY, bottomY); }
float yToGain (int y) { return juce::jmap ((float) y, topY, bottomY, greatestGainDb, -greatestGainDb); }

bool hasGain (FilterType type)
{
    return type == FilterType::lowShelf || type == FilterType::peak || type == FilterType::highShelf;
}

juce::Point<int> getPointOf (const EqBand& band)
{
    // The geometric mean is the middle on a logarithmic axis: 100 and 400 Hz put the point at 200
    // Hz.
    const auto hz = band.isBandPass() ? std::sqrt (band.frequency * band.upperFrequency) : band.frequency;
    const auto gain = hasGain (band.type) ? band.gainDb : 0.0f;
    return keepInside (juce::Point (frequencyToX (hz), gainToY (gain)).roundToInt());
}

juce::Rectangle<int> getSoloRange (const EqBand& band)
{
    const auto edge = [] (float hz) { return keepInside ({ (int) frequencyToX (hz), 0 }).x; };
    const auto [low, high] = band.getRange();
    return { edge (low), pointArea.y, edge (high) - edge (low) + 1, pointArea.h };
}

EqBand Drag::apply (EqBand band, juce::Point<int> mouse, int distanceDown, juce::ModifierKeys keys, bool isSolo) const
{
    // Ctrl is tested first, so it wins over Shift, and neither frequency nor gain moves.
    if (keys.isCtrlDown())
    {
        if (! band.isBandPass())
            band.q = dragQ (atPress.q, distanceDown);

        return band;
    }

    if (keys.isShiftDown() && ! isSolo)
    {
        // Counting from the gain at the press keeps repeated calls from adding up: ten pixels up
        // are 3.6 dB.
        if (hasGain (band.type))
            band.gainDb =
                std::clamp (atPress.gainDb - fineGainPerPixel * (float) distanceDown, -greatestGainDb, greatestGainDb);
        return band;
    }

    const auto target = keepInside (mouse);
    band.frequency = xToFrequency (target.x);

    if (hasGain (band.type) && ! isSolo)
        band.gainDb = yToGain (target.y);

    if (band.isBandPass())      // it keeps its width, also at the ends
    {
        // The width is a ratio: with 4, a mouse at 200 Hz gives 100 to 400 Hz. The lower edge
        // stops at highestHz / width, so that the upper one still fits.
        const auto width = atPress.upperFrequency / atPress.frequency;
        const auto lower = std::min (band.frequency / std::sqrt (width), EqBand::highestHz / width);
        band.frequency = std::max (lower, EqBand::lowestHz);
        band.upperFrequency = std::min (band.frequency * width, EqBand::highestHz);
    }

    return band;
}

}
