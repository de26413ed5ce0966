#pragma once

#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** Sets a property of the selected notes and strum blocks, in the transaction that is open. Amounts follow the first
    element at their distance from it, unless an absolute velocity is asked for; choices are the same for all. The
    highest velocity and the accent go together. */
void changeSelectionProperty (RiffEditorContext&, RiffPropertyId, int value, bool absolute);

}
