#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** The typeface of the tablature sheet: time signatures, rests, bends, tremolo and vibrato signs. Its characters are
    listed in the source file, each at the height at which the sheet draws it. */
juce::Typeface::Ptr createTablatureTypeface();

}
