#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** The framework doesn't remember where the pointer is: it asks the system, for hover states for one. From the first
    call on, this program's system says that it is here (in pixels of the screen), and the real one is left alone. */
void placeVirtualPointer (juce::Point<int> position);

}
