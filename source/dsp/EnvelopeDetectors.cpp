#include "dsp/EnvelopeDetectors.h"

namespace norx
{

double EnvelopeDetectorV1::setTimeMs (double ms)
{
    timeMs = ms;
    const auto coefficient = std::exp (-2200.0 / (timeMs * sampleRate)); // ln 9 = 2.2
    gain = 1.0 - coefficient;
    return coefficient;
}

double EnvelopeDetectorV1::setSampleRate (double rate)
{
    sampleRate = rate;
    return setTimeMs (timeMs);
}

double AutoGainEnvelope::next (double& state, double inputDb, double gainDb, double offsetDb) const
{
    const auto reduction = gainDb - offsetDb;
    state = follow (state, reduction);
    if (reduction - state + inputDb > 0.0)
        state = reduction + inputDb;

    const auto makeUp = reduction - state;
    return makeUp > -100.0 ? std::pow (10.0, makeUp / 20.0) : 0.0;
}

void AttRelEnvelopeV1::setSampleRate (double rate)
{
    attack.setSampleRate (rate);
    release.setSampleRate (rate);
}

void CfAttRelEnvelope::setSampleRate (double rate)
{
    attack.setSampleRate (rate);
    release.setSampleRate (rate);
}

void PeakAttRelEnvelope::setSampleRate (double rate)
{
    attack.setSampleRate (rate);
    release.setSampleRate (rate);
}

}
