/*
 * Turns drags in a lane into edits of its controller points. SinglePointDrag and HandleDrag issue
 * their command during dragTo, restarting the transaction first and measuring from the press.
 * GroupPointDrag and StrokeGesture only fill a LanePreview while dragging, whose replaces function
 * tells which stored points to hide, and write in release. For a group, release uses the delta and
 * targetTicks that the last dragTo left.
 */
#include "ui/riff/lanes/controllers/PointGestures.h"

namespace norx
{

/** How far the point that was grabbed goes. Shift snaps its value. */
static ControlValue findMove (const LaneGeometry& view, ControlValue grabbed, TickRange selected,
                              juce::Point<int> distance)
{
    // A drag straight sideways doesn't snap, so that a value between the steps stays as it is.
    const bool snaps = view.getContext().controllerTools.isShiftDown() && distance.y != 0;
    // The target is clamped, not the distance: from 100 in a range up to 127, a drag worth 40
    // upwards gives a change of 27.
    const auto value = std::clamp (grabbed.value + std::round (view.valueDeltaForPixels ((float) distance.y)),
                                   view.minValue, view.maxValue);
    return { view.getTicksDragged (grabbed.tick, selected, distance),
             (snaps ? view.getController().snapValue (value) : value) - grabbed.value };
}

//==============================================================================
SinglePointDrag::SinglePointDrag (const LaneGeometry& viewToUse, ControlPointPtr pointToDrag, juce::Point<int> pressed)
    : view (viewToUse), point (std::move (pointToDrag)), from (pressed)
{
}

void SinglePointDrag::dragTo (juce::Point<int> pointer)
{
    auto& context = view.getContext();
    context.commands.restartTransaction (view.nameTransaction ("Move", "CC Point"));

    // Read after the restart, since the whole distance from the press is added to it.
    const auto start = point->getPosition();
    // The neighbours bound the move, though the point may land on their ticks. A last point beyond
    // the end, say at 3900 in a riff of 3840 ticks, has its own tick as the limit; with 3839 the
    // bounds of the clamp below could cross.
    const int earliest = point->previous != nullptr ? point->previous->tick : 0;
    const int latest =
        std::max (start.tick, point->next != nullptr ? point->next->tick : context.riff.getLengthInTicks() - 1);

    const auto move = findMove (view, start, { start.tick, start.tick }, pointer - from);
    context.commands.moveCCPoint (view.lane, point,
                                  { std::clamp (start.tick + move.tick, earliest, latest), start.value + move.value });
}

//==============================================================================
static ControlPointList getSortedSelection (const LaneGeometry& view)
{
    // Sorts the selection itself. The preview needs this order for painting, and release takes the
    // front as the earliest point.
    view.getSelectedPoints().sort();
    return view.getSelectedPoints().getList();
}

static ControlPointList cloneShifted (const ControlPointList& points, RiffContext& owner, ControlValue shift)
{
    ControlPointList copies;

    for (const auto& point : points)
    {
        copies.push_back (point->clone (owner));
        copies.back()->tick += shift.tick;
        copies.back()->value += shift.value;
    }

    return copies;
}

GroupPointDrag::GroupPointDrag (const LaneGeometry& viewToUse, LanePreview& previewToFill, ControlValue grabbedAt,
                                juce::Point<int> pressed, bool shouldCopy)
    : view (viewToUse), context (view.getContext()), preview (previewToFill), grabbed (grabbedAt), from (pressed),
      copy (shouldCopy), points (getSortedSelection (view)), span (context.selection.selectionRange())
{
}

void GroupPointDrag::dragTo (juce::Point<int> pointer)
{
    delta = findMove (view, grabbed, span, pointer - from);

    // Narrows the delta until each point fits, so that the group keeps its shape. Values of 100
    // and 120 dragged up by 20 in a range up to 127 both rise by 7.
    for (const auto& point : points)
        delta.value = std::clamp (delta.value, view.minValue - point->value, view.maxValue - point->value);

    preview.points.clear();
    targetTicks.clear();

    for (const auto& point : points)
    {
        auto& shown = preview.points.emplace_back (*point);
        shown.tick += delta.tick;
        shown.value += delta.value;
        targetTicks.insert (targetTicks.end(), shown.tick);
    }

    // The function holds this, so the preview must not call it once the gesture is gone. When
    // copying, originals stay in sight except on ticks where a shown point lands.
    preview.replaces = [this] (const ControlPoint& point) {
        return (point.selected && ! copy) || targetTicks.contains (point.tick);
    };

    preview.grabbed = ControlValue { grabbed.tick + delta.tick, grabbed.value + delta.value };
}

void GroupPointDrag::release()
{
    // A drag that ends where it began leaves no transaction, and taking the front of the clones
    // below needs at least one point.
    if (delta == ControlValue() || points.empty())
        return;

    const juce::String verb (copy ? "Copy-Move" : "Move");
    const bool withNotes = ! context.selection.notes.isEmpty();

    if (withNotes)
        context.commands.beginTransaction (verb + " Notes & CC Points", true);
    else
        view.beginTransaction (verb, "CC Points");

    const auto moved = cloneShifted (points, context.riffer, delta);

    // Straight up, copies replace what they were made from. A single one replaces the point that it lands on.
    if (! copy || delta.tick == 0)
        context.commands.deleteCCPoints (view.lane, points);
    else if (moved.size() > 1)
        context.commands.keepCurvesBeside (view.lane, moved);

    // A phrase that is copied with its notes replaces the whole stretch, not only the points that it lands on.
    context.commands.pasteCCPoints (moved, moved.front()->tick, view.lane,
                                    copy && withNotes ? std::set<int>() : targetTicks);
    view.getSelectedPoints().replaceBy (moved);

    if (withNotes && delta.tick != 0)
        takeNotesAlong();
}

void GroupPointDrag::takeNotesAlong() const
{
    auto& selection = context.selection;
    auto& commands = context.commands;

    for (const auto& slot : context.riff.controllerSlots)
    {
        auto& selected = selection.pointsOfLane (slot.controller);

        // The dragged lane was already written in release; taking it again would shift it twice.
        if (slot.controller == view.lane || selected.isEmpty())
            continue;

        if (copy)
        {
            selected.sort();
            // The other lanes shift in time only, as the vertical drag belongs to the lane under
            // the pointer.
            selected.replaceBy (cloneShifted (selected.getList(), context.riffer, { delta.tick, 0.0f }));
            commands.keepCurvesBeside (slot.controller, selected.getList());
            commands.addCCPoints (slot.controller, selected.getList());
        }
        else
        {
            commands.moveCCPointsInTime (slot.controller, selected.getList(), delta.tick);
        }
    }

    if (copy)
    {
        const auto notes = selection.cloneNotes();

        for (const auto& note : notes)
        {
            note->begin += delta.tick;
            note->end += delta.tick;
        }

        commands.addNotes (notes);
        selection.notes.replaceBy (notes);
    }
    else
    {
        commands.moveNotes (selection.notes.getList(), delta.tick);
    }
}

//==============================================================================
HandleDrag::HandleDrag (const LaneGeometry& viewToUse, ControlPointPtr segmentStart, juce::Point<int> pressed)
    : view (viewToUse), point (std::move (segmentStart)), from (pressed), handle (point->getHandle())
{
}

void HandleDrag::dragTo (juce::Point<int> pointer)
{
    // handle was taken at the press and is not updated, so the whole offset is added to it each
    // time.
    view.getContext().commands.restartTransaction (view.nameTransaction ("Change", "CC Curve"));

    // The command keeps the handle inside the box that the two points span.
    if (const auto offset = (pointer - from).toFloat(); ! offset.isOrigin())
        view.getContext().commands.moveCCAnchorPoint (
            view.lane, point,
            { handle.tick + (int) view.widthToTicks (offset.x), handle.value + view.valueDeltaForPixels (offset.y) });
}

//==============================================================================
void StrokeGesture::dragTo (juce::Point<int> pointer)
{
    if (! view.isInsideRiff (pointer.x))
        return;

    // Nested min and max also work in a strip lower than two margins, where the bounds of
    // std::clamp would cross.
    shape.extendTo (
        pointer.withY (std::max (LaneGeometry::margin, std::min (view.height - LaneGeometry::margin, pointer.y))));
    preview.points.clear();

    for (const auto& at : shape.getVisiblePoints())
        preview.points.push_back ({ .tick = at.tick, .value = at.value });

    const TickRange covered { preview.points.front().tick, preview.points.back().tick + 1 };
    // covered is copied, so this function doesn't depend on the gesture.
    preview.replaces = [covered] (const ControlPoint& point) { return covered.contains (point.tick); };
    preview.isStroke = true;
}

void StrokeGesture::release()
{
    const auto values = shape.getReducedPoints();
    auto& commands = view.getContext().commands;

    // The reduced points keep both ends of the stroke, so the range from first to last tick covers
    // all that it passed over. It is cleared before the new points go in, as otherwise they would
    // be deleted too.
    if (values.size() > 1)
    {
        view.beginTransaction ("Draw", "CC Curve");
        commands.deleteCCPointsInRange (view.lane, { values.front().tick, values.back().tick });
    }
    else
    {
        view.beginTransaction ("Add", "CC Point");
    }

    commands.addCCCurve (view.lane, ControlPoint::curve, ControlPoint::curve, values);
}

}
