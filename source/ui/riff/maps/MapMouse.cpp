/*
 * Turns pointer movement into a hover and a press into a selection change, an edit or the start of
 * a drag. Each move stores the lane and tick under the pointer and hands the note or strum block
 * found there to the shared note tools. A press reads that stored hover back and does not search
 * again, so a move has to come before it. The press settles the selection first, then runs the
 * tool's command on it or creates a gesture. Drags go to that gesture until release() finishes it
 * or cancel() drops it.
 */
#include "ui/riff/maps/MapMouse.h"

#include "ui/riff/maps/MoveGesture.h"
#include "ui/riff/maps/NewElements.h"
#include "ui/riff/maps/NoteAudition.h"
#include "ui/riff/maps/StrumBlockDrag.h"

namespace norx
{

namespace
{

bool moves (EditTool tool) { return tool == EditTool::Select || tool == EditTool::CopyMove; }

bool drags (EditTool tool) { return moves (tool) || tool == EditTool::LengthDrag || tool == EditTool::StringRangeDrag; }

bool isCtrlAlone (const EditToolManager& keys) { return keys.isCtrlDown() && ! keys.isShiftDown(); }

// Both ends count, so an element from 0 to 480 is still found at tick 480. Where several match,
// the first in the selection's order wins.
template <typename Element, typename Test>
std::shared_ptr<Element> findSelected (const SelectedElements<Element>& selected, int tick, Test isInRow)
{
    for (const auto& element : selected)
        if (element->begin <= tick && tick <= element->end && isInRow (*element))
            return element;

    return nullptr;
}

/** The last of its kind stays, and so does any that a tool is about to work on. */
template <typename Element>
void toggleWithCtrl (SelectedElements<Element>& selected, const std::shared_ptr<Element>& element, EditTool tool)
{
    // With two selected and the Select tool, a click on one removes it; a second click on the
    // other finds size() at 1 and leaves it selected. With other tools the element ends up
    // selected in either case.
    selected.set (element, ! (element->selected && selected.size() > 1 && tool == EditTool::Select));
}

}

//==== hovering
void MapMouse::moveTo (juce::Point<int> pointer)
{
    if (! map.getLocalBounds().contains (pointer))
        return leave();

    // Both are stored before findHover() runs, because it reads them, as do later presses and the
    // split line.
    hoverLane = map.getRows().laneAt (pointer.y);
    hoverTick = juce::roundToInt (map.xToTick (pointer.x));
    setHover (findHover (pointer));
}

void MapMouse::leave()
{
    // With -1 in both, isOverCell() is false and updateSplitLine() takes the line away.
    hoverLane = hoverTick = -1;
    setHover ({});
}

/** What is selected wins over whatever lies above it. */
MapMouse::Hover MapMouse::findHover (juce::Point<int> pointer) const
{
    const auto rows = map.getRows();
    const auto& selection = context.selection;
    Hover hover;

    // Edges are compared in pixels, not ticks, so the zone in which they can be grabbed does not
    // change with the zoom.
    const auto edgeOf = [&] (const QvRiffElementBase& element) {
        return findNearEdge ((float) pointer.x, map.tickToX (element.begin), map.tickToX (element.end));
    };

    if (isOverCell())
    {
        hover.note = findSelected (selection.notes, hoverTick, [&] (auto& n) { return rows.laneOf (n) == hoverLane; });
        hover.strumBlock = findSelected (selection.strumBlocks, hoverTick,
                                         [&] (auto& block) { return rows.lanesOf (block).contains (hoverLane); });
        // Only when no selected note is under the pointer is the riff itself asked. A note and a
        // selected strum block may both be found; the press then decides between them by the tool.
        if (hover.note == nullptr)
            hover.note = context.riff.findNoteInLane (hoverLane, hoverTick);
    }

    // In the string view a strum can also be taken between its strings.
    if (hover.note == nullptr && hover.strumBlock == nullptr)
        hover.strumBlock = context.riff.findStrumBlockIf ([&] (const QvRiffStrumBlock& block) {
            if (! block.getSpan().contains (hoverTick))
                return false;

            const auto bounds = rows.boundsOf (block);
            // The piano roll needs a lane of the chord under the pointer. The string view compares
            // y with the block's whole height, so the gaps between rows count too.
            return rows.isPianoRoll() ? rows.lanesOf (block).contains (hoverLane)
                                      : bounds.getStart() <= pointer.y && pointer.y <= bounds.getEnd();
        });

    if (hover.note != nullptr)
        hover.noteEdge = edgeOf (*hover.note);

    if (const auto& block = hover.strumBlock)
    {
        const auto bounds = rows.boundsOf (*block);

        // A chord of one or two sounding strings offers no string range edge. Where there is one
        // near the pointer it wins over the begin and end, so a corner is taken as a string edge.
        if (! block->isStroke() && block->getChord().countSoundingStrings() > 2)
            hover.stringRangeEdge =
                findNearEdge ((float) pointer.y, (float) bounds.getStart(), (float) bounds.getEnd());
        if (hover.stringRangeEdge == Edge::none)
            hover.strumEdge = edgeOf (*block);
    }

    return hover;
}

void MapMouse::setHover (const Hover& hover)
{
    // A copy, since the stored hover is replaced below. The old and the new element are repainted
    // only if they differ; a change of edge alone repaints nothing.
    const auto old = context.noteTools.getHover();

    for (const auto* each : { &old, &hover })
    {
        if (each->note != nullptr && old.note != hover.note)
            map.repaintElement (*each->note, 1);

        if (each->strumBlock != nullptr && old.strumBlock != hover.strumBlock)
            map.repaintElement (*each->strumBlock, 3);
    }

    context.noteTools.setHover (hover);
    updateSplitLine();
}

void MapMouse::updateSplitLine()
{
    // The line is emptied first, so it disappears by itself when the tool is no longer Split or
    // the pointer has left.
    const auto old = std::exchange (splitLine, std::nullopt);

    if (context.noteTools.getCurrentTool() == EditTool::Split && hoverTick >= 0)
        splitLine = context.riffer.snapToGrid ? context.riffer.getGrid().quantizeTick (hoverTick) : hoverTick;

    // If the line goes from tick 480 to 960, both columns are repainted, the first to remove it
    // and the second to draw it. An unchanged line costs nothing.
    for (const auto& tick : { old, splitLine })
        if (tick.has_value() && old != splitLine)
            map.repaint (map.getAreaOf ({ *tick, *tick }, { 0, map.getHeight() }));
}

//==== pressing
void MapMouse::press (const juce::MouseEvent& e)
{
    // begin() hands this point to every gesture, so it has to be set before one is created.
    pressPoint = e.getPosition();

    // Panning leaves before the transaction and the selection are touched.
    if (e.mods.isMiddleButtonDown())
        return begin<PanGesture>();

    // Starts a transaction before anything is changed, so that this press is kept apart from
    // earlier edits.
    context.commands.beginTransaction ({}, true);
    context.selection.notes.sort();

    const auto hover = context.noteTools.getHover();
    const auto tool = context.noteTools.getCurrentTool();
    const bool twice = e.getNumberOfClicks() == 2;

    if (twice && ! hover.note && ! hover.strumBlock)
    {
        // The pencil's first click has added one. Without a grid the second never meets its cell exactly.
        if (isOverCell() && (tool == EditTool::Select || (tool == EditTool::Draw && context.riffer.snapToGrid)))
            addNote();
    }
    else if (twice && ! drags (tool))
    {
        // Tools that drag do not come here: their second click on an element is handled as an
        // ordinary press.
        return;         // or it would undo what the first click did
    }
    else if (tool == EditTool::Strum && addStrumBlock())
    {
        // addStrumBlock() has already done its work in the condition. If it made no block, the
        // press goes on to the note or the empty space below; a hovered strum block is passed over
        // with this tool.
        context.notesWereChanged();
    }
    else if (tool != EditTool::Strum && hover.strumBlock != nullptr)
    {
        pressStrumBlock (hover, tool);
    }
    else if (hover.note != nullptr)
    {
        pressNote (hover, tool);
    }
    else
    {
        pressEmptySpace (tool);
    }
}

void MapMouse::pressEmptySpace (EditTool tool)
{
    if (tool == EditTool::Draw && isOverCell())
        return addNote();

    // With the strum tool over a cell the selection survives, even though no block could be added
    // there.
    const bool keepsSelection = context.noteTools.isAddToSelectionDown() || (tool == EditTool::Strum && isOverCell());

    if (! keepsSelection && ! context.selection.isEmpty())
    {
        context.selection.clear();
        context.selection.sendChangeMessage();
    }

    // The other tools create no gesture here, so a drag from empty space has nothing to act on.
    if (tool == EditTool::Select || tool == EditTool::Mute)
        begin<MarqueeGesture>();
}

void MapMouse::pressNote (const Hover& hover, EditTool tool)
{
    auto& commands = context.commands;
    auto& selected = context.selection.notes;
    const auto& note = hover.note;

    // The selection is settled first, as the commands further down work on all selected notes, not
    // just the pressed one. A note that is already selected leaves the selection as it is. Muting
    // is the exception: it changes the pressed note alone and does not select it.
    if (isCtrlAlone (context.noteTools))
    {
        toggleWithCtrl (selected, note, tool);
    }
    else if (tool == EditTool::Mute)
    {
        commands.beginTransaction ("Mute Note", true);
        commands.setNoteMuted (note, ! note->muted);
    }
    else if (! note->selected)
    {
        context.selection.setElementSelected (true, true, *note);
    }

    if (tool == EditTool::Erase)
    {
        commands.beginTransaction ("Delete Selected Notes", true);
        commands.deleteNotes (selected.take());
    }
    else if (tool == EditTool::Split)
    {
        commands.beginTransaction ("Split Notes", true);
        // The notes that come back from the command become the selection, in place of those that
        // went in.
        selected.replaceBy (commands.splitNotes (selected.getList(), hoverTick));
    }
    else if (tool == EditTool::Glue)
    {
        commands.beginTransaction ("Glue Notes", true);
        selected.replaceBy (commands.glueNotes (selected.getList()));
    }
    else if (tool == EditTool::LengthDrag)
    {
        begin<ResizeGesture> (note, hover.noteEdge);
    }
    else if (moves (tool))
    {
        // The sound is held until release() or cancel() lets it go.
        audition.hold (note);
        begin<MoveGesture> (note, nullptr);
    }

    context.notesWereChanged();
}

void MapMouse::pressStrumBlock (const Hover& hover, EditTool tool)
{
    auto& commands = context.commands;
    auto& selected = context.selection.strumBlocks;
    const auto& block = hover.strumBlock;
    bool sounds = false;

    if (isCtrlAlone (context.noteTools))
    {
        // Read before the toggle, which changes the flag: a block that Ctrl adds is heard, one
        // that it removes is not.
        sounds = ! block->selected && moves (tool);
        toggleWithCtrl (selected, block, tool);
    }
    else if (tool == EditTool::Mute)
    {
        commands.beginTransaction ("Mute Strum", true);
        commands.toggleStrumBlocksMuted ({ block });
    }
    else
    {
        if (! block->selected)
            context.selection.setElementSelected (true, true, *block);

        sounds = tool != EditTool::Erase;
    }

    if (sounds)
        audition.hold (*block);

    if (tool == EditTool::Erase)
    {
        commands.beginTransaction ("Delete Selected Strum", true);
        commands.deleteStrumBlocks (selected.take());
    }
    else if (tool == EditTool::StringRangeDrag && hover.stringRangeEdge != Edge::none)
    {
        // Away from a string edge this tool only selects the block and lets it sound, as none of
        // the later branches applies to it.
        begin<StrumBlockDrag> (block, hover.stringRangeEdge);
    }
    else if (tool == EditTool::LengthDrag)
    {
        begin<ResizeGesture> (block, hover.strumEdge);
    }
    else if (moves (tool))
    {
        begin<MoveGesture> (nullptr, block);
    }

    context.notesWereChanged();
}

bool MapMouse::pressRightButton()
{
    const auto hover = context.noteTools.getHover();
    const bool toggles = context.noteTools.isAddToSelectionDown();
    // Here a note wins over a strum block, the reverse of what most tools do at a left press.
    auto* element = hover.note != nullptr ? static_cast<QvRiffElementBase*> (hover.note.get()) : hover.strumBlock.get();

    if (element == nullptr)
        return true;

    // Without the add key an element that is already selected is left alone, so the menu can serve
    // the whole selection. With the key its state is flipped and no menu follows.
    if (toggles || ! element->selected)
        context.selection.setElementSelected (! element->selected, ! toggles, *element);

    context.notesWereChanged();
    return ! toggles;
}

void MapMouse::addNote()
{
    // The lane comes from the hover but the tick from the press point. A null note means that
    // nothing was drawn, so selection, sound and gesture stay as they were.
    const auto note = drawNote (context.riffer, hoverLane, map.nearestTick (pressPoint.x));

    if (note == nullptr)
        return;

    context.selection.setElementSelected (true, ! context.noteTools.isAddToSelectionDown(), *note);
    map.getRows().isPianoRoll() ? audition.hold (note) : audition.play (note);
    begin<NewNoteGesture> (note);
    context.notesWereChanged();
}

bool MapMouse::addStrumBlock()
{
    // False tells press() to treat the click in another way; nothing has been changed by then. On
    // success the caller reports the change to the context.
    const auto block = drawStrumBlock (context.riffer, map.nearestTick (pressPoint.x));

    if (block == nullptr)
        return false;

    context.selection.setElementSelected (true, ! context.noteTools.isAddToSelectionDown(), *block);
    audition.hold (*block);
    begin<NewStrumGesture> (block);
    return true;
}

//==== dragging and letting go
void MapMouse::dragTo (juce::Point<int> pointer)
{
    if (gesture != nullptr)
        gesture->dragTo (pointer);
}

void MapMouse::release()
{
    // The gesture is moved out first, so the member is already empty while finish() runs. The new
    // transaction comes after finish(), which still belongs to the drag.
    if (const auto ended = std::move (gesture))
    {
        ended->finish();
        context.commands.beginTransaction ({}, true);
    }

    cancel();
}

void MapMouse::cancel()
{
    // Drops the gesture without finish(). Steps that the drag has already made are not taken back
    // here.
    gesture.reset();
    map.clearMarquee();
    audition.release();
}

}
