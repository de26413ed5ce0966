#include "sampler/rate/PolyphaseDecimator.h"

namespace norx
{

// The rate is doubled by two filters of two taps; each gives every other sample.
static constexpr float taps[2][2] = { { 0.1108f, 0.6428f }, { 0.3651f, 0.8853f } };

PolyphaseDecimator::PolyphaseDecimator (double inputRate) : lowPass (2)
{
    lowPass.designLowPass (2.0 * inputRate, 18000.0, 6);
}

int PolyphaseDecimator::inputFramesFor (int outputFrames) const
{
    return outputFrames > 0 ? ((outputFrames - 1) * 3 + (phase == 0 ? 2 : 1)) / 2 + 1 : 0;
}

void PolyphaseDecimator::process (const float* const* inputs, int, float* const* outputs, int outputFrames,
                                  int numChannels)
{
    auto next = phase;
    for (int c = 0; c < numChannels; ++c)
    {
        next = phase;
        const auto* input = inputs[c];
        auto& last = lastInputs[(std::size_t) c];
        for (int i = 0; i < outputFrames; ++i)
        {
            float pair[2] {};
            for (int taken = next == 0 ? 2 : 1; taken > 0; --taken)
            {
                const auto x = *input++;
                for (int p = 0; p < 2; ++p)
                    pair[p] = lowPass.processSample (c, taps[p][0] * x + taps[p][1] * last);
                last = x;
            }
            outputs[c][i] = pair[next];
            next = 1 - next;
        }
    }
    phase = next;
}

void PolyphaseDecimator::reset()
{
    lowPass.reset();
    lastInputs = {};
    phase = 0;
}

}
