#pragma once

#include "riff/model/RiffElement.h"

#include <juce_gui_basics/juce_gui_basics.h>

#include <optional>

namespace norx
{

/** What a press or a drag means. The numbers are rows of toolKeys. */
enum class EditTool { Select, Move, Mute, Draw, Erase, CopyMove, LengthDrag, Split, Glue, Strum, StringRangeDrag };

juce::MouseCursor makeToolCursor (EditTool);

/** Of an element: its begin or top, or its end or bottom. */
enum class Edge { none, first, last };

/** The nearer one within reach; exactly between them, the last. Inside the element neither takes more than a quarter, so
    that a short one can still be grabbed in its middle. */
Edge findNearEdge (float position, float first, float last, float reach = 10.0f);

/** For what snaps to the grid: it never goes against the hand, and a hand that came back moves nothing. */
constexpr int keepDirection (int snapped, int wanted)
{
    return wanted > 0 ? std::max (0, snapped) : wanted < 0 ? std::min (0, snapped) : 0;
}

/** Holds the tool in force, and chooses it anew whenever something changes that it depends on. */
class EditToolManager
{
public:
    virtual ~EditToolManager() = default;

    EditTool getCurrentTool() const { return currentTool; }
    juce::MouseCursor getCursor(); // of the current tool

    /** Select forces nothing: the keys and what is hovered decide. */
    void setForcedTool (EditTool);
    EditTool getForcedTool() const { return forcedTool; }

    void setModifierKeys (juce::ModifierKeys);
    bool isCtrlDown() const { return keys.isCtrlDown(); }
    bool isAltDown() const { return keys.isAltDown(); }
    bool isShiftDown() const { return keys.isShiftDown(); }
    bool isAddToSelectionDown() const { return isCtrlDown() || isShiftDown(); }

    /** Before a tool that moves things gives way to another: the move under way must be finished. */
    std::function<void()> onLeaveTool;
    std::function<void()> onToolChanged;

protected:
    void update();

private:
    virtual EditTool chooseTool() const = 0;

    EditTool currentTool = EditTool::Select, forcedTool = EditTool::Select;
    juce::ModifierKeys keys;
    std::optional<juce::MouseCursor> cursor; // asked for at every move of the mouse, and costly to make
};

/** Of the note maps and the chord lane. */
class NoteEditToolManager final : public EditToolManager
{
public:
    struct Hover
    {
        NotePtr note {};
        Edge noteEdge = Edge::none;
        StrumBlockPtr strumBlock {};
        Edge strumEdge = Edge::none; // in time
        Edge stringRangeEdge = Edge::none; // top or bottom
        ChordBlockPtr chordBlock {};

        bool operator== (const Hover&) const = default;
    };

    const Hover& getHover() const { return hover; }
    void setHover (Hover newHover)
    {
        hover = std::move (newHover);
        update();
    }

private:
    EditTool chooseTool() const override;

    Hover hover;
};

/** Of the controller lane. */
class CCEditToolManager final : public EditToolManager
{
public:
    /** Counts from the next change of the keys or the forced tool: drawing doesn't turn into copying on the way. */
    ControlPointPtr hoveredPoint;

private:
    EditTool chooseTool() const override;
};

}
