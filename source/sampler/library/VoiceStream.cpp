#include "sampler/library/VoiceStream.h"

#include <algorithm>
#include <thread>

namespace norx
{

void VoiceStream::initialise (std::atomic<std::uint64_t>& requestBits, std::uint64_t bit) noexcept
{
    requests = &requestBits;
    requestBit = bit;
}

void VoiceStream::addBuffers (float* memory, int count, int chunkFrames) noexcept
{
    const auto first = numBuffers.load();
    for (int i = 0; i < count; ++i)
        buffers[(size_t) (first + i)].frames = memory + (size_t) i * (size_t) chunkFrames;
    numBuffers.store (first + count, std::memory_order_release);
}

std::span<VoiceStream::Buffer> VoiceStream::getBuffers() noexcept
{
    return { buffers.data(), (size_t) numBuffers.load (std::memory_order_acquire) };
}

VoiceStream::Buffer* VoiceStream::findBuffer (Ticket wanted) noexcept
{
    for (auto& buffer : getBuffers())
        if (buffer.wanted.load (std::memory_order_relaxed) == wanted)
            return &buffer;
    return nullptr;
}

void VoiceStream::start (const SampleZone& newZone, juce::int64 playFrame) noexcept
{
    stop();     // a disk thread must not take the new recording for the old request
    zone = &newZone;
    ++playNumber;
    request (playFrame / newZone.chunkFrames);
}

void VoiceStream::stop() noexcept
{
    for (auto& buffer : getBuffers())
        buffer.wanted = 0;
}

/** Asks for the chunk that plays and for as many of the next as there are buffers. */
void VoiceStream::request (juce::int64 chunk) noexcept
{
    const auto& current = *zone.load();
    const auto end = chunk + (juce::int64) getBuffers().size();
    bool isNew = false;
    for (auto k = chunk; k < end; ++k)
    {
        const auto isPlayed = current.isLooped() || k * current.chunkFrames < current.stream.getNumFrames();
        if (! isPlayed)
            break;
        if (current.getCachedChunk (k) != nullptr || findBuffer (getTicket (k)) != nullptr)
            continue;

        // The first buffer that holds nothing of what is to come: while two are enough, only two cost memory.
        for (auto& buffer : getBuffers())
            if (const auto wanted = buffer.wanted.load (std::memory_order_relaxed);
                wanted < getTicket (chunk) || wanted >= getTicket (end))
            {
                buffer.wanted = getTicket (k);
                isNew = true;
                break;
            }
    }
    if (isNew)
        requests->fetch_or (requestBit);
}

const float* VoiceStream::findStreamed (juce::int64 chunk, double deadline) noexcept
{
    const auto ticket = getTicket (chunk);
    auto* buffer = findBuffer (ticket);
    if (buffer == nullptr)
        return nullptr;             // after the recording's end

    const auto isHeld = [&] { return buffer->held.load (std::memory_order_acquire) == ticket; };
    if (! isHeld() && deadline == HostPace::forever)
    {
        const HostPace::Pause pause;
        while (! isHeld())
            if (! serve())
                std::this_thread::yield();
    }
    // A read of one's own could take any time.
    while (! isHeld() && HostPace::now() < deadline)
        std::this_thread::sleep_for (std::chrono::microseconds (200));

    return isHeld() ? buffer->frames : nullptr;
}

void VoiceStream::copy (juce::int64 chunk, int start, int count, float* destination, double deadline) noexcept
{
    if (const auto* cached = zone.load (std::memory_order_relaxed)->getCachedChunk (chunk))
        cached->copy (start, count, destination);
    else if (const auto* streamed = findStreamed (chunk, deadline))
        std::copy_n (streamed + start, count, destination);
    else
        std::fill_n (destination, count, 0.0f);
}

const float* VoiceStream::getFrames (juce::int64 playFrame, int count, float* scratch, double deadline) noexcept
{
    const auto& current = *zone.load (std::memory_order_relaxed);
    const auto chunkFrames = current.chunkFrames;
    const auto first = std::max ((juce::int64) 0, playFrame);
    const auto firstChunk = first / chunkFrames;
    request (firstChunk);

    const auto offset = (int) (first - firstChunk * chunkFrames);
    if (playFrame >= 0 && offset + count <= chunkFrames && current.getCachedChunk (firstChunk) == nullptr)
        if (const auto* streamed = findStreamed (firstChunk, deadline))
            return streamed + offset;

    // From memory, over the border of two chunks, or before the first frame, which then stands for what precedes it.
    auto* out = scratch;
    for (auto frame = playFrame; frame < 0; ++frame)
        copy (0, 0, 1, out++, deadline);

    const auto remaining = count - (int) (out - scratch);
    const auto fromFirst = std::min (remaining, chunkFrames - offset);
    copy (firstChunk, offset, fromFirst, out, deadline);
    if (remaining > fromFirst)
        copy (firstChunk + 1, 0, remaining - fromFirst, out + fromFirst, deadline);
    return scratch;
}

//==============================================================================
VoiceStream::Buffer* VoiceStream::findUnread() noexcept
{
    Buffer* next = nullptr;
    for (auto& buffer : getBuffers())
    {
        const auto wanted = buffer.wanted.load();
        if (wanted != 0 && wanted != buffer.held.load() && (next == nullptr || wanted < next->wanted.load()))
            next = &buffer;
    }
    return next;
}

bool VoiceStream::serve()
{
    while (findUnread() != nullptr)
    {
        if (busy.exchange (true))
            return false;

        if (auto* buffer = findUnread())
        {
            const auto ticket = buffer->wanted.load();
            const auto* recording = zone.load();
            if (ticket != 0 && ticket == buffer->wanted.load()) // the recording belongs to this request
            {
                recording->readChunk ((juce::int64) (ticket & 0xffffffff) - 1, buffer->frames);
                buffer->held = ticket;
            }
        }
        busy = false;
    }
    return true;
}

}
