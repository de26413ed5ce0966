#pragma once

#include "ui/riff/common/RiffEditorContext.h"

/** What works on the whole selection, besides the clipboard. An edit is one step in the history; false means that there
    was nothing to do. The caller repaints and tells the page. */
namespace norx
{

/** Of the controller lanes, those in visible slots. */
void selectAll (RiffEditorContext&);

/** Selects the current lane's point before or after the selected ones; at the lane's end, only the outermost. */
bool selectNeighbouringPoint (RiffEditorContext&, bool forwards);

/** The current lane's next point is selected afterwards, so that the key can be pressed again. */
bool deleteSelection (RiffEditorContext&);

bool quantizeSelection (RiffEditorContext&, std::span<const int> groovePoints);
bool quantizeSelectedEnds (RiffEditorContext&);

/** Adds bars, in the transaction that is open, when the riff ends before the tick. */
void growRiffToHold (RiffEditorContext&, int tick);

}
