/*
 * Plays through sound devices that exist only in ALSA's settings, so no sound card is needed. The
 * fixture points ALSA at a temporary file; where a test fills that file, it does so before it
 * constructs LiveSound, which may report an error from then on. The tests cover the choice of a
 * device, the return of a sound server that went away, and the window that the panel's button
 * opens.
 */
#include "LiveSound.h"

#include <gtest/gtest.h>

#if JUCE_LINUX

#include <csignal>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

/** The sound systems that other machines have, as ALSA's settings describe them. */
class SoundSystem : public testing::Test
{
protected:
    // The settings member is constructed before this body runs, so its path is ready. The variable
    // holds for the whole process, which is why the destructor takes it back.
    SoundSystem() { setenv ("ALSA_CONFIG_PATH", settings.getFile().getFullPathName().toRawUTF8(), 1); }
    ~SoundSystem() override { unsetenv ("ALSA_CONFIG_PATH"); }

    const juce::TemporaryFile settings;
};

TEST_F (SoundSystem, IsPlayedThroughWhateverWasChosen)
{
    const juce::String output = "pcm.default { type null }";
    const juce::String held = "pcm.card { type hw card 31 hint { show on description 'A card that is held' } }";
    const auto jack = held + "pcm.jack { type null hint { show on description 'JACK Audio Connection Kit' } }";
    constexpr auto chosen = R"(<DEVICESETUP deviceType="ALSA" audioOutputDeviceName="%" audioInputDeviceName=""/>)";

    // A null choice passes no document at all, an empty one passes a document that names no
    // output. The settings with a jack define no pcm.default, yet choosing that name must still
    // end without an error.
    for (const auto& [system, choice, error] :
         { std::tuple (output, "Default ALSA Output", ""),
           { output, "", "" },      // "none"
           { output, "A card that was taken out", "" },
           { jack, nullptr, "" },
           { jack, "Default ALSA Output", "" },
           { held, nullptr, "The sound output can't be opened (another program may hold it)" },
           { "", nullptr, "There is no sound output" } })
    {
        settings.getFile().replaceWithText (system);
        const auto document =
            choice != nullptr ? juce::parseXML (juce::String (chosen).replace ("%", choice)) : nullptr;
        const norx::LiveSound sound (document.get());
        EXPECT_EQ (sound.getError(), error) << system << ", chosen: " << (choice != nullptr ? choice : "-");
    }
}

/** A pipe stands for the sound server: what isn't read keeps the device waiting, and without a reader it fails. */
TEST_F (SoundSystem, IsHeardAgainWhenItsServerComesBack)
{
    const juce::TemporaryFile pipe;
    const auto path = pipe.getFile().getFullPathName();
    ASSERT_EQ (mkfifo (path.toRawUTF8(), 0600), 0);
    settings.getFile().replaceWithText ("pcm.nowhere { type null }\npcm.default { type file slave.pcm nowhere file '"
                                        + path + "' }");
    // By default, writing to a pipe without a reader ends the process. Ignored, the signal leaves
    // the device with a failed write.
    const auto previous = std::signal (SIGPIPE, SIG_IGN);

    // Without O_NONBLOCK, opening would wait for a writer, and so would reading an empty pipe.
    const auto startServer = [&] { return open (path.toRawUTF8(), O_RDONLY | O_NONBLOCK); };
    const auto hears = [] (int server) {
        std::vector<char> sound (50000);
        ssize_t size = 0;
        // A Linux pipe holds 65536 bytes by default, so 200000 are reached only if the device goes
        // on writing. At 20 ms a round, it has about 20 seconds.
        for (int i = 0; i < 1000 && size < 200000; ++i)     // more than what was left in the pipe
        {
            size += juce::jmax ((ssize_t) 0, read (server, sound.data(), sound.size()));
            juce::MessageManager::getInstance()->runDispatchLoopUntil (20);
        }
        return size >= 200000;
    };

    auto server = startServer();
    {
        // Declared before the sound that plays it, and therefore destroyed after it.
        juce::AudioProcessorGraph instrument;
        norx::LiveSound sound;
        ASSERT_EQ (sound.getError(), "");
        sound.play (instrument);
        EXPECT_TRUE (hears (server));
        const auto choice = sound.getChoice();

        close (server);
        // This leaves the device time to write into the pipe while nobody reads, and so to notice
        // the loss.
        juce::Thread::sleep (200);
        server = startServer();
        EXPECT_TRUE (hears (server));
        close (server);

        // What was opened anew was nobody's choice: next time, a card that is missing today may be back.
        const auto choiceNow = sound.getChoice();
        EXPECT_TRUE (choice == nullptr ? choiceNow == nullptr : choice->isEquivalentTo (choiceNow.get(), true));
    }
    std::signal (SIGPIPE, previous);
}

using SoundDialogOnScreen = SoundSystem;

TEST_F (SoundDialogOnScreen, LeavesTheKeysOfTheInstrumentAlive)
{
    norx::LiveSound sound;
    auto panel = sound.createPanel();
    auto& button = dynamic_cast<juce::Button&> (*panel->getChildComponent (0));
    const auto& desktop = juce::Desktop::getInstance();

    button.onClick();
    EXPECT_EQ (desktop.getNumComponents(), 1);
    // A modal window would keep input from the other components, the instrument's keys among them.
    EXPECT_EQ (juce::Component::getCurrentlyModalComponent(), nullptr);

    button.onClick();
    EXPECT_EQ (desktop.getNumComponents(), 1);      // the same

    panel.reset();
    EXPECT_EQ (desktop.getNumComponents(), 0);
}

}

#endif
