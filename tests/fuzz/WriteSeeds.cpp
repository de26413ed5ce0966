#include "support/OwnTabs.h"

/** Writes our own song into the folder that is named, for the fuzzer to start from. */
int main (int, char** arguments)
{
    const auto folder = juce::File::getCurrentWorkingDirectory().getChildFile (juce::CharPointer_UTF8 (arguments[1]));
    for (const auto& tab : norx::makeOwnTabs())
        tab.writeTo (folder.getChildFile (tab.name));
}
