#pragma once

#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** Sets a property of the selected notes and strum blocks, in the transaction that is open. Amounts follow the first
    element at their distance from it, unless an absolute velocity is asked for; choices are the same for all. The
    highest velocity and the accent go together. */
void changeSelectionProperty (RiffEditorContext&, RiffPropertyId, int value, bool absolute);

/** The velocities that the selected notes, or blocks, would have after a change. */
template <typename Element>
std::vector<int> shiftVelocities (const SelectedElements<Element>& elements, int delta)
{
    std::vector<int> velocities;

    for (const auto& element : elements)
        velocities.push_back (std::clamp (element->velocity + delta, 0, 127));

    return velocities;
}

}
