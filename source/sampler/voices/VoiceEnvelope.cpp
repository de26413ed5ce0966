#include "sampler/voices/VoiceEnvelope.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace norx
{

namespace
{
// Exponential segments aim beyond their end, so that they reach it.
constexpr double attackTarget = 1.5873016, releaseTarget = -0.5873016;
constexpr float longReleaseSeconds = 90.0f;

bool hasCurvedRelease (const EnvelopeSettings& s) noexcept
{
    return s.curveType != EnvelopeSettings::exponential && s.curveType != EnvelopeSettings::shapedAttack;
}

double shaped (double progress, double shape) noexcept { return (shape + 1.0) * progress / (progress * shape + 1.0); }
}

double VoiceEnvelope::getCoefficient (float seconds) const noexcept { return 1.0 - std::exp (-1.0 / (rate * seconds)); }

double VoiceEnvelope::getSamples (float seconds) const noexcept { return std::max (1.0, std::trunc (rate * seconds)); }

void VoiceEnvelope::start (const EnvelopeSettings& newSettings, double newRate) noexcept
{
    settings = newSettings;
    rate = newRate;
    value = 0.0;
    counter = 1;
    holdCounter = 0;
    attacking = true;
    releasing = false;
    update();
}

void VoiceEnvelope::update() noexcept
{
    const auto release = settings.longRelease ? longReleaseSeconds : settings.release;
    attackCoefficient = getCoefficient (settings.attack);
    decayCoefficient = getCoefficient (settings.decay);
    releaseCoefficient = getCoefficient (release);
    sustainLevel = settings.sustainDb < -97.0f ? 0.0 : std::pow (10.0, settings.sustainDb / 20.0);
    attackSamples = getSamples (settings.attack);
    releaseSamples = getSamples (release);
    holdSamples = (std::int64_t) (rate * settings.hold);
    delaySamples = (std::int64_t) (rate * settings.delay);
    if (releasing)
        restartRelease();
}

void VoiceEnvelope::restartRelease() noexcept
{
    releaseStartLevel = value;
    counter = 1;
    releasing = true;
}

void VoiceEnvelope::release() noexcept
{
    if (! releasing)
        restartRelease();
}

void VoiceEnvelope::releaseFast() noexcept
{
    const auto fastSamples = getSamples (settings.fastRelease);
    releaseCoefficient = std::max (releaseCoefficient, getCoefficient (settings.fastRelease));
    if (! releasing || fastSamples < releaseSamples)
    {
        releaseSamples = fastSamples;
        restartRelease();
    }
}

void VoiceEnvelope::fadeOut (float seconds) noexcept
{
    delaySamples = 0;
    releaseCoefficient = getCoefficient (seconds);
    releaseSamples = getSamples (seconds);
    restartRelease();
}

void VoiceEnvelope::setLongRelease (bool isLong) noexcept
{
    if (isLong == std::exchange (settings.longRelease, isLong))
        return;

    const auto release = isLong ? longReleaseSeconds : settings.release;
    releaseCoefficient = getCoefficient (release);
    releaseSamples = getSamples (release);
    if (releasing && counter > delaySamples)
    {
        releaseStartLevel = value;
        counter = delaySamples + 1;
    }
}

bool VoiceEnvelope::isSteady() const noexcept
{
    return ! attacking && ! releasing && holdCounter >= holdSamples && value == sustainLevel && value > 0.0;
}

//==============================================================================
float VoiceEnvelope::next() noexcept
{
    if (releasing)
        nextRelease();
    else if (attacking)
        nextAttack();
    else if (holdCounter < holdSamples)
        ++holdCounter;
    else
        value += (sustainLevel - value) * decayCoefficient;
    return (float) value;
}

void VoiceEnvelope::nextAttack() noexcept
{
    if (counter <= delaySamples)
    {
        value = 0.0001;
        ++counter;
        return;
    }

    const auto progress = (double) (counter - delaySamples) / attackSamples;
    switch (settings.curveType)
    {
        case EnvelopeSettings::quadratic: value = progress * progress; break;
        case EnvelopeSettings::linear: value = progress; break;
        case EnvelopeSettings::shapedAttack: value = shaped (progress, settings.curveShape); break;
        default:
            value += (attackTarget - value) * attackCoefficient;
            attacking = value <= 1.0;
            value = std::min (value, 1.0);
            return;
    }
    if (++counter >= (std::int64_t) attackSamples + delaySamples || value >= 1.0)
    {
        value = 1.0;
        attacking = false;
    }
}

void VoiceEnvelope::nextRelease() noexcept
{
    if (counter <= delaySamples)
    {
        ++counter;
        return;
    }

    const auto progress = (double) (counter - delaySamples) / releaseSamples;
    switch (settings.curveType)
    {
        case EnvelopeSettings::quadratic:
        case EnvelopeSettings::quadraticRelease: value = (1.0 - progress * progress) * releaseStartLevel; break;
        case EnvelopeSettings::linear: value = (1.0 - progress) * releaseStartLevel; break;
        case EnvelopeSettings::shapedRelease:
            value = (1.0 - shaped (std::min (1.0, progress), settings.curveShape)) * releaseStartLevel;
            break;
        default: value += (releaseTarget - value) * releaseCoefficient; return;
    }
    ++counter;
}

int VoiceEnvelope::process (float* destination, int count) noexcept
{
    int done = 0;
    while (done < count)
    {
        if (releasing && ! hasCurvedRelease (settings) && counter > delaySamples)
            return done + approach (releaseTarget, releaseCoefficient, destination + done, count - done);
        if (! releasing && ! attacking && holdCounter >= holdSamples)
            return done + approach (sustainLevel, decayCoefficient, destination + done, count - done);

        const auto v = next();
        if (v <= 0.0f)
            return done;
        destination[done++] = v;
    }
    return done;
}

/** The same as value += (target - value) * coefficient at every sample, without waiting for each result in turn. */
int VoiceEnvelope::approach (double target, double coefficient, float* destination, int count) noexcept
{
    if (std::abs (target - value) < 1.0e-7)
        value = target;                 // from here on it is steady

    constexpr int group = 8;
    float parts[group];              // of the way to the target, after 1, 2, ... samples
    double remaining = 1.0;
    for (auto& part : parts)
        part = (float) (1.0 - (remaining *= 1.0 - coefficient));

    for (int done = 0; done < count; done += group)
    {
        const auto length = std::min (group, count - done);
        const auto from = (float) value, distance = (float) (target - value);
        float values[group];
        for (int i = 0; i < group; ++i)
            values[i] = from + distance * parts[i];

        if (values[length - 1] <= 0.0f)
        {
            const auto* firstSilent = std::find_if (values, values + length, [] (float v) { return v <= 0.0f; });
            const auto end = (int) (firstSilent - values);
            std::copy_n (values, end, destination + done);
            value = 0.0;
            return done + end;
        }
        std::copy_n (values, length, destination + done);
        value = length == group ? target - (target - value) * remaining
                                : target - (target - value) * std::pow (1.0 - coefficient, length);
    }
    return count;
}

}
