/*
 * Draws an impulse response as a row of shifted curves. analyseImpulse() stores the spectra and
 * setPreDelay() the number of flat layers before them; both lead to rebuildLayers(), which makes
 * the paths that paint() only strokes.
 */
#include "ui/effects/reverb/IRSpectrumUI.h"

#include "ui/effects/common/EffectColours.h"

namespace norx
{

namespace
{

// The last layer, 11, starts at x 121 and ends at 478 with its base at y 179, which just fits the
// area of 479 by 180.
constexpr int layerWidth = 357, shiftRight = 10, shiftDown = 5, firstLeft = 11, firstBaseY = 124;
constexpr int pixelsPerPoint = 2, riseWidth = 35;       // below riseWidth the bins are too few: the line just rises
constexpr double firstHeight = 125.0, heightFactor = 0.85, lowestHz = 50.0;
constexpr int msPerLayer = 125;

}

IRSpectrumUI::IRSpectrumUI()
{
    setBounds (area);
    setInterceptsMouseClicks (false, false);
}

void IRSpectrumUI::analyseImpulse (const ImpulseResponse& impulse)
{
    slices = ImpulseSpectrumAnalyser::analyse (impulse);
    highestHz = impulse.sampleRate / 2.0;
    rebuildLayers();
}

void IRSpectrumUI::setPreDelay (int milliseconds)
{
    // 300 ms give two flat layers. The upper limit of three leaves room for the nine spectra.
    const auto count = std::clamp (milliseconds / msPerLayer, 0, numLayers - ImpulseSpectrumAnalyser::numSlices);

    // The count is stored even before a response is there, so the first analysis already uses it.
    if (std::exchange (preDelayLayers, count) != count && ! slices.empty())
        rebuildLayers();
}

void IRSpectrumUI::rebuildLayers()
{
    layers.clear();

    for (int layer = 0; layer < numLayers; ++layer)
        layers.push_back (makeLayer (layer));

    repaint();
}

juce::Path IRSpectrumUI::makeLayer (int layer) const
{
    const auto left = (float) (firstLeft + shiftRight * layer), baseY = (float) (firstBaseY + shiftDown * layer);

    juce::Path path;
    path.startNewSubPath ((float) (firstLeft - layer), baseY);

    // Layers before the first spectrum or after the last one stay flat.
    if (const auto moment = layer - preDelayLayers; juce::isPositiveAndBelow (moment, (int) slices.size()))
    {
        const auto& slice = slices[(size_t) moment];
        const auto lowestDb = std::ranges::min (slice.getValues());
        const auto height = std::floor (firstHeight * std::pow (heightFactor, moment));
        constexpr int firstX = riseWidth + riseWidth % pixelsPerPoint;

        path.lineTo (left, baseY);

        for (int x = firstX; x <= layerWidth; x += pixelsPerPoint)
        {
            const auto hz = lowestHz * std::pow (highestHz / lowestHz, (double) (x - pixelsPerPoint) / layerWidth);
            // The slice's own lowest level lies on the base line and 0 dB at full height: with a
            // lowest of -100 dB, -25 dB reaches 0.75 of 125, so 93 pixels.
            const auto share = std::max (0.0, 1.0 - slice.interpolateHeld (hz) / lowestDb);
            const juce::Point point (left + (float) x, baseY - (float) std::floor (share * height));

            if (x == firstX)
                path.quadraticTo (point.withX (left + riseWidth / 2), point);
            else
                path.lineTo (point);
        }
    }

    path.lineTo (left + layerWidth, baseY);
    return path;
}

void IRSpectrumUI::paint (juce::Graphics& g)
{
    for (int layer = 0; layer < (int) layers.size(); ++layer)
    {
        const auto moment = layer - preDelayLayers;
        // Pre-delay lines grow from 0.1 to at most 0.3; the spectra fade from 1.0 to about 0.35 at
        // the ninth.
        g.setColour (curveColour.withAlpha (moment < 0 ? 0.1f * (float) (layer + 1)
                                                       : 1.0f - 0.9f * (float) moment / (numLayers - 1)));
        g.strokePath (layers[(size_t) layer], juce::PathStrokeType (2.0f, juce::PathStrokeType::curved));
    }
}

}
