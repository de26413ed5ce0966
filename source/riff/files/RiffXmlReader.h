#pragma once

#include "riff/model/QvRiff.h"

namespace norx
{

/** Fills a riff from a "Riff" element of any version, of this instrument or of a sibling; the file's extension (with
    its dot) tells whose it is. What can't be used is skipped. Name, folder and file type stay as they are.
    On the thread that owns the riff. */
void readRiffXml (QvRiff& riff, const juce::XmlElement& element, const juce::String& extension);

/** The element in a file; null when the file holds no riff. */
std::unique_ptr<juce::XmlElement> parseRiffFile (const juce::File& file);

}
