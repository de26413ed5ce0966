/*
 * Runs a microphone channel's signal through its cabinet and keeps the channel's gain in step with
 * the chosen pair of cabinet and microphone.
 */
#include "amp/section/QvMicCab.h"

namespace norx
{

// The cabinet takes its two indices in the opposite order.
QvMicCab::QvMicCab (int microphone, int cabinetIndex) : cabinet (cabinetIndex, microphone)
{
    setEffectGainDb (cabinet.getGainDb());
}

void QvMicCab::selectMic (int index)
{
    cabinet.setMic (index);
    // The gain belongs to the pair, so it is read again after either index changes.
    setEffectGainDb (cabinet.getGainDb());
}

void QvMicCab::selectCabinet (int index)
{
    cabinet.setCabinet (index);
    setEffectGainDb (cabinet.getGainDb());
}

void QvMicCab::processEffect (int numSamples, float* const* buffers) { cabinet.process ({ numSamples, buffers }); }

void QvMicCab::rateChanged()
{
    MicChannel::rateChanged();
    cabinet.setSampleRate (sampleRate);
}

void QvMicCab::reset()
{
    MicChannel::reset();
    cabinet.reset();
}

}
