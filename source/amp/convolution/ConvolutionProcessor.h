#pragma once

#include "amp/convolution/ConvolutionResponse.h"
#include "amp/nodes/AmpProcessor.h"

#include <optional>

namespace norx
{

/** Convolves both sides of a signal with one of several short responses, without latency; small blocks cost no more
    than large ones. Audio thread. */
class ConvolutionProcessor final : public AmpProcessor
{
public:
    /** While no audio runs: the responses to choose from. They stay their owner's. */
    void setResponses (std::span<const ConvolutionResponse> choice);
    bool hasResponses() const { return ! responses.empty(); }

    /** Crossfades to another response, as if that had played all the time. Before the first block it holds at once. */
    void select (int index) { selected = (std::size_t) index; }

    /** Two channels. */
    void process (const Block&) override;
    void reset() override;

private:
    static constexpr int blockSize = ConvolutionResponse::blockSize;

    /** One response at work. */
    struct Player
    {
        const ConvolutionResponse* response = nullptr;
        std::array<std::array<float, blockSize>, 2> tail {}; // what earlier blocks add to the present one
    };

    void beginBlock();
    void finishBlock();
    void computeTail (Player& player);
    void play (const Player& player, int numSamples, float* const* output) const;

    std::span<const ConvolutionResponse> responses;
    std::size_t selected = 0;
    bool hasSounded = false;

    Player playing, previous; // the previous one fades out
    int fadeBlock = 0;

    std::array<std::array<float, 2 * blockSize>, 2> input {}; // the last block and the present one
    int position = 0; // in the present block
    std::vector<StereoSpectrum> past; // of the input, a ring
    std::size_t newest = 0;

    std::optional<StereoTransform> transform; // with the first responses: planning one takes a while
    StereoSpectrum sum { blockSize };
};

}
