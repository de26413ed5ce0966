#include "base/UntrustedXml.h"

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
}

}
