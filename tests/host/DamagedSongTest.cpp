#include "Bundle.h"

#include <juce_audio_processors/juce_audio_processors.h>

#if JUCE_LINUX

namespace
{

/** The VST3 in this process, which would end with it. */
class DamagedSong : public testing::Test
{
protected:
    static std::unique_ptr<juce::AudioPluginInstance> load()
    {
        juce::VST3PluginFormat format;
        juce::OwnedArray<juce::PluginDescription> found;
        juce::String error;
        format.findAllTypesForFile (found, juce::CharPointer_UTF8 (NORX_VST3));
        return format.createInstanceFromDescription (*found.getFirst(), 48000.0, 512, error);
    }

    /** What the plug-in gives a song; the framework wraps it in a document of its own. */
    juce::MemoryBlock save() const
    {
        juce::MemoryBlock data, part;
        guitar->getStateInformation (data);
        const auto song = juce::AudioProcessor::getXmlFromBinary (data.getData(), (int) data.getSize());
        part.fromBase64Encoding (song->getChildElementAllSubText ("IComponent", {}));
        return part;
    }

    void open (const juce::MemoryBlock& part) const
    {
        juce::XmlElement song ("VST3PluginState");
        song.createNewChildElement ("IComponent")->addTextElement (part.toBase64Encoding());
        juce::MemoryBlock data;
        juce::AudioProcessor::copyXmlToBinary (song, data);
        guitar->setStateInformation (data.getData(), (int) data.getSize());
    }

    const std::unique_ptr<juce::AudioPluginInstance> guitar = load();
};

}

TEST_F (DamagedSong, EndsNoHost)
{
    auto& bypass = *guitar->getBypassParameter();
    auto& volume = *guitar->getParameters()[0];
    juce::MemoryBlock songs[2];
    open (save());                      // which sets up the amplifier's pedal, too
    for (const int on : { 0, 1 })
    {
        bypass.setValue ((float) on);
        volume.setValue (0.25f);
        songs[on] = save();
    }
    ASSERT_NE (songs[0], songs[1]);

    // The last bytes are the wrapper's own: whether it is bypassed, how long that is, and a name.
    for (size_t bit = 0; bit < 60 * 8; ++bit)
    {
        auto damaged = songs[1];
        damaged[damaged.getSize() - 1 - bit / 8] ^= (char) (1 << bit % 8);
        volume.setValue (0.75f);
        open (damaged);
        EXPECT_NEAR (volume.getValue(), 0.25f, 0.01f) << bit;
    }

    for (const int on : { 0, 1, 0 })
    {
        open (songs[on]);
        EXPECT_EQ (bypass.getValue(), (float) on);
        EXPECT_EQ (save(), songs[on]);
    }
}

#endif
