#include <gtest/gtest.h>
#include <juce_core/juce_core.h>

#include <locale>

#if JUCE_LINUX // on Windows the plug-in has libraries of its own

TEST (Language, OfTheHostChangesNoLetters)
{
    const auto capitals = juce::String::fromUTF8 ("IÄÉ"), small = juce::String::fromUTF8 ("iäé");

    // This program has set none, and C's own knows no letters but those of English.
    EXPECT_EQ (capitals.toLowerCase(), small);
    EXPECT_EQ (small.toUpperCase(), capitals);
    EXPECT_TRUE (small.equalsIgnoreCase (capitals));
    EXPECT_LT (juce::String ("b").compareNatural (juce::String::fromUTF8 ("Äh")), 0);
}

TEST (Language, OfTheHostChangesNoNumbers)
{
    struct German : std::numpunct<char>
    {
        char do_decimal_point() const override { return ','; }
        char do_thousands_sep() const override { return '.'; }
        std::string do_grouping() const override { return "\3"; }
    };
    const auto before = std::locale::global (std::locale (std::locale::classic(), new German));
    const juce::String rounded (12345.678, 1), shortest (12345.5);
    const auto stored = juce::var (0.5).toString();
    std::locale::global (before);

    EXPECT_EQ (rounded, "12345.7");
    EXPECT_EQ (shortest, "12345.5");
    EXPECT_EQ (stored, "0.5");
}

#endif
