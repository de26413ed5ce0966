#include "sampler/dsp/BiquadFilter.h"

#include <cmath>

namespace norx
{

void BiquadFilter::setup (FilterType type, float sampleRate, float frequency, float q, float gainDb)
{
    // Written so that a NaN is refused too.
    if (! (sampleRate > 0.0f && frequency >= 0.0f && q >= 1.0e-6f && std::isfinite (gainDb)))
        return;

    using Design = RBJBiquad::Design;
    RBJBiquad section;
    const auto designAs = [&] (Design design, bool bandwidthMode = false)
    {
        section.design (design, frequency, sampleRate, mapQ (q), gainDb, bandwidthMode);
    };

    switch (type)
    {
        case FilterType::highPass:   designAs (Design::highPass); break;
        case FilterType::lowShelf:   designAs (Design::lowShelf); break;
        case FilterType::peak:       designAs (Design::peak, true); break;
        case FilterType::highShelf:  designAs (Design::highShelf); break;
        case FilterType::lowPass:    designAs (Design::lowPass); break;
        default:                     return;
    }

    // Close to 0 Hz and to half the rate the peak's bandwidth leaves the range of numbers.
    if (! std::isfinite (section.b0 + section.b1 + section.b2 + section.a1 + section.a2))
        return;

    for (auto& channel : sections)
        channel.copyCoefficients (section);
}

void BiquadFilter::processStereo (int numSamples, float* const* channels)
{
    RBJBiquad::processPair (sections[0], sections[1], numSamples, channels);
}

void BiquadFilter::processChannel (int channel, const float* input, float* output, int numSamples)
{
    sections[static_cast<std::size_t> (channel)].processBlock (input, output, numSamples);
}

void BiquadFilter::processMono (int numSamples, float* samples)
{
    sections[0].processBlock (samples, samples, numSamples);
}

void BiquadFilter::process (int channelCount, int numSamples, const float* const* input, float* const* output)
{
    if (channelCount != numChannels)
        return;

    for (int channel = 0; channel < numChannels; ++channel)
        processChannel (channel, input[channel], output[channel], numSamples);
}

void BiquadFilter::getMagnitudeResponseDb (const std::vector<float>& angularFrequencies,
                                           std::vector<float>& response) const
{
    sections[0].getMagnitudeDb (angularFrequencies, response);
}

float BiquadFilter::getMagnitude (float angularFrequency) const
{
    return sections[0].magnitudeDbAt (angularFrequency);
}

void BiquadFilter::reset()
{
    for (auto& section : sections)
        section.reset();
}

} // namespace norx
