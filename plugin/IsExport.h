#pragma once

namespace juce
{
class AudioProcessor;
}

namespace norx
{

/** Whether a host exports that doesn't say so. The plug-in's formats ask with every block, before it. */
bool isExport (juce::AudioProcessor&, int numSamples);

}
