#pragma once

#include "amp/section/AmpCabinet.h"
#include "amp/section/MicChannel.h"

namespace norx
{

/** A microphone channel: the amplifier through a cabinet and a microphone. */
class QvMicCab final : public MicChannel
{
public:
    QvMicCab (int microphone, int cabinet);

    void selectMic (int index);
    void selectCabinet (int index);
    const AmpCabinet& getCabinet() const { return cabinet; }

    void reset() override;

private:
    void rateChanged() override;
    void processEffect (int numSamples, float* const* buffers) override;

    AmpCabinet cabinet;
};

}
