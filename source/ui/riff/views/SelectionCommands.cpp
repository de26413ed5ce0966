#include "ui/riff/views/SelectionCommands.h"

namespace norx
{

namespace
{

void quantizeNotesAndStrums (RiffEditorContext& context, bool begins, std::span<const int> groovePoints)
{
    auto& commands = context.commands;
    commands.quantizeNotes (context.selection.notes.getList(), begins, groovePoints);

    for (const auto& block : context.selection.strumBlocks)
        commands.quantizeStrumBlock (block, begins, groovePoints);
}

}

void growRiffToHold (RiffEditorContext& context, int tick)
{
    if (tick > context.riff.getLengthInTicks())
        context.commands.changeMeasures (std::min (maxRiffMeasures, tick / context.riffer.getTicksPerBar() + 1),
                                         [&riffer = context.riffer] (int bars) { riffer.setNumberOfMeasures (bars); });
}

void selectAll (RiffEditorContext& context)
{
    const auto& riff = context.riff;
    auto& selection = context.selection;

    selection.notes.replaceBy (riff.collectNotes (true, false, { RiffLane::legato, RiffLane::fx }));
    selection.chordBlocks.replaceBy (riff.getChordBlocks());
    selection.strumBlocks.replaceBy (riff.getStrumBlocks());
    selection.clearControllerPoints();

    for (const auto& slot : riff.controllerSlots)
        if (const auto* lane = riff.getController (slot.controller); lane != nullptr && slot.visible)
            selection.pointsOfLane (slot.controller).addAll (lane->getPoints());

    context.commands.beginTransaction ({}, true);
}

bool selectNeighbouringPoint (RiffEditorContext& context, bool forwards)
{
    auto& selected = context.selection.pointsOfLane (context.getCurrentLane());

    if (selected.isEmpty())
        return false;

    selected.sort();
    const auto& lane = *context.riff.getController (context.getCurrentLane());
    const auto outermost = forwards ? selected.getLast() : selected.getFirst();
    const auto neighbour = forwards ? lane.nextPoint (*outermost) : lane.previousPoint (*outermost);

    if (neighbour == nullptr && selected.size() == 1)
        return false;

    selected.selectOnly (neighbour != nullptr ? neighbour : outermost);
    context.commands.beginTransaction ({}, true);
    return true;
}

bool deleteSelection (RiffEditorContext& context)
{
    if (context.selection.isEmpty())
        return false;

    const int lane = context.getCurrentLane();
    auto& points = context.selection.pointsOfLane (lane);
    points.sort();
    const auto next = points.isEmpty() ? nullptr : context.riff.getController (lane)->nextPoint (*points.getLast());

    context.selection.deleteSelected();
    points.add (next);
    return true;
}

bool quantizeSelection (RiffEditorContext& context, std::span<const int> groovePoints)
{
    const auto& selection = context.selection;
    const bool notes = ! selection.notes.isEmpty(), strums = ! selection.strumBlocks.isEmpty();
    const bool points = selection.hasPoints();

    if (! (notes || strums || points))
        return false;

    context.commands.beginTransaction (
        nameTransaction ("Quantize", { { notes, "Note" }, { strums, "Strum" }, { points, "CC" } }), true);
    for (const int lane : selection.getLanesWithPoints())
        context.commands.quantizeCCPoints (selection.pointsOfLane (lane).getList(), groovePoints);

    quantizeNotesAndStrums (context, true, groovePoints);
    return true;
}

bool quantizeSelectedEnds (RiffEditorContext& context)
{
    const bool notes = ! context.selection.notes.isEmpty(), strums = ! context.selection.strumBlocks.isEmpty();

    if (! (notes || strums))
        return false;

    const auto name = nameTransaction ("Quantize", { { notes, "Notes" }, { strums, "Strum" } });
    context.commands.beginTransaction (name + " Note Off", true);
    quantizeNotesAndStrums (context, false, {});
    return true;
}

}
