#include "amp/fx/QvDelayV1.h"

#include "amp/fx/DelayNoteValues.h"
#include "dsp/Decibels.h"

namespace norx
{

QvDelayV1::QvDelayV1 (FxWorker& fxWorker) : FxWorker::Client (fxWorker)
{
    offsetDelay.reserve (1024);
    QvDelayV1::rateChanged();
}

void QvDelayV1::build()
{
    for (auto& tap : taps)
        tap.memory.provide();
}

//==============================================================================
void QvDelayV1::setActive (bool on)
{
    active = on;
    updateLiveTaps();
}

void QvDelayV1::setTapParameter (int tapIndex, TapParameter parameter, float value)
{
    auto& tap = taps[(std::size_t) tapIndex];
    const auto on = value > 0.5f;

    switch (parameter)
    {
        case TapParameter::lowCutFrequency: return tap.setLowCutFrequency (value);
        case TapParameter::highCutFrequency: return tap.setHighCutFrequency (value);
        case TapParameter::pan: return tap.setPan (value);
        case TapParameter::volume: return tap.setVolumeDb (value);
        case TapParameter::lowCutOn: return tap.setLowCutOn (on);
        case TapParameter::highCutOn: return tap.setHighCutOn (on);
        case TapParameter::feedback: return tap.setFeedback (value);
        case TapParameter::steps:
            if (tap.setSteps (value))
                updateLength (tap, true);
            return;
        case TapParameter::activated: tap.setActivated (on); return updateLiveTaps();
        case TapParameter::enabled: tap.setEnabled (on); return updateLiveTaps();
    }
}

void QvDelayV1::setGrid (float newGrid)
{
    if (takeValue (grid, newGrid, 0, (int) std::size (DelayNoteValues) - 1))
        for (auto& tap : taps)
            updateLength (tap, true);
}

void QvDelayV1::syncToTempo (double bpm)
{
    if (takeValue (tempo, (float) bpm, 1.0f, 300.0f))
        for (auto& tap : taps)
            updateLength (tap, false);
}

void QvDelayV1::updateLength (DelayTap& tap, bool startAnew)
{
    const auto quarterNotes = 4.0 * DelayNoteValues[grid].wholeNotes * tap.getSteps();
    const auto frames = quarterNotes * 60.0 / tempo * sampleRate;
    tap.setLength ((int) std::clamp (frames, 1.0, double { EchoMemory::longestDelay }), startAnew);

    if (active && tap.isLive() && tap.memory.demand (tap.getWantedLength()))
        requestBuild();
}

void QvDelayV1::updateLiveTaps()
{
    if (! isSounding())
        openInput();

    numLive = (int) std::count_if (taps.begin(), taps.end(), [] (auto& tap) { return tap.isLive(); });
    for (auto& tap : taps)
    {
        tap.setPlaying (active && tap.isLive());
        updateLength (tap, false);
    }

    offsetPart.setTargetValue (numLive > 1 ? 1.0f : 0.0f);
    updateSends();
}

//==============================================================================
void QvDelayV1::setSendDb (float decibels)
{
    if (takeValue (sendDb, decibels, -60.0f, 6.0f))
        updateSends();
}

void QvDelayV1::setReverbSendDb (float decibels)
{
    if (takeValue (reverbSendDb, decibels, -60.0f, 6.0f))
        updateSends();
}

void QvDelayV1::updateSends()
{
    if (numLive == 0)
        return;

    // However many taps there are, together they are as loud as one.
    sendGain.setTargetValue (gainFromDecibels (sendDb) / (float) numLive);
    reverbSendGain.setTargetValue (gainFromDecibels (reverbSendDb) / (float) numLive);
}

//==============================================================================
void QvDelayV1::rateChanged()
{
    inHistoryL.setSampleRate (sampleRate);
    offsetDelay.setSampleRate (sampleRate);
    offsetDelay.prepare();
    for (auto* value : { &sendGain, &reverbSendGain, &offsetPart, &inputGain })
        value->reset (sampleRate, fxGlideSeconds);
    for (auto& tap : taps)
    {
        tap.setSampleRate (sampleRate);
        updateLength (tap, true);
    }
}

void QvDelayV1::openInput()
{
    offsetDelay.clear();
    inputGain.setCurrentAndTargetValue (0.0f);
    inputGain.setTargetValue (1.0f);
}

void QvDelayV1::reset()
{
    openInput();
    for (auto& tap : taps)
        tap.reset();
    for (auto* value : { &sendGain, &reverbSendGain, &offsetPart })
        value->setCurrentAndTargetValue (value->getTargetValue());
}

//==============================================================================
bool QvDelayV1::isSounding() const
{
    return std::any_of (taps.begin(), taps.end(), [] (const DelayTap& tap) { return tap.isSounding(); });
}

bool QvDelayV1::isAtRest() const
{
    return std::all_of (taps.begin(), taps.end(), [this] (const DelayTap& tap) {
        return ! tap.isSounding() || (! historiesOn && tap.memory.isSilent());
    });
}

void QvDelayV1::prepareInput (int numSamples, const float* const* input)
{
    auto& [left, right] = tapInput;
    for (std::size_t i = 0; i < (std::size_t) numSamples; ++i)
    {
        const auto gain = inputGain.getNextValue();
        left[i] = gain * input[0][i];
        right[i] = gain * input[1][i];

        auto late = right[i];
        offsetDelay.processSample (late);
        right[i] += offsetPart.getNextValue() * (late - right[i]);
    }
}

void QvDelayV1::process (int numSamples, const float* const* input, float* const* echoReturn, float* const* reverbSend)
{
    prepareInput (numSamples, input);
    const float* const prepared[] { tapInput[0].data(), tapInput[1].data() };

    std::fill_n (echoReturn[0], numSamples, 0.0f);
    std::fill_n (echoReturn[1], numSamples, 0.0f);
    for (auto& tap : taps)
        tap.process (numSamples, prepared, echoReturn);

    for (int i = 0; i < numSamples; ++i)
    {
        const auto send = sendGain.getNextValue(), toReverb = reverbSendGain.getNextValue();
        for (int channel = 0; channel < 2; ++channel)
        {
            reverbSend[channel][i] = echoReturn[channel][i] * toReverb;
            echoReturn[channel][i] *= send;
        }
    }

    if (historiesOn)
        feedHistories (numSamples, input, echoReturn, reverbSend);
}

void QvDelayV1::feedHistories (int numSamples, const float* const* input, const float* const* echoReturn,
                               const float* const* reverbSend)
{
    const auto gain = sendGain.getCurrentValue();
    for (int i = 0; i < numSamples; ++i)
    {
        inHistoryL.feed (input[0][i]);
        inHistoryR.feed (input[1][i]);
        returnHistoryL.feed (echoReturn[0][i], gain);
        returnHistoryR.feed (echoReturn[1][i], gain);
        reverbSendHistoryL.feed (reverbSend[0][i]);
        reverbSendHistoryR.feed (reverbSend[1][i]);
        if (inHistoryL.tick())
            pushPoints (getAll());
    }
}

}
