#pragma once

#include "ui/riff/maps/RiffMapBase.h"

namespace norx
{

/** What a drag over a note map does, from the press that chose it to the release. Positions are the map's own. */
class MapGesture
{
public:
    virtual ~MapGesture() = default;

    virtual void dragTo (juce::Point<int> pointer) = 0;

    /** At the release, in the transaction of the last step; not for a gesture that is cancelled. */
    virtual void finish() {}

protected:
    MapGesture (RiffMapBase&, juce::Point<int> pressed);

    /** A step has changed the selected notes or strum blocks: repaints where they were and where they are. */
    void selectionWasEdited();

    enum class Axis { horizontal, vertical, both };

    /** When the pointer is near the view's edge, or beyond it. */
    void autoScroll (juce::Point<int> pointer, Axis);

    /** On the grid line that ends the cell under the pointer, while snapping is on. */
    int snapEnd (int tick) const;

    RiffMapBase& map;
    RiffEditorContext& context;
    const juce::Point<int> press;

private:
    TickRange shown;
};

/** The middle button: the riff follows the hand. */
class PanGesture final : public MapGesture
{
public:
    PanGesture (RiffMapBase& mapToUse, juce::Point<int> pressed) : MapGesture (mapToUse, pressed) {}
    void dragTo (juce::Point<int>) override;
};

/** Toggles the selection of all that the rubber band touches or, with the mute tool, the mute marks. */
class MarqueeGesture final : public MapGesture
{
public:
    MarqueeGesture (RiffMapBase& mapToUse, juce::Point<int> pressed) : MapGesture (mapToUse, pressed) {}
    void dragTo (juce::Point<int>) override;
    void finish() override;
};

/** Moves the begins or the ends of the selected notes, or of the selected strum blocks, as far as the pressed one's. */
class ResizeGesture final : public MapGesture
{
public:
    ResizeGesture (RiffMapBase&, juce::Point<int> pressed, std::shared_ptr<const QvRiffElementBase> anchorToUse, Edge);
    void dragTo (juce::Point<int>) override;

private:
    int getTicksMoved (int dx) const;
    void resizeNotes (int wanted, int shortest);
    void resizeStrumBlocks (int wanted, int shortest);

    const std::shared_ptr<const QvRiffElementBase> anchor;
    const bool movesBegin;
    const int pressedEdge;
    int ticksMoved = 0;
};

/** Gives the note that the press has added its length and, up or down, its velocity. */
class NewNoteGesture final : public MapGesture
{
public:
    NewNoteGesture (RiffMapBase& mapToUse, juce::Point<int> pressed, NotePtr added)
        : MapGesture (mapToUse, pressed), note (std::move (added)), shortestEnd (note->end)
    {
    }

    void dragTo (juce::Point<int>) override;

private:
    const NotePtr note;
    const int shortestEnd;
};

/** Gives the strum block that the press has added its length and, up or down, its direction. */
class NewStrumGesture final : public MapGesture
{
public:
    NewStrumGesture (RiffMapBase& mapToUse, juce::Point<int> pressed, StrumBlockPtr added)
        : MapGesture (mapToUse, pressed), block (std::move (added)), shortestEnd (block->end)
    {
    }

    void dragTo (juce::Point<int>) override;

private:
    const StrumBlockPtr block;
    const int shortestEnd;
};

}
