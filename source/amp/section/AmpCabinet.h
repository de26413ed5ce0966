#pragma once

#include "amp/convolution/ConvolutionProcessor.h"
#include "amp/section/CabinetResponses.h"
#include "amp/section/CabinetTable.h"

#include <juce_core/juce_core.h>

namespace norx
{

/** A loudspeaker cabinet as a microphone hears it. A new choice is faded in. Audio thread.

    The first reset() computes the responses, so that a host that only looks at the plug-in needn't wait for them. */
class AmpCabinet final : public AmpProcessor
{
public:
    AmpCabinet (int cabinetIndex, int microphoneIndex);

    /** Indices outside 0 to 7 are clamped. */
    void setCabinet (int index) { setCabinetAndMic (index, microphone); }
    void setMic (int index) { setCabinetAndMic (cabinet, index); }
    void setCabinetAndMic (int cabinetIndex, int microphoneIndex);

    int getCabinet() const { return cabinet; }
    int getMic() const { return microphone; }
    /** The level that belongs to the choice; the microphone channel applies it. */
    float getGainDb() const { return cabinetGains[cabinet][microphone]; }

    void process (const Block&) override;
    void reset() override;

private:
    void rateChanged() override;

    juce::SharedResourcePointer<CabinetResponses> responses;
    ConvolutionProcessor convolution;
    int cabinet = 0, microphone = 0;
};

}
