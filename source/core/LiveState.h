#pragma once

#include <atomic>
#include <thread>

namespace norx
{

/** Whether an instrument is live, and which thread renders it: on that one a change acts at once, from any other it
    waits for the next block. Any thread. */
struct LiveState
{
    /** Held while the audio thread processes a block. */
    class AudioBlock
    {
    public:
        explicit AudioBlock (LiveState& s) noexcept : thread (s.audioThread) { thread = std::this_thread::get_id(); }
        ~AudioBlock() { thread = std::thread::id(); }
        AudioBlock (const AudioBlock&) = delete;

    private:
        std::atomic<std::thread::id>& thread;
    };

    bool isInAudioBlock() const noexcept { return audioThread.load() == std::this_thread::get_id(); }
    bool isLive() const noexcept { return prepared && ! applyingState; }

    std::atomic<bool> prepared { false };        // a host has prepared the instrument once
    std::atomic<bool> applyingState { false };   // a state document, chord bank or amp preset is being applied
    std::atomic<bool> openingSong { false };     // and that document is the host's
    std::atomic<bool> isBypassed { false };      // since the last block: nobody hears it

private:
    std::atomic<std::thread::id> audioThread {};
};

}
