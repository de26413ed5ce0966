#include "dsp/CircularBuffer.h"

#include <algorithm>

namespace norx
{

CircularBuffer::CircularBuffer (float delaySeconds, float rate)
    : sampleRate (rate), delayTime (delaySeconds), delaySamples ((int) (delaySeconds * rate))
{
}

int CircularBuffer::setDelayTime (float seconds)
{
    delayTime = seconds;
    delayChanged = true;
    return setSampleRate (sampleRate);
}

int CircularBuffer::setSampleRate (float rate)
{
    sampleRate = rate;
    delaySamples = std::max (1, (int) (rate * delayTime));
    resizePending = true;
    return delaySamples;
}

void CircularBuffer::prepare()
{
    if (resizePending)
        applyPendingResize();

    delayChanged = false;
}

int CircularBuffer::exchange (int count, float* samples, std::vector<float>& storage, int start) const
{
    // While a longer delay waits for its storage, the line goes on with what it has.
    const auto length = std::min (delaySamples, (int) storage.size());
    if (length <= 0)
        return 0;

    if (start >= length)
        start = 0;

    while (count > 0)
    {
        const auto run = std::min (count, length - start);
        std::swap_ranges (samples, samples + run, storage.begin() + start);
        samples += run;
        count -= run;
        start += run;
        if (start == length)
            start = 0;
    }

    return start;
}

void CircularBuffer::growTo (std::vector<float>& storage) const
{
    if ((int) storage.size() < delaySamples)
        storage.resize ((std::size_t) delaySamples);
}

//==============================================================================
CircularBufferMono::CircularBufferMono (float delaySeconds, float rate) : CircularBuffer (delaySeconds, rate)
{
    growTo (buffer);
}

void CircularBufferMono::process (int count, float* samples)
{
    if (! delayChanged)
        position = exchange (count, samples, buffer, position);
}

void CircularBufferMono::reserve (int samples) { buffer.reserve ((std::size_t) samples); }

void CircularBufferMono::clear()
{
    std::fill (buffer.begin(), buffer.end(), 0.0f);
    position = 0;
}

void CircularBufferMono::applyPendingResize()
{
    growTo (buffer);
    clear();
    resizePending = false;
}

//==============================================================================
CircularBufferStereo::CircularBufferStereo (float delaySeconds, float rate) : CircularBuffer (delaySeconds, rate)
{
    growTo (bufferLeft);
    growTo (bufferRight);
}

void CircularBufferStereo::process (int count, float* const* channels)
{
    const auto start = position;
    position = exchange (count, channels[0], bufferLeft, start);
    if (channels[1] != channels[0])
        exchange (count, channels[1], bufferRight, start);
}

void CircularBufferStereo::clear()
{
    std::fill (bufferLeft.begin(), bufferLeft.end(), 0.0f);
    std::fill (bufferRight.begin(), bufferRight.end(), 0.0f);
    position = 0;
}

void CircularBufferStereo::applyPendingResize()
{
    growTo (bufferLeft);
    growTo (bufferRight);
    clear();
    resizePending = false;
}

}
