/*
 * These tests check that font specs resolve to the faces the program carries, that the shared
 * fonts follow the language, and that needed letters and signs have outlines. A FontSpec looks up
 * family and style to find an embedded index, and createFont() then makes a font of the wanted
 * height. Outlines are taken from a GlyphArrangement laid out at 0, 0, so y 0 is the baseline. The
 * language is process-wide, and the language test sets it before each group of checks.
 */
#include "ui/kit/looks/Typefaces.h"

#include "base/Language.h"

#include <gtest/gtest.h>

namespace norx
{

TEST (Typefaces, SpecsFindTheCarriedFaceOrFallBack)
{
    struct Case
    {
        const char* family;
        const char* style;
        float height;
        int index;
        const char* face;
    };

    // Family and style together select the index, so DINPro takes up three of them. Several
    // families share one real face: both DINPro and Helvetica end up as Roboto.
    for (const auto& [family, style, height, index, face] :
         std::initializer_list<Case> { { "DINPro", "Regular", 16, 0, "Roboto" },
                                       { "DINPro", "Medium", 14, 1, "Roboto" },
                                       { "DINPro", "Bold", 16, 2, "Roboto" },
                                       { "Helvetica", "Regular", 14, 3, "Roboto" },
                                       { "Helvetica", "Bold", 14, 4, "Roboto" },
                                       { "HelveticaNeue LT 67 MdCn", "Regular", 18, 5, "Roboto Condensed" },
                                       { "FZHei-B01S", "Regular", 14, 6, "Droid Sans Fallback" },
                                       { "FZDaHei-B02S", "Regular", 14, 7, "Droid Sans Fallback" },
                                       { "VantrelTab", "Bold", 12, 8, "VantrelTab" } })
    {
        const FontSpec spec (family, style, height);
        const auto font = spec.createFont();
        EXPECT_EQ (spec.embeddedIndex, index) << family;
        EXPECT_FLOAT_EQ (font.getHeight(), height);
        // Only the beginning is compared, so a face name that also carries its style still
        // matches.
        EXPECT_TRUE (font.getTypefacePtr()->getName().startsWith (face))
            << family << " is " << font.getTypefacePtr()->getName();
    }

    const FontSpec unknown ("dinpro", "Medium", 16);           // names are told apart by their case
    // A failed lookup replaces the whole request, not just the family: Medium at 16 becomes
    // Regular at 13.
    EXPECT_EQ (unknown.embeddedIndex, -1);
    EXPECT_EQ (unknown.family, "SimSun");
    EXPECT_EQ (unknown.style, "Regular");
    EXPECT_FLOAT_EQ (unknown.height, 13);
}

TEST (Typefaces, ChangingAFontLeavesTheNextOneAlone)
{
    auto font = baseFontSpec.createFont();
    font.setHeight (40);
    font.setBold (true);
    // Changing one created font must not reach the spec or later fonts, so the height is 16 again
    // and not 40.
    EXPECT_FLOAT_EQ (baseFontSpec.createFont().getHeight(), 16);
    // Two fonts from one spec must share the same typeface object.
    EXPECT_EQ (baseFontSpec.createFont().getTypefacePtr(), baseFontSpec.createFont().getTypefacePtr());
}

TEST (Typefaces, FollowTheLanguage)
{
    // With no language chosen, the getters must hand out the plain JUCE font.
    setLanguage (-1);               // as before one is chosen
    EXPECT_EQ (getBodyFont(), juce::Font());
    EXPECT_EQ (getTitleFont(), juce::Font());

    struct Case
    {
        int language;
        float body, title, header;
        const char* text;
    };
    for (const auto& [language, body, title, header, text] :
         std::initializer_list<Case> { { 0, 14, 18, 14, "String" },
                                       { 1, 14, 16, 14, "\xe5\xbc\xa6\xe8\xb0\x83\xe9\x9f\xb3MIDI2" },
                                       { 2, 15, 16, 16, "Cord\xc3\xa9" } })
    {
        setLanguage (language);
        EXPECT_FLOAT_EQ (getBodyFont().getHeight(), body);
        EXPECT_FLOAT_EQ (getTitleFont().getHeight(), title);
        EXPECT_FLOAT_EQ (getTableHeaderFont().getHeight(), header);

        // every letter has an outline, and not the box of a missing one
        const auto outlineOf = [] (const juce::Font& font, juce::juce_wchar letter) {
            juce::GlyphArrangement line;
            line.addLineOfText (font, juce::String::charToString (letter), 0, 0);
            juce::Path outline;
            line.createPath (outline);
            return outline.toString();
        };
        for (const auto& font : { getBodyFont(), getTitleFont(), getTableHeaderFont() })
            for (const auto letter : juce::String::fromUTF8 (text))
            {
                EXPECT_TRUE (outlineOf (font, letter).isNotEmpty()) << language;
                // 0xe123 lies in Unicode's private use area and stands in for a letter the font
                // lacks. A letter with the same outline would be missing too.
                EXPECT_NE (outlineOf (font, letter), outlineOf (font, 0xe123)) << language << " " << (int) letter;
            }
    }
}

/** The sheet places its signs by their height; each must lie where its line of text expects it. */
TEST (Typefaces, TablatureSignsLieInTheirLines)
{
    // The bounds are relative to the baseline at y 0, with negative values above it. The size is
    // changed on a copy of the font.
    const auto boundsOf = [] (const char* text, float height) {
        juce::GlyphArrangement line;
        line.addLineOfText (tabFontSpec.createFont().withHeight (height), text, 0, 0);
        juce::Path outline;
        line.createPath (outline);
        return outline.getBounds();
    };

    for (const char* sign : { "0", "1", "2", "3", "4", "5", "6", "7", "8", "9" })
    {
        EXPECT_NEAR (boundsOf (sign, 30).getCentreY(), 0, 0.5f) << sign;       // numerals stand across the baseline
        // At a font height of 30 a numeral is 18 high, so being centred it reaches about 9 above
        // and 9 below the baseline.
        EXPECT_NEAR (boundsOf (sign, 30).getHeight(), 18, 0.5f) << sign;
    }
    // Each group of signs is tried at its own height. Empty bounds would mean that the face has no
    // drawing for the sign.
    for (const auto& [signs, height] :
         { std::pair ("FGHIJ", 26.0f), std::pair ("efghi:;<", 12.0f), std::pair ("mno", 20.0f),
           std::pair ("pqr", 30.0f), std::pair ("s", 50.0f), std::pair ("tuvwxy", 10.0f) })
        for (const char* sign = signs; *sign != 0; ++sign)
            EXPECT_FALSE (boundsOf (juce::String::charToString (*sign).toRawUTF8(), height).isEmpty()) << *sign;

    // A wave is 5 wide at height 20 and so 4 wide at the spec's height of 16. Four of them must
    // measure 16 with no gap added.
    EXPECT_NEAR (tabFontSpec.createFont().getStringWidthFloat ("mmmm"), 4 * 5.0f * 16.0f / 20.0f, 0.1f); // waves join
    // The ascent is the share 1716 / 2134 of the height, about 12.87 at 16. Signs are placed from
    // it, so another value would shift them off their lines.
    EXPECT_NEAR (tabFontSpec.createFont().getAscent(), 16 * 1716.0f / 2134.0f, 0.01f);
}

// One ideograph among Latin letters is enough. Kana alone don't count, and an empty text has none.
TEST (Typefaces, ChineseTextIsRecognised)
{
    EXPECT_TRUE (containsCjkIdeograph ("Take \xe4\xb8\xad 2")); // U+4E2D
    EXPECT_FALSE (containsCjkIdeograph ("\xe3\x81\x82")); // a kana
    EXPECT_FALSE (containsCjkIdeograph ("Take 2"));
    EXPECT_FALSE (containsCjkIdeograph (""));
}

}
