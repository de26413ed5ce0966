#include "amp/section/QvRoomEffect.h"

#include "amp/section/CabinetResponses.h"

namespace norx
{

QvRoomEffect::QvRoomEffect()
{
    loadRoom();
}

void QvRoomEffect::loadRoom()
{
    convolver.load (CabinetResponses::getRoom (sampleRate).samples);
    convolver.reset();
}

void QvRoomEffect::processEffect (int numSamples, float* const* buffers)
{
    convolver.process (numSamples, buffers, buffers);
}

void QvRoomEffect::setSampleRate (float rate)
{
    MicChannel::setSampleRate (rate);
    if (rate == sampleRate)
        return;

    sampleRate = rate;
    loadRoom();
}

void QvRoomEffect::reset()
{
    MicChannel::reset();
    convolver.reset();
}

} // namespace norx
