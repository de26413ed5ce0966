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
    Convolver();

    /** Any thread but the audio thread. */
    void load (const juce::AudioBuffer<float>& samples);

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
        std::unique_ptr<ConvolverResponse> response;
        std::array<ConvolverSection::History, ConvolverLayout::numSections> histories;     // where they must grow
    };

    Handover<Delivery> deliveries;
    std::unique_ptr<ConvolverResponse> current, previous;
    std::array<ConvolverSection, ConvolverLayout::numSections> sections;
    std::array<std::atomic<std::size_t>, ConvolverLayout::numSections> historySizes {};

    static constexpr int headSize = ConvolverLayout::headSize;
    static constexpr int headFadeLength = 1024;
    int headFadeRemaining = 0;
    std::array<std::array<float, 2 * headSize>, 2> recent {};   // the last input, then the present one
    ConvolverInput past;
    std::size_t numSilentSamples = 0;                           // at its end
};

} // namespace norx
