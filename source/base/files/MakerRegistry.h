#pragma once

#include <juce_core/juce_core.h>

/** What an installer has noted of the product for its next run: in the registry on Windows, elsewhere in a file. The
    instrument keeps these notes true, and never begins one. */
namespace norx::MakerRegistry
{

/** Does nothing unless the value exists. Failures are silent. */
void replaceValue (const juce::String& name, const juce::String& text);

#if ! JUCE_WINDOWS
/** In the format of the framework's properties files. */
juce::File getFile();
#endif

}
