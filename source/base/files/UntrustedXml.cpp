#include "base/files/UntrustedXml.h"

#include <string_view>

namespace norx
{

static constexpr auto none = std::string_view::npos;

/** The reader takes all up to the next semicolon for an entity's name, and would lose the markup in between. */
static bool hasPlainEntities (std::string_view text)
{
    for (size_t position = 0; (position = text.find ('&', position)) != none;)
        if ((position = text.find_first_of (";<>\"'", position)) == none || text[position] != ';')
            return false;
    return true;
}

/** Moves on to the tag's last character. Its values hold no markup; outside them it holds plain names only. */
static bool skipPlainTag (std::string_view text, size_t& position)
{
    for (++position; position < text.size() && text[position] != '>'; ++position)
    {
        const auto c = text[position], before = text[position - 1];
        const auto startsName = std::string_view ("< \t\r\n\"'").find (before) != none;
        if (c == '<' || c < 0 || (startsName && (c == '-' || c == '.' || (c >= '0' && c <= '9'))))
            return false;

        if (c == '"' || c == '\'')
        {
            const auto start = position + 1;
            position = text.find (c, start);
            const auto value = text.substr (start, position - start);
            if (position == none || value.find ('<') != none || ! hasPlainEntities (value))
                return false;
        }
    }
    return position < text.size();
}

/** Refuses whatever the framework's forgiving reader might nest differently than it is counted here. */
static bool isHarmless (std::string_view text, int deepest)
{
    int depth = 0;
    for (size_t position = 0, end = 0; (position = text.find ('<', end)) != none; end = position)
    {
        const auto rest = text.substr (position);
        const auto skip = [&] (std::string_view opening, std::string_view ending)
        {
            return rest.starts_with (opening) && (position = text.find (ending, position + opening.size())) != none;
        };

        if (! hasPlainEntities (text.substr (end, position - end)))
            return false;

        if (skip ("<!--", "-->") || skip ("<![CDATA[", "]]>") || skip ("<?", "?>"))
            continue;

        if (rest.starts_with ("<!") || rest.starts_with ("<?") || ! skipPlainTag (text, position))
            return false;

        depth += rest[1] == '/' ? -1 : text[position - 1] == '/' ? 0 : 1;
        if (depth > deepest)
            return false;
    }
    return true;
}

std::unique_ptr<juce::XmlElement> parseUntrustedXml (const juce::String& text, int deepest)
{
    return isHarmless ({ text.toRawUTF8(), text.getNumBytesAsUTF8() }, deepest) ? juce::parseXML (text) : nullptr;
}

}
