#pragma once

#include "sampler/rate/SRC.h"

#include <array>
#include <memory>
#include <vector>

namespace norx
{

/** The way from the engine's rate to the host's: none, one or two stages. Made on the message thread, used on the
    audio thread. */
class SRCChain
{
public:
    explicit SRCChain (int hostRate);

    double getEngineRate() const noexcept { return engineRate; }
    bool isNeeded() const noexcept { return ! stages.empty(); }

    /** Engine frames for the next `hostFrames` frames, at most maxHostFrames. */
    int inputFramesFor (int hostFrames) const;
    void process (const float* const* inputs, float* const* outputs, int hostFrames, int numChannels);
    void reset();                                // forgets the sound that it holds

    static constexpr int maxHostFrames = 1024;
    static constexpr int maxEngineFrames = maxHostFrames * 3 / 2 + 2;

private:
    double engineRate;
    std::vector<std::unique_ptr<SRC>> stages;                                    // engine side first
    std::array<std::array<float, maxEngineFrames>, 2> between {};
};

}
