#pragma once

#include <juce_core/juce_core.h>

#include <memory>

namespace norx
{

/** What presets of every kind have in common as files. Message thread. */

/** The file of a preset, or an empty File when folder or name can't form one. Never outside the folder. */
juce::File getPresetFile (const juce::String& folder, const juce::String& name, const juce::String& extension);

/** The document of a preset file, or null: no such file, damaged, or of another kind. */
std::unique_ptr<juce::XmlElement> readPresetDocument (const juce::File& file, const char* tag);

/** Writes a document in place of the file, which passes its rating on. The old file stays when that fails. */
bool writePresetDocument (juce::XmlElement& document, const juce::File& file);

}
