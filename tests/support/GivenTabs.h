#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** Guitar Pro files that others wrote may not lie in the project: whoever has some names their folder in NORX_TABS,
    together with what other readers find in them (TabFilesTest.cpp). Without it, the tests that want them are skipped. */
inline juce::File getGivenTabs()
{
    const auto folder = juce::SystemStats::getEnvironmentVariable ("NORX_TABS", {});
    return folder.isEmpty() ? juce::File() : juce::File (folder);
}

}
