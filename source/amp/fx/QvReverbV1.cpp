/*
 * Sends a block, scaled by a gliding gain, through a convolver whose response is built on a
 * worker. Settings are copied into atomics and a build is requested; build() reads them, picks the
 * source and loads the shaped response. The user's own response comes from the message thread
 * under userLock, which the audio thread doesn't take. Switching off fades the tail out, and
 * switching on begins with an empty convolver.
 */
#include "amp/fx/QvReverbV1.h"

#include "amp/fx/FxValues.h"
#include "base/Platform.h"
#include "dsp/Decibels.h"

namespace norx
{

QvReverbV1::QvReverbV1 (FxWorker& fxWorker) : FxWorker::Client (fxWorker)
{
    sendGain.reset (sampleRate, fxGlideSeconds);
    updateSend();
    settingsChanged();
}

//==============================================================================
void QvReverbV1::setActive (bool on)
{
    if (on == active)
        return;

    active = on;
    // Switched on during the fade-out, the old tail first fades to its end, and process() then
    // restarts. Switching off once more cancels that restart.
    restartsAfterFade = on && fadeOut.isRunning();
    if (! on && ! fadeOut.isRunning())
        fadeOut.start();
    if (on && ! restartsAfterFade)
        restart();
    settingsChanged();
}

void QvReverbV1::restart()
{
    restartsAfterFade = false;
    convolver.reset();
    sendGain.setCurrentAndTargetValue (0.0f);       // the middle of a note doesn't enter with a click
    updateSend();
}

void QvReverbV1::setParameter (ReverbSettings::Parameter parameter, float value)
{
    if (settings.set (parameter, value))
        settingsChanged();
}

void QvReverbV1::settingsChanged()
{
    shared.impulseIndex = settings.impulseIndex;
    shared.sizePercent = settings.sizePercent;
    shared.preDelayMs = settings.preDelayMs;
    shared.bassOn = settings.bassOn;
    shared.trebleOn = settings.trebleOn;
    shared.bassGainDb = settings.bassGainDb;
    shared.trebleGainDb = settings.trebleGainDb;
    shared.sampleRate = sampleRate;
    // While the reverb is off, its settings request no build; setActive() comes through here again
    // and catches up.
    if (active)
        requestBuild();
}

void QvReverbV1::setVolumeDb (float decibels)
{
    if (takeValue (volumeDb, decibels, -60.0f, 20.0f))
        updateSend();
}

void QvReverbV1::setSendDb (float decibels)
{
    if (takeValue (sendDb, decibels, -60.0f, 6.0f))
        updateSend();
}

// Decibels add up: a volume of 0 and a send of -12 make a gain of about 0.25. It acts before the
// convolver, so a change leaves the tail that already rings as it is.
void QvReverbV1::updateSend() { sendGain.setTargetValue (gainFromDecibels (volumeDb + sendDb)); }

//==============================================================================
bool QvReverbV1::setUserImpulsePath (const juce::String& path)
{
    {
        const std::scoped_lock guard (userLock);
        userPath = path;
        if (path.isNotEmpty() && path == userResponsePath)
            return true;
    }

    // Read outside the lock, so that build() needn't wait for the file. On failure userResponse
    // and userResponsePath still belong together, and the same path is read again the next time.
    auto response = ImpulseResponse::readFile (platform::fileFromStoredPath (path));
    if (response == nullptr)
        return false;

    {
        const std::scoped_lock guard (userLock);
        userResponse = std::move (response);
        userResponsePath = path;
    }
    requestBuild();
    return true;
}

juce::String QvReverbV1::getUserImpulsePath() const
{
    const std::scoped_lock guard (userLock);
    return userPath;
}

std::shared_ptr<const ImpulseResponse> QvReverbV1::getSource (int index) const
{
    if (index != ReverbSettings::userResponse)
        return responses->getSpace (index);

    // The caller gets a share of its own, so the response lives on even if it is replaced during a
    // build.
    const std::scoped_lock guard (userLock);
    return userResponse;
}

std::unique_ptr<ImpulseResponse> QvReverbV1::getImpulseView (const ReverbSettings& viewedSettings) const
{
    const auto source = getSource (viewedSettings.impulseIndex);
    return source != nullptr ? std::make_unique<ImpulseResponse> (source->shaped (viewedSettings)) : nullptr;
}

void QvReverbV1::build()
{
    ReverbSettings wanted { shared.bassOn,     shared.trebleOn,   shared.impulseIndex, shared.sizePercent,
                            shared.preDelayMs, shared.bassGainDb, shared.trebleGainDb };
    auto source = getSource (wanted.impulseIndex);
    if (source == nullptr)
    {
        // There is no response of the user's: the one that was chosen before goes on.
        wanted.impulseIndex = built.settings.impulseIndex;
        source = getSource (wanted.impulseIndex);
    }

    const float rate = shared.sampleRate;
    // Another file of the user's has the same index but is another object, which the pointers tell
    // apart. As built holds on to its source, no new one can get the same address.
    if (source == built.source && rate == built.sampleRate && wanted == built.settings)
        return;

    built = { wanted, source, responses->atRate (source, rate), rate };
    convolver.load (responses->getPlayed (built.atEngineRate, wanted));
}

//==============================================================================
void QvReverbV1::rateChanged()
{
    // The other three histories go by the ticks of this one.
    inHistoryL.setSampleRate (sampleRate);
    fadeOut.setSampleRate (sampleRate);
    sendGain.reset (sampleRate, fxGlideSeconds);
    settingsChanged();
}

void QvReverbV1::reset()
{
    fadeOut.stop();
    restart();
}

void QvReverbV1::process (int numSamples, const float* const* input, float* const* output)
{
    for (int i = 0; i < numSamples; ++i)
    {
        const auto gain = sendGain.getNextValue();
        sent[0][(std::size_t) i] = input[0][i] * gain;
        sent[1][(std::size_t) i] = input[1][i] * gain;
    }
    const float* const sentChannels[] { sent[0].data(), sent[1].data() };
    convolver.process (numSamples, sentChannels, output);

    if (fadeOut.isRunning())
    {
        fadeOut.process (numSamples, output);
        // The reverb is active again here, so isSounding() stays true and the next block plays
        // into the emptied convolver.
        if (restartsAfterFade && ! fadeOut.isRunning())
            restart();
    }

    if (historiesOn)
        feedHistories (numSamples, input, output);
}

void QvReverbV1::feedHistories (int numSamples, const float* const* input, const float* const* output)
{
    for (int i = 0; i < numSamples; ++i)
    {
        inHistoryL.feed (input[0][i]);
        inHistoryR.feed (input[1][i]);
        outHistoryL.feed (output[0][i]);
        outHistoryR.feed (output[1][i]);
        if (inHistoryL.tick())
            pushPoints (getAll());
    }
}

}
