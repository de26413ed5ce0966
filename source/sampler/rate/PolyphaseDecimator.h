#pragma once

#include "dsp/filters/ButterworthFilter.h"
#include "sampler/rate/SRC.h"

#include <array>

namespace norx
{

/** Gives two samples for every three: doubles the rate, cuts at 18 kHz and keeps every third sample. */
class PolyphaseDecimator : public SRC
{
public:
    explicit PolyphaseDecimator (double inputRate);

    int inputFramesFor (int outputFrames) const override;
    void process (const float* const* inputs, int inputFrames, float* const* outputs, int outputFrames,
                  int numChannels) override;
    void reset() override;

private:
    ButterworthFilter lowPass;
    std::array<float, 2> lastInputs {};
    int phase = 0;              // of the next output: 0 takes two inputs, 1 takes one
};

}
