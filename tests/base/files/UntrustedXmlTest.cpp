#include "base/files/UntrustedXml.h"

#include <gtest/gtest.h>

namespace norx
{

TEST (UntrustedXml, NestsAsDeepAsTheCallerAllows)
{
    const auto nested = [] (int depth)
    {
        return juce::String::repeatedString ("<a>", depth) + juce::String::repeatedString ("</a>", depth);
    };
    EXPECT_NE (parseUntrustedXml (nested (8)), nullptr);
    EXPECT_EQ (parseUntrustedXml (nested (9)), nullptr);
    EXPECT_NE (parseUntrustedXml (nested (20), 20), nullptr);
    EXPECT_EQ (parseUntrustedXml (nested (21), 20), nullptr);

    // Ways to hide levels from whoever counts them, or to feign their ends.
    const auto deep = nested (30);
    const auto thirty = [] (const char* text) { return juce::String::repeatedString (text, 30); };
    for (const auto& hidden : { "<!--><a x='-->" + deep + "'/>", "<?><a x='?>" + deep + "'/>",
                                "<a x=y z='" + deep + "'/>", "<a></a <a x='>" + deep + "'/>",
                                thirty ("<a>&</a>;") + thirty ("</a>"), thirty ("<a x='&'/>;'>") + thirty ("</a>") })
        EXPECT_EQ (parseUntrustedXml ("<r>" + hidden + "</r>"), nullptr) << hidden;

    EXPECT_NE (parseUntrustedXml ("<r x='R&amp;B > \"&#65;\"'><!-- <a> & -->&lt;<![CDATA[<a> & ]]></r>"), nullptr);
}

}
