#pragma once

#include "ui/riff/maps/RiffMapBase.h"

namespace norx
{

/** The line that joins a string's notes in the piano roll. */
void paintStringPath (juce::Graphics&, const RiffMapBase&, int string);

}
