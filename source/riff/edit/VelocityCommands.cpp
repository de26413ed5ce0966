// RiffEditCommands: the velocities of many notes and strum blocks.

#include "riff/edit/ElementActions.h"

namespace norx
{

namespace
{

/** Notes and strum blocks in one action, so that the steps of a drag over both still merge. */
class VelocitiesAction final : public QvUndoableAction
{
public:
    VelocitiesAction (QvRiff& riff, Changes<QvRiffNote> noteChanges, Changes<QvRiffStrumBlock> blockChanges)
        : notes (riff, std::move (noteChanges), Merge::value), blocks (riff, std::move (blockChanges), Merge::value)
    {
    }

    bool absorb (QvUndoableAction& other) override
    {
        auto* earlier = dynamic_cast<VelocitiesAction*> (&other);
        return earlier != nullptr && blocks.continues (earlier->blocks) && notes.absorb (earlier->notes)
            && blocks.absorb (earlier->blocks);
    }

private:
    void apply (bool undoing) override
    {
        notes.apply (undoing);
        blocks.apply (undoing);
    }

    ChangeAction<QvRiffNote> notes;
    ChangeAction<QvRiffStrumBlock> blocks;
};

template <typename List>
auto planVelocities (const List& elements, const std::vector<int>& velocities)
{
    return planChanges (elements, [&, next = velocities.begin()] (auto&, auto& state) mutable {
        if (next != velocities.end())
            state.velocity = *next++;
    });
}

}

int fixedVelocityFor (int velocity)
{
    constexpr std::pair<int, int> levelUpTo[] { { 31, 30 }, { 63, 60 }, { 95, 80 }, { 125, 100 }, { 126, 127 } };

    for (const auto& [highest, level] : levelUpTo)
        if (velocity > 0 && velocity <= highest)
            return level;
    return velocity;
}

void RiffEditCommands::setElementVelocities (const NoteList& notes, const StrumBlockList& blocks,
                                             const std::vector<int>& noteVelocities,
                                             const std::vector<int>& blockVelocities)
{
    auto noteChanges = planVelocities (notes, noteVelocities);
    auto blockChanges = planVelocities (blocks, blockVelocities);

    if (! std::ranges::all_of (noteChanges, changesNothing) || ! std::ranges::all_of (blockChanges, changesNothing))
        perform (std::make_unique<VelocitiesAction> (riff, std::move (noteChanges), std::move (blockChanges)));
}

void RiffEditCommands::rampElementVelocities (const NoteOnVelocityController::Elements& elements, TickRange span,
                                              float atStart, float atEnd, bool snap)
{
    NoteList notes;
    StrumBlockList blocks;
    std::vector<int> noteVelocities, blockVelocities;
    const auto length = (float) span.getLength();

    for (auto* element : elements)
    {
        const float share = length != 0.0f ? (float) (element->begin - span.first) / length : 0.0f;
        const int onRamp = (int) std::clamp (share * (atEnd - atStart) + atStart, 0.0f, 127.0f);
        const int velocity = snap ? fixedVelocityFor (onRamp) : onRamp;

        if (auto note = asNote (*element))
        {
            notes.push_back (std::move (note));
            noteVelocities.push_back (velocity);
        }
        else
        {
            blocks.push_back (asStrumBlock (*element));
            blockVelocities.push_back (velocity);
        }
    }

    setElementVelocities (notes, blocks, noteVelocities, blockVelocities);
}

}
