/*
 * Recognises a tab file's format by its first bytes, lets the matching reader fill a song, and
 * then completes it. Archives are passed on whole, as their unpackers need the first bytes, while
 * the older formats get only what follows the header. Any exception on the way ends in a null
 * song, so callers check for null and don't catch.
 */
#include "tab/readers/TabFile.h"

#include "tab/readers/QvGP5Reader.h"
#include "tab/readers/ScoreReader.h"
#include "tab/readers/TabArchives.h"
#include "tab/song/TabLayout.h"

namespace norx
{

static void readAnyFormat (TabBytes file, QvTabSong& song)
{
    constexpr size_t headerSize = 31;
    const std::string_view header (reinterpret_cast<const char*> (TabStream (file).readBytes (headerSize).data()),
                                   headerSize);

    if (header.starts_with ("BCFZ") || header.starts_with ("BCFS"))
        return ScoreReader (song, ScoreDialect::gpx).read (openGpxContainer (file));
    if (header.starts_with ("PK"))
        return ScoreReader (song, ScoreDialect::gp).read (openGpZip (file));

    constexpr std::string_view signature = "FICHIER GUITAR PRO ";
    // The first byte is left out of the comparison. The signature has 19 characters, so the
    // version begins at 20.
    requireOfTab (header.substr (1).starts_with (signature));
    const auto version = header.substr (1 + signature.size());
    const auto body = file.subspan (headerSize);

    if (version.starts_with ("v3"))
        return QvGP3Reader (body, song).read();
    if (version.starts_with ("v4") || version.starts_with ("L4.06"))
        return QvGP4Reader (body, song).read();

    requireOfTab (version.starts_with ("v5"));
    QvGP5Reader (body, song, ! version.starts_with ("v5.00")).read();
}

std::unique_ptr<QvTabSong> readTabSong (TabBytes file)
{
    try
    {
        auto song = std::make_unique<QvTabSong>();
        readAnyFormat (file, *song);

        // Runs for every format: a tempo of 0 or less becomes 120, and 5000 becomes 1000.
        song->tempo = song->tempo > 0 ? std::min (song->tempo, 1000) : 120;
        // Needs the complete track, so it follows the reader.
        for (auto& track : song->tracks)
            layOutTrack (track);
        return song;
    }
    catch (const std::exception&)       // also when memory runs out
    {
        return nullptr;
    }
}

/** Empty when there is no such file, or none that a tab would fill. */
static juce::MemoryBlock readBytes (const juce::File& file)
{
    // Devices and pipes have no size, and might never end.
    juce::MemoryBlock bytes;
    // The size is checked before loading, so a huge file never gets into memory.
    if (const auto size = file.getSize(); size > 0 && (size_t) size <= maxTabBytes)
        file.loadFileAsData (bytes);
    return bytes;
}

static std::unique_ptr<QvTabSong> readNamedSong (const juce::MemoryBlock& bytes, const juce::String& fileName)
{
    auto song = readTabSong ({ static_cast<const std::uint8_t*> (bytes.getData()), bytes.getSize() });
    // The name gets the same leading letter as a title from a score document.
    if (song != nullptr && song->title.isEmpty())
        song->title = "t" + fileName;
    return song;
}

std::unique_ptr<QvTabSong> readTabFile (const juce::File& file)
{
    return readNamedSong (readBytes (file), file.getFileNameWithoutExtension());
}

std::shared_ptr<const QvTabSong> OpenTabs::read (const juce::File& file)
{
    // The key holds the file's bytes, so an edited file isn't mistaken for its former state. The
    // name belongs to it because an untitled song takes its title from there: equal contents under
    // two names can give different songs.
    return songs.get ({ readBytes (file), file.getFileNameWithoutExtension() },
                      [] (auto& key) { return readNamedSong (key.first, key.second); });
}

}
