#include "HostedPlugin.h"

namespace norx
{

namespace
{
    /** On Windows a bundle is opened through the library inside it. */
    juce::File getModule (const juce::File& bundle)
    {
        const auto inside = bundle.getChildFile ("Contents/x86_64-win").getChildFile (bundle.getFileName());
        return inside.existsAsFile() ? inside : bundle;
    }
}

HostedPlugin::HostedPlugin (const juce::File& bundle, double sampleRate, int blockSize, juce::String& error)
{
    juce::OwnedArray<juce::PluginDescription> found;
    format.findAllTypesForFile (found, getModule (bundle).getFullPathName());

    if (found.isEmpty())
        error = "No plug-in in " + bundle.getFullPathName();
    else
        plugin = format.createInstanceFromDescription (*found.getFirst(), sampleRate, blockSize, error);
}

void HostedPlugin::setState (const juce::XmlElement& document)
{
    juce::MemoryBlock chunk;
    juce::AudioProcessor::copyXmlToBinary (document, chunk);

    juce::XmlElement song ("VST3PluginState");
    song.createNewChildElement ("IComponent")->addTextElement (chunk.toBase64Encoding());

    juce::MemoryBlock data;
    juce::AudioProcessor::copyXmlToBinary (song, data);
    plugin->setStateInformation (data.getData(), static_cast<int> (data.getSize()));
}

std::unique_ptr<juce::XmlElement> HostedPlugin::getState()
{
    juce::MemoryBlock data, chunk;
    plugin->getStateInformation (data);
    const auto song = juce::AudioProcessor::getXmlFromBinary (data.getData(), static_cast<int> (data.getSize()));

    if (song == nullptr || ! chunk.fromBase64Encoding (song->getChildElementAllSubText ("IComponent", {})))
        return nullptr;

    return juce::AudioProcessor::getXmlFromBinary (chunk.getData(), static_cast<int> (chunk.getSize()));
}

juce::String HostedPlugin::describeParameters() const
{
    juce::String lines;

    for (auto* parameter : plugin->getParameters())
    {
        const auto name = parameter->getName (1000);

        if (! name.startsWith ("MIDI CC "))   // the format's own, one for every controller and channel
            lines << parameter->getParameterIndex() << "\t" << name << "\t"
                  << parameter->getCurrentValueAsText() << "\n";
    }
    return lines;
}

}
