/*
 * Unpacks the score document from the two kinds of archive. A gpx container is decompressed bit by
 * bit if its fourth byte says so, and the resulting image is then searched, sector by sector, for
 * the score's file entry. A gp file is opened with JUCE's zip reader. Sizes and offsets found in
 * the data are checked against what is really there before bytes are copied.
 */
#include "tab/readers/TabArchives.h"

#include "tab/readers/TabStream.h"

#include <algorithm>
#include <cstring>

namespace norx
{

namespace
{
/** Bits from the top of each byte; zeros behind the end. */
class BitReader
{
public:
    explicit BitReader (TabBytes bytesToRead) : bytes (bytesToRead) {}

    bool isExhausted() const noexcept { return position >= bytes.size() * 8; }

    /** Up to 16; the first is the highest. */
    size_t readBits (size_t count) noexcept
    {
        // Three bytes always suffice: at most 7 bits are already used in the first, and 7 + 16 is
        // below 24. At bit 3 with a count of 4 the window is shifted down by 17.
        size_t window = 0;
        for (auto index = position / 8; index < position / 8 + 3; ++index)
            window = window << 8 | (index < bytes.size() ? bytes[index] : 0);

        const auto value = window >> (24 - position % 8 - count) & ((size_t { 1 } << count) - 1);
        position += count;
        return value;
    }

    size_t readBitsLowestFirst (size_t count) noexcept
    {
        // Turns the order of the bits round: 1, 1, 0 is read as 6 and becomes 3.
        size_t value = 0;
        for (auto bits = readBits (count); count-- > 0; bits >>= 1)
            value = value << 1 | (bits & 1);
        return value;
    }

private:
    TabBytes bytes;
    size_t position = 0;
};

std::vector<std::uint8_t> decompressBcfz (TabBytes packed)
{
    const auto length = (size_t) (std::uint32_t) TabStream (packed).readInt();
    requireOfTab (length <= maxTabBytes);

    BitReader in (packed.subspan (4));
    std::vector<std::uint8_t> out;
    // Also ends when the input runs out, so the result can be shorter than the stated length.
    while (out.size() < length && ! in.isExhausted())
    {
        if (in.readBits (1) == 0)
        {
            // A 0 bit announces up to three bytes that are stored as they are.
            for (auto count = in.readBitsLowestFirst (2); count > 0; --count)
                out.push_back ((std::uint8_t) in.readBits (8));
            continue;
        }

        // A 1 bit announces a repetition of earlier output. The count is capped at the offset, so
        // source and target never overlap: an offset of 4 and a count of 9 copy 4 bytes.
        const auto wordSize = in.readBits (4), end = out.size();
        const auto offset = in.readBitsLowestFirst (wordSize);
        const auto count = std::min (offset, in.readBitsLowestFirst (wordSize));
        requireOfTab (offset <= end);
        out.resize (end + count);
        // The pointers are taken after the resize, which may move the buffer.
        std::copy_n (out.data() + end - offset, count, out.data() + end);
    }
    return out;
}

std::vector<std::uint8_t> findScoreFile (TabBytes image)
{
    constexpr size_t sectorSize = 4096, nameAt = 4, sizeAt = 140, sectorsAt = 148;
    constexpr char scoreName[] = "score.gpif";
    constexpr size_t fileEntry = 2;

    // Reads as 0 behind the end, which also ends a sector list that runs out of the image.
    const auto numberAt = [image] (size_t offset) -> size_t {
        return offset + 4 <= image.size() ? juce::ByteOrder::littleEndianInt (image.data() + offset) : 0;
    };

    std::vector<std::uint8_t> score;
    // Counted over all files together, so lists that name the same sectors again and again are
    // refused instead of growing the score without limit.
    auto sectorsLeft = image.size() / sectorSize + 1;        // no sector belongs to two files

    for (size_t entry = sectorSize; entry + sectorsAt <= image.size(); entry += sectorSize)
    {
        if (numberAt (entry) != fileEntry)
            continue;

        // The comparison includes the final zero, so a longer name that only begins like this
        // doesn't match.
        const bool isScore = std::memcmp (image.data() + entry + nameAt, scoreName, sizeof scoreName) == 0;
        const auto size = numberAt (entry + sizeAt);
        if (isScore)
            score.clear();

        for (auto list = entry + sectorsAt; numberAt (list) != 0; list += 4)
        {
            const auto start = numberAt (list) * sectorSize;
            requireOfTab (sectorsLeft-- > 0);
            if (start >= image.size())
                break;

            if (isScore)
            {
                // The last sector is usually filled in part: a size of 5000 takes 4096 bytes and
                // then 904. The score never exceeds size, so the subtraction can't wrap.
                const auto count = std::min ({ sectorSize, image.size() - start, size - score.size() });
                score.insert (score.end(), image.data() + start, image.data() + start + count);
            }
            // Moves the search behind the file's furthest sector, so that its contents aren't
            // taken for entries.
            entry = std::max (entry, start);
        }
    }
    return score;
}
}

std::vector<std::uint8_t> openGpxContainer (TabBytes file)
{
    if (TabStream (file).readBytes (4)[3] != 'Z')
        return findScoreFile (file.subspan (4));

    const auto unpacked = decompressBcfz (file.subspan (4));
    // The unpacked image begins with four bytes of its own, and sector offsets count from behind
    // them.
    requireOfTab (unpacked.size() >= 4);
    return findScoreFile (TabBytes (unpacked).subspan (4));
}

std::vector<std::uint8_t> openGpZip (TabBytes file)
{
    // The stream refers to the file's bytes without copying them, so they must stay alive until
    // the score is read.
    juce::MemoryInputStream source (file.data(), file.size(), false);
    juce::ZipFile archive (source);
    const auto index = archive.getIndexOfFileName ("Content/score.gpif");
    const std::unique_ptr<juce::InputStream> in (archive.createStreamForEntry (index));
    requireOfTab (in != nullptr);

    // The size that the archive names may be a lie.
    std::vector<std::uint8_t> score;
    score.reserve (std::min ((size_t) archive.getEntry (index)->uncompressedSize, maxTabBytes));
    std::uint8_t piece[16384];
    for (int count; (count = (int) in->read (piece, sizeof piece)) > 0;)
    {
        // Checks what was really unpacked, piece by piece, before it is stored.
        requireOfTab (score.size() + (size_t) count <= maxTabBytes);
        score.insert (score.end(), piece, piece + count);
    }
    return score;
}

}
