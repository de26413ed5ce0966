#pragma once

#include <juce_core/juce_core.h>

#include <memory>

namespace norx
{

/** Reads an XML file that may come from anywhere. The framework's reader calls itself for every level and resolves
    entities as often as it is told: documents that nest deeper than ours do, or that declare anything, give null. */
std::unique_ptr<juce::XmlElement> parseUntrustedXml (const juce::String& text);

}
