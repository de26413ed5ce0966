#include "Installer.h"
#include "base/ConfigStore.h"
#include "base/QvAppInfo.h"
#include "core/Norx3AudioProcessor.h"
#include "support/CodedLibrary.h"

#include <cstdio>
#include <fstream>
#include <random>

/** A studio's week in minutes: instances come and go while others play random notes, and libraries, amplifiers,
    effects, sample rates and whole states change under their hands. Ends with 1 when something was heard that isn't
    a sound. Set HOME to an empty folder first. */
namespace norx
{

namespace
{

constexpr const char* libraryNames[] { "NORXNk", "NORXBt", "NORXBg", "NORXFg" };
std::atomic<int> faults { 0 };

class Dice
{
public:
    explicit Dice (std::uint32_t seed) : engine (seed) {}
    int roll (int count)            { return (int) (engine() % (std::uint32_t) count); }
    float position()                { return (float) roll (10001) / 10000.0f; }

private:
    std::minstd_rand engine;
};

void install()
{
    Installer().run();
    const auto folder = getAppInfo().getProductFolder().getChildFile ("Library");
    folder.createDirectory();
    for (const auto* name : libraryNames)
        CodedLibrary::completeGuitar (name).write (folder);
    CodedLibrary::completeCommonSet().write (folder);
    setConfigValue ("inst", "NORX", "InstDir", folder.getFullPathName());
    setConfigValue ("info", "NORX", "HasCmInst", "1");
}

/** One instance in a host's track: its blocks come on a thread of their own. */
class Track : private juce::Thread
{
public:
    explicit Track (std::uint32_t seed) : juce::Thread ("Track"), dice (seed)      { start(); }
    ~Track() override                                                              { stopThread (-1); }

    void restart()
    {
        stopThread (-1);
        start();
    }

    Norx3AudioProcessor processor;

private:
    void start()
    {
        static constexpr double rates[] { 44100.0, 48000.0, 88200.0, 96000.0 };
        const auto rate = rates[dice.roll (4)];
        blockSize = 32 << dice.roll (6);
        processor.setRateAndBufferSizeDetails (rate, blockSize);
        processor.prepareToPlay (rate, blockSize);
        startThread (Priority::high);
    }

    void run() override
    {
        juce::AudioBuffer<float> audio (2, blockSize);
        juce::MidiBuffer midi;
        while (! threadShouldExit())
        {
            audio.clear();
            midi.clear();
            for (int i = dice.roll (3); --i >= 0;)
                midi.addEvent (makeMessage(), dice.roll (blockSize));
            {
                const juce::ScopedLock sl (processor.getCallbackLock());      // as the framework's wrappers do
                if (! processor.isSuspended())
                    processor.processBlock (audio, midi);
            }
            if (! (audio.getMagnitude (0, blockSize) < 1000.0f))
                ++faults;
            wait (blockSize / 64);
        }
    }

    juce::MidiMessage makeMessage()
    {
        const auto key = 23 + dice.roll (85);
        switch (dice.roll (8))
        {
            case 0:             return juce::MidiMessage::controllerEvent (1, dice.roll (128), dice.roll (128));
            case 1:             return juce::MidiMessage::pitchWheel (1, dice.roll (16384));
            case 2: case 3: case 4: return juce::MidiMessage::noteOff (1, key);
            default:            return juce::MidiMessage::noteOn (1, key, (juce::uint8) (1 + dice.roll (127)));
        }
    }

    Dice dice;
    int blockSize = 512;
};

void disturb (Track& track, Dice& dice)
{
    auto& instrument = track.processor.getInstrument();
    switch (dice.roll (12))
    {
        case 0:   return track.restart();
        case 1:   return instrument.libraries.select (libraryNames[dice.roll (4)]);
        case 2:
        {
            juce::MemoryBlock state;
            track.processor.getStateInformation (state);
            return track.processor.setStateInformation (state.getData(), (int) state.getSize());
        }
        default:
        {
            const auto index = dice.roll (numParameters);
            const auto value = instrument.parameters.fromNormalised (index, dice.position());
            return instrument.parameters.setParameterValue (index, value, true);
        }
    }
}

double getMemory()
{
    std::ifstream status ("/proc/self/status");
    for (std::string line; std::getline (status, line);)
        if (line.starts_with ("VmRSS:"))
            return std::atof (line.c_str() + 6) / 1024.0;
    return 0.0;
}

}

static int run (int seconds, std::uint32_t seed)
{
    install();
    Dice dice (seed);
    std::vector<std::unique_ptr<Track>> tracks;
    const auto end = juce::Time::currentTimeMillis() + seconds * 1000;
    auto nextReport = juce::Time::currentTimeMillis();

    while (juce::Time::currentTimeMillis() < end)
    {
        if (tracks.size() < 3 && dice.roll (20) == 0)
            tracks.push_back (std::make_unique<Track> (seed++));
        else if (! tracks.empty() && dice.roll (60) == 0)
            tracks.erase (tracks.begin() + dice.roll ((int) tracks.size()));
        else if (! tracks.empty())
            disturb (*tracks[(size_t) dice.roll ((int) tracks.size())], dice);

        juce::MessageManager::getInstance()->runDispatchLoopUntil (10);
        if (juce::Time::currentTimeMillis() >= nextReport)
        {
            std::printf ("%6d s left, %d instances, %.0f MB, %d faults\n", (int) ((end - nextReport) / 1000), (int) tracks.size(), getMemory(), faults.load());
            std::fflush (stdout);
            nextReport += 30000;
        }
    }
    tracks.clear();
    std::printf ("Afterwards: %.0f MB, %d faults\n", getMemory(), faults.load());
    return faults == 0 ? 0 : 1;
}

}

int main (int argc, char** argv)
{
    juce::ScopedJuceInitialiser_GUI framework;
    return norx::run (argc > 1 ? std::atoi (argv[1]) : 60, argc > 2 ? (std::uint32_t) std::atoi (argv[2]) : 1);
}
