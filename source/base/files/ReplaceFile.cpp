#include "base/files/ReplaceFile.h"

#include <algorithm>

namespace norx
{

namespace
{
/** The framework's stream keeps no record of a write of which only the beginning found room. */
class CheckedStream : public juce::FileOutputStream
{
public:
    using FileOutputStream::FileOutputStream;

    bool write (const void* bytes, size_t size) override { return check (FileOutputStream::write (bytes, size)); }

    bool writeRepeatedByte (juce::uint8 byte, size_t count) override
    {
        return check (FileOutputStream::writeRepeatedByte (byte, count));
    }

    /** True when everything that was written is on the disk. */
    bool finish()
    {
        flush();
        return ! failed && getStatus().wasOk() && getFile().getSize() == length;
    }

private:
    bool check (bool written)
    {
        failed = failed || ! written;
        length = std::max (length, getPosition());      // writers may go back to complete a header
        return written;
    }

    juce::int64 length = 0;
    bool failed = false;
};

/** An empty File where links lead in a circle. */
juce::File followLinks (juce::File file)
{
    for (int hops = 0; hops < 32; ++hops)
    {
        const auto next = file.isSymbolicLink() ? file.getLinkedTarget() : file;
        if (next == file)
            return file;
        file = next;
    }
    return {};
}
}

bool replaceFile (const juce::File& file, const std::function<bool (juce::OutputStream&)>& write)
{
    const auto target = followLinks (file);
    if (target == juce::File() || target.isDirectory())
        return false;

    const juce::TemporaryFile temporary (target, juce::TemporaryFile::useHiddenFile);
    {
        CheckedStream stream (temporary.getFile());
        if (! stream.openedOk() || ! write (stream) || ! stream.finish())
            return false;
    }
    return temporary.overwriteTargetFileWithTemporary();
}

bool replaceFile (const juce::File& file, const juce::XmlElement& document, const juce::XmlElement::TextFormat& format)
{
    return replaceFile (file, [&] (juce::OutputStream& stream) {
        document.writeTo (stream, format);
        return true;
    });
}

bool replaceFile (const juce::File& file, const void* bytes, std::size_t size)
{
    return replaceFile (file, [=] (juce::OutputStream& stream) { return size == 0 || stream.write (bytes, size); });
}

}
