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

template <typename Format>
std::unique_ptr<juce::AudioPluginInstance> load (const juce::File& module, double sampleRate, int blockSize,
                                                 juce::String& error)
{
    Format format;
    juce::OwnedArray<juce::PluginDescription> found;
    format.findAllTypesForFile (found, module.getFullPathName());

    if (! found.isEmpty())
        return format.createInstanceFromDescription (*found.getFirst(), sampleRate, blockSize, error);

    error = "No plug-in in " + module.getFullPathName();
    return nullptr;
}

/** The framework stores what a VST3 hands it inside a document of its own. */
void setVst3Chunk (juce::AudioPluginInstance& plugin, const juce::MemoryBlock& chunk)
{
    juce::XmlElement song ("VST3PluginState");
    song.createNewChildElement ("IComponent")->addTextElement (chunk.toBase64Encoding());

    juce::MemoryBlock data;
    juce::AudioProcessor::copyXmlToBinary (song, data);
    plugin.setStateInformation (data.getData(), (int) data.getSize());
}

bool getVst3Chunk (juce::AudioPluginInstance& plugin, juce::MemoryBlock& chunk)
{
    juce::MemoryBlock data;
    plugin.getStateInformation (data);
    const auto song = juce::AudioProcessor::getXmlFromBinary (data.getData(), (int) data.getSize());
    return song != nullptr && chunk.fromBase64Encoding (song->getChildElementAllSubText ("IComponent", {}));
}
}

HostedPlugin::HostedPlugin (const juce::File& file, double sampleRate, int blockSize, juce::String& error)
    : isVst3 (file.hasFileExtension ("vst3")),
      plugin (isVst3 ? load<juce::VST3PluginFormat> (getModule (file), sampleRate, blockSize, error)
                     : load<juce::VSTPluginFormat> (file, sampleRate, blockSize, error))
{
}

void HostedPlugin::setState (const juce::XmlElement& document)
{
    juce::MemoryBlock chunk;
    juce::AudioProcessor::copyXmlToBinary (document, chunk);

    if (isVst3)
        setVst3Chunk (*plugin, chunk);
    else
        juce::VSTPluginFormat::setChunkData (get(), chunk.getData(), (int) chunk.getSize(), false);
}

std::unique_ptr<juce::XmlElement> HostedPlugin::getState()
{
    juce::MemoryBlock chunk;

    if (! (isVst3 ? getVst3Chunk (*plugin, chunk) : juce::VSTPluginFormat::getChunkData (get(), chunk, false)))
        return nullptr;

    return juce::AudioProcessor::getXmlFromBinary (chunk.getData(), (int) chunk.getSize());
}

juce::String HostedPlugin::describeParameters() const
{
    juce::String lines;

    for (auto* parameter : plugin->getParameters())
    {
        const auto name = parameter->getName (1000);

        if (! name.startsWith ("MIDI CC "))   // VST3's own, one for every controller and channel
            lines << parameter->getParameterIndex() << "\t" << name << "\t" << parameter->getCurrentValueAsText()
                  << "\n";
    }
    return lines;
}

}
