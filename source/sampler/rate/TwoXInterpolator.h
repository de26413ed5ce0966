#pragma once

#include "sampler/rate/SRC.h"

#include <array>

namespace norx
{

/** Doubles the sample rate: a half-band filter of two all-pass branches, which give every other output each. */
class TwoXInterpolator : public SRC
{
public:
    int inputFramesFor (int outputFrames) const override { return (outputFrames - numPending + 1) / 2; }
    void process (const float* const* inputs, int inputFrames, float* const* outputs, int outputFrames,
                  int numChannels) override;
    void reset() override;

private:
    struct AllPass
    {
        float coefficient, lastInput = 0.0f, lastOutput = 0.0f;

        float process (float x) noexcept
        {
            lastOutput = (x - lastOutput) * coefficient + lastInput;
            lastInput = x;
            return lastOutput;
        }
    };

    struct Channel
    {
        AllPass a1 { 0.1108f }, a2 { 0.6428f }, b1 { 0.3651f }, b2 { 0.8853f };
        float pending = 0.0f;       // second output of the last input, when an odd number was asked for
    };

    std::array<Channel, 2> channels;
    int numPending = 0;
};

}
