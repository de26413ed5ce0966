#include "core/Norx3AudioProcessor.h"

/** The framework's format wrappers call this for every instance of the instrument. */
juce::AudioProcessor* JUCE_CALLTYPE createPluginFilter()
{
    return new norx::Norx3AudioProcessor();
}
