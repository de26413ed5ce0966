#pragma once

#include <juce_core/juce_core.h>

#include <memory>

namespace norx
{

/** What chord banks and strum patterns have in common as files. Message thread. */

/** The file of a preset, or an empty File when folder or name can't form one. Never outside the folder. */
juce::File getPresetFile (const juce::String& folder, const juce::String& name, const juce::String& extension);

/** The document of a preset file, or null: no such file, damaged, or of another kind. */
std::unique_ptr<juce::XmlElement> readPresetDocument (const juce::File& file, const char* tag);

/** Writes a document in place of the file, which passes its rating on. The old file stays when that fails. */
bool writePresetDocument (juce::XmlElement& document, const juce::File& file);

/** Between a shared table of names and the index that is kept; an index without a name is stored as an empty text. */
template <std::size_t size>
juce::String nameAt (const char* const (&names)[size], int index)
{
    return juce::isPositiveAndBelow (index, static_cast<int> (size)) ? names[index] : "";
}

template <std::size_t size>
int indexOf (const char* const (&names)[size], const juce::String& name, int whenMissing, std::size_t numNames = size)
{
    for (std::size_t i = 0; i < numNames; ++i)
        if (name == names[i])
            return static_cast<int> (i);
    return whenMissing;
}

}
