#pragma once

#include "tab/readers/TabLimits.h"

namespace norx
{

/** Reads numbers and texts from bytes in memory. Whatever isn't there is a TabReadFailure. */
class TabStream
{
public:
    explicit TabStream (TabBytes bytes) noexcept : rest (bytes) {}

    bool isExhausted() const noexcept { return rest.empty(); }

    TabBytes readBytes (size_t count)
    {
        requireOfTab (count <= rest.size());
        return std::exchange (rest, rest.subspan (count)).first (count);
    }

    void skipBytes (size_t count) { readBytes (count); }
    int readUnsignedByte() { return readBytes (1)[0]; }
    int readSignedByte() { return (std::int8_t) readBytes (1)[0]; }
    int readInt() { return (int) juce::ByteOrder::littleEndianInt (readBytes (4).data()); }

    /** The number of things that follow, each of a byte or more. A negative one is none. */
    int readCount (int most);

    /** A size, then as many characters. */
    juce::String readPlainText();

    /** A size, then a length byte and the characters. The length byte becomes the text's marker. */
    juce::String readIntSizedText();

    /** A field of this size that begins with a length byte. Behind that length lie leftovers of older texts. */
    juce::String readFixedText (size_t size);

private:
    TabBytes readSizedBytes();

    TabBytes rest;
};

/** UTF-8 if it is, else as Windows has it in the West. Ends at the first zero. */
juce::String tabBytesToText (TabBytes);

}
