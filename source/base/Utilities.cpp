#include "base/Utilities.h"

#include <bit>

namespace norx
{

juce::String decodeUtf8 (const char* text)
{
    // Song files bring any bytes: a damaged sequence yields what could be read of it and ends where it should have.
    juce::String result;

    while (*text != 0)
    {
        const auto lead = (unsigned char) *text++;
        auto code = (juce::juce_wchar) lead;

        if (lead >= 0x80)
        {
            const auto following = juce::jmin (3, std::countl_one ((unsigned char) (lead << 1)));
            code = lead & (0x7fu >> following);
            bool complete = true;

            for (int i = 0; i < following && *text != 0; ++i, ++text)
            {
                complete = complete && ((unsigned char) *text & 0xc0) == 0x80;

                if (complete)
                    code = (code << 6) | ((unsigned char) *text & 0x3f);
            }
        }

        const auto isLegal = code >= 32 && ! juce::String ("\"*/:<>?\\|").containsChar (code) && code <= 0x10ffff
                          && (code < 0xd800 || code > 0xdfff);

        if (isLegal)
            result += code;
    }

    return result;
}

juce::String toPlainNumber (const juce::String& text, double interval, double maximum)
{
    const auto typed = text.upToFirstOccurrenceOf (":", false, false).trim();
    const auto number = typed.initialSectionContainingOnly ("+-0123456789.,"), unit = typed.substring (number.length());

    if (number.isNotEmpty() && unit.trimStart().startsWithIgnoreCase ("k"))
        return juce::String (1000.0 * toPlainNumber (number, 0.0, maximum).getDoubleValue());

    const auto last = number.lastIndexOfAnyOf (".,");
    const auto whole = number.substring (0, last).removeCharacters (".,"), rest = number.substring (last + 1);

    if (last < 0)
        return typed;

    if (number.indexOfAnyOf (".,") != last && ! (number.containsChar ('.') && number.containsChar (',')))
        return typed.replaceCharacter (',', '.'); // no number at all

    const auto isWhole = interval >= 1.0 && rest.length() == 3 && number.indexOfAnyOf (".,") == last
                      && whole.getIntValue() != 0 && std::abs ((whole + rest).getDoubleValue()) <= maximum;
    return whole + (isWhole ? "" : ".") + rest + unit;
}

}
