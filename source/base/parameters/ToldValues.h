#pragma once

#include <array>
#include <atomic>
#include <cmath>

namespace norx
{

/** What the host was told of one parameter lately, as positions 0..1. Many hosts hand such an edit back some blocks
    later, when the parameter may have moved on: this tells the echo from what the host wants itself. Any thread. */
class ToldValues
{
public:
    void add (float position, unsigned block) noexcept
    {
        // Before the first block the host only sees the instance being built and its song being opened: what comes back
        // from that is the last value. The others may be where its automation begins.
        if (block == 0)
            next = 0;
        entries[next++ % entries.size()] = Entry { position, block };
    }

    /** The host has answered with a value of its own: should it return to what it was told last, it means it. */
    void forgetLast() noexcept { entries[(next - 1) % entries.size()] = Entry(); }

    bool contains (float position, unsigned currentBlock) const noexcept
    {
        for (const auto& entry : entries)
            if (const auto [told, block] = entry.load(); isSame (told, position) && currentBlock - block < patience)
                return true;
        return false;
    }

    /** Whether an answer to any of them may still be on its way. */
    bool awaitsAnswer (unsigned currentBlock) const noexcept
    {
        const auto [told, block] = entries[(next - 1) % entries.size()].load();
        return told >= 0.0f && currentBlock - block < patience;
    }

    /** Hosts and logarithms round. */
    static bool isSame (float a, float b) noexcept { return std::abs (a - b) < 5.0e-7f; }

private:
    static constexpr unsigned patience = 16;             // blocks

    struct Entry
    {
        float position = -1.0f;
        unsigned block = 0;
    };
    static_assert (std::atomic<Entry>::is_always_lock_free);

    std::array<std::atomic<Entry>, 32> entries;
    std::atomic<unsigned> next { 0 };
};

}
