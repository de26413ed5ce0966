#pragma once

#include <algorithm>

namespace norx
{

inline constexpr int ticksPerQuarterNote = 480, ticksPerWholeNote = 1920;

/** Later than any riff can play, and early enough to leave room for sums. */
inline constexpr int lastRiffTick = 1 << 30;

/** The ticks from first up to, but without, last. */
struct TickRange
{
    int first = -1;
    int last = -1;

    /** No range at all, which a range of no length at some tick is not. */
    static constexpr TickRange empty() { return {}; }
    constexpr bool isEmpty() const { return first == last && first < 0; }

    constexpr int getLength() const { return last - first; }
    constexpr bool contains (int tick) const { return first <= tick && tick < last; }
    constexpr bool overlaps (TickRange other) const { return first < other.last && other.first < last; }

    constexpr TickRange united (TickRange other) const
    {
        if (other.isEmpty())
            return *this;

        const int otherLast = std::max (other.first, other.last);
        return isEmpty() ? TickRange { other.first, otherLast }
                         : TickRange { std::min (first, other.first), std::max (last, otherLast) };
    }

    constexpr void unite (TickRange other) { *this = united (other); }

    /** So much of a move as doesn't take it out of a riff. Where it reaches out already, it isn't thrown back. */
    constexpr int limitMove (int delta, int riffLength) const
    {
        return isEmpty() ? delta : std::clamp (delta, std::min (0, -first), std::max (0, riffLength - last));
    }

    bool operator== (const TickRange&) const = default;
};

constexpr TickRange makeTickRange (int first, int last) { return { first, std::max (first, last) }; }

}
