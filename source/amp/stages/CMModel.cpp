/*
 * Limits each sample by a gain looked up from its level. The gain curve is drawn in decibels,
 * resampled into a table over linear levels and kept in a store that all instances share, so each
 * pair of threshold and knee is computed once.
 */
#include "amp/stages/CMModel.h"

#include "dsp/Decibels.h"
#include "dsp/curves/TransferCurve.h"

namespace norx
{

static OctaveTable makeGains (float thresholdDb, float kneeFactor)
{
    TransferCurve curve (-60.0f, -60.0f, 0.0f, 0.0f, kneeFactor, 0.02f);
    // Slope 1 up to the threshold, then flat up to 0 dB.
    curve.addPoint (-60.0f, -60.0f);
    curve.addPoint (thresholdDb, thresholdDb);
    curve.addPoint (0.0f, thresholdDb);

    const auto byDecibels = curve.sampleGainTable();
    return OctaveTable (0x1p-10f, 1.0f, [&] (double level) {
        // Levels up to 0.001 (-60 dB) keep a gain of 1, which also keeps zero away from the
        // logarithm.
        return level > 0.001 ? byDecibels->interpolateHeld (decibelsFromGain ((float) level)) : 1.0;
    });
}

const OctaveTable& CMModel::Curves::get (float thresholdDb, float kneeFactor)
{
    // Held while the table is built, so two threads can't build or insert at once.
    const std::scoped_lock guard (lock);
    const std::pair key (thresholdDb, kneeFactor);
    if (const auto known = tables.find (key); known != tables.end())
        return known->second;
    // A map never moves its entries, so references given out earlier stay valid as it grows.
    return tables.emplace (key, makeGains (thresholdDb, kneeFactor)).first->second;
}

CMModel::CMModel (float thresholdDb, float kneeFactor)
    : gains (curves->get (thresholdDb, kneeFactor)), ceiling (gainFromDecibels (thresholdDb))
{
}

void CMModel::process (const Block& block)
{
    for (int c = 0; c < block.numChannels; ++c)
    {
        auto* samples = block.channels[c];
        for (int i = 0; i < block.numSamples; ++i)
        {
            const auto x = samples[i];
            // The table ends at 1. From there the output is the ceiling with the sign of x: at a
            // threshold of -6 dB, -2 becomes about -0.5.
            samples[i] = std::abs (x) < 1.0f ? x * gains (x) : std::copysign (ceiling, x);
        }
    }
}

}
