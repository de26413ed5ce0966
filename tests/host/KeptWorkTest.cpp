/*
 * Starts the host in a shell, hangs it up as soon as its window shows, and checks that it exits
 * with zero and leaves a readable song document behind.
 */
#include "Bundle.h"

#if JUCE_LINUX

using KeptWorkOnScreen = Bundle;

TEST_F (KeptWorkOnScreen, OutlivesTheTerminal)
{
    const juce::TemporaryFile sound;        // ALSA takes no path with a space
    sound.getFile().replaceWithText ("pcm.default { type null }");

    juce::ChildProcess terminal;
    // As sh -c counts from zero, $0 is the host, $1 the plug-in, $2 the folder and $3 the sound
    // settings.
    constexpr auto script = R"(ALSA_CONFIG_PATH=$3 "$0" "$1" --play --keep "$2" &
                               timeout 100 xdotool search --sync --onlyvisible --name '^Norx Guitar$'
                               kill -HUP $!
                               wait $!)";
    ASSERT_TRUE (terminal.start (juce::StringArray { "sh", "-c", script, NORX_HOST, NORX_VST3, folder.getFullPathName(),
                                                     sound.getFile().getFullPathName() }));
    const auto text = terminal.readAllProcessOutput();
    terminal.waitForProcessToFinish (-1);
    EXPECT_EQ (terminal.getExitCode(), 0u) << text;
    EXPECT_NE (juce::parseXML (getFile ("Song.xml")), nullptr);
}

#endif
