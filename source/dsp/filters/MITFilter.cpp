#include "dsp/filters/MITFilter.h"

#include "dsp/Decibels.h"

#include <algorithm>
#include <limits>
#include <numbers>

namespace norx
{

void MITFilter::processStereo (int numSamples, float* const* channels)
{
    design.processStereo (numSamples, channels);
}

void MITFilter::processChannel (int channel, const float* input, float* output, int numSamples)
{
    design.processChannel (channel, input, output, numSamples);
}

void MITFilter::processMono (int numSamples, float* samples)
{
    design.processChannel (0, samples, samples, numSamples);
}

void MITFilter::getMagnitudeResponseDb (const std::vector<float>& angularFrequencies,
                                        std::vector<float>& response) const
{
    response.resize (angularFrequencies.size());
    std::transform (angularFrequencies.begin(), angularFrequencies.end(), response.begin(), [this] (float frequency)
    {
        return decibelsFromGain (getMagnitude (frequency / (2.0f * std::numbers::pi_v<float>)));
    });
}

float MITFilter::getMagnitude (float normalisedFrequency) const
{
    return static_cast<float> (design.magnitudeAt (normalisedFrequency));
}

//==============================================================================
void LHPassFilter::apply (float sampleRate, float cutoff, int order, float q)
{
    design.setParameters ({ .sampleRate = sampleRate, .frequency = cutoff, .resonance = mapQ (q), .order = order });
}

void LHPassFilter::setCutoff (float cutoff)
{
    auto parameters = design.getParameters();
    parameters.frequency = cutoff;
    design.setParameters (parameters);
}

void LHPassFilter::setQ (float q)
{
    auto parameters = design.getParameters();
    parameters.resonance = q;
    design.setParameters (parameters);
}

void LowPassFilter::setup (float sampleRate, float cutoff, int order, float q)
{
    apply (sampleRate, std::max (cutoff, 50.0f), order, q);
}

void HighPassFilter::setup (float sampleRate, float cutoff, int order, float q)
{
    apply (sampleRate, std::min (cutoff, sampleRate * 0.5f - 100.0f), order, q);
}

//==============================================================================
void BandPassFilter::setup (float sampleRate, int order, float newLowEdge, float newHighEdge)
{
    lowEdge = newLowEdge;
    highEdge = newHighEdge;
    design.setParameters ({ .sampleRate = sampleRate, .frequency = (lowEdge + highEdge) * 0.5f,
                            .bandwidth = highEdge - lowEdge, .order = order });
}

void BandPassFilter::setEdges (float newLowEdge, float newHighEdge)
{
    const auto& parameters = design.getParameters();
    setup (static_cast<float> (parameters.sampleRate), parameters.order, newLowEdge, newHighEdge);
}

void BandPassFilter::setLowEdge (float newLowEdge)
{
    if (std::abs (newLowEdge - lowEdge) > 0.001f)
        setEdges (newLowEdge, highEdge);
}

void BandPassFilter::setHighEdge (float newHighEdge)
{
    if (std::abs (highEdge - newHighEdge) > std::numeric_limits<float>::epsilon() && newHighEdge > lowEdge)
        setEdges (lowEdge, newHighEdge);
}

} // namespace norx
