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

}
