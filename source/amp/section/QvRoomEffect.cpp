/*
 * Convolves the channel's signal with a room response that depends on the sample rate.
 */
#include "amp/section/QvRoomEffect.h"

#include <utility>

namespace norx
{

void QvRoomEffect::processEffect (int numSamples, float* const* buffers)
{
    convolver.process (numSamples, buffers, buffers);
}

void QvRoomEffect::rateChanged()
{
    MicChannel::rateChanged();
    // Only marks the response as outdated; the next reset() loads the one for the new rate.
    isLoaded = false;
}

void QvRoomEffect::reset()
{
    MicChannel::reset();
    if (! std::exchange (isLoaded, true))
        convolver.load (responses->getRoom (sampleRate));
    convolver.reset();
}

}
