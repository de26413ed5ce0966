#pragma once

#include "ui/riff/maps/RiffMapBase.h"

namespace norx
{

/** The line that follows a string through the piano roll: from its open pitch over its notes and back. */
void paintStringPath (juce::Graphics&, const RiffMapBase&, int string);

}
