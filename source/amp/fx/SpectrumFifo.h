#pragma once

#include <juce_core/juce_core.h>

#include <vector>

namespace norx
{

/** Windows of sound on their way from the audio thread to the display: up to 31 wait, later ones are lost. */
class SpectrumFifo
{
public:
    /** While no audio runs. A window holds the last samples of every hop. */
    void setSize (int samplesInWindow, int samplesInHop);

    /** Audio thread. */
    void write (int numSamples, const float* samples);

    /** Display: the oldest window, or null; release() makes room for another one. */
    const float* read();
    void release() { fifo.finishedRead (1); }
    void clear();

private:
    static constexpr int capacity = 32;

    float* getFrame (int index) { return frames.data() + (std::ptrdiff_t) index * windowLength; }

    juce::AbstractFifo fifo { capacity };
    std::vector<float> frames;
    int windowLength = 0, hop = 1, position = 0;
};

}
