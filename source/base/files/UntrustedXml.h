#pragma once

#include <juce_core/juce_core.h>

#include <memory>

namespace norx
{

/** Reads an XML file that may come from anywhere. The framework's reader calls itself for every level and resolves
    entities as often as it is told: documents that declare anything, or in which more than `deepest` elements are open
    at once, give null. */
std::unique_ptr<juce::XmlElement> parseUntrustedXml (const juce::String& text, int deepest = 8);

}
