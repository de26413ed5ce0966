#include "core/Norx3AudioProcessor.h"
#include "presets/ParameterTexts.h"

#include <cstdio>
#include <fstream>

/** What one instance costs a musician: processor time, start-up, the wait for a library, memory. Plays the libraries
    of this user: run norx_setup and norx_library first. */
namespace norx
{

namespace
{

constexpr int blockSize = 128;
constexpr double rate = 48000.0;

/** Memory of this process in megabytes. */
double getMemory()
{
    std::ifstream status ("/proc/self/status");
    for (std::string line; std::getline (status, line);)
        if (line.starts_with ("VmRSS:"))
            return std::atof (line.c_str() + 6) / 1024.0;
    return 0.0;
}

void print (const juce::String& what, double value, const char* unit)
{
    std::printf ("%-44s %9.2f %s\n", what.toRawUTF8(), value, unit);
    std::fflush (stdout);
}

struct Player
{
    Player()
    {
        processor.setRateAndBufferSizeDetails (rate, blockSize);
        processor.prepareToPlay (rate, blockSize);
    }

    void render (const juce::MidiBuffer& notes = {})
    {
        midi = notes;
        processor.processBlock (audio, midi);
    }

    void set (int index, float value)       { processor.getInstrument().parameters.setParameterValue (index, value, false); }

    void play (std::initializer_list<int> notes)
    {
        juce::MidiBuffer events;
        for (const auto note : notes)
            events.addEvent (juce::MidiMessage::noteOn (1, note, (juce::uint8) 100), 0);
        render (events);
    }

    /** Of one core, in percent, every thread counted: four seconds of sound, at their own pace for the disk. */
    double measure()
    {
        const auto blocks = (int) (4.0 * rate / blockSize);
        const auto start = std::clock();
        auto next = juce::Time::getMillisecondCounterHiRes();
        for (int i = 0; i < blocks; ++i)
        {
            render();
            next += 1000.0 * blockSize / rate;
            if (const auto wait = next - juce::Time::getMillisecondCounterHiRes(); wait > 1.0)
                juce::Thread::sleep ((int) wait);
        }
        return 100.0 * (double) (std::clock() - start) / CLOCKS_PER_SEC / 4.0;
    }

    void silence()
    {
        processor.getInstrument().engine.queueStopAllClocks();
        processor.getInstrument().engine.resetVoices();
        for (int i = 0; i < (int) (rate / blockSize); ++i)
            render();
    }

    Norx3AudioProcessor processor;
    juce::AudioBuffer<float> audio { 2, blockSize };
    juce::MidiBuffer midi;
};

double milliseconds (const std::function<void()>& action)
{
    const auto start = juce::Time::getMillisecondCounterHiRes();
    action();
    return juce::Time::getMillisecondCounterHiRes() - start;
}

void run()
{
    const auto empty = getMemory();
    print ("A host's scan: build, query, delete", milliseconds ([]
    {
        Norx3AudioProcessor scanned;
        scanned.getParameters().size();
    }), "ms");

    std::unique_ptr<Player> player;
    print ("Start-up", milliseconds ([&] { player = std::make_unique<Player>(); }), "ms");
    auto& instrument = player->processor.getInstrument();
    instrument.libraries.waitUntilLoaded();
    if (player->processor.getStatusText() != "Success")
    {
        std::printf ("No sample library: %s\n", player->processor.getStatusText().toRawUTF8());
        return;
    }

    print ("First sound after choosing a library", milliseconds ([&]
    {
        instrument.libraries.select ("NORXBg");
        instrument.libraries.waitUntilLoaded();
        player->play ({ 52 });
        while (player->audio.getMagnitude (0, blockSize) == 0.0f)
            player->render();
    }), "ms");
    print ("Memory of one instance", getMemory() - empty, "MB");

    player->silence();
    print ("At rest", player->measure(), "% of a core");
    player->play ({ 52 });
    print ("One note", player->measure(), "% of a core");

    const auto chord = { 40, 47, 52, 56, 59, 64 };
    for (int amp = 0; amp < 7; ++amp)
    {
        player->silence();
        player->set ("AMP-Type-Index"_param, (float) amp);
        player->silence();
        player->play (chord);
        print ("A chord through " + formatParameterValue ("AMP-Type-Index"_param, (float) amp), player->measure(), "% of a core");
    }

    player->silence();
    player->set ("AMP-Type-Index"_param, 0.0f);
    player->set ("Max Voices"_param, 256.0f);
    player->set ("Play Mode"_param, 1.0f);                 // as on a keyboard: no note ends another
    player->set ("M-Doubling Tog"_param, 1.0f);            // every note takes two
    player->silence();
    while (instrument.engine.getActiveVoiceCount() < 250)
        for (int note = 40; note <= 86; ++note)
            player->play ({ note });
    const auto voices = juce::String (instrument.engine.getActiveVoiceCount());
    print (voices + " voices at first", player->measure(), "% of a core");
}

}

}

int main()
{
    juce::ScopedJuceInitialiser_GUI framework;
    norx::run();
}
