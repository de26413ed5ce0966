/*
 * Decides which editing tool is in force and which mouse cursor shows it. Changes of keys, forced
 * tool or a note manager's hover all lead to update(), which asks the subclass's chooseTool() and
 * calls the callbacks only if the answer differs. findNearEdge() stands apart from that state and
 * tells which end of an element a position is close to.
 */
#include "ui/riff/common/EditTools.h"

#include "riff/model/QvRiffStrumBlock.h"
#include "ui/kit/Pictures.h"

namespace norx
{

namespace
{

struct ToolCursor
{
    EditTool tool;
    BinaryData::Picture picture;
    int x, y;
};

// clang-format off
constexpr ToolCursor toolCursors[] = {
    { EditTool::Move,     BinaryData::CursorMove_png,      13, 13 },
    { EditTool::Mute,     BinaryData::CursorMute_png,      13, 13 },
    { EditTool::Draw,     BinaryData::CursorDraw_png,       7, 20 },
    { EditTool::Erase,    BinaryData::CursorErase_png,      9, 17 },
    { EditTool::CopyMove, BinaryData::CursorDuplicate_png,  7,  6 },
    { EditTool::Split,    BinaryData::CursorSplit_png,      5,  6 },
    { EditTool::Glue,     BinaryData::CursorGlue_png,       7, 16 },
    { EditTool::Strum,    BinaryData::CursorStrum_png,     13, 23 } };
// clang-format on

}

juce::MouseCursor makeToolCursor (EditTool tool)
{
    // Tools without a row fall through to the system's cursors; Select is one of them and gets the
    // normal arrow.
    for (const auto& row : toolCursors)
        if (row.tool == tool)
            return { juce::ScaledImage (getCachedImage (row.picture), 2.0), { row.x, row.y } };

    return tool == EditTool::LengthDrag      ? juce::MouseCursor::LeftRightResizeCursor
         : tool == EditTool::StringRangeDrag ? juce::MouseCursor::UpDownResizeCursor
                                             : juce::MouseCursor::NormalCursor;
}

Edge findNearEdge (float position, float first, float last, float reach)
{
    // Negative distances lie outside the element, where the full reach counts. With an element
    // from 0 to 20 and a reach of 10, inside is 5: position 4 gives first, 10 gives none, and 27
    // gives last.
    const auto inside = std::min (reach, (last - first) / 4.0f);
    const auto isNear = [=] (float distance) { return -reach <= distance && distance <= inside; };
    const auto toFirst = position - first, toLast = last - position;

    if (! isNear (toFirst) && ! isNear (toLast))
        return Edge::none;

    return std::abs (toFirst) < std::abs (toLast) ? Edge::first : Edge::last;
}

//==============================================================================
juce::MouseCursor EditToolManager::getCursor()
{
    if (! cursor.has_value())
        cursor = makeToolCursor (currentTool);

    return *cursor;
}

void EditToolManager::setForcedTool (EditTool tool)
{
    forcedTool = tool == EditTool::Move ? EditTool::Select : tool;      // moving is what Select does by itself
    update();
}

void EditToolManager::setModifierKeys (juce::ModifierKeys newKeys)
{
    keys = newKeys;
    update();
}

void EditToolManager::update()
{
    const auto tool = chooseTool();

    if (tool == currentTool)
        return;

    // Called while currentTool is still the old one, so that the listener can finish its move
    // under the old tool. onToolChanged comes last, when the new tool can be read and the old
    // cursor is dropped.
    if ((currentTool == EditTool::Select || currentTool == EditTool::CopyMove) && onLeaveTool != nullptr)
        onLeaveTool();

    currentTool = tool;
    cursor.reset();

    if (onToolChanged != nullptr)
        onToolChanged();
}

// The order of the tests is the order of precedence: a forced tool, then the keys, then what is
// hovered. A forced Draw over a note becomes LengthDrag, so the same tool draws notes and
// stretches them.
EditTool NoteEditToolManager::chooseTool() const
{
    if (const auto forced = getForcedTool(); forced != EditTool::Select)
        return forced == EditTool::Draw && hover.note != nullptr ? EditTool::LengthDrag : forced;

    // Tested before Alt alone, which would otherwise take this combination for CopyMove or Draw.
    if (isAltDown() && isCtrlDown())
        return EditTool::Split;

    // Shift wins over Alt and over edges; with Ctrl held too, the hover decides.
    if (isShiftDown() && ! isCtrlDown())
        return EditTool::Select;

    if (isAltDown())
        return hover.note || hover.strumBlock || hover.chordBlock ? EditTool::CopyMove : EditTool::Draw;

    if (hover.note != nullptr && hover.noteEdge != Edge::none)
        return EditTool::LengthDrag;

    if (hover.strumBlock == nullptr)
        return EditTool::Select;

    // At a corner of a block that is no stroke, the string range goes before the length.
    if (! hover.strumBlock->isStroke() && hover.stringRangeEdge != Edge::none)
        return EditTool::StringRangeDrag;

    return hover.strumEdge != Edge::none ? EditTool::LengthDrag : EditTool::Select;
}

EditTool CCEditToolManager::chooseTool() const
{
    // Without Alt this also returns Select, the value for nothing forced.
    if (getForcedTool() != EditTool::Select || ! isAltDown())
        return getForcedTool();

    return hoveredPoint != nullptr ? EditTool::CopyMove : EditTool::Draw;
}

}
