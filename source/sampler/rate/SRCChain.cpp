#include "sampler/rate/SRCChain.h"

#include "sampler/rate/PolyphaseDecimator.h"
#include "sampler/rate/TwoXInterpolator.h"

namespace norx
{

namespace
{
struct Plan
{
    int hostRate, engineRate, numDoublings;
    bool hasTwoToThree;
};

// clang-format off
constexpr Plan plans[] =
{
    {  32000, 48000, 0, true },
    {  64000, 48000, 1, true },
    {  88200, 44100, 1, false },
    {  96000, 48000, 1, false },
    { 176400, 44100, 2, false },
    { 192000, 48000, 2, false }
};
// clang-format on
}

SRCChain::SRCChain (int hostRate) : engineRate (hostRate)      // at any other rate the voices play directly
{
    for (const auto& plan : plans)
    {
        if (plan.hostRate != hostRate)
            continue;

        engineRate = plan.engineRate;
        for (int i = 0; i < plan.numDoublings; ++i)
            stages.push_back (std::make_unique<TwoXInterpolator>());
        if (plan.hasTwoToThree)
            stages.push_back (std::make_unique<PolyphaseDecimator> (engineRate * (1 << plan.numDoublings)));
    }
}

int SRCChain::inputFramesFor (int hostFrames) const
{
    for (auto stage = stages.rbegin(); stage != stages.rend(); ++stage)
        hostFrames = (*stage)->inputFramesFor (hostFrames);
    return hostFrames;
}

void SRCChain::reset()
{
    for (auto& stage : stages)
        stage->reset();
}

void SRCChain::process (const float* const* inputs, float* const* outputs, int hostFrames, int numChannels)
{
    const auto last = stages.back().get();
    if (stages.size() == 1)
    {
        last->process (inputs, last->inputFramesFor (hostFrames), outputs, hostFrames, numChannels);
        return;
    }

    const auto framesBetween = last->inputFramesFor (hostFrames);
    float* const buffers[] { between[0].data(), between[1].data() };
    stages[0]->process (inputs, stages[0]->inputFramesFor (framesBetween), buffers, framesBetween, numChannels);
    last->process (buffers, framesBetween, outputs, hostFrames, numChannels);
}

}
