#pragma once

#include <juce_core/juce_core.h>

#include <memory>

namespace norx
{

/** Reads an XML text that may come from anywhere. The framework's reader calls itself for every level, resolves
    entities as often as it is told, and needs minutes for some texts of a few megabytes: documents that declare
    anything, in which more than `deepest` elements are open at once, or that would take long, give null. An element,
    an attribute, an entity, a text and a closing tag are a piece each. */
std::unique_ptr<juce::XmlElement> parseUntrustedXml (const juce::String& text, int deepest = 8,
                                                     size_t mostPieces = 1 << 20);

/** The text of a file, or an empty one: there is no such file, or none that a document would fill. */
juce::String readUntrustedText (const juce::File& file);

/** Both. */
std::unique_ptr<juce::XmlElement> readUntrustedXml (const juce::File& file, int deepest = 8);

}
