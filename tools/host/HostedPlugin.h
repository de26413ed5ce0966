#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

/** The built plug-in, loaded from its VST3 bundle or its VST2 library as a workstation loads it. Message thread. */
class HostedPlugin
{
public:
    /** Loads it; when that fails, the error says why and there is no plug-in. */
    HostedPlugin (const juce::File& file, double sampleRate, int blockSize, juce::String& error);

    juce::AudioPluginInstance* get() const noexcept { return plugin.get(); }

    /** Gives the instrument the document of a song (root PYR_STATE), as a workstation that opens the song. */
    void setState (const juce::XmlElement& document);

    /** The document that the instrument hands a workstation to store; null when it hands none. */
    std::unique_ptr<juce::XmlElement> getState();

    /** One line for every parameter: index, name and value, separated by tabs. */
    juce::String describeParameters() const;

private:
    const bool isVst3;
    std::unique_ptr<juce::AudioPluginInstance> plugin;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (HostedPlugin)
};

}
