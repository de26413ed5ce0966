#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** What the documents that we write call "Ver". None is refused for its version. */
inline constexpr const char* documentVersion = "4.1.0";

/** How presets store a parameter's value: choices by their names, everything else as a number. */
juce::String formatParameterValue (int index, float value);

/** Appends a "Parameter" with that text. */
void addParameterElement (juce::XmlElement& parent, const juce::String& name, int index, float value);

/** The value that an element's "Value" attribute stands for. 0 for a text that says nothing. */
float parseParameterValue (const juce::XmlElement&, int index);

}
