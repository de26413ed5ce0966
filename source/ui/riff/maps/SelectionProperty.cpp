/*
 * Turns one property value into editor commands for the selected notes and strum blocks. The entry
 * point at the bottom sends a velocity down a path that treats notes and blocks together, and any
 * other property first to the notes, then to the blocks. Amounts become a difference from one
 * reference element, which is applied to the rest, while choices such as the legato are passed on
 * as they are. Nothing here opens a transaction, so the caller must have done so.
 */
#include "ui/riff/maps/SelectionProperty.h"

#include "ui/riff/common/Velocities.h"

namespace norx
{

namespace
{

using Id = RiffPropertyId;

constexpr int plainVelocity = 80;

// Pop forces its own velocity. Going back to sustain undoes that, but only for an element that
// stands exactly at popVelocity: it drops to 80, while one that was set to something else keeps
// its value.
int velocityFor (int articulation, int velocity)
{
    if (articulation == RiffArticulation::pop)
        return popVelocity;

    return articulation == RiffArticulation::sustain && velocity == popVelocity ? plainVelocity : velocity;
}

void changeVelocities (RiffEditorContext& context, int value, bool absolute)
{
    const auto& selection = context.selection;
    // The entry point has already returned on an empty selection, so there is an element to
    // measure from. If it stands at 90 and the value is 100, the others are shifted by 10.
    const int delta = value - selection.findLeadingElement()->velocity;

    const auto velocitiesOf = [&] (const auto& elements) {
        // A value of 140 gives every element 127.
        return absolute ? std::vector<int> ((size_t) elements.size(), std::clamp (value, 0, 127))
                        : shiftVelocities (elements, delta);
    };

    context.commands.setElementVelocities (selection.notes.getList(), selection.strumBlocks.getList(),
                                           velocitiesOf (selection.notes), velocitiesOf (selection.strumBlocks));
    // Comes after the velocities, since the accents are matched to the new ones.
    followAccents (context.commands, selection.notes.getList(), selection.strumBlocks.getList());
}

void changeArticulation (RiffEditorContext& context, const NotePtr& note, int articulation)
{
    auto& commands = context.commands;
    commands.setNoteArticulation (note, articulation);

    // Asked only after the articulation has been set. A natural harmonic loses its legato and
    // keeps its velocity; otherwise the velocity follows the articulation.
    if (note->isNaturalHarmonic())
        commands.setNoteLegato (note, RiffLegato::none);
    else
        commands.setNoteVelocity (note, velocityFor (articulation, note->velocity));
}

void changeToneNote (RiffEditorContext& context, const NotePtr& note, Id id, int value, int delta)
{
    auto& commands = context.commands;
    const auto& tone = *note->asToneNote();

    // A natural harmonic's fret is not set directly: the change goes through as a move in pitch by
    // the same difference.
    if (id == Id::fret && tone.isNaturalHarmonic())
        commands.moveNotesInPitchToStrings ({ note }, { -1 }, delta, 0);
    else if (id == Id::fret && context.riffer.isFretPlayable (tone.string, tone.fret + delta))
        commands.setNoteFret (note, tone.fret + delta);
    else if (id == Id::legato)
        commands.setNoteLegato (note, value);
    else if (id == Id::articulation)
        changeArticulation (context, note, std::clamp (value, 0, (int) RiffArticulation::pinchHarmonic));
}

void changeNotes (RiffEditorContext& context, Id id, int value)
{
    const auto& notes = context.selection.notes;
    // Fixed before any note is edited, so that changing the first does not alter the distance for
    // the rest: from fret 5 to a value of 7, all get 2.
    int delta = 0;

    // Marks and noises have no fret or release to measure from.
    if (const auto first = std::ranges::find_if (notes, &QvRiffNote::isToneNote); first != notes.end())
        delta = value - (*first)->propertyValue (id);

    if (id == Id::offVelocity)      // a slider's, whose steps over many notes are to merge
        return context.commands.shiftNotesOffVelocity (notes.getList(), delta);

    for (const auto& note : notes)
    {
        // A property that does not fit the note's kind leaves it alone, so one call can serve a
        // mixed selection.
        if (note->isToneNote())
            changeToneNote (context, note, id, value, delta);
        else if (id == Id::fxArticulation && note->kind == RiffElementKind::fxNote)
            context.commands.setFxNoteArticulation (note, std::clamp (value, 0, 11));
        else if (id == Id::legatoType && note->kind == RiffElementKind::legatoNote)
            context.commands.setLegatoNoteType (note, std::clamp (value, 0, 1));
    }
}

void changeStrumBlocks (RiffEditorContext& context, Id id, int value)
{
    auto& commands = context.commands;
    const auto& blocks = context.selection.strumBlocks.getList();

    if (id == Id::legato || id == Id::strumType)
    {
        commands.setStrumBlocksEnum (blocks, id == Id::legato ? Id::strumLegato : id, value);
    }
    else if (id == Id::strumTime || id == Id::strumVelocityVariance)
    {
        // Times become equal: the command counts from the first that it is given.
        const int old = id == Id::strumTime ? blocks.front()->getStrumTime()
                                            : context.selection.earliestStrumBlock()->getVelocityVariance();
        // The command takes a difference: a first strum time of 30 and a value of 50 pass on 20.
        commands.setStrumBlocksValue (blocks, id, (float) (value - old));
    }
    else if (id == Id::articulation && value != RiffArticulation::naturalHarmonic)
    {
        commands.setStrumBlocksEnum (blocks, Id::strumArticulation, value);

        // One command for each block, because the result depends on the velocity that the block
        // has now.
        for (const auto& block : blocks)
            commands.setStrumBlockProperty (block, Id::strumVelocity, velocityFor (value, block->velocity));
    }
}

}

void changeSelectionProperty (RiffEditorContext& context, RiffPropertyId id, int value, bool absolute)
{
    const bool hasBlocks = ! context.selection.strumBlocks.isEmpty();

    if (context.selection.notes.isEmpty() && ! hasBlocks)
        return;

    if (id == Id::velocity)
    {
        changeVelocities (context, value, absolute);
    }
    else
    {
        changeNotes (context, id, value);

        // The block path reads the first block of the list, so it must not run on an empty one.
        if (hasBlocks)
            changeStrumBlocks (context, id, value);
    }
}

}
