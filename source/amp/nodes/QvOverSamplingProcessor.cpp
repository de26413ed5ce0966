#include "amp/nodes/QvOverSamplingProcessor.h"

#include <juce_dsp/juce_dsp.h>

namespace norx
{

namespace
{
constexpr float silentInput = 1.0e-10f;   // leaves room for the gain of a drive stage
constexpr float silentOutput = 1.0e-7f;

bool isBelow (float limit, int numSamples, int numChannels, const float* const* channels)
{
    for (int channel = 0; channel < numChannels; ++channel)
    {
        const auto range = juce::FloatVectorOperations::findMinAndMax (channels[channel], numSamples);
        if (! (range.getStart() >= -limit && range.getEnd() <= limit))
            return false;
    }
    return true;
}
} // namespace

QvOverSamplingProcessor::QvOverSamplingProcessor (AmpProcessor& innerNode)
    : inner (innerNode),
      oversampler (std::make_unique<juce::dsp::Oversampling<float>> (
          2, 2, juce::dsp::Oversampling<float>::filterHalfBandPolyphaseIIR, true, false))
{
    oversampler->initProcessing (maxBlockSize);
    inner.setSampleRate (factor * sampleRate);
}

QvOverSamplingProcessor::~QvOverSamplingProcessor() = default;

void QvOverSamplingProcessor::processStereo (int numSamples, float* const* channels)
{
    process (numSamples, 2, channels);
}

void QvOverSamplingProcessor::processMono (int numSamples, float* samples)
{
    process (numSamples, 1, &samples);
}

void QvOverSamplingProcessor::process (int numSamples, int numChannels, float* const* channels)
{
    jassert (numSamples <= maxBlockSize);

    const auto inputIsSilent = isBelow (silentInput, numSamples, numChannels, channels);
    if (inputIsSilent && isResting())
    {
        for (int channel = 0; channel < numChannels; ++channel)
            juce::FloatVectorOperations::clear (channels[channel], numSamples);
        return;
    }

    juce::dsp::AudioBlock<float> block (channels, static_cast<std::size_t> (numChannels),
                                        static_cast<std::size_t> (numSamples));
    auto oversampled = oversampler->processSamplesUp (block);
    const auto length = static_cast<int> (oversampled.getNumSamples());

    for (int start = 0; start < length; start += maxBlockSize)
    {
        const auto count = std::min (maxBlockSize, length - start);
        float* const piece[] { oversampled.getChannelPointer (0) + start, oversampled.getChannelPointer (1) + start };
        if (numChannels == 2)
            inner.processStereo (count, piece);
        else
            inner.processMono (count, piece[0]);
    }

    oversampler->processSamplesDown (block);

    silentSamples = inputIsSilent && isBelow (silentOutput, numSamples, numChannels, channels)
                        ? silentSamples + numSamples : 0;

    if (isResting())
    {
        // What the knobs do from now on holds at once when the signal returns.
        oversampler->reset();
        inner.reset();
    }
}

bool QvOverSamplingProcessor::isResting() const
{
    return silentSamples > static_cast<int> (sampleRate * 0.1f);
}

void QvOverSamplingProcessor::setSampleRate (float rate)
{
    if (rate != sampleRate)
    {
        sampleRate = rate;
        inner.setSampleRate (factor * rate);
    }
    reset();
}

void QvOverSamplingProcessor::reset()
{
    oversampler->reset();
    inner.reset();
    silentSamples = 0;
}

} // namespace norx
