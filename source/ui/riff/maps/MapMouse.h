#pragma once

#include "ui/riff/maps/MapGestures.h"

namespace norx
{

/** The pointer over a note map: what it hovers, and what a press means with the tool in force. What the drag then
    does is up to the gesture that the press has chosen. */
class MapMouse
{
public:
    MapMouse (RiffMapBase& mapToUse, NoteAudition& auditionToUse)
        : map (mapToUse), context (map.getContext()), audition (auditionToUse)
    {
    }

    void moveTo (juce::Point<int>);
    void leave();

    void press (const juce::MouseEvent&);
    void dragTo (juce::Point<int>);
    void release();
    void cancel();

    /** Selects what is hovered; true if the menu is to be shown. */
    bool pressRightButton();

    bool isPanning() const { return dynamic_cast<PanGesture*> (gesture.get()) != nullptr; }

    /** Where the split tool would cut. */
    std::optional<int> getSplitLine() const { return splitLine; }
    void updateSplitLine();

private:
    using Hover = NoteEditToolManager::Hover;

    Hover findHover (juce::Point<int>) const;
    void setHover (const Hover&);
    bool isOverCell() const { return hoverLane >= 0 && hoverTick >= 0; }

    void pressEmptySpace (EditTool);
    void pressNote (const Hover&, EditTool);
    void pressStrumBlock (const Hover&, EditTool);
    void addNote();
    bool addStrumBlock();

    template <typename Gesture, typename... Arguments>
    void begin (Arguments&&... arguments)
    {
        gesture = std::make_unique<Gesture> (map, pressPoint, arguments...);
    }

    RiffMapBase& map;
    RiffEditorContext& context;
    NoteAudition& audition;

    int hoverLane = -1, hoverTick = -1;
    std::optional<int> splitLine;
    juce::Point<int> pressPoint;
    std::unique_ptr<MapGesture> gesture;
};

}
