#pragma once

#include "base/HostPace.h"
#include "sampler/library/SampleZone.h"

#include <array>
#include <cstdint>
#include <span>

namespace norx
{

/** The recording that one voice plays, as an endless line of frames: the first ones are in memory, the others come
    through buffers that a disk thread fills while the voice plays an earlier one. Two are enough for a host that
    computes as fast as the music goes; one that computes much in one go needs more.

    Chunk k of a recording holds its play frames k * chunkFrames and up. The audio thread writes down which chunk it
    wants in a buffer; whoever reads it writes down what the buffer holds. A buffer is written only while the two
    differ, and read only while they are the same: no lock is needed. */
class VoiceStream
{
public:
    static constexpr int mostBuffers = 18;

    /** Requests raise the given bit. Before anything else. */
    void initialise (std::atomic<std::uint64_t>& requestBits, std::uint64_t bit) noexcept;

    /** Memory for some more chunks, also while the voice plays. One thread at a time. */
    void addBuffers (float* memory, int count, int chunkFrames) noexcept;

    //==== audio thread
    void start (const SampleZone& newZone, juce::int64 playFrame) noexcept;
    void stop() noexcept;

    /** Frames of the recording, at most half a chunk, silent where the disk is late. Scratch must have room for
        them. They are waited for until the deadline, by HostPace's clock. */
    const float* getFrames (juce::int64 playFrame, int count, float* scratch, double deadline) noexcept;

    //==== disk threads
    /** Reads what the voice wants. False: another thread is at it, and will look again before it leaves. */
    bool serve();

private:
    using Ticket = std::uint64_t;           // number of the play, then of the chunk + 1; 0 = nothing

    struct Buffer
    {
        float* frames = nullptr;
        std::atomic<Ticket> wanted { 0 }, held { 0 };
    };

    Ticket getTicket (juce::int64 chunk) const noexcept { return playNumber << 32 | (std::uint32_t) (chunk + 1); }
    void request (juce::int64 chunk) noexcept;
    const float* findStreamed (juce::int64 chunk, double deadline) noexcept;
    void copy (juce::int64 chunk, int start, int count, float* destination, double deadline) noexcept;
    std::span<Buffer> getBuffers() noexcept;
    Buffer* findBuffer (Ticket wanted) noexcept;
    Buffer* findUnread() noexcept;

    std::array<Buffer, mostBuffers> buffers;
    std::atomic<int> numBuffers { 0 };
    std::atomic<const SampleZone*> zone { nullptr };
    std::atomic<bool> busy { false };
    std::uint64_t playNumber = 0;
    std::atomic<std::uint64_t>* requests = nullptr;
    std::uint64_t requestBit = 0;
};

}
