#pragma once

#include "amp/nodes/AmpProcessor.h"
#include "dsp/QvFade.h"

#include <array>

namespace norx
{

/** Runs an old and a new stage side by side: 0.1 s in which the new one settles unheard, then 0.1 s of crossfade. */
class AudioNodeSwitcher final : public AmpProcessor
{
public:
    void start (AmpProcessor& incomingNode, AmpProcessor& outgoingNode);
    void stop();
    bool isRunning() const { return warmUpPosition >= 0 || fade.isRunning(); }

    void process (const Block&) override;

private:
    void rateChanged() override;

    /** Where in this block the crossfade starts; the block's length while it doesn't. */
    int warmUp (int numSamples);

    AmpProcessor* incoming = nullptr;
    AmpProcessor* outgoing = nullptr;
    int warmUpLength = 4410;
    int warmUpPosition = -1;
    QvCrossFade fade { 0.1f, FadeCurve::linear };
    std::array<float, maxBlockSize> scratchLeft, scratchRight;
};

}
