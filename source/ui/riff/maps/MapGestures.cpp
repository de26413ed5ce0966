/*
 * Holds the mouse gestures of a note map: panning, the marquee, resizing, and drawing new notes
 * and strums. Each gets the pointer in the map's coordinates and measures from the press. Edits go
 * through the context's commands, after which selectionWasEdited repaints what the selection
 * covered before and covers now. Gestures that reach past the view let autoScroll move it. The
 * marquee differs in that dragging just draws the area, and finish applies the current tool to
 * what lies in it.
 */
#include "ui/riff/maps/MapGestures.h"

namespace norx
{

namespace
{

// Turns the selected state of the given elements around and leaves the rest of the selection
// alone. With A selected and B not, passing both leaves B selected and A not.
template <typename Element>
void toggleSelection (SelectedElements<Element>& selected, std::vector<std::shared_ptr<Element>> elements)
{
    std::set<const Element*> leaving;
    // Selected elements move from the list to the leaving set in one pass. This must come before
    // removeIf, because the selected flags tell the two groups apart.
    std::erase_if (elements, [&] (const auto& e) { return e->selected && leaving.insert (e.get()).second; });
    selected.removeIf ([&] (const Element& element) { return leaving.contains (&element); });
    selected.addAll (elements);
}

/** So much of a change as leaves every element its shortest length, and none before the riff's beginning. */
template <typename List, typename ShortestOf>
int limitResize (const List& elements, bool movesBegin, int delta, ShortestOf shortestOf)
{
    // Takes one delta for all elements, cut down by the one with the least to spare. For 480 to
    // 960 with a shortest length of 120, spare is 360: a begin moved by 400 stops at 360, an end
    // moved by -400 at -360. An element that is already shorter has a spare of 0, so it can grow
    // but not shrink.
    int earliest = std::numeric_limits<int>::max();

    for (const auto& element : elements)
    {
        if (delta == 0)
            return 0;

        const int spare = std::max (0, element->end - element->begin - shortestOf (*element));
        delta = movesBegin ? std::min (delta, spare) : std::max (delta, -spare);
        earliest = std::min (earliest, element->begin);
    }

    // The begin may go back as far as the earliest element allows: from 480, a move of -600
    // becomes -480. Ends get no upper limit here.
    return movesBegin ? std::max (delta, -earliest) : delta;
}

/** All that is drawn as it is because of the selected notes and strum blocks. On each of their strings that reaches
    from the note before to the note after: legato shapes and the string's path depend on their neighbours. */
TickRange findTicksShowingSelection (const RiffEditorContext& context)
{
    std::array<TickRange, numRiffStrings> ofString;
    auto all = context.selection.strumBlocks.range();

    // Tone notes widen the range of their own string, since neighbours are looked up by string.
    // Other notes have no such neighbours here and go straight into the total.
    const auto include = [&] (const auto& notes) {
        for (const auto& note : notes)
            (note->isToneNote() ? ofString[(size_t) note->string] : all).unite (note->getSpan());
    };

    include (context.selection.notes);

    for (const auto& block : context.selection.strumBlocks)
        include (block->getNotes());

    for (int string = 0; string < numRiffStrings; ++string)
        if (const auto span = ofString[(size_t) string]; ! span.isEmpty())
        {
            // Without a neighbour the range reaches to the riff's beginning or end. A selected
            // note from 480 to 960, with others on its string at 0 and 1920, gives 0 to 1920.
            const auto& lane = context.riff.getStringLane (string);
            const auto before = lane.findPreviousNote (span.first, true), after = lane.findNextNote (span.last, true);
            all = all.united (span).united ({ before != nullptr ? before->begin : 0,
                                              after != nullptr ? after->begin : context.riff.getLengthInTicks() });
        }

    return all;
}

}

MapGesture::MapGesture (RiffMapBase& mapToUse, juce::Point<int> pressed)
    : map (mapToUse), context (map.getContext()), press (pressed), shown (findTicksShowingSelection (context))
{
}

void MapGesture::selectionWasEdited()
{
    // Both ranges are needed: an element that got shorter or moved would otherwise leave its old
    // picture behind.
    const auto before = std::exchange (shown, findTicksShowingSelection (context));
    context.host.repaintTicks (before.united (shown));
}

void MapGesture::autoScroll (juce::Point<int> pointer, Axis axis)
{
    if (auto* viewport = map.getViewport())
    {
        const auto before = map.getX();
        // The map's position is added because the viewport wants the pointer relative to itself,
        // not to the scrolled content.
        const auto inView = pointer + map.getPosition();

        if (axis != Axis::vertical)
            viewport->autoScrollHorizontally (inView.x);

        if (axis != Axis::horizontal)
            viewport->autoScrollVertically (inView.y);

        // Following stops only if the view really went sideways; a vertical scroll does not
        // disturb it.
        if (map.getX() != before)
            context.stopFollowingPlayback();
    }
}

int MapGesture::snapEnd (int tick) const
{
    // Rounds up, so that a snapped end does not fall short of the pointer.
    return context.riffer.snapToGrid ? context.riffer.getGrid().ceilToGrid (tick) : tick;
}

//==============================================================================
void PanGesture::dragTo (juce::Point<int> pointer)
{
    context.stopFollowingPlayback();

    // Scrolling moves the map under the pointer, so the pressed spot is brought back to it each
    // time. With the view at 300, a press at 400 and the pointer at 380, the view goes to 320.
    const auto view = map.getVisibleArea().getPosition() + press - pointer;
    map.scrollToX (view.x);
    map.setViewPositionY (view.y);
}

//==============================================================================
void MarqueeGesture::dragTo (juce::Point<int> pointer)
{
    map.dragMarquee (press, pointer);
    autoScroll (pointer, Axis::both);
}

void MarqueeGesture::finish()
{
    const auto area = map.getMarquee();

    // A click or a marquee narrower than one tick changes nothing.
    if (area.isEmpty() || map.widthToTicks (area.getWidth()) < 1.0f)
        return;

    const auto rows = map.getRows();
    const TickRange span { (int) map.xToTick (area.getX()), (int) map.xToTick (area.getRight()) };
    NoteList notes;
    StrumBlockList blocks;

    // Takes notes from the shown lanes whose rows meet the area; the end of the lane range is
    // exclusive.
    for (int lane = rows.getShownLanes().getStart(); lane < rows.getShownLanes().getEnd(); ++lane)
        if (rows.laneBounds (lane).intersects (area.getVerticalRange()))
            context.riff.getLane (lane).forEachNoteFrom ([&] (auto& note) { notes.push_back (note); }, span, true);

    for (const auto& block : context.riff.getStrumBlocks())
        if (block->overlaps (span) && rows.boundsOf (*block).intersects (area.getVerticalRange()))
            blocks.push_back (block);

    // Select and Mute are the tools that act on the catch. Mute opens no step if nothing was
    // caught.
    if (const auto tool = context.noteTools.getCurrentTool(); tool == EditTool::Select)
    {
        toggleSelection (context.selection.notes, notes);
        toggleSelection (context.selection.strumBlocks, blocks);
        context.notesWereChanged();
    }
    else if (tool == EditTool::Mute && ! (notes.empty() && blocks.empty()))
    {
        const auto name = nameTransaction ("Mute", { { ! notes.empty(), "Note" }, { ! blocks.empty(), "Strum" } });
        context.commands.beginTransaction (name, true);
        context.commands.toggleNotesMuted (notes);
        context.commands.toggleStrumBlocksMuted (blocks);
    }
}

//==============================================================================
ResizeGesture::ResizeGesture (RiffMapBase& mapToUse, juce::Point<int> pressed,
                              std::shared_ptr<const QvRiffElementBase> anchorToUse, Edge edge)
    : MapGesture (mapToUse, pressed), anchor (std::move (anchorToUse)), movesBegin (edge == Edge::first),
      pressedEdge (movesBegin ? anchor->begin : anchor->end)
{
}

void ResizeGesture::dragTo (juce::Point<int> pointer)
{
    const int wanted = getTicksMoved (pointer.x - press.x);

    // Work is done only when the snapped distance changes, not at every pixel. The comparison
    // comes second, so ticksMoved stays untouched while the anchor is not selected.
    if (anchor->selected && std::exchange (ticksMoved, wanted) != wanted)
    {
        const int shortest = context.riffer.snapToGrid ? context.riffer.getGridTicks() : 1;
        // The anchor's kind decides which part of the selection is resized; the other kind keeps
        // its length.
        anchor->kind == RiffElementKind::strumBlock ? resizeStrumBlocks (wanted, shortest)
                                                    : resizeNotes (wanted, shortest);
        selectionWasEdited();
    }

    autoScroll (pointer, Axis::horizontal);
}

int ResizeGesture::getTicksMoved (int dx) const
{
    const int moved = (int) map.widthToTicks (dx);
    // An edge that already lies past the riff's end may stay there, since the upper limit is at
    // least pressedEdge.
    const int tick = std::clamp (pressedEdge + moved, 0, std::max (pressedEdge, context.riff.getLengthInTicks()));

    const int target = context.riffer.snapToGrid ? context.riffer.getGrid().quantizeTick (tick) : tick;
    // Snapping can point against the drag if the edge was off the grid: from 500, a move of 10 may
    // snap to 480, which is -20. That is why the direction of the pointer is passed along.
    return keepDirection (target - pressedEdge, moved);
}

void ResizeGesture::resizeNotes (int wanted, int shortest)
{
    const auto& notes = context.selection.notes.getList();
    // wanted counts from the press, so the restart has to come before limitResize reads the notes'
    // lengths. Otherwise the steps of the drag would add up.
    context.commands.restartTransaction (movesBegin ? "Change Notes' Begin" : "Change Notes' End");

    const int delta = limitResize (notes, movesBegin, wanted, [=] (auto&) { return shortest; });
    movesBegin ? context.commands.shiftNotesBegin (notes, delta) : context.commands.shiftNotesEnd (notes, delta);
}

void ResizeGesture::resizeStrumBlocks (int wanted, int shortest)
{
    const auto& blocks = context.selection.strumBlocks.getList();
    // A block's span is kept at least as long as both the grid's minimum and its own getLength().
    const auto shortestOf = [=] (auto& block) { return std::max (shortest, block.getLength()); };
    context.commands.restartTransaction (movesBegin ? "Change Strum' Begin" : "Change Strum' End");

    if (const int delta = limitResize (blocks, movesBegin, wanted, shortestOf); delta != 0)
    {
        // The value is a change in ticks, not a position. The chords are updated afterwards, when
        // the blocks have their new span.
        context.commands.setStrumBlocksValue (
            blocks, movesBegin ? RiffPropertyId::strumBegin : RiffPropertyId::strumEnd, (float) delta);
        context.commands.updateStrumBlockChords (blocks);
    }
}

//==============================================================================
void NewNoteGesture::dragTo (juce::Point<int> pointer)
{
    constexpr int pixelsPerVelocityStep = 14;
    // Dragging down makes the note softer, up louder. From a default of 100, 30 pixels down give
    // 98, and less than 14 change nothing.
    const int softer = (pointer.y - press.y) / pixelsPerVelocityStep;
    context.commands.setNoteVelocity (note, std::clamp (context.riffer.getDefaultVelocity() - softer, 0, 127));

    const int end = snapEnd (map.nearestTick (pointer.x));
    // A pointer still in the pressed column, or left of the note, gives the shortest note instead
    // of an empty or reversed one.
    context.commands.setNoteEnd (note, pointer.x == press.x || end <= note->begin ? shortestEnd : end);

    selectionWasEdited();
    autoScroll (pointer, Axis::horizontal);
}

void NewStrumGesture::dragTo (juce::Point<int> pointer)
{
    const auto moved = pointer - press;
    const int tick = block->begin + (int) map.widthToTicks (moved.x);
    // The end follows the distance dragged from the block's begin, is held within the riff and
    // snapped, but does not go below shortestEnd.
    const int end = std::max (shortestEnd, snapEnd (std::clamp (tick, 0, context.riff.getLengthInTicks())));

    // strumEnd takes a difference, so the present end is subtracted from the wanted one. Repeating
    // the call with the pointer at rest thus adds nothing.
    context.commands.setStrumBlocksValue ({ block }, RiffPropertyId::strumEnd, (float) (end - block->end));
    // More than one row downwards makes it an up strum; coming back makes it a down strum again.
    context.commands.setStrumBlockProperty (block, RiffPropertyId::strumType,
                                            moved.y > map.getRows().rowHeight() ? StrumType::up : StrumType::down);

    selectionWasEdited();
    autoScroll (pointer, Axis::both);
}

}
