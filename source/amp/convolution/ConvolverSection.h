#pragma once

#include "amp/convolution/ConvolverResponse.h"

namespace norx
{

/** The input of the last blocks. */
class ConvolverInput
{
public:
    void write (int numSamples, const float* const* input);
    void copyLast (int numSamples, StereoTransform::Frame* destination) const;
    int getPosition() const { return position; }
    void clear();

private:
    static constexpr int size = 2 * ConvolverLayout::sections[ConvolverLayout::numSections - 1].blockSize;

    std::vector<StereoTransform::Frame> frames = std::vector<StereoTransform::Frame> ((std::size_t) size);
    int position = 0;       // a multiple of every block size when it starts anew
};

/** One section of the convolver: blocks of one size. Audio thread. */
class ConvolverSection
{
public:
    using Blocks = ConvolverResponse::Blocks;
    using History = std::vector<StereoSpectrum>;

    ConvolverSection (const ConvolverLayout::Section& sectionLayout);

    /** The blocks to play from now on, faded in. */
    void setResponse (const Blocks* blocks) { wanted = blocks; }
    /** Whether nothing but the wanted response is in use. */
    bool isSettled() const { return playing == wanted && fadeRemaining == 0; }

    /** Adds the section's part of the next samples, which must not cross the end of a block. */
    void play (int numSamples, float* const* output);
    /** Afterwards: the input of these samples is there. */
    void work (int numSamples, const ConvolverInput& input);

    /** Exchanges the history for a longer one, and keeps what it holds. */
    void extendHistory (History& longer);
    std::size_t getHistorySize() const { return history.size(); }

    void reset();

private:
    void startBlock (const ConvolverInput& input);
    void doSteps (int end);
    void doStep (int step);
    void addBlock (const Blocks& blocks, std::size_t index);
    int countBlocks (const Blocks* blocks) const;

    static constexpr int fadeLength = 1024;

    const int blockSize;
    const bool isDeferred;          // works on a block while the next one is collected
    StereoTransform transform;
    StereoSpectrum sum;

    History history;                // spectra of the input, a ring with the newest at its head
    std::size_t newest = 0, numKnown = 0;

    const Blocks *wanted = nullptr, *playing = nullptr, *fadingOut = nullptr;
    int fadeRemaining = 0;
    int position = 0, stepsDone = 0, numSteps = 0;
    std::vector<StereoTransform::Frame> output, nextOutput;
};

}
