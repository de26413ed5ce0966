// RiffEditCommands: strum blocks and chord blocks.

#include "riff/edit/ElementActions.h"

namespace norx
{

using Id = RiffPropertyId;

//==== strum blocks
void RiffEditCommands::addStrumBlock (const StrumBlockPtr& block) { addStrumBlocks ({ block }); }
void RiffEditCommands::deleteStrumBlock (const StrumBlockPtr& block) { deleteStrumBlocks ({ block }); }
void RiffEditCommands::addStrumBlocks (const StrumBlockList& blocks) { addAll (*this, blocks); }
void RiffEditCommands::deleteStrumBlocks (const StrumBlockList& blocks) { deleteAll (*this, blocks); }

static void followChordLane (const QvRiff& riff, const QvRiffStrumBlock& block, StrumState& state)
{
    if (const auto found = riff.getChordBlockOf (block, state.begin - block.begin))
        if (! block.isStroke())
            state.takeChord (block, found->chord);
}

int RiffEditCommands::pasteStrumBlock (const StrumBlockPtr& block, int tick)
{
    block->moveTo (tick);
    addStrumBlock (block);
    changeOne (*this, block, Merge::never, [&] (StrumState& state) { followChordLane (riff, *block, state); });
    return block->end;
}

void RiffEditCommands::moveStrumBlocks (const StrumBlockList& blocks, int tickDelta, bool followChords)
{
    changeEach (*this, blocks, Merge::time, [&] (const QvRiffStrumBlock& block, StrumState& state) {
        shiftInTime (state, tickDelta);
        if (followChords)
            followChordLane (riff, block, state);
    });
}

void RiffEditCommands::updateStrumBlockChords (const StrumBlockList& blocks)
{
    const auto follow = [&] (auto& block, auto& state) { followChordLane (riff, block, state); };
    changeEach (*this, blocks, Merge::never, follow);
}

void RiffEditCommands::changeStrumBlocksChord (const StrumBlockList& blocks, const ChordShape& chord)
{
    changeEach (*this, blocks, Merge::never, [&] (auto& block, auto& state) { state.takeChord (block, chord); });
}

static int* findProperty (StrumState& state, Id id)
{
    switch (id)
    {
        case Id::strumBegin: return &state.begin;
        case Id::strumEnd: return &state.end;
        case Id::strumVelocity: return &state.velocity;
        case Id::strumReleaseType: return &state.settings.releaseType;
        case Id::strumTime: return &state.settings.strumTime;
        case Id::strumType: return &state.settings.strumType;
        case Id::strumVelocityVariance: return &state.settings.velocityVariance;
        case Id::strumArticulation: return &state.settings.articulation;
        case Id::strumLegato: return &state.settings.legato;
        case Id::strumLowerString: return &state.settings.strings.first;
        case Id::strumUpperString: return &state.settings.strings.end;
        default: return nullptr;
    }
}

static void setProperty (StrumState& state, Id id, int value, float tempo)
{
    if (const auto bounds = QvRiffStrumBlock::getPropertyRange (id); ! bounds.isEmpty())
        value = bounds.clipValue (value);

    const bool isStringBound = id == Id::strumLowerString || id == Id::strumUpperString;
    if (isStringBound)
        value = std::clamp (value, -1, numRiffStrings);

    if (id == Id::strumMuted)
        state.muted = value >= 1;

    if (auto* field = findProperty (state, id); field == nullptr || std::exchange (*field, value) == value)
        return;

    if (auto& s = state.settings; isStringBound)
        s.strumCode = s.chord.strumCodeForRange (s.strings.first, s.strings.end);
    else if (id == Id::strumTime || id == Id::strumType)
        state.fitStrum (tempo);
}

/** A noise has no strings to spread in time or loudness, to articulate or to release. */
static bool hasProperty (const QvRiffStrumBlock& block, Id id)
{
    return ! block.isStroke() || id == Id::strumBegin || id == Id::strumEnd || id == Id::strumType
        || id == Id::strumVelocity || id == Id::strumMuted;
}

void RiffEditCommands::setStrumBlockProperty (const StrumBlockPtr& block, Id property, int value)
{
    const float tempo = context.getTempo();
    changeOne (*this, block, Merge::never, [=] (StrumState& state) { setProperty (state, property, value, tempo); });
}

void RiffEditCommands::setStrumBlocksValue (const StrumBlockList& blocks, Id property, float delta)
{
    const auto shift = [&] (const QvRiffStrumBlock& block, StrumState& state) {
        if (const auto* field = findProperty (state, property); field != nullptr && hasProperty (block, property))
        {
            const int from = property == Id::strumTime ? blocks.front()->getStrumTime() : *field;
            setProperty (state, property, from + (int) delta, context.getTempo());
        }
    };
    changeEach (*this, blocks, mergeBy (property), shift);
}

void RiffEditCommands::setStrumBlocksEnum (const StrumBlockList& blocks, Id property, int value)
{
    const auto set = [&] (const QvRiffStrumBlock& block, StrumState& state) {
        if (hasProperty (block, property))
            setProperty (state, property, value, context.getTempo());
    };
    changeEach (*this, blocks, mergeBy (property), set);
}

void RiffEditCommands::toggleStrumBlocksMuted (const StrumBlockList& blocks)
{
    changeEach (*this, blocks, Merge::never, [] (auto&, StrumState& state) { state.muted = ! state.muted; });
}

//==== chord blocks
void RiffEditCommands::addChordBlock (const ChordBlockPtr& block) { addAll (*this, ChordBlockList { block }); }
void RiffEditCommands::deleteChordBlock (const ChordBlockPtr& block) { deleteChordBlocks ({ block }); }
void RiffEditCommands::deleteChordBlocks (ChordBlockList blocks) { deleteAll (*this, std::move (blocks)); }

void RiffEditCommands::setChordBlockBegin (const ChordBlockPtr& block, int tick)
{
    changeOne (*this, block, mergeBy (Id::begin), [=] (ChordState& state) { state.begin = tick; });
}

void RiffEditCommands::setChordBlockEnd (const ChordBlockPtr& block, int tick)
{
    changeOne (*this, block, mergeBy (Id::end), [=] (ChordState& state) { state.end = tick; });
}

void RiffEditCommands::moveChordBlock (const ChordBlockPtr& block, int tickDelta)
{
    changeOne (*this, block, Merge::time, [=] (ChordState& state) { shiftInTime (state, tickDelta); });
}

void RiffEditCommands::updateChord (const ChordBlockPtr& block, const ChordShape& chord)
{
    changeOne (*this, block, Merge::never, [&] (ChordState& state) { state.chord = chord; });
}

int RiffEditCommands::pasteChordBlock (const ChordBlockPtr& block, int tick)
{
    shiftInTime (*block, tick - block->begin);
    const auto span = block->getSpan();

    for (const auto& other : riff.chordBlocksInRange (span))
    {
        if (other->begin < span.first)
            setChordBlockEnd (other, span.first);
        else if (other->getSpan().last <= span.last)
            deleteChordBlock (other);
        else
            setChordBlockBegin (other, span.last);
    }

    addChordBlock (block);
    return block->end;
}

}
