#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** How presets store a parameter's value: choices by their names, everything else as a number. */
juce::String formatParameterValue (int index, float value);

/** The value that an element's "Value" attribute stands for. 0 for a text that says nothing. */
float parseParameterValue (const juce::XmlElement&, int index);

}
