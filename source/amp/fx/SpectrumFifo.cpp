/*
 * Cuts blocks of varying length into hops and passes the end of a hop on as one window. position
 * carries an unfinished hop over to the next write(), and the slot is published when the hop is
 * full. clear() empties by reading, so it belongs to the reader's side.
 */
#include "amp/fx/SpectrumFifo.h"

#include <algorithm>

namespace norx
{

void SpectrumFifo::setSize (int samplesInWindow, int samplesInHop)
{
    windowLength = samplesInWindow;
    hop = samplesInHop;
    position = 0;
    fifo.reset();
    frames.assign ((std::size_t) capacity * (std::size_t) windowLength, 0.0f);
}

void SpectrumFifo::write (int numSamples, const float* samples)
{
    while (numSamples > 0)
    {
        // The slot stays the same until it is finished.
        int slot, count, unusedStart, unusedCount;
        fifo.prepareToWrite (1, slot, count, unusedStart, unusedCount);

        const auto length = std::min (numSamples, hop - position);
        // Negative until the window begins: with a hop of 1000 and a window of 600, position 0
        // gives -400, so 400 samples are skipped.
        const auto inWindow = position - (hop - windowLength);
        const auto skipped = std::clamp (-inWindow, 0, length);
        if (count > 0)
            std::copy (samples + skipped, samples + length, getFrame (slot) + inWindow + skipped);

        samples += length;
        numSamples -= length;
        position += length;
        if (position == hop)
        {
            position = 0;
            fifo.finishedWrite (count);
        }
    }
}

const float* SpectrumFifo::read()
{
    int slot, count, unusedStart, unusedCount;
    fifo.prepareToRead (1, slot, count, unusedStart, unusedCount);
    return count > 0 ? getFrame (slot) : nullptr;
}

void SpectrumFifo::clear()
{
    while (read() != nullptr)
        release();
}

}
