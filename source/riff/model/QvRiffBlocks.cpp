// QvRiff: its strum blocks and chord blocks.

#include "riff/model/QvRiff.h"

#include <unordered_set>

namespace norx
{

static constexpr auto comesBefore = [] (const auto& a, const auto& b) {
    return std::tie (a->begin, a->rank) < std::tie (b->begin, b->rank);
};

// Expects the list to be in order already. The newcomers are sorted at its end and merged in: with
// 0, 480, 960 in the list and 720, 240 coming, the merge starts at 480, the first that comes after
// 240, and leaves 0 alone. The blocks mustn't be a view of the list itself, which grows here.
template <typename Pointer>
static void insertSortedByBegin (std::vector<Pointer>& list, std::span<const Pointer> blocks)
{
    // Without newcomers there would be no first one to look up below.
    if (blocks.empty())
        return;

    // Before the sort, since comesBefore reads the ranks.
    rankBeforeAll (blocks);
    const auto newcomers = list.insert (list.end(), blocks.begin(), blocks.end());
    std::sort (newcomers, list.end(), comesBefore);
    std::inplace_merge (std::upper_bound (list.begin(), newcomers, *newcomers, comesBefore), newcomers, list.end(),
                        comesBefore);
}

//==== strum blocks
StrumBlockPtr QvRiff::makeStrumBlock (int strumType, int strumTime, int velocity, int velocityVariance,
                                      int articulation, int legato, int begin) const
{
    StrumSettings settings;
    settings.strumType = strumType;
    settings.strumTime = strumTime;
    settings.velocityVariance = velocityVariance;
    settings.articulation = articulation;
    settings.legato = legato;
    settings.releaseType = articulation == RiffArticulation::palmMute ? 1 : 0;

    auto block = context.pools.strumBlocks.make (context, settings, velocity, begin);
    // Only now, as the lookup needs the block's begin, end and strum end.
    block->setChord (chordForStrumBlock (*block));
    return block;
}

void QvRiff::addStrumBlock (const StrumBlockPtr& block) { addStrumBlocks ({ &block, 1 }); }

void QvRiff::addStrumBlocks (std::span<const StrumBlockPtr> blocks)
{
    const ScopedEdit edit (*this);
    insertSortedByBegin (strumBlocks, blocks);
}

void QvRiff::removeStrumBlocks (std::span<const StrumBlockPtr> blocks)
{
    // The set has its own copies of the pointers, so the caller may pass a view of the riff's own
    // list.
    const std::unordered_set<StrumBlockPtr> gone (blocks.begin(), blocks.end());

    const ScopedEdit edit (*this);
    std::erase_if (strumBlocks, [&] (const auto& block) { return gone.contains (block); });
}

void QvRiff::sortStrumBlocks()
{
    const ScopedEdit edit (*this);
    if (! std::ranges::is_sorted (strumBlocks, comesBefore))
        std::ranges::sort (strumBlocks, comesBefore);
}

void QvRiff::refreshStrumBlocks()
{
    // The list stays as it is, but the overlaps include the blocks' notes, so the derived views
    // have to become stale.
    const ScopedEdit edit (*this);
    for (auto& block : strumBlocks)
        block->refresh();
}

StrumBlockPtr QvRiff::findStrumBlockIf (const std::function<bool (const QvRiffStrumBlock&)>& test) const
{
    const auto found = std::ranges::find_if (strumBlocks, [&] (const auto& block) { return test (*block); });
    return found != strumBlocks.end() ? *found : nullptr;
}

StrumBlockPtr QvRiff::previousStrumBlockBefore (int tick) const
{
    for (auto block = firstBeginningFrom (strumBlocks, tick); block != strumBlocks.begin();)
        if (! (*--block)->isStroke())
            return *block;
    return nullptr;
}

StrumBlockList QvRiff::strumBlocksInRange (TickRange range) const
{
    // A range that ends before it begins gives an empty list; without the max the two iterators
    // would be in the wrong order.
    return { firstBeginningFrom (strumBlocks, range.first),
             firstBeginningFrom (strumBlocks, std::max (range.first, range.last)) };
}

const ChordShape* QvRiff::laneChordFor (const QvRiffStrumBlock& block) const
{
    const auto chordBlock = getChordBlockOf (block);
    // The pointer outlives the local owner because the list holds the block too; it is good until
    // that block leaves the riff.
    return chordBlock != nullptr ? &chordBlock->chord : nullptr;
}

const ChordShape& QvRiff::chordForStrumBlock (const QvRiffStrumBlock& block) const
{
    const auto* chord = laneChordFor (block);
    return chord != nullptr ? *chord : keyChord;
}

bool QvRiff::matchChordBlock (const QvRiffStrumBlock& block, ChordComparison& result) const
{
    const auto* chord = laneChordFor (block);
    if (chord == nullptr || block.isStroke())
        return false;

    result = compareChordShapes (*chord, block.getChord());
    // An equal chord is no part: six strings in the lane against four in the block can be true,
    // six against six is false.
    return result.contained && chord->countSoundingStrings() > block.getChord().countSoundingStrings();
}

//==== chord blocks
void QvRiff::addChordBlock (const ChordBlockPtr& block) { addChordBlocks ({ &block, 1 }); }

void QvRiff::addChordBlocks (std::span<const ChordBlockPtr> blocks)
{
    const ScopedEdit edit (*this);
    insertSortedByBegin (chordBlocks, blocks);
}

void QvRiff::removeChordBlock (const ChordBlockPtr& block)
{
    const ScopedEdit edit (*this);
    if (const auto place = std::ranges::find (chordBlocks, block); place != chordBlocks.end())
        chordBlocks.erase (place);
}

void QvRiff::sortChordBlocks()
{
    const ScopedEdit edit (*this);
    std::ranges::sort (chordBlocks, comesBefore);
}

ChordBlockPtr QvRiff::getChordBlockAt (int tick) const
{
    const auto last = firstBeginningAfter (chordBlocks, tick);
    // Blocks that begin after the tick are already cut off, and the end is exclusive: 0 to 1920
    // covers 1919 but not 1920. Where two overlap, the one earlier in the list wins.
    const auto found = std::find_if (chordBlocks.begin(), last, [tick] (auto& block) { return block->end > tick; });
    return found != last ? *found : nullptr;
}

/** A hand isn't exact: by less than a thirty-second note it may be early. */
static constexpr int mostEarly = ticksPerQuarterNote / 8 - 1;

/** At the tick, or where what is played has begun in earnest. */
ChordBlockPtr QvRiff::getChordBlockFor (TickRange played, int tick) const
{
    // With mostEarly at 59, say, and a chord change at 1920, a note from 1890 to 2400 is looked up
    // at 1949 and gets the new chord. One from 1890 to 1930 is looked up at its middle, 1910, and
    // keeps the old one.
    const auto meant = getChordBlockAt (std::max (tick, played.first + std::min (mostEarly, played.getLength() / 2)));
    // The later spot may lie past the last chord or in a gap; then the chord at the tick counts.
    return meant != nullptr ? meant : getChordBlockAt (tick);
}

ChordBlockPtr QvRiff::getChordBlockOf (const QvRiffStrumBlock& block, int ticksMoved) const
{
    return getChordBlockFor ({ block.begin + ticksMoved, block.end + ticksMoved },
                             block.getStrumEndTick() + ticksMoved);
}

NoteList QvRiff::stringNotesOf (const ChordBlock& block) const
{
    // A note that begins earlier than this can't reach the block, as the lookup goes at most
    // mostEarly past its begin.
    auto notes = stringNotesInRange ({ block.begin - mostEarly, block.end });
    std::erase_if (notes,
                   [&] (const auto& note) { return getChordBlockFor (note->getSpan(), note->begin).get() != &block; });
    return notes;
}

StrumBlockList QvRiff::strumBlocksOf (const ChordBlock& block) const
{
    StrumBlockList found;
    // The whole list is asked, since a strum may begin long before the chord that it ends in.
    std::ranges::copy_if (strumBlocks, std::back_inserter (found),
                          [&] (const auto& strum) { return getChordBlockOf (*strum).get() == &block; });
    return found;
}

ChordBlockPtr QvRiff::chordBlockAtOrAfter (int tick) const
{
    const auto found = firstBeginningFrom (chordBlocks, tick);
    return found != chordBlocks.end() ? *found : nullptr;
}

ChordBlockPtr QvRiff::previousChordBlockBefore (int tick) const
{
    const auto after = firstBeginningFrom (chordBlocks, tick);
    return after != chordBlocks.begin() ? after[-1] : nullptr;
}

ChordBlockList QvRiff::chordBlocksInRange (TickRange range) const
{
    ChordBlockList found;
    // Tests for overlap, not for the begin, so a block that began before the range counts too.
    std::ranges::copy_if (chordBlocks, std::back_inserter (found),
                          [range] (const auto& block) { return ! block->selected && block->overlaps (range); });
    return found;
}

}
