/*
 * Hands sound and settings to a Butterworth design, which does the filtering. The setups limit or
 * convert their values before these reach it.
 */
#include "dsp/filters/MITFilter.h"

#include "dsp/Decibels.h"

#include <algorithm>
#include <limits>
#include <numbers>

namespace norx
{

void MITFilter::processStereo (int numSamples, float* const* channels) { design.processStereo (numSamples, channels); }

void MITFilter::processMono (int numSamples, float* samples) { design.processMono (numSamples, samples); }

void MITFilter::getMagnitudeResponseDb (const std::vector<float>& angularFrequencies,
                                        std::vector<float>& response) const
{
    response.resize (angularFrequencies.size());
    std::transform (angularFrequencies.begin(), angularFrequencies.end(), response.begin(), [this] (float frequency) {
        // Radians a sample become a part of the sample rate: pi gives 0.5, which is half the rate.
        return decibelsFromGain ((float) design.magnitudeAt (frequency / (2.0 * std::numbers::pi)));
    });
}

//==============================================================================
void LHPassFilter::apply (float sampleRate, float cutoff, int order, float q)
{
    design.setParameters ({ .sampleRate = sampleRate, .frequency = cutoff, .resonance = mapQ (q), .order = order });
}

void LowPassFilter::setup (float sampleRate, float cutoff, int order, float q)
{
    // A cutoff of 20 Hz becomes 50 Hz; one of 1000 Hz stays.
    apply (sampleRate, std::max (cutoff, 50.0f), order, q);
}

void HighPassFilter::setup (float sampleRate, float cutoff, int order, float q)
{
    // At a rate of 44100 Hz the limit is 22050 - 100 = 21950 Hz.
    apply (sampleRate, std::min (cutoff, sampleRate * 0.5f - 100.0f), order, q);
}

//==============================================================================
void BandPassFilter::setup (float sampleRate, int order, float lowEdge, float highEdge)
{
    // The centre is the arithmetic mean: edges of 300 and 500 Hz give 400 Hz and a width of 200
    // Hz. The lower edge comes first, or the width would be negative.
    design.setParameters ({ .sampleRate = sampleRate,
                            .frequency = (lowEdge + highEdge) * 0.5f,
                            .bandwidth = highEdge - lowEdge,
                            .order = order });
}

}
