/*
 * Plays one short song through the Linux and the Windows build of the plugin and demands that both
 * recordings agree within narrow limits. SetUp installs both, gives them the same sample library
 * and writes the song. For each case, render hands a state to a build's host in a child process
 * and reads the recording back, so the test only compares two buffers. SetUp changes the
 * environment before the first child starts, because children inherit it.
 */
#include "Installer.h"
#include "base/files/QvAppInfo.h"
#include "support/CodedLibrary.h"

#include <gtest/gtest.h>
#include <juce_audio_formats/juce_audio_formats.h>

#include <cmath>
#include <cstdlib>

namespace norx
{

namespace
{

/** Two installations with the same samples: ours, and one for Windows, whose programs wine runs. NORX_BUILD and
    NORX_WINDOWS_BUILD name the folders that both were built in. */
class SameSound : public testing::Test
{
protected:
    struct System
    {
        juce::String runner, build, suffix;
    };

    void SetUp() override
    {
        const auto home = getAppInfo().getMakerFolder().getParentDirectory();
        windowsHome = home.getChildFile ("windows");
        windowsHome.createDirectory();
        variable = ("WINEHOME=Z:" + windowsHome.getFullPathName().replaceCharacter ('/', '\\')).toStdString();
        // putenv keeps this very buffer instead of a copy, so the text lives in a member: a local
        // would be gone before render starts wine.
        putenv (variable.data());

        ASSERT_TRUE (Installer().run().wasOk());
        const auto library = getAppInfo().getProductFolder().getChildFile ("Library");
        auto guitar = CodedLibrary::completeGuitar();
        guitar.loops = true;
        guitar.loopStart = 882;
        guitar.loopEnd = 4400;
        ASSERT_TRUE (guitar.write (library).wasOk());

        run ({ "wine", windows.build + "/tools/setup/norx_setup.exe" });
        ASSERT_TRUE (library.copyDirectoryTo (windowsHome.getChildFile ("Vantrel/NORX/Library")));

        juce::MidiMessageSequence track;
        for (int i = 0; i < 8; ++i)
        {
            // Eight notes from 45 to 66, with velocities from 40 to 110. One starts every 240
            // ticks and lasts 400, so each overlaps the next by 160.
            track.addEvent (juce::MidiMessage::noteOn (1, 45 + 3 * i, (juce::uint8) (40 + 10 * i)), 240.0 * i);
            track.addEvent (juce::MidiMessage::noteOff (1, 45 + 3 * i), 240.0 * i + 400.0);
        }
        juce::MidiFile midi;
        midi.setTicksPerQuarterNote (480);
        midi.addTrack (track);
        juce::FileOutputStream stream (song);
        ASSERT_TRUE (midi.writeTo (stream));
    }

    static void run (const juce::StringArray& command)
    {
        juce::ChildProcess process;
        ASSERT_TRUE (process.start (command)) << command[0];
        // Reading comes before waiting: a child that fills the output pipe would otherwise block,
        // and the wait without a time limit would never end.
        const auto text = process.readAllProcessOutput();
        process.waitForProcessToFinish (-1);
        ASSERT_EQ (process.getExitCode(), 0u) << text;
    }

    // Both systems use the same state and sound files, so renders must follow one another.
    juce::AudioBuffer<float> render (const System& system, const juce::String& parameters, int rate) const
    {
        const auto state = windowsHome.getChildFile ("state.xml"), sound = windowsHome.getChildFile ("sound.wav");
        state.replaceWithText ("<PYR_STATE Ver='4.1.0'>" + parameters + "</PYR_STATE>");
        // Without this, a host that writes nothing would leave the previous recording to be
        // compared.
        sound.deleteFile();

        juce::StringArray command { system.build + "/tools/host/norx_host" + system.suffix,
                                    system.build + "/plugin/Norx_artefacts/Release/VST3/Norx Guitar.vst3",
                                    "--state",
                                    state.getFullPathName(),
                                    "--song",
                                    song.getFullPathName(),
                                    "--sound",
                                    sound.getFullPathName(),
                                    "--rate",
                                    juce::String (rate) };
        // The Windows host becomes the first argument of wine, while the Linux one is started
        // directly.
        if (system.runner.isNotEmpty())
            command.insert (0, system.runner);
        run (command);

        juce::AudioBuffer<float> audio;
        const std::unique_ptr<juce::AudioFormatReader> reader (
            juce::WavAudioFormat().createReaderFor (sound.createInputStream().release(), true));
        if (reader != nullptr)
        {
            audio.setSize (2, (int) reader->lengthInSamples);
            reader->read (&audio, 0, audio.getNumSamples(), 0, true, true);
        }
        return audio;
    }

    const System linux_ { {}, juce::SystemStats::getEnvironmentVariable ("NORX_BUILD", {}), {} };
    const System windows { "wine", juce::SystemStats::getEnvironmentVariable ("NORX_WINDOWS_BUILD", {}), ".exe" };
    juce::File windowsHome;
    const juce::File song = juce::File::createTempFile ("mid");
    std::string variable;
};

TEST_F (SameSound, OnLinuxAndWindows)
{
    const juce::String direct = "<Parameter Name='AMP-Cabinet DI Mute' Value='-1'/>"
                                "<Parameter Name='AMP-Cabinet DI Solo' Value='1'/>"
                                "<Parameter Name='FX-Bypassed' Value='-1'/>";
    const auto amplifier = [] (int i) { return "<Parameter Name='AMP-Type-Index' Value='" + juce::String (i) + "'/>"; };

    struct Case
    {
        juce::String parameters;
        int rate;
        bool isDirect;
    };
    std::vector<Case> cases { { direct, 44100, true }, { direct, 48000, true } };
    // Even amplifiers run at 48000 and odd ones at 44100, which covers both rates without
    // rendering each amplifier twice.
    for (int i = 0; i < 7; ++i)
        cases.push_back ({ amplifier (i), i % 2 == 0 ? 48000 : 44100, false });

    for (const auto& c : cases)
    {
        SCOPED_TRACE (c.parameters + " at " + juce::String (c.rate));
        const auto here = render (linux_, c.parameters, c.rate), there = render (windows, c.parameters, c.rate);
        // The loop below reads both buffers with one index, so their lengths must match first.
        ASSERT_EQ (here.getNumSamples(), there.getNumSamples());
        // Two silent recordings would pass both limits below, with a difference of 0 against a
        // signal of 0.
        ASSERT_GT (here.getMagnitude (0, here.getNumSamples()), 0.01f);

        double signal = 0.0, difference = 0.0, largest = 0.0;
        for (int channel = 0; channel < 2; ++channel)
            for (int i = 0; i < here.getNumSamples(); ++i)
            {
                const double a = here.getSample (channel, i), d = a - there.getSample (channel, i);
                signal += a * a;
                difference += d * d;
                largest = std::max (largest, std::abs (d));
            }

        // 8388608 is 2 to the 23rd, so direct sound may differ by about 4.8e-7 at any sample. For
        // amplifiers this bound is loose, and the energy limit decides.
        EXPECT_LE (largest, c.isDirect ? 4.0 / 8388608.0 : 1.0);     // four steps of 24 bits
        // The sums are energies over both channels: a millionth of the signal is 60 dB below it,
        // or an error of a thousandth in amplitude.
        EXPECT_LE (difference, signal * 1.0e-6);
    }
    song.deleteFile();
}

}

}
