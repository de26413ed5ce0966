#include "core/Norx3AudioProcessor.h"
#include "ui/editor/Norx3AudioProcessorEditor.h"

/** The framework's format wrappers call this for every instance of the instrument. */
juce::AudioProcessor* JUCE_CALLTYPE createPluginFilter()
{
    return new norx::Norx3AudioProcessor (norx::Norx3AudioProcessorEditor::create);
}
