#pragma once

#include <juce_events/juce_events.h>

#include <cstdlib>

/** What the main() of our own programs begins with. */
namespace norx::program
{

/** The arguments after the program's name, in whatever letters they are written. */
inline juce::StringArray getArguments (int argc, char** argv)
{
#if JUCE_WINDOWS
    juce::ignoreUnused (argc, argv);        // these lack the letters of other alphabets
    return juce::JUCEApplicationBase::getCommandLineParameterArray();
#else
    juce::StringArray arguments;
    for (int i = 1; i < argc; ++i)
        arguments.add (juce::CharPointer_UTF8 (argv[i]));
    return arguments;
#endif
}

#if JUCE_LINUX
inline bool hasDisplay()
{
    const auto* name = std::getenv ("DISPLAY");
    return name != nullptr && *name != 0 && name != std::string_view ("none");
}

/** Without a display of its own a program has none. The framework would try display 0, where somebody may be working. */
inline void stayOffOthersScreens()
{
    if (! hasDisplay())
        setenv ("DISPLAY", "none", 1);
}
#else
inline bool hasDisplay() { return true; }
inline void stayOffOthersScreens() {}
#endif

}
