#include "amp/fx/EqFilter.h"

#include "amp/fx/FxValues.h"

#include <algorithm>
#include <cmath>

namespace norx
{

namespace
{
constexpr int glideSamples = ResonantButterworth::glideSamples;
}

EqFilter::EqFilter (const EqBand& newBand, float rate) : sampleRate (rate)
{
    if (! newBand.isHeard())
        return;

    switch (newBand.type)
    {
        case FilterType::highPass: filter.emplace<HighPassFilter>(); break;
        case FilterType::lowPass: filter.emplace<LowPassFilter>(); break;
        case FilterType::bandPass: filter.emplace<BandPassFilter>(); break;
        default: filter.emplace<BiquadFilter>(); break;
    }
    tune (newBand);

    if (std::holds_alternative<BiquadFilter> (filter))
    {
        glideRemaining = 0;
        shape = getShape();
        designBiquad();
    }
}

bool EqFilter::fits (const EqBand& other) const
{
    if (! band.isHeard() || ! other.isHeard())
        return band.isHeard() == other.isHeard();

    // What rings in a wide band would burst in one that has become low and narrow.
    if (band.isBandPass() && (band.frequency != other.frequency || band.upperFrequency != other.upperFrequency))
        return false;

    const auto hasOrder = band.isPassBand() || band.isBandPass();
    return band.type == other.type && (! hasOrder || band.order == other.order);
}

void EqFilter::tune (const EqBand& newBand)
{
    if (newBand == band)
        return;

    band = newBand;
    if (auto* highPass = std::get_if<HighPassFilter> (&filter))
        highPass->setup (sampleRate, band.frequency, band.order, band.q);
    else if (auto* lowPass = std::get_if<LowPassFilter> (&filter))
        lowPass->setup (sampleRate, band.frequency, band.order, band.q);
    else if (auto* bandPass = std::get_if<BandPassFilter> (&filter))
        bandPass->setup (sampleRate, band.order, band.frequency, band.upperFrequency);
    else if (std::holds_alternative<BiquadFilter> (filter))
    {
        const auto target = getShape();
        step = { (target.octave - shape.octave) / glideSamples, (target.gainDb - shape.gainDb) / glideSamples,
                 (target.logQ - shape.logQ) / glideSamples };
        glideRemaining = glideSamples;
    }
}

EqFilter::Shape EqFilter::getShape() const { return { std::log2 (band.frequency), band.gainDb, std::log2 (band.q) }; }

void EqFilter::designBiquad()
{
    std::get<BiquadFilter> (filter).setup (band.type, sampleRate, std::exp2 (shape.octave), std::exp2 (shape.logQ),
                                           shape.gainDb);
}

void EqFilter::processStereo (int numSamples, float* const* channels)
{
    int start = 0;
    while (glideRemaining > 0 && start < numSamples)
    {
        if (--glideRemaining == 0)
            shape = getShape();
        else
            shape = { shape.octave + step.octave, shape.gainDb + step.gainDb, shape.logQ + step.logQ };
        designBiquad();

        float* const sample[] { channels[0] + start, channels[1] + start };
        std::get<BiquadFilter> (filter).processStereo (1, sample);
        ++start;
    }

    float* const rest[] { channels[0] + start, channels[1] + start };
    std::visit (
        [&] (auto& f) {
            if constexpr (! std::is_same_v<std::decay_t<decltype (f)>, std::monostate>)
                f.processStereo (numSamples - start, rest);
        },
        filter);
}

void EqFilter::getMagnitudeResponseDb (const std::vector<float>& angularFrequencies, std::vector<float>& response) const
{
    response.assign (angularFrequencies.size(), 0.0f);
    std::visit (
        [&] (const auto& f) {
            if constexpr (! std::is_same_v<std::decay_t<decltype (f)>, std::monostate>)
                f.getMagnitudeResponseDb (angularFrequencies, response);
        },
        filter);
}

}
