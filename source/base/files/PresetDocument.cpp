#include "base/files/PresetDocument.h"

#include "base/Platform.h"
#include "base/files/ReplaceFile.h"
#include "base/files/UntrustedXml.h"

namespace norx
{

juce::File getPresetFile (const juce::String& folder, const juce::String& name, const juce::String& extension)
{
    const auto parent = platform::fileFromStoredPath (folder);
    const auto plainName = name.removeCharacters ("/\\:");      // names come from shared files, too
    if (parent == juce::File() || plainName.isEmpty())
        return {};

    return parent.getChildFile ("./" + plainName + extension);  // alone, "~ann" would be somebody's home
}

std::unique_ptr<juce::XmlElement> readPresetDocument (const juce::File& file, const char* tag)
{
    auto document = readUntrustedXml (file);
    return document != nullptr && document->hasTagName (tag) ? std::move (document) : nullptr;
}

bool writePresetDocument (juce::XmlElement& document, const juce::File& file)
{
    if (const auto old = readUntrustedXml (file))
        if (const int rating = old->getIntAttribute ("Rating", -1); rating >= 0)
            document.setAttribute ("Rating", rating);
    return replaceFile (file, document);
}

}
