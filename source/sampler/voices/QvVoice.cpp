#include "sampler/voices/QvVoice.h"

#include "base/PitchRatio.h"

#include <algorithm>

namespace norx
{

namespace
{
constexpr int maxRun = 512;
constexpr int maxWindow = 1024;      // frames read for one run: less than half a chunk

template <typename Level>
void addTo (float* mix, const float* samples, int count, Level&& levelAt) noexcept
{
    // Eight at a time with a fixed count: the form that the compiler turns into vector code.
    constexpr int group = 8;
    int i = 0;
    for (; i + group <= count; i += group)
    {
        float sums[group];
        for (int k = 0; k < group; ++k)
            sums[k] = mix[i + k] + samples[i + k] * levelAt (i + k);
        std::copy_n (sums, group, mix + i);
    }
    for (; i < count; ++i)
        mix[i] += samples[i] * levelAt (i);
}
}

QvVoice::QvVoice (VoiceStream& voiceStream, const VoiceContext& engineContext) noexcept
    : stream (voiceStream), context (engineContext)
{
}

void QvVoice::start (const Entry& entry) noexcept
{
    zone = entry.zone;
    side = entry.side;
    doubled = entry.isDoubled;
    parameters = entry.start;

    const auto lastFrame = zone->stream.getNumFrames() - 1;
    position = toPlayPosition (juce::jlimit (0.0, (double) lastFrame, parameters.startPosition));
    pitchRatio = SampleStream::sampleRate / context.sampleRate * context.tuning
               * ratioOfSemitones ((float) zone->tune / 100.0f) * ratioOfSemitones ((float) parameters.pitchShift);
    gain = getVelocityGain() * zone->getEffectiveGain();
    envelope.start (parameters.envelope, context.sampleRate);
    frozenBend = 1.0;
    quickStopped = releaseHookRun = false;

    stream.start (*zone, wholeFrames (position));
    active = true;
    context.configurator->voiceStarted (*this);
}

float QvVoice::getVelocityGain() const noexcept
{
    const auto velocity = std::trunc (juce::jlimit (0.0f, 127.0f, parameters.velocity));
    return velocity > 0.0f ? 1.0f + context.velocitySensitivity * (velocity / 127.0f - 1.0f) : 0.0f;
}

void QvVoice::stealFor (const Entry& entry) noexcept
{
    fadeOut();
    waiting = entry;
}

void QvVoice::fadeOut() noexcept
{
    waiting.reset();
    releaseWaiting = false;
    quickStopped = true;
    envelope.fadeOut (0.001f);
    runReleaseHook();
}

void QvVoice::end() noexcept
{
    waiting.reset();
    finish();
}

void QvVoice::release() noexcept
{
    if (active && ! envelope.isReleasing())
    {
        envelope.release();
        runReleaseHook();
    }
}

void QvVoice::runReleaseHook() noexcept
{
    if (! std::exchange (releaseHookRun, true))
        context.configurator->voiceReleased (*this);
}

void QvVoice::quickStop() noexcept
{
    if (active && parameters.fadeAllowed)
    {
        quickStopped = true;
        envelope.releaseFast();
        runReleaseHook();
    }
}

void QvVoice::finish() noexcept
{
    if (! std::exchange (active, false))
        return;

    stream.stop();
    context.configurator->voiceFinished (*this);
    modulator.reset();

    if (const auto entry = std::exchange (waiting, {}))
    {
        start (*entry);
        if (releaseWaiting)
            release();
    }
}

//==============================================================================
double QvVoice::getSpeed() noexcept
{
    if (! parameters.followPitchBend)
        frozenBend = 1.0;
    else if (! envelope.isReleasing())
        frozenBend = context.pitchBend;

    constexpr double slowest = 1.0 / 65536.0, fastest = 256.0;
    return juce::jlimit (slowest, fastest, pitchRatio * frozenBend);
}

bool QvVoice::isBeforeEnd() const noexcept
{
    return zone->isLooped() || wholeFrames (position) < zone->stream.getNumFrames();
}

int QvVoice::getSamplesUntil (std::int64_t frame) const noexcept
{
    return (int) juce::jlimit (0.0, 1.0e9, std::ceil ((double) (frame - wholeFrames (position)) / getLastSpeed()));
}

float QvVoice::getRecordedLevel() const noexcept
{
    constexpr auto onset = 0.1 * SampleStream::sampleRate; // the pick may not have left the string yet
    const auto first = wholeFrames (position);
    if ((double) first < parameters.startPosition + onset)
        return 1.0f;

    const auto left = zone->isLooped() ? maxWindow : zone->stream.getNumFrames() - first;
    const auto count = (int) std::clamp<std::int64_t> (left, 0, maxWindow);
    float window[maxWindow];
    const auto range = juce::FloatVectorOperations::findMinAndMax (
        stream.getFrames (first, count, window, context.deadline), count);
    return std::max (-range.getStart(), range.getEnd());
}

void QvVoice::render (float* mix, int count) noexcept
{
    // A voice that ends makes room for a waiting note, which goes on from there.
    for (int done = 0; active && done < count;)
        done += renderRun (mix + done, std::min (count - done, maxRun));
}

int QvVoice::renderRun (float* mix, int count) noexcept
{
    float samples[maxRun], levels[maxRun];
    auto next = position;
    const auto length = modulator.isEnabled() ? readModulated (samples, count, next) : read (samples, count, next);
    const auto isSteady = envelope.isSteady();
    const auto sounding = isSteady ? length : envelope.process (levels, length);
    context.configurator->shapeVoice (*this, samples, sounding);
    position = next;

    if (isSteady)
        addTo (mix, samples, sounding, [level = envelope.getValue() * gain] (int) { return level; });
    else
        addTo (mix, samples, sounding, [this, &levels] (int i) { return levels[i] * gain; });

    if (sounding < length || ! isBeforeEnd())
        finish();
    return std::min (sounding + 1, length);
}

/** Samples at a steady speed: as many as lie before the recording's end and in one window. */
int QvVoice::read (float* destination, int count, PlayPosition& next) noexcept
{
    const auto speed = toPlayPosition (getSpeed());
    auto length = std::min ((std::uint64_t) count, toPlayPosition (maxWindow - 5) / speed + 1);
    if (! zone->isLooped())
        length = std::min (length, (toPlayPosition ((double) zone->stream.getNumFrames()) - position - 1) / speed + 1);

    const auto first = wholeFrames (position) - 1;
    const auto numFrames = (int) (wholeFrames (position + (length - 1) * speed) - first) + 3;
    float window[maxWindow];
    const auto* frames = stream.getFrames (first, numFrames, window, context.deadline);

    interpolator::process (frames, position - ((PlayPosition) first << 32), speed, destination, (int) length);
    next = position + length * speed;
    return (int) length;
}

/** The same with vibrato and tremolo, which change the speed and the level of every sample. */
int QvVoice::readModulated (float* destination, int count, PlayPosition& next) noexcept
{
    PlayPosition positions[maxRun];
    const auto speed = getSpeed();
    const auto first = wholeFrames (position) - 1;
    const auto end = zone->isLooped() ? std::numeric_limits<std::int64_t>::max() : zone->stream.getNumFrames();

    int length = 0;
    while (length < count && wholeFrames (next) < end && wholeFrames (next) - first < maxWindow - 3)
    {
        modulator.next();
        destination[length] = modulator.getAmpGain();
        positions[length++] = next - ((PlayPosition) first << 32);
        next += toPlayPosition (speed * modulator.getPitchFactor());
    }

    const auto numFrames = (int) wholeFrames (positions[length - 1]) + 3;
    float window[maxWindow];
    const auto* frames = stream.getFrames (first, numFrames, window, context.deadline);
    for (int i = 0; i < length; ++i)
        destination[i] *= interpolator::at (frames, positions[i]);
    return length;
}

}
