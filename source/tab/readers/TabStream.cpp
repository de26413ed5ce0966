#include "tab/readers/TabStream.h"

#include <algorithm>

namespace norx
{

juce::String tabBytesToText (TabBytes bytes)
{
    // The framework looks at the bytes behind a sequence that was cut short: it gets a copy that ends properly.
    const std::string text (bytes.begin(), std::ranges::find (bytes, 0));
    const bool isCutShort = text.size() == 1 && (text[0] & 0x80) != 0;
    if (isCutShort)
        return juce::String::charToString (juce::CharacterFunctions::getUnicodeCharFromWindows1252Codepage (bytes[0]));
    return juce::String::createStringFromData (text.c_str(), (int) text.size());
}

static juce::String toMarkedText (int marker, TabBytes characters)
{
    const auto text = marker == 0 ? juce::String() : tabBytesToText (characters);
    return text.isEmpty() ? text : juce::String::charToString ((juce::juce_wchar) marker) + text;
}

int TabStream::readCount (int most)
{
    const auto count = std::max (0, readInt());
    requireOfTab (count <= most && (size_t) count <= rest.size());
    return count;
}

TabBytes TabStream::readSizedBytes() { return readBytes ((size_t) std::max (0, readInt())); }
juce::String TabStream::readPlainText() { return tabBytesToText (readSizedBytes()); }

juce::String TabStream::readIntSizedText()
{
    const auto bytes = readSizedBytes();
    return bytes.empty() ? juce::String() : toMarkedText (bytes[0], bytes.subspan (1));
}

juce::String TabStream::readFixedText (size_t size)
{
    const auto bytes = readBytes (size);
    return toMarkedText (bytes[0], bytes.subspan (1, std::min ((size_t) bytes[0], size - 1)));
}

}
