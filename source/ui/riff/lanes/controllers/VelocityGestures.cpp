/*
 * Turns pointer movement in the velocity lane into edits of notes and strum blocks. VelocityDrag
 * shifts the selection by the whole distance since the press and restarts its transaction at every
 * step; VelocityRamp works from one pointer position to the next and keeps a single transaction
 * for the stroke. Both call followAccents after velocities are set, then repaint the ticks
 * concerned. The free functions erase at a position or select within an area, and mixed hits are
 * sorted into notes and strum blocks first.
 */
#include "ui/riff/lanes/controllers/VelocityGestures.h"

#include "ui/riff/common/Velocities.h"
#include "ui/riff/lanes/controllers/LaneHover.h"

namespace norx
{

namespace
{

// Splits mixed hits into the two typed lists that commands and selection take. asNote gives null
// for an element that is no note, and that one then counts as a strum block.
struct NotesAndBlocks
{
    explicit NotesAndBlocks (const NoteOnVelocityController::Elements& elements)
    {
        for (auto* element : elements)
            if (auto note = asNote (*element))
                notes.push_back (std::move (note));
            else
                blocks.push_back (asStrumBlock (*element));
    }

    NoteList notes;
    StrumBlockList blocks;
};

void repaintTicksOf (RiffEditorContext& context, const NoteList& notes, const StrumBlockList& blocks)
{
    TickRange span;

    for (const auto& note : notes)
        span.unite (note->getSpan());

    for (const auto& block : blocks)
        span.unite (block->getSpan());

    context.host.repaintTicks (span);
}

}

//==============================================================================
void VelocityDrag::dragTo (juce::Point<int> pointer)
{
    auto& context = view.getContext();
    const auto& notes = context.selection.notes.getList();
    const auto& blocks = context.selection.strumBlocks.getList();
    const int delta = juce::roundToInt (view.valueDeltaForPixels ((float) (pointer.y - from.y)));
    const int step = context.controllerTools.isShiftDown() ? 10 : 1;

    const auto shift = [=] (const auto& elements) {
        std::vector<int> velocities;

        // Adding half a step before the integer division rounds to the nearest multiple. With
        // shift held, 64 raised by 9 gives (73 + 5) / 10 * 10 = 70; without shift, step / 2 is 0
        // and the result is 73.
        for (const auto& element : elements)
            velocities.push_back (std::clamp ((element->velocity + delta + step / 2) / step * step, 0, 127));

        return velocities;
    };

    // delta is the total since the press, so it must be added to the velocities from before the
    // drag. The restart therefore comes before they are read, and also when delta is back at 0.
    context.commands.restartTransaction (context.selection.velocityChangeName());

    if (delta != 0)
    {
        context.commands.setElementVelocities (notes, blocks, shift (notes), shift (blocks));
        followAccents (context.commands, notes, blocks);
    }

    repaintTicksOf (context, notes, blocks);
}

//==============================================================================
void VelocityRamp::dragTo (juce::Point<int> pointer)
{
    auto& context = view.getContext();
    // last takes the pointer's position before any swap, so the next segment starts where this one
    // ended, even on a drag to the left.
    auto right = view.screenToPoint (pointer.toFloat()), left = std::exchange (last, right);

    if (right.tick <= left.tick)
        std::swap (left, right);

    const auto elements = context.riff.getVelocityLane().elementsNear ((float) left.tick, (float) right.tick);

    // Nothing passed yet means no transaction either: named stays false until the stroke meets its
    // first element, whose kind then decides the name.
    if (elements.empty())
        return;

    const NotesAndBlocks passed (elements);

    // clang-format off
    if (! std::exchange (named, true))
        context.commands.beginTransaction (nameTransaction ("Change", { { ! passed.notes.empty(), "Note" },
                                                                        { ! passed.blocks.empty(), "Strum" } })
                                               + " Velocity", true);
    // clang-format on

    context.commands.rampElementVelocities (elements, { left.tick, right.tick }, left.value, right.value,
                                            context.controllerTools.isShiftDown());
    followAccents (context.commands, passed.notes, passed.blocks);
    repaintTicksOf (context, passed.notes, passed.blocks);
}

//==============================================================================
void eraseVelocityElementAt (const LaneGeometry& view, float x)
{
    auto& context = view.getContext();
    auto* element = context.riff.getVelocityLane().hitTest (view.xToTick (x - velocityHeadReach),
                                                            view.xToTick (x + velocityHeadReach));
    if (element == nullptr)
        return;

    // The shared pointer made here keeps the element alive between its deletion and its removal
    // from the selection.
    if (const auto note = asNote (*element))
    {
        context.commands.beginTransaction ("Delete Note", true);
        context.commands.deleteNote (note);
        context.selection.notes.remove (note);
    }
    else
    {
        const auto block = asStrumBlock (*element);
        context.commands.beginTransaction ("Delete Strum", true);
        context.commands.deleteStrumBlock (block);
        context.selection.strumBlocks.remove (block);
    }

    context.notesWereChanged();
}

void selectVelocityElementsIn (const LaneGeometry& view, juce::Rectangle<float> area)
{
    auto& context = view.getContext();
    // Screen y grows downwards, so the bottom left corner holds the lowest tick and value. The
    // upper value limit is widened by one.
    const auto low = view.screenToPoint (area.getBottomLeft()), high = view.screenToPoint (area.getTopRight());
    const NotesAndBlocks inside (context.riff.getVelocityLane().elementsInRect ((float) low.tick, (float) high.tick,
                                                                                low.value, high.value + 1.0f));
    context.selection.notes.addAll (inside.notes);
    context.selection.strumBlocks.addAll (inside.blocks);
    context.host.repaintActiveMap();
}

}
