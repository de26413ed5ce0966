/*
 * Turns one file into a fixed performance and hashes the result. The file's name seeds the sample
 * rate, block size and random keys, and its extension chooses what is played. Session acts as the
 * host: its private play sets the song position, renders block by block and feeds audio and
 * outgoing MIDI to the two fingerprints. These run on through all steps, so a change in the steps'
 * order, length or number changes the printed values.
 */
#include "base/Program.h"
#include "core/Norx3AudioProcessor.h"
#include "support/RandomKeys.h"

#include <cstdio>

/** Plays a sound, riff, strum pattern or tab of this user's, and prints two numbers: one for what is heard, one for the
    notes that are sent and exported. Each stays the same for as long as every bit does.

        sound_player FILE

    tests/sound/run builds it with earlier states of the instrument, too: it should need only what seldom changes. */
namespace norx
{

namespace
{

/** FNV-1a. */
struct Fingerprint
{
    // Goes on from the value so far, so the order of the calls matters, while cutting the same
    // bytes into several calls changes nothing. The product wraps at 64 bits, as the hash needs.
    void add (const void* data, size_t size)
    {
        const auto* bytes = static_cast<const unsigned char*> (data);
        for (size_t i = 0; i < size; ++i)
            value = (value ^ bytes[i]) * 0x100000001b3;
    }

    unsigned long long value = 0xcbf29ce484222325;
};

/** A musician and his host. */
class Session : private juce::AudioPlayHead
{
public:
    Session (double sampleRate, int longestBlock) : rate (sampleRate), blockSize (longestBlock)
    {
        // No block waits for a clock here, so the processor is told that it renders offline.
        processor.setNonRealtime (true);
        processor.setPlayHead (this);
        processor.setRateAndBufferSizeDetails (rate, blockSize);
        processor.prepareToPlay (rate, blockSize);
        instrument.sendsMidi = true;
    }

    bool load (PresetKind kind, const juce::File& file)
    {
        return processor.getPresetLibraries().get (kind).loadPresetFile (file);
    }

    void set (int parameter, float value) { instrument.parameters.setParameterValue (parameter, value, true); }

    /** With the wheels and the pedal. */
    void playKeys (std::uint32_t seed)
    {
        // Counts the touches of one performance. The 7th brings a wheel move to 7 * 977 = 6839,
        // the 11th sets controller 1 to 341 % 128 = 85. The pedal gets 127 at the 23rd and 0 at
        // the 46th, so it goes down and up in turn.
        const auto touch = [this, count = 0] (int key, int velocity) mutable {
            juce::MidiBuffer midi;
            midi.addEvent (juce::MidiMessage (velocity > 0 ? 0x90 : 0x80, key, velocity), 0);
            if (++count % 7 == 0)
                midi.addEvent (juce::MidiMessage::pitchWheel (1, count * 977 % 0x4000), 3);
            if (count % 11 == 0)
                midi.addEvent (juce::MidiMessage::controllerEvent (1, 1, count * 31 % 128), 5);
            if (count % 23 == 0)
                midi.addEvent (juce::MidiMessage::controllerEvent (1, 64, count % 2 * 127), 7);
            // At 44.1 kHz this makes 1 + 66 = 67 samples, enough for the events at samples 3, 5
            // and 7.
            play (0.0015, midi);
        };
        RandomKeys (seed).play ([this] (int parameter, float value) { set (parameter, value); }, touch,
                                [this] (int milliseconds) { play (milliseconds / 1000.0); });
        play (0.5);
    }

    void usePlayer (int playSwitch)
    {
        instrument.riffer.finishRendering();
        set (playSwitch, 1.0f);
        // The second after the switch is off puts the way the player stops into the fingerprint,
        // too.
        play (20.0);
        set (playSwitch, 0.0f);
        play (1.0);
    }

    /** Whose song jumps. */
    void playWithHost (int followSwitch)
    {
        set (followSwitch, 1.0f);
        instrument.riffer.finishRendering();
        position.setBpm (133.0);
        position.setIsPlaying (true);
        play (3.0);
        // Added between two blocks while the transport runs, so the song skips a second: at 44.1
        // kHz from sample 132301 to 176401.
        songSample += (juce::int64) rate;
        play (2.0);
        position.setIsPlaying (false);
        play (1.0);
    }

    // The file's bytes join the same hash as the MIDI sent before them.
    void exportNotes (QvFileExporter& player)
    {
        juce::MemoryBlock file;
        juce::File (player.exportToFile (0)).loadFileAsData (file);
        notes.add (file.getData(), file.getSize());
    }

    Instrument& getInstrument() { return instrument; }
    bool isHeard() const { return peak > 0.0f; }

    Fingerprint sound, notes;

private:
    juce::Optional<PositionInfo> getPosition() const override { return position; }

    void play (double seconds, juce::MidiBuffer midi = {})
    {
        // The added sample makes even zero seconds a block. Half a second at 44.1 kHz is 22051
        // samples: with blocks of 441, 50 full ones and one of a single sample.
        for (auto left = 1 + (int) (seconds * rate); left > 0; left -= blockSize)
        {
            position.setTimeInSamples (songSample);
            position.setPpqPosition ((double) songSample / rate * position.getBpm().orFallback (120.0) / 60.0);

            juce::AudioBuffer<float> audio (2, std::min (left, blockSize));
            audio.clear();
            processor.processBlock (audio, midi);
            listen (audio, midi);
            // The given events belong to the first block only, and what the processor leaves in
            // the buffer mustn't come back as input.
            midi.clear();

            // Moved on after rendering, so that the position is that of the block's first sample;
            // a stopped transport keeps its place.
            if (position.getIsPlaying())
                songSample += audio.getNumSamples();
        }
    }

    void listen (const juce::AudioBuffer<float>& audio, const juce::MidiBuffer& sent)
    {
        // One channel after the other within each block, so the block size shapes the hash even
        // where the samples are the same.
        for (int channel = 0; channel < 2; ++channel)
            sound.add (audio.getReadPointer (channel), sizeof (float) * (size_t) audio.getNumSamples());
        peak = std::max (peak, audio.getMagnitude (0, audio.getNumSamples()));

        for (const auto event : sent)
        {
            notes.add (event.data, (size_t) event.numBytes);
            notes.add (&event.samplePosition, sizeof event.samplePosition);
        }
    }

    const double rate;
    const int blockSize;
    PositionInfo position;
    juce::int64 songSample = 0;
    float peak = 0.0f;

    Norx3AudioProcessor processor;
    // Must stay below processor, which has to exist before it is asked.
    Instrument& instrument = processor.getInstrument();
};

/** False: it can't be loaded. */
bool play (Session& session, const juce::File& file, std::uint32_t seed)
{
    auto& instrument = session.getInstrument();
    // A failed load doesn't cut the performance short; it is only reported at the end.
    bool isLoaded = false;
    if (file.hasFileExtension ("norxstate"))
    {
        isLoaded = session.load (PresetKind::Global, file);
        session.playKeys (seed);
        session.playKeys (seed + 1); // one of them in strum mode
    }
    else if (file.hasFileExtension ("lumo"))
    {
        isLoaded = session.load (PresetKind::Riff, file);
        session.usePlayer (Param::riffPlay);
        session.playWithHost ("R-Sync Host Playback Toggle"_param);
        session.exportNotes (instrument.riffer);
    }
    else if (file.hasFileExtension ("strumseq"))
    {
        isLoaded = session.load (PresetKind::StrumPattern, file);
        session.usePlayer (Param::sequencerPlay);
        session.exportNotes (instrument.strumming.sequencer);
    }
    else
    {
        isLoaded = instrument.tabPlayer.loadTabFile (file);
        session.usePlayer (Param::tabPlay);
        session.playWithHost ("T-Playback Toggle"_param);
        session.exportNotes (instrument.tabPlayer);
    }
    return isLoaded;
}

int run (const juce::String& path)
{
    const auto file = juce::File::getCurrentWorkingDirectory().getChildFile (path);
    // Only the name counts, not the folder. A seed of 7 gives 7 % 3 = 1, so 48 kHz, and, being
    // odd, blocks of 441.
    const auto seed = (std::uint32_t) file.getFileName().hashCode();
    constexpr double rates[] { 44100.0, 48000.0, 96000.0 };
    Session session (rates[seed % 3], seed % 2 == 0 ? 128 : 441);

    const bool isLoaded = play (session, file, seed);
    // Printed before the verdict, so a silent or unloadable file gets its line as well; the reason
    // goes to stderr and the exit code is 1.
    std::printf ("%s\t%016llx\t%016llx\n", path.toRawUTF8(), session.sound.value, session.notes.value);
    if (isLoaded && session.isHeard())
        return 0;

    std::fprintf (stderr, "%s %s\n", path.toRawUTF8(), isLoaded ? "is silent" : "can't be loaded");
    return 1;
}

}

}

int main (int argc, char** argv)
{
    // Must outlive the session, which run creates and destroys.
    const juce::ScopedJuceInitialiser_GUI framework;
    return norx::run (norx::program::getArguments (argc, argv)[0]);
}
