// The framework's VST2 hosting, compiled for this program alone: nothing else in the project loads a plug-in, so the
// shared library goes without it and without the VST2 headers.
#define JUCE_CORE_INCLUDE_NATIVE_HEADERS 1
#define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#define JUCE_GUI_BASICS_INCLUDE_SCOPED_THREAD_DPI_AWARENESS_SETTER 1
#define VST_LOGGING 0

#include <juce_audio_processors/juce_audio_processors.h>
#include <juce_gui_extra/juce_gui_extra.h>

#include <algorithm>

// What that code expects from the rest of its module.
namespace juce
{
static bool arrayContainsPlugin (const OwnedArray<PluginDescription>& list, const PluginDescription& wanted)
{
    return std::ranges::any_of (list, [&] (const auto* plugin) { return plugin->isDuplicateOf (wanted); });
}

/** A HostedPlugin comes and goes on that thread. */
static void callOnMessageThread (const std::function<void()>& function)
{
    JUCE_ASSERT_MESSAGE_THREAD
    function();
}
}

#include <juce_audio_processors/format_types/juce_VSTPluginFormat.cpp>
