#include "sampler/library/VoiceStream.h"

#include <algorithm>
#include <thread>

namespace norx
{

void VoiceStream::initialise (float* firstHalf, float* secondHalf, std::atomic<std::uint64_t>& requestBits,
                              std::uint64_t bit) noexcept
{
    halves[0].frames = firstHalf;
    halves[1].frames = secondHalf;
    requests = &requestBits;
    requestBit = bit;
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
    halves[0].wanted = 0;
    halves[1].wanted = 0;
}

void VoiceStream::request (juce::int64 chunk) noexcept
{
    const auto& current = *zone.load();
    bool isNew = false;
    for (const auto k : { chunk, chunk + 1 })
    {
        auto& half = halves[(size_t) (k & 1)];
        const auto isPlayed = current.isLooped() || k * current.chunkFrames < current.stream.getNumFrames();
        if (half.wanted.load (std::memory_order_relaxed) != getTicket (k) && isPlayed
            && current.getCachedChunk (k) == nullptr)
        {
            half.wanted = getTicket (k);
            isNew = true;
        }
    }
    if (isNew)
        requests->fetch_or (requestBit);
}

const float* VoiceStream::findStreamed (juce::int64 chunk, bool offline) noexcept
{
    auto& half = halves[(size_t) (chunk & 1)];
    const auto ticket = getTicket (chunk);
    if (half.wanted.load (std::memory_order_relaxed) != ticket)
        return nullptr;             // after the recording's end

    while (offline && half.held.load (std::memory_order_acquire) != ticket)
        if (! serve())
            std::this_thread::yield();

    return half.held.load (std::memory_order_acquire) == ticket ? half.frames : nullptr;
}

void VoiceStream::copy (juce::int64 chunk, int start, int count, float* destination, bool offline) noexcept
{
    if (const auto* cached = zone.load (std::memory_order_relaxed)->getCachedChunk (chunk))
        cached->copy (start, count, destination);
    else if (const auto* streamed = findStreamed (chunk, offline))
        std::copy_n (streamed + start, count, destination);
    else
        std::fill_n (destination, count, 0.0f);
}

const float* VoiceStream::getFrames (juce::int64 playFrame, int count, float* scratch, bool offline) noexcept
{
    const auto& current = *zone.load (std::memory_order_relaxed);
    const auto chunkFrames = current.chunkFrames;
    const auto first = std::max ((juce::int64) 0, playFrame);
    const auto firstChunk = first / chunkFrames;
    request (firstChunk);

    const auto offset = (int) (first - firstChunk * chunkFrames);
    if (playFrame >= 0 && offset + count <= chunkFrames && current.getCachedChunk (firstChunk) == nullptr)
        if (const auto* streamed = findStreamed (firstChunk, offline))
            return streamed + offset;

    // From memory, over the border of two chunks, or before the first frame, which then stands for what precedes it.
    auto* out = scratch;
    for (auto frame = playFrame; frame < 0; ++frame)
        copy (0, 0, 1, out++, offline);

    const auto remaining = count - (int) (out - scratch);
    const auto fromFirst = std::min (remaining, chunkFrames - offset);
    copy (firstChunk, offset, fromFirst, out, offline);
    if (remaining > fromFirst)
        copy (firstChunk + 1, 0, remaining - fromFirst, out + fromFirst, offline);
    return scratch;
}

//==============================================================================
VoiceStream::Half* VoiceStream::findUnread() noexcept
{
    Half* next = nullptr;
    for (auto& half : halves)
    {
        const auto wanted = half.wanted.load();
        if (wanted != 0 && wanted != half.held.load() && (next == nullptr || wanted < next->wanted.load()))
            next = &half;
    }
    return next;
}

bool VoiceStream::serve()
{
    while (findUnread() != nullptr)
    {
        if (busy.exchange (true))
            return false;

        if (auto* half = findUnread())
        {
            const auto ticket = half->wanted.load();
            const auto* recording = zone.load();
            if (ticket != 0 && ticket == half->wanted.load())    // the recording belongs to this request
            {
                recording->readChunk ((juce::int64) (ticket & 0xffffffff) - 1, half->frames);
                half->held = ticket;
            }
        }
        busy = false;
    }
    return true;
}

}
