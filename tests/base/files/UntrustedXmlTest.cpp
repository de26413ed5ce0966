#include "base/files/UntrustedXml.h"
#include "support/HarmfulXml.h"

#include <gtest/gtest.h>

namespace norx
{

TEST (UntrustedXml, NestsAsDeepAsTheCallerAllows)
{
    const auto nested = [] (int depth) {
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

TEST (UntrustedXml, NoTextTakesLong)
{
    const auto numbered = [] (std::string before, std::string after) {
        return [=] (int i) { return before + std::to_string (i * 7919LL % 10000019) + after; };
    };
    const auto always = [] (std::string piece) { return [=] (int) { return piece; }; };

    struct Shape
    {
        const char* name;
        std::string head;
        std::function<std::string (int)> piece;
        std::string tail;
    };
    // clang-format off
    const Shape shapes[]
    {
        { "entities in an attribute", "<a b=\"", always ("&lt;"), "\"/>" },
        { "entities in a text", "<a>", always ("&b;"), "</a>" },
        { "names of attributes", "<a", numbered (" b", "=''"), "/>" },
        { "names of elements", "<a>", numbered ("<b", "/>"), "</a>" },
        { "attributes", "<a", always (" b=''"), "/>" },
        { "elements", "<a>", always ("<b/>"), "</a>" },
        { "elements between texts", "<a>", always ("<b/>c"), "</a>" },
        { "pieces of a text", "<a>", always ("<![CDATA[b]]>"), "</a>" },
        { "comments", "<a>", always (" <!---->"), "</a>" },
        { "open comments", "<a>", always ("<!--"), "</a>" },
        { "levels", "", always ("<a>"), "" }
    };
    // clang-format on
    for (const auto& shape : shapes)
        for (const size_t size : { 1 << 20, 8 << 20 })
        {
            const auto text = fillXml (shape.head, shape.piece, shape.tail, size);
            EXPECT_LT (secondsOf ([&] { parseUntrustedXml (text); }), bearableSeconds) << shape.name << ", " << size;
        }

    EXPECT_NE (parseUntrustedXml (fillXml ("<a b='", always ("&#20013;"), "'/>", 50000)), nullptr) << "a long name";
    EXPECT_NE (parseUntrustedXml (fillXml ("<a>", always ("<b c='1' d='2'/>"), "</a>", 2 << 20)), nullptr);
}

}
