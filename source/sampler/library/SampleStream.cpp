#include "sampler/library/SampleStream.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace norx
{

namespace
{
constexpr int framesPerPiece = 4096;

// Eight at a time with a fixed count: the form that the compiler turns into vector code.
constexpr int group = 8;

void convert16 (const char* bytes, int count, float* destination)
{
    int i = 0;
    for (; i + group <= count; i += group)
    {
        std::int16_t values[group];
        std::memcpy (values, bytes + 2 * i, sizeof (values));
        for (int k = 0; k < group; ++k)
            destination[i + k] = (float) values[k] * (1.0f / 32768.0f);
    }
    for (; i < count; ++i)
        destination[i] = (float) (std::int16_t) juce::ByteOrder::littleEndianShort (bytes + 2 * i) * (1.0f / 32768.0f);
}

void convert24 (const char* bytes, int count, float* destination)
{
    for (int i = 0; i < count; ++i)
        destination[i] = (float) juce::ByteOrder::littleEndian24Bit (bytes + 3 * i) * (1.0f / 8388608.0f);
}
}

bool SampleStream::openHeader (std::shared_ptr<const SampleFileHandle> container, juce::int64 headerOffset)
{
    std::array<char, headerSize> header {};
    if (container == nullptr || headerOffset < 0 || headerOffset > container->getSize() - headerSize
        || container->read (headerOffset, header.data(), headerSize) != headerSize)
        return false;

    const auto channels = header[18], width = header[19];
    const auto count = (juce::int64) juce::ByteOrder::littleEndianInt64 (header.data() + 20);
    const auto available = container->getSize() - headerOffset - headerSize;

    // One channel, as everything behind plays. A recording that ends after its file was cut short.
    if (std::memcmp (header.data(), "qvwvPleaseDontHack", 18) != 0 || std::memcmp (header.data() + 28, "boom", 4) != 0
        || channels != 1 || (width != 2 && width != 3) || count <= 0 || count > available / width)
        return false;

    file = std::move (container);
    dataOffset = headerOffset + headerSize;
    frames = count;
    bytesPerFrame = width;
    return true;
}

void SampleStream::setLoop (SampleLoop newLoop) noexcept
{
    newLoop.end = std::min (newLoop.end, frames);
    loop = newLoop.start >= 0 && newLoop.isActive() ? newLoop : SampleLoop {};
}

void SampleStream::read (juce::int64 playFrame, int count, float* destination) const
{
    for (int done = 0; done < count;)
    {
        auto frame = playFrame + done;
        if (loop.isActive() && frame >= loop.end)
        {
            // From its start on the loop repeats itself: what was read a pass ago needn't be read again.
            if (done >= loop.length())
            {
                for (; done < count; ++done)
                    destination[done] = destination[done - loop.length()];
                return;
            }
            frame = loop.start + (frame - loop.end) % loop.length();
        }

        const auto end = loop.isActive() ? loop.end : frames;
        const auto length = (int) juce::jlimit ((juce::int64) 0, (juce::int64) (count - done), end - frame);
        if (length == 0)
        {
            std::fill (destination + done, destination + count, 0.0f);
            return;
        }
        readWithFade (frame, length, destination + done);
        done += length;
    }
}

void SampleStream::readWithFade (juce::int64 frame, int count, float* destination) const
{
    readFrames (frame, count, destination);
    if (! loop.isActive())
        return;

    const auto fade = loop.fadeFrames();
    const auto first = std::max (frame, loop.end - fade);
    const auto length = (int) (frame + count - first);
    if (length <= 0 || fade == 0)
        return;

    std::array<float, SampleLoop::longestFade> lead;
    readFrames (first - loop.length(), length, lead.data());
    for (int i = 0; i < length; ++i)
    {
        const auto k = (float) (first + i - (loop.end - fade));
        auto& sample = destination[first - frame + i];
        sample = sample * ((float) fade - k) / (float) fade + lead[(size_t) i] * k / (float) fade;
    }
}

void SampleStream::readFrames (juce::int64 frame, int count, float* destination) const
{
    std::array<char, framesPerPiece * 3> bytes;
    while (count > 0)
    {
        const auto wanted = std::min (count, framesPerPiece);
        const auto numBytes = file->read (dataOffset + frame * bytesPerFrame, bytes.data(), wanted * bytesPerFrame);
        const auto numRead = numBytes / bytesPerFrame;

        if (bytesPerFrame == 2)
            convert16 (bytes.data(), numRead, destination);
        else
            convert24 (bytes.data(), numRead, destination);

        if (numRead < wanted)
        {
            std::fill (destination + numRead, destination + count, 0.0f);
            return;
        }
        frame += numRead;
        destination += numRead;
        count -= numRead;
    }
}

}
