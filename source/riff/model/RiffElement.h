#pragma once

#include "base/engine/Neck.h"
#include "riff/model/TickRange.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

namespace norx
{

class ChordBlock;
class QvRiffNote;
class QvRiffStrumBlock;
class RiffContext;
struct ControlPoint;

using NotePtr = std::shared_ptr<QvRiffNote>;
using NoteList = std::vector<NotePtr>;
using StrumBlockPtr = std::shared_ptr<QvRiffStrumBlock>;
using StrumBlockList = std::vector<StrumBlockPtr>;
using ChordBlockPtr = std::shared_ptr<ChordBlock>;
using ChordBlockList = std::vector<ChordBlockPtr>;
using ControlPointPtr = std::shared_ptr<ControlPoint>;
using ControlPointList = std::vector<ControlPointPtr>;

inline constexpr int numRiffStrings = numStrings;        // 0 is the lowest
inline constexpr int lowestRiffNote = lowestNote, highestRiffNote = highestNote;

/** The note lanes: one a pitch, the legato marks, the noises, then one a string. */
struct RiffLane
{
    static constexpr int numPitches = highestRiffNote - lowestRiffNote + 1;
    static constexpr int legato = 49, fx = 50, firstString = 51, count = 57;

    static constexpr int ofString (int string) { return firstString + string; }
};

struct RiffArticulation
{
    enum { sustain, pop, naturalHarmonic, palmMute, slideIn, slideGuitar, pinchHarmonic };
};

inline constexpr int popVelocity = 127;

/** A plain note pops at the highest velocity, and only there. Other articulations stay. */
constexpr int articulationFor (int velocity, int articulation)
{
    if (articulation > RiffArticulation::pop)
        return articulation;
    return velocity == popVelocity ? RiffArticulation::pop : RiffArticulation::sustain;
}

struct RiffLegato
{
    enum { none, slide, hammerOnPullOff };
};

enum class RiffElementKind { plainNote, fxNote, legatoNote, toneNote, strumBlock };

/** What an edit changes. The first two and beginOrEnd have no single field behind them. */
// clang-format off
enum class RiffPropertyId
{
    muted, pitch, begin, end, velocity, beginOrEnd, fxArticulation, legatoType, fret, offVelocity, legato, articulation,
    strumBegin, strumEnd, strumReleaseType, strumTime, strumType, strumVelocity, strumVelocityVariance,
    strumArticulation, strumLegato, strumMuted, strumLowerString, strumUpperString
};
// clang-format on

/** Orders the elements of a list that share a tick. An element is given its rank when it first enters a list and keeps
    it for life, so whatever is undone finds its old place among its equals. 0: none yet. */
using TieRank = std::int64_t;

inline TieRank takeRankAfterAll()
{
    static std::atomic<TieRank> latest { 0 };
    return ++latest;
}

/** Newcomers go before all that is there, and keep the order that they have among themselves. */
template <typename Pointers>
void rankBeforeAll (const Pointers& elements)
{
    for (auto element = std::rbegin (elements); element != std::rend (elements); ++element)
        if (*element != nullptr && (*element)->rank == 0)
            (*element)->rank = -takeRankAfterAll();
}

/** What notes and strum blocks share: what the editor selects and the velocity lane shows. */
struct QvRiffElementBase
{
    int begin = 0;
    int end = 0;
    int velocity = 60;
    bool selected = false;           // the editor's own: no other thread reads it
    bool muted = false;
    RiffElementKind kind = RiffElementKind::plainNote;
    TieRank rank = 0;

    TickRange getSpan() const { return makeTickRange (begin, end); }
    bool overlaps (TickRange range) const { return begin < range.last && range.first < end; }
    bool overlaps (const QvRiffElementBase& other) const { return overlaps (TickRange { other.begin, other.end }); }
};

/** In a list of pointers that is sorted by begin: the first element that begins at or after a tick. */
template <typename Pointers>
auto firstBeginningFrom (Pointers& list, int tick)
{
    return std::partition_point (list.begin(), list.end(), [tick] (const auto& e) { return e->begin < tick; });
}

template <typename Pointers>
auto firstBeginningAfter (Pointers& list, int tick)
{
    return std::partition_point (list.begin(), list.end(), [tick] (const auto& e) { return e->begin <= tick; });
}

}
