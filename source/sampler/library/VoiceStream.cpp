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

const float* VoiceStream::findChunk (juce::int64 chunk, bool offline) noexcept
{
    if (const auto* cached = zone.load (std::memory_order_relaxed)->getCachedChunk (chunk))
        return cached;

    auto& half = halves[(size_t) (chunk & 1)];
    const auto ticket = getTicket (chunk);
    if (half.wanted.load (std::memory_order_relaxed) != ticket)
        return nullptr;             // after the recording's end

    while (offline && half.held.load (std::memory_order_acquire) != ticket)
        if (! serve())
            std::this_thread::yield();

    return half.held.load (std::memory_order_acquire) == ticket ? half.frames : nullptr;
}

const float* VoiceStream::getFrames (juce::int64 playFrame, int count, float* scratch, bool offline) noexcept
{
    const auto chunkFrames = zone.load (std::memory_order_relaxed)->chunkFrames;
    const auto first = std::max ((juce::int64) 0, playFrame);
    const auto firstChunk = first / chunkFrames;
    request (firstChunk);

    const auto* chunk = findChunk (firstChunk, offline);
    const auto offset = (int) (first - firstChunk * chunkFrames);
    if (chunk != nullptr && playFrame >= 0 && offset + count <= chunkFrames)
        return chunk + offset;

    // Over the border of two chunks, or before the first frame, which then stands for what precedes it.
    auto* out = scratch;
    for (auto frame = playFrame; frame < 0; ++frame)
        *out++ = chunk != nullptr ? chunk[0] : 0.0f;

    const auto copy = [&] (const float* source, int start, int length)
    {
        if (source != nullptr)
            std::copy_n (source + start, length, out);
        else
            std::fill_n (out, length, 0.0f);
        out += length;
    };
    const auto remaining = count - (int) (out - scratch);
    const auto fromFirst = std::min (remaining, chunkFrames - offset);
    copy (chunk, offset, fromFirst);
    if (remaining > fromFirst)
        copy (findChunk (firstChunk + 1, offline), 0, remaining - fromFirst);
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
