#include "base/UntrustedXml.h"

#include <string_view>

namespace norx
{

static bool isHarmless (std::string_view text, int deepest)
{
    constexpr auto none = std::string_view::npos;

    int depth = 0;
    for (size_t position = 0; (position = text.find ('<', position)) != none;)
    {
        const auto rest = text.substr (position);
        const auto skipPast = [&] (std::string_view ending)
        {
            position = text.find (ending, position);
            return position != none;
        };

        if (rest.starts_with ("<!--") || rest.starts_with ("<![CDATA[") || rest.starts_with ("<?"))
        {
            if (! skipPast (rest[1] == '?' ? "?>" : rest[2] == '-' ? "-->" : "]]>"))
                return false;
        }
        else if (rest.starts_with ("<!"))
        {
            return false;
        }
        else if (rest.starts_with ("</"))
        {
            --depth;
            ++position;
        }
        else
        {
            // An attribute's value may hold anything but its own quote; outside, a tag holds plain names only.
            for (++position; position < text.size() && text[position] != '>'; ++position)
            {
                const auto c = text[position], before = text[position - 1];
                const auto startsName = std::string_view ("< \t\r\n\"'").find (before) != none;
                if (c == '<' || c < 0 || (startsName && (c == '-' || c == '.' || (c >= '0' && c <= '9')))
                    || ((c == '"' || c == '\'') && (position = text.find (c, position + 1)) == none))
                    return false;
            }
            if (position >= text.size())
                return false;
            if (text[position - 1] != '/' && ++depth > deepest)
                return false;
        }
    }
    return true;
}

std::unique_ptr<juce::XmlElement> parseUntrustedXml (const juce::String& text, int deepest)
{
    return isHarmless ({ text.toRawUTF8(), text.getNumBytesAsUTF8() }, deepest) ? juce::parseXML (text) : nullptr;
}

}
