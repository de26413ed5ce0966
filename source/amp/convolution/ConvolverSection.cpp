#include "amp/convolution/ConvolverSection.h"

#include <algorithm>

namespace norx
{

void ConvolverInput::write (int numSamples, const float* const* input)
{
    for (int i = 0; i < numSamples; ++i)
    {
        frames[(std::size_t) position] = { input[0][i], input[1][i] };
        position = (position + 1) % size;
    }
}

void ConvolverInput::copyLast (int numSamples, StereoTransform::Frame* destination) const
{
    const auto start = frames.begin() + (position - numSamples + size) % size;
    const auto beforeEnd = std::min<std::ptrdiff_t> (numSamples, frames.end() - start);
    destination = std::copy (start, start + beforeEnd, destination);
    std::copy_n (frames.begin(), numSamples - beforeEnd, destination);
}

void ConvolverInput::clear()
{
    std::fill (frames.begin(), frames.end(), StereoTransform::Frame {});
    position = 0;
}

//==============================================================================
ConvolverSection::ConvolverSection (const ConvolverLayout::Section& layout)
    : blockSize (layout.blockSize), isDeferred (layout.start > layout.blockSize), transform (blockSize),
      sum (blockSize), output ((std::size_t) blockSize), nextOutput (output.size())
{
}

void ConvolverSection::reset()
{
    numKnown = 0;
    position = stepsDone = numSteps = 0;
    playing = wanted;
    fadeRemaining = 0;
    std::fill (output.begin(), output.end(), StereoTransform::Frame {});
    std::fill (nextOutput.begin(), nextOutput.end(), StereoTransform::Frame {});
}

void ConvolverSection::extendHistory (History& longer)
{
    if (longer.size() <= history.size())
        return;

    for (std::size_t age = 0; age < history.size(); ++age)
        std::swap (longer[age], history[(newest + age) % history.size()]);
    std::swap (history, longer);
    newest = 0;
}

void ConvolverSection::play (int numSamples, float* const* channels)
{
    const auto* frames = output.data() + position;
    for (int i = 0; i < numSamples; ++i)
    {
        channels[0][i] += frames[i].real();
        channels[1][i] += frames[i].imag();
    }
}

void ConvolverSection::work (int numSamples, const ConvolverInput& input)
{
    position += numSamples;
    if (position < blockSize)
        return doSteps ((numSteps * position + blockSize - 1) / blockSize);

    doSteps (numSteps);
    position = 0;
    if (isDeferred)
        std::swap (output, nextOutput);

    startBlock (input);
    if (! isDeferred)
    {
        doSteps (numSteps);
        std::swap (output, nextOutput);
    }
}

/** The steps of a block: the input's transform, one product for each block of the response, and the way back; for a
    response that fades out the last two once more. */
void ConvolverSection::startBlock (const ConvolverInput& input)
{
    input.copyLast (2 * blockSize, transform.getWindow());

    if (playing != wanted)
    {
        fadingOut = playing;
        playing = wanted;
        fadeRemaining = std::max (blockSize, fadeLength);
    }
    stepsDone = 0;
    numSteps = countBlocks (playing) + 2;
    if (fadeRemaining > 0)
        numSteps += countBlocks (fadingOut) + 1;
}

int ConvolverSection::countBlocks (const Blocks* blocks) const { return blocks != nullptr ? (int) blocks->size() : 0; }

void ConvolverSection::doSteps (int end)
{
    for (; stepsDone < end; ++stepsDone)
        doStep (stepsDone);
}

void ConvolverSection::doStep (int step)
{
    if (step == 0)
    {
        newest = (newest + history.size() - 1) % history.size();
        transform.forward (history[newest]);
        numKnown = std::min (numKnown + 1, history.size());
        sum.clear();
        return;
    }

    --step;
    if (const auto count = countBlocks (playing); step < count)
        return addBlock (*playing, (std::size_t) step);
    else
        step -= count;

    // Only the second half of a window is free of what wraps round.
    if (step == 0)
    {
        std::copy_n (transform.inverse (sum) + blockSize, blockSize, nextOutput.begin());
        sum.clear();
        return;
    }

    --step;
    if (step < countBlocks (fadingOut))
        return addBlock (*fadingOut, (std::size_t) step);

    const auto* old = transform.inverse (sum) + blockSize;
    const auto total = (float) std::max (blockSize, fadeLength);
    for (auto& frame : nextOutput)
        frame += (*old++ - frame) * ((float) (--fadeRemaining) / total);
}

void ConvolverSection::addBlock (const Blocks& blocks, std::size_t index)
{
    if (index < numKnown && ! blocks[index].isEmpty())
        sum.addProduct (history[(newest + index) % history.size()], blocks[index]);
}

}
