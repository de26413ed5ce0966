#pragma once

#include "ui/riff/maps/RiffMapBase.h"

namespace norx
{

/** A note map's keys and its menu. Each edit is one named step of the history. */
class MapCommands
{
public:
    explicit MapCommands (RiffMapBase& mapToUse)
        : map (mapToUse), context (map.getContext()), commands (context.commands), selection (context.selection)
    {
    }

    bool keyPressed (const juce::KeyPress&);
    void showMenu (juce::Point<int> screenPosition);

    /** Otherwise changes of pitch within two seconds of each other are one step. */
    void beginNewPitchTransaction() { lastPitchChangeTime.reset(); }

private:
    void carryOut (RiffCommand);

    void zoomOnPlayPosition (float newZoom);
    bool loopSelection();
    void selectNeighbourNote (int direction);
    void nudgeSelection (int direction);
    void transposeSelection (int semitones);
    void shiftSelectedNotesAcrossStrings (int step);
    void changeSelectionVelocity (int delta);
    void changeStrumTypes (int step);
    void ungroupStrumBlocks();

    RiffMapBase& map;
    RiffEditorContext& context;
    RiffEditCommands& commands;
    SortedSelectedElements& selection;
    std::optional<juce::uint32> lastPitchChangeTime;
};

}
