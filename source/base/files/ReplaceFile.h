#pragma once

#include <juce_core/juce_core.h>

#include <functional>

namespace norx
{

/** Creates or replaces a file, whole or not at all. Any thread but the audio thread.

    `write` fills a new file beside the old one, which gives way in one step once every byte is on the disk. The result
    is false when `write` returns false, when anything it wrote was lost (it needn't check), when the file's folder is
    missing or when a folder has the file's name: then the old file is as it was and nothing is left behind.
    A symbolic link stays, and the file that it leads to is replaced. */
[[nodiscard]] bool replaceFile (const juce::File& file, const std::function<bool (juce::OutputStream&)>& write);

[[nodiscard]] bool replaceFile (const juce::File& file, const juce::XmlElement& document,
                                const juce::XmlElement::TextFormat& format = {});

[[nodiscard]] bool replaceFile (const juce::File& file, const void* bytes, std::size_t size);

}
