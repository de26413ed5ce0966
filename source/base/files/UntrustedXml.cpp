#include "base/files/UntrustedXml.h"

#include <string_view>
#include <unordered_set>

namespace norx
{

static constexpr auto none = std::string_view::npos;
static constexpr juce::int64 largestText = 64 << 20;

namespace
{
/** Counts what the framework's reader takes its time for: a second is enough for what passes. */
class Effort
{
public:
    explicit Effort (size_t mostPiecesAllowed) : mostPieces (mostPiecesAllowed) {}

    /** An element, an attribute, a piece of text or an entity. */
    void addPiece() noexcept { ++pieces; }

    /** The reader keeps the names of all documents in one sorted list. */
    void addName (std::string_view name)
    {
        addPiece();
        if (names.size() <= mostNames)
            names.insert (name);
    }

    /** The reader copies an attribute's value for every entity in it. */
    void addValue (size_t length, size_t numEntities) noexcept
    {
        bytesCopied += (double) length * (double) numEntities;
    }

    bool isBearable() const noexcept
    {
        return pieces <= mostPieces && names.size() <= mostNames && bytesCopied <= mostBytesCopied;
    }

private:
    static constexpr size_t mostNames = 4096;
    static constexpr double mostBytesCopied = 1.0e11;

    const size_t mostPieces;
    size_t pieces = 0;
    std::unordered_set<std::string_view> names;
    double bytesCopied = 0.0;
};

/** Refuses whatever the framework's forgiving reader might nest differently than it is counted here, and what it would
    sit over for minutes. */
class Inspection
{
public:
    Inspection (std::string_view textToRead, int deepestLevel, size_t mostPieces)
        : text (textToRead), deepest (deepestLevel), effort (mostPieces)
    {
    }

    bool isHarmless();

private:
    bool hasPlainEntities (std::string_view part, size_t& count);
    bool skipPlainTag (size_t& position);

    const std::string_view text;
    const int deepest;
    Effort effort;
};

/** The reader takes all up to the next semicolon for an entity's name, and would lose the markup in between. */
bool Inspection::hasPlainEntities (std::string_view part, size_t& count)
{
    for (size_t position = 0; (position = part.find ('&', position)) != none; ++count)
    {
        effort.addPiece();
        if ((position = part.find_first_of (";<>\"'", position)) == none || part[position] != ';')
            return false;
    }
    return true;
}

/** Moves on to the tag's last character. Its values hold no markup; outside them it holds plain names only. */
bool Inspection::skipPlainTag (size_t& position)
{
    for (++position; position < text.size() && text[position] != '>'; ++position)
    {
        const auto c = text[position], before = text[position - 1];
        const auto startsName = std::string_view ("< \t\r\n\"'").find (before) != none;
        if (c == '<' || c < 0 || (startsName && (c == '-' || c == '.' || (c >= '0' && c <= '9'))))
            return false;
        if (startsName && std::string_view ("/= \t\r\n\"'").find (c) == none)
            effort.addName (text.substr (position, text.find_first_of ("/= \t\r\n\"'<>", position) - position));

        if (c == '"' || c == '\'')
        {
            const auto start = position + 1;
            position = text.find (c, start);
            const auto value = text.substr (start, position - start);
            size_t numEntities = 0;
            if (position == none || value.find ('<') != none || ! hasPlainEntities (value, numEntities))
                return false;
            effort.addValue (value.size(), numEntities);
        }
    }
    return position < text.size() && effort.isBearable();
}

bool Inspection::isHarmless()
{
    int depth = 0;
    for (size_t position = 0, end = 0; (position = text.find ('<', end)) != none; end = position)
    {
        const auto rest = text.substr (position);
        const auto skip = [&] (std::string_view opening, std::string_view ending) {
            return rest.starts_with (opening) && (position = text.find (ending, position + opening.size())) != none;
        };

        size_t numEntities = 0;
        if (! hasPlainEntities (text.substr (end, position - end), numEntities))
            return false;
        effort.addPiece();

        if (skip ("<!--", "-->") || skip ("<![CDATA[", "]]>") || skip ("<?", "?>"))
            continue;

        if (rest.starts_with ("<!") || rest.starts_with ("<?") || ! skipPlainTag (position))
            return false;

        depth += rest[1] == '/' ? -1 : text[position - 1] == '/' ? 0 : 1;
        if (depth > deepest)
            return false;
    }
    return effort.isBearable();
}
}

std::unique_ptr<juce::XmlElement> parseUntrustedXml (const juce::String& text, int deepest, size_t mostPieces)
{
    const std::string_view bytes (text.toRawUTF8(), text.getNumBytesAsUTF8());
    const auto isReadable =
        (juce::int64) bytes.size() <= largestText && Inspection (bytes, deepest, mostPieces).isHarmless();
    return isReadable ? juce::parseXML (text) : nullptr;
}

juce::String readUntrustedText (const juce::File& file)
{
    // A pipe or a device has no size and might never end.
    const auto size = file.existsAsFile() ? file.getSize() : 0;
    return size > 0 && size <= largestText ? file.loadFileAsString() : juce::String();
}

std::unique_ptr<juce::XmlElement> readUntrustedXml (const juce::File& file, int deepest)
{
    return parseUntrustedXml (readUntrustedText (file), deepest);
}

}
