#include "LiveSound.h"

#include <gtest/gtest.h>

#if JUCE_LINUX

#include <cstdlib>

namespace
{

/** The sound systems that other machines have, as ALSA's settings describe them. */
class SoundSystem : public testing::Test
{
protected:
    SoundSystem() { setenv ("ALSA_CONFIG_PATH", settings.getFile().getFullPathName().toRawUTF8(), 1); }
    ~SoundSystem() override { unsetenv ("ALSA_CONFIG_PATH"); }

    const juce::TemporaryFile settings;
};

TEST_F (SoundSystem, IsPlayedThroughWhateverWasChosen)
{
    constexpr auto output = "pcm.default { type null }";
    constexpr auto jack = "pcm.card { type hw card 31 hint { show on description 'A card that is missing' } }"
                          "pcm.jack { type null hint { show on description 'JACK Audio Connection Kit' } }";
    constexpr auto chosen = R"(<DEVICESETUP deviceType="ALSA" audioOutputDeviceName="%" audioInputDeviceName=""/>)";

    for (const auto& [system, choice, plays] : { std::tuple (output, "Default ALSA Output", true),
                                                 { output, "", true },      // "none"
                                                 { output, "A card that was taken out", true },
                                                 { jack, nullptr, true },
                                                 { jack, "Default ALSA Output", true },
                                                 { "", nullptr, false } })
    {
        settings.getFile().replaceWithText (system);
        const auto document =
            choice != nullptr ? juce::parseXML (juce::String (chosen).replace ("%", choice)) : nullptr;
        const norx::LiveSound sound (document.get());
        EXPECT_EQ (sound.getError().isEmpty(), plays) << system << ", chosen: " << (choice != nullptr ? choice : "-");
    }
}

}

#endif
