#include "amp/fx/ImpulseResponse.h"

#include "dsp/filters/BiquadFilter.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <cmath>
#include <numbers>

namespace norx
{

namespace
{
constexpr double longestSeconds = 15.0;

template <typename Gain>
void multiply (juce::AudioBuffer<float>& samples, int start, int end, Gain&& gainAt)
{
    for (int channel = 0; channel < samples.getNumChannels(); ++channel)
        for (int i = start; i < end; ++i)
            samples.getWritePointer (channel)[i] *= (float) gainAt (i);
}

/** Smaller spaces lose their tail, larger ones keep more of it. */
void resize (juce::AudioBuffer<float>& samples, int percent)
{
    constexpr auto quiet = 0.0630957344, loud = 3.98107171;     // -24 and 12 dB
    const auto count = samples.getNumSamples();
    const auto ramp = [] (double rise, int length) {
        return [step = rise / std::max (1, length - 1)] (int i) { return 1.0 + step * i; };
    };

    if (percent > 100)
        return multiply (samples, 0, count, ramp ((percent - 100) * loud / 50.0, count));
    if (percent >= 75)
        return multiply (samples, 0, count, ramp ((100 - percent) * quiet / 25.0, count));

    const auto kept = std::min (count, std::max (2, (int) ((percent * 0.95 / 75.0 + 0.05) * count)));
    multiply (samples, 0, kept, ramp (quiet, kept));
    multiply (samples, kept, count, [] (int) { return quiet; });
}

void applyShelf (ImpulseResponse& response, FilterType type, float frequency, float gainDb)
{
    BiquadFilter shelf;
    shelf.setup (type, (float) response.sampleRate, frequency, 0.5f, gainDb);
    shelf.processStereo (response.samples.getNumSamples(), response.samples.getArrayOfWritePointers());
}
}

//==============================================================================
std::shared_ptr<const ImpulseResponse> ImpulseResponse::read (std::unique_ptr<juce::InputStream> stream)
{
    if (stream == nullptr)
        return nullptr;

    const auto numBytes = stream->getTotalLength();
    juce::WavAudioFormat format;
    const std::unique_ptr<juce::AudioFormatReader> reader (format.createReaderFor (stream.release(), true));
    if (reader == nullptr)
        return nullptr;

    // Of other sound the framework's reader makes none, or never comes to its end, or 15 seconds take gigabytes.
    constexpr unsigned int mostChannels = 64;
    constexpr double highestRate = 1.0e6;
    if (reader->bitsPerSample == 0 || reader->bitsPerSample % 8 != 0 || reader->numChannels > mostChannels
        || reader->sampleRate > highestRate)
        return nullptr;

    // A damaged header may promise more than there is.
    const auto longest = std::min ((double) numBytes, longestSeconds * reader->sampleRate);
    const auto length = (int) std::min ((double) reader->lengthInSamples, longest);
    if (length <= 0)
        return nullptr;

    auto response = std::make_shared<ImpulseResponse>();
    response->sampleRate = reader->sampleRate;
    response->samples.setSize (2, length);
    reader->read (&response->samples, 0, length, 0, true, true);    // a single channel goes to both sides

    auto energy = 0.0;
    for (int channel = 0; channel < 2; ++channel)
        for (int i = 0; i < length; ++i)
            energy += std::pow ((double) response->samples.getSample (channel, i), 2.0);
    // Beyond these, shelves and normalisation would leave what a number can hold.
    return energy > 1.0e-30 && energy < 1.0e30 ? response : nullptr;
}

std::shared_ptr<const ImpulseResponse> ImpulseResponse::readFile (const juce::File& file)
{
    // A pipe or a device has no size and might never end.
    return file.existsAsFile() && file.getSize() > 0 ? read (file.createInputStream()) : nullptr;
}

ImpulseResponse ImpulseResponse::shaped (const ReverbSettings& settings) const
{
    auto result = *this;
    if (settings.sizePercent != 100)
        resize (result.samples, settings.sizePercent);
    if (settings.bassOn)
        applyShelf (result, FilterType::lowShelf, 160.0f, settings.bassGainDb);
    if (settings.trebleOn)
        applyShelf (result, FilterType::highShelf, 5000.0f, settings.trebleGainDb);

    if (const auto delay = (int) (settings.preDelayMs * 0.001 * sampleRate); delay > 0)
    {
        const auto length = samples.getNumSamples();
        juce::AudioBuffer<float> delayed (2, delay + length);
        delayed.clear();
        for (int channel = 0; channel < 2; ++channel)
            delayed.copyFrom (channel, delay, result.samples, channel, 0, length);
        result.samples = std::move (delayed);
    }
    return result;
}

ImpulseResponse ImpulseResponse::resampled (double newRate) const
{
    if (newRate == sampleRate)
        return *this;

    // A windowed sinc that lets pass what both rates can carry, read from a table between its zero crossings.
    constexpr int zeroCrossings = 24, tableSteps = 256;
    static const auto kernel = [] {
        std::vector<float> table (zeroCrossings * tableSteps + 2);
        for (std::size_t i = 0; i < table.size(); ++i)
        {
            const auto x = std::numbers::pi * (double) i / tableSteps;
            const auto window = std::pow (std::cos (std::min (x / (2.0 * zeroCrossings), std::numbers::pi / 2.0)), 2.0);
            table[i] = (float) (i == 0 ? 1.0 : std::sin (x) / x * window);
        }
        return table;
    }();

    const auto ratio = sampleRate / newRate;
    const auto cutoff = std::min (1.0, 1.0 / ratio);        // of the old rate
    const auto reach = zeroCrossings / cutoff;
    const auto length = samples.getNumSamples();
    const auto* oldLeft = samples.getReadPointer (0);
    const auto* oldRight = samples.getReadPointer (1);

    ImpulseResponse result;
    result.sampleRate = newRate;
    result.samples.setSize (2, std::max (1, (int) (length / ratio)));
    for (int i = 0; i < result.samples.getNumSamples(); ++i)
    {
        const auto centre = i * ratio;
        const auto first = std::max (0, (int) std::ceil (centre - reach));
        const auto last = std::min (length - 1, (int) (centre + reach));
        auto left = 0.0f, right = 0.0f;
        for (int k = first; k <= last; ++k)
        {
            const auto place = (float) (std::abs (centre - k) * cutoff * tableSteps);
            const auto index = (std::size_t) place;
            const auto part = place - (float) index;
            const auto weight = kernel[index] + part * (kernel[index + 1] - kernel[index]);
            left += weight * oldLeft[k];
            right += weight * oldRight[k];
        }
        result.samples.setSample (0, i, left);
        result.samples.setSample (1, i, right);
    }
    return result;
}

void ImpulseResponse::normalise()
{
    auto loudest = 0.0;
    for (int channel = 0; channel < 2; ++channel)
    {
        auto energy = 0.0;
        for (int i = 0; i < samples.getNumSamples(); ++i)
            energy += std::pow ((double) samples.getSample (channel, i), 2.0);
        loudest = std::max (loudest, energy);
    }

    // The same at every rate: more samples share the same energy.
    if (loudest > 0.0)
        samples.applyGain ((float) (0.125 / std::sqrt (loudest * sampleRate / 44100.0)));
}

}
