/*
 * Ramps the gain of audio blocks in, out or across two signals, along a line or in equal decibel
 * steps. The base class turns seconds and sample rate into a length in samples and keeps the
 * position, which is -1 while no fade runs. A processing call notes the position first, because
 * advance() moves it on and resets it to -1 at the end. Decibel tables must have as many entries
 * as the length, so changes of time also go through the virtual setSampleRate().
 */
#include "dsp/QvFade.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace norx
{

namespace
{
constexpr float fadeRangeDb = 180.0f;

// Counts the gaps between entries, so that the last one reaches full gain: 5 entries give 0, 0.25,
// 0.5, 0.75 and 1. Needs at least two entries.
float lineStep (int entries) { return (float) (1.0 / (entries - 1)); }

// With 181 entries the step is 1 dB; the quiet end at -180 dB is a gain of about 1e-9, not zero.
void fillDecibelTable (int entries, std::vector<float>& table, float firstDb, float step)
{
    table.resize ((std::size_t) entries);
    auto decibels = firstDb;
    for (auto& gain : table)
    {
        gain = (float) std::pow (10.0f, (float) (decibels * 0.05));
        decibels += step;
    }
}
}

void makeDecibelFadeTable (int entries, std::vector<float>& table)
{
    fillDecibelTable (entries, table, -fadeRangeDb, fadeRangeDb / (float) (entries - 1));
}

void makeDecibelFadeOutTable (int entries, std::vector<float>& table)
{
    fillDecibelTable (entries, table, 0.0f, -fadeRangeDb / (float) (entries - 1));
}

//==============================================================================
QvFade::QvFade (float fadeSeconds, FadeCurve fadeCurve) : seconds (fadeSeconds), curve (fadeCurve) { updateLength(); }

void QvFade::setSampleRate (float newRate)
{
    if (newRate == rate)
        return;

    rate = newRate;
    updateLength();
}

void QvFade::setTime (float newSeconds)
{
    seconds = newSeconds;
    updateLength();
    // The base returns early at an unchanged rate, but the overrides go on to take or rebuild
    // their tables for the new length.
    setSampleRate (rate);
}

void QvFade::updateLength()
{
    const auto newLength = (int) (rate * seconds);
    if (newLength < 2)
        throw std::range_error ("crossFade, the time is too small!"); // the old length still fits the tables

    length = newLength;
    // A shorter length can leave a running fade beyond its last entry; it ends here.
    if (position >= length)
        position = -1;
}

int QvFade::advance (int numSamples)
{
    // Needs a running fade. At position 400 of 441, a block of 64 gets 41 and the fade stops.
    const auto fading = std::min (numSamples, length - position);
    position += fading;
    if (position >= length)
        position = -1;
    return fading;
}

//==============================================================================
float QvFadeIn::getGain() const { return isRunning() ? (float) position * lineStep (length) : 1.0f; }

void QvFadeIn::process (int numSamples, float* const* channels)
{
    const auto first = position;
    const auto step = lineStep (length);
    const auto fading = advance (numSamples);
    for (auto* samples : { channels[0], channels[1] })
        for (int i = 0; i < fading; ++i)
            samples[i] *= (float) (first + i) * step;
}

//==============================================================================
QvFadeOut::QvFadeOut (float fadeSeconds) : QvFade (fadeSeconds, FadeCurve::decibel) { takeTable(); }

void QvFadeOut::setSampleRate (float newRate)
{
    QvFade::setSampleRate (newRate);
    takeTable();
}

void QvFadeOut::takeTable()
{
    fadeTable = tables->get (length, [] (int entries) {
        auto table = std::make_unique<std::vector<float>>();
        makeDecibelFadeOutTable (entries, *table);
        return table;
    });
}

void QvFadeOut::process (int numSamples, float* const* channels)
{
    const auto start = position;
    processMono (numSamples, channels[0]);
    // The first channel has moved the position on; the second must start at the same gain.
    position = start;
    processMono (numSamples, channels[1]);
}

void QvFadeOut::processMono (int numSamples, float* samples)
{
    const auto* gains = fadeTable->data() + position;
    const auto fading = advance (numSamples);
    for (int i = 0; i < fading; ++i)
        samples[i] *= gains[i];
    std::fill (samples + fading, samples + numSamples, 0.0f);
}

//==============================================================================
QvCrossFade::QvCrossFade (float fadeSeconds, FadeCurve fadeCurve) : QvFade (fadeSeconds, fadeCurve)
{
    // The base already has this rate and length, so this call only serves to build the decibel
    // tables.
    QvCrossFade::setSampleRate (44100.0f);
}

void QvCrossFade::setSampleRate (float newRate)
{
    QvFade::setSampleRate (newRate);

    // A line needs no tables; an instrument has many crossfades.
    if (getCurve() == FadeCurve::decibel)
    {
        makeDecibelFadeTable (length, fadeInTable);
        makeDecibelFadeOutTable (length, fadeOutTable);
    }
}

void QvCrossFade::process (int numSamples, int numChannels, const float* const* incoming, float* const* output,
                           int start)
{
    // With a block of 512, start 100 and a new fade of 200, samples 100 to 299 are mixed and 300
    // to 511 become plain incoming signal.
    const auto firstEntry = position;
    const auto fading = advance (numSamples - start);
    for (int c = 0; c < numChannels; ++c)
        mix (incoming[c] + start, output[c] + start, firstEntry, fading, numSamples - start);
}

void QvCrossFade::mix (const float* incoming, float* output, int firstEntry, int fading, int numSamples) const
{
    const auto mixWith = [=] (auto&& gainIn, auto&& gainOut) {
        for (int i = 0; i < fading; ++i)
            output[i] = output[i] * gainOut (firstEntry + i) + incoming[i] * gainIn (firstEntry + i);
    };

    // Linear gains add up to 1 at each entry; on the decibel curve both are near -90 dB halfway.
    if (getCurve() == FadeCurve::decibel)
        mixWith ([in = fadeInTable.data()] (int entry) { return in[entry]; },
                 [out = fadeOutTable.data()] (int entry) { return out[entry]; });
    else
        mixWith ([step = lineStep (length)] (int entry) { return (float) entry * step; },
                 [step = lineStep (length), last = length - 1] (int entry) { return (float) (last - entry) * step; });

    std::copy (incoming + fading, incoming + numSamples, output + fading);
}

}
