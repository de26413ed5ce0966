#pragma once

#include "ui/riff/common/RiffEditorContext.h"

/** Each of these is one step in the history, and false where there was nothing to do. The caller repaints and tells the
    page. What is added becomes the selection; the riff grows to hold it, and what would begin after the longest riff's
    end is left out. */
namespace norx
{

bool cutSelection (RiffEditorContext&);

/** The earliest element lands at the play position. The points of a single lane go into the current one, unless notes
    come with them. */
bool pasteAtPlayPosition (RiffEditorContext&);

/** The copy follows directly after what is selected. */
bool duplicateSelection (RiffEditorContext&);

}
