#include "Stopwatch.h"
#include "base/engine/KeySwitches.h"
#include "core/Norx3AudioProcessor.h"
#include "presets/ParameterTexts.h"
#include "support/ProcessUsage.h"

#include <cstdio>
#include <ctime>
#include <limits>

/** What one instance costs a musician: processor time, start-up, the wait for a library, memory. Plays the libraries
    of this user: run norx_setup and norx_library first. */
namespace norx
{

namespace
{

constexpr int blockSize = 128;
constexpr double rate = 48000.0;

void print (const juce::String& what, double value, const juce::String& unit)
{
    std::printf ("%-44s %9.2f %s\n", what.toRawUTF8(), value, unit.toRawUTF8());
    std::fflush (stdout);
}

struct Player
{
    explicit Player (const juce::MemoryBlock& song = {})
    {
        processor.setStateInformation (song.getData(), (int) song.getSize());
        processor.setRateAndBufferSizeDetails (rate, blockSize);
        processor.prepareToPlay (rate, blockSize);
    }

    void render()
    {
        processor.processBlock (audio, midi);
        midi.clear();                       // of what it has sent
    }

    void set (int index, float value) { processor.getInstrument().parameters.setParameterValue (index, value, false); }

    /** With the next block. */
    void press (int key) { midi.addEvent (juce::MidiMessage::noteOn (1, key, (juce::uint8) 100), 0); }
    void release (int key) { midi.addEvent (juce::MidiMessage::noteOff (1, key), 0); }

    int getNumVoices() { return processor.getInstrument().engine.getActiveVoiceCount(); }

    /** Prints the share of one core, every thread counted: four seconds of sound, at their own pace while the disk has
        to follow. It waits seldom, because on a virtual machine a wait costs more than a block. */
    void measure (
        const juce::String& what, const std::function<void()>& beforeBlock = [] {})
    {
        const auto blocks = (int) (4.0 * rate / blockSize);
        const auto start = std::clock();
        auto next = juce::Time::getMillisecondCounterHiRes();
        double voices = 0.0;
        for (int i = 0; i < blocks; ++i)
        {
            beforeBlock();
            render();
            voices += (double) getNumVoices() / blocks;
            next += 1000.0 * blockSize / rate;
            if (const auto wait = next - juce::Time::getMillisecondCounterHiRes(); wait > 40.0 && getNumVoices() > 0)
                juce::Thread::sleep ((int) wait);
        }
        print (what, 100.0 * (double) (std::clock() - start) / CLOCKS_PER_SEC / 4.0,
               "% of a core, " + juce::String (voices, 1) + " voices on average");
    }

    /** Until every tail has ended, and the disk threads rest. */
    void silence()
    {
        processor.getInstrument().engine.queueStopAllClocks();
        processor.getInstrument().engine.resetVoices();
        for (int i = 0; i < (int) (10.0 * rate / blockSize); ++i)
            render();

        std::clock_t start;
        do
        {
            start = std::clock();
            juce::Thread::sleep (500);
        }
        while (std::clock() - start > CLOCKS_PER_SEC / 100);
    }

    Norx3AudioProcessor processor;
    juce::AudioBuffer<float> audio { 2, blockSize };
    juce::MidiBuffer midi;
};

void measureStrummedChords (Player& player)
{
    player.set (Param::strumToggle, 1.0f);
    for (int amp = 0; amp < 7; ++amp)
    {
        player.set ("AMP-Type-Index"_param, (float) amp);
        player.silence();
        player.press (StrumKey::firstChord);
        player.press (StrumKey::downFromBass);
        player.measure ("A strummed chord through " + formatParameterValue ("AMP-Type-Index"_param, (float) amp));
        player.release (StrumKey::downFromBass);
        player.release (StrumKey::firstChord);
    }
    player.set (Param::strumToggle, 0.0f);
}

/** The same second is played five times from the same start, and a block counts with its best time: what remains is the
    instrument's own work, not that of other programs. */
void measureWorstBlock (Player& player)
{
    constexpr int frames = 64;
    juce::AudioBuffer<float> audio (2, frames);
    double worst = 0.0;
    player.set (Param::strumToggle, 1.0f);
    for (int amp = 0; amp < 7; ++amp)
    {
        player.set ("AMP-Type-Index"_param, (float) amp);
        std::vector<double> times ((size_t) (rate / frames), std::numeric_limits<double>::max());
        for (int run = 0; run < 5; ++run)
        {
            player.processor.getInstrument().engine.resetVoices();
            player.render();
            player.processor.getInstrument().finishChanges();
            player.press (StrumKey::firstChord);
            player.press (StrumKey::downFromBass);
            for (auto& time : times)
            {
                const auto taken = elapsedMilliseconds ([&] { player.processor.processBlock (audio, player.midi); });
                time = std::min (time, taken);
                player.midi.clear();
            }
            player.release (StrumKey::downFromBass);
            player.release (StrumKey::firstChord);
        }
        worst = std::max (worst, *std::max_element (times.begin(), times.end()));
    }
    player.set (Param::strumToggle, 0.0f);
    print ("The worst block of 64 frames", 100.0 * worst / (1000.0 * frames / rate), "% of its time");
}

void measureAllVoices (Player& player)
{
    player.set ("Max Voices"_param, 256.0f);
    player.set (Param::playMode, PlayMode::keyboard); // no note ends another
    player.set ("M-Doubling Tog"_param, 1.0f); // every note takes two
    player.silence();

    // For every note that has died away another is struck.
    int count = 0;
    const auto fill = [&] {
        for (auto voices = player.getNumVoices(); voices < 256; voices += 2)
            player.press (40 + count++ % 47);
    };
    fill();
    player.render();
    player.measure ("256 voices", fill);
}

/** The songs that a host keeps for the installed sounds. */
std::vector<juce::MemoryBlock> makeSongs()
{
    std::vector<juce::MemoryBlock> songs;
    Norx3AudioProcessor processor;
    auto& sounds = processor.getPresetLibraries().get (PresetKind::Global);
    for (const auto& sound : std::vector (sounds.getRecords()))
        if (sounds.loadPresetFile (sound.file))
            processor.getStateInformation (songs.emplace_back());
    return songs;
}

/** What opening a project asks of the host's thread, when every track has another sound. Other programs don't count. */
void measureTwentyTracks()
{
    const auto songs = makeSongs();
    const auto getTime = [] {
        timespec time {};
        clock_gettime (CLOCK_THREAD_CPUTIME_ID, &time);
        return (double) time.tv_sec * 1.0e3 + (double) time.tv_nsec * 1.0e-6;
    };

    const ProcessUsage before;
    const auto start = getTime();
    std::vector<std::unique_ptr<Player>> tracks;
    for (size_t i = 0; i < 20; ++i)
        tracks.push_back (std::make_unique<Player> (songs[i % songs.size()]));
    print ("Twenty more instances, on the host's thread", getTime() - start, "ms");
    for (auto& track : tracks)
        track->processor.getInstrument().finishChanges();
    print ("Their memory", ProcessUsage().residentMegabytes - before.residentMegabytes, "MB");
}

int run()
{
    const ProcessUsage empty;
    print ("A host's scan: build, query, delete", elapsedMilliseconds ([] {
               Norx3AudioProcessor scanned;
               scanned.getParameters().size();
           }),
           "ms");

    std::unique_ptr<Player> player;
    print ("Start-up", elapsedMilliseconds ([&] { player = std::make_unique<Player>(); }), "ms");
    auto& instrument = player->processor.getInstrument();
    instrument.libraries.waitUntilLoaded();
    if (player->processor.getStatusText() != "Success")
    {
        std::printf ("No sample library: %s\n", player->processor.getStatusText().toRawUTF8());
        return 1;
    }

    print ("First sound after choosing a library", elapsedMilliseconds ([&] {
               instrument.libraries.select ("NORXBg");
               instrument.libraries.waitUntilLoaded();
               player->press (52);
               while (player->audio.getMagnitude (0, blockSize) == 0.0f)
                   player->render();
           }),
           "ms");
    print ("Memory of one instance", ProcessUsage().residentMegabytes - empty.residentMegabytes, "MB");
    measureTwentyTracks();

    const auto firstAmp = instrument.parameters.parameterValue ("AMP-Type-Index"_param);

    // A note that is computed in one go lets the disk threads keep far more of the library in memory. That happens once,
    // and would count as the work of the first note.
    for (int i = 0; i < (int) (2.0 * rate / blockSize); ++i)
        player->render();
    player->release (52);
    instrument.finishChanges(); // the reverb is built in the background
    player->silence();
    player->measure ("At rest");
    player->press (52);
    player->measure ("One note");
    player->release (52);
    measureStrummedChords (*player);
    measureWorstBlock (*player);
    player->set ("AMP-Type-Index"_param, firstAmp);
    measureAllVoices (*player);
    return 0;
}

}

}

int main()
{
    juce::ScopedJuceInitialiser_GUI framework;
    return norx::run();
}
