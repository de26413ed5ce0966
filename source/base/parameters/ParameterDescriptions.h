#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** The help text of a parameter: a short label, often followed by a line that begins with "*". May be empty. */
juce::String getParameterDescription (int index);

}
