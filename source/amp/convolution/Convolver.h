#pragma once

#include "amp/convolution/ConvolverSection.h"
#include "base/Handover.h"

namespace norx
{

/** Convolves a stereo signal with responses of any length, without latency and at an even cost. The work of the long
    blocks is spread over the time until their result is due.

    A new response takes over the sound that is under way: a reverb that is changed while it rings goes on ringing. */
class Convolver
{
public:
    /** Where responses change while it plays, a longer one finds what rings in it: the past is kept as far back, in
        samples, from the start on. */
    explicit Convolver (int longestUsualResponse = 0) : usualLength (longestUsualResponse) {}

    /** Any thread but the audio thread, one at a time. Several convolvers may share a response. */
    void load (std::shared_ptr<const ConvolverResponse>);

    //==== audio thread
    /** The output may be the input. */
    void process (int numSamples, const float* const* input, float* const* output);
    /** Forgets the sound that is under way; what was loaded last is in force. */
    void reset();
    /** Whether nothing fades, and nothing is left that this response or another one could bring out. */
    bool isAtRest() const;

private:
    bool isSettled() const;
    void takeUpResponse();
    void playHead (int numSamples, const float* const* input, float* const* output);

    struct Delivery
    {
        std::shared_ptr<const ConvolverResponse> response;
        std::array<ConvolverSection::History, ConvolverLayout::numSections> histories; // where they must grow
    };

    const int usualLength;
    Handover<Delivery> deliveries;
    std::shared_ptr<const ConvolverResponse> current, previous;
    std::array<std::atomic<std::size_t>, ConvolverLayout::numSections> historySizes {};

    struct Memory // built with the first response: many convolvers never get one
    {
        std::array<ConvolverSection, ConvolverLayout::numSections> sections { ConvolverLayout::sections[0],
                                                                              ConvolverLayout::sections[1],
                                                                              ConvolverLayout::sections[2] };
        ConvolverInput past;
    };
    std::unique_ptr<Memory> memory;

    static constexpr int headSize = ConvolverLayout::headSize;
    static constexpr int headFadeLength = 1024;
    int headFadeRemaining = 0;
    std::array<std::array<float, 2 * headSize>, 2> recent {}; // the last input, then the present one
    std::size_t numSilentSamples = 0; // at its end
};

}
