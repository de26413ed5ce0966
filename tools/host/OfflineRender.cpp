#include "OfflineRender.h"
#include "TempoMap.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <atomic>
#include <cmath>
#include <thread>

namespace norx
{

namespace
{
    constexpr int ticksPerQuarterNote = 960;

    class SongPlayHead : public juce::AudioPlayHead
    {
    public:
        SongPlayHead (const TempoMap& mapToUse, double rate) : map (mapToUse), sampleRate (rate) {}

        juce::Optional<PositionInfo> getPosition() const override
        {
            const auto seconds = static_cast<double> (sample) / sampleRate;
            const auto position = map.getPosition (seconds);

            PositionInfo info;
            info.setIsPlaying (true);
            info.setTimeInSamples (sample);
            info.setTimeInSeconds (seconds);
            info.setBpm (position.bpm);
            info.setTimeSignature (TimeSignature { position.numerator, position.denominator });
            info.setPpqPosition (position.quarterNotes);
            info.setPpqPositionOfLastBarStart (position.barStart);
            return info;
        }

        juce::int64 sample = 0;

    private:
        const TempoMap& map;
        const double sampleRate;
    };

    /** All tracks in one, with times in seconds. */
    juce::Result readSong (const juce::File& file, juce::MidiMessageSequence& song)
    {
        if (file == juce::File())
            return juce::Result::ok();

        juce::FileInputStream stream (file);
        juce::MidiFile midi;

        if (! stream.openedOk() || ! midi.readFrom (stream))
            return juce::Result::fail ("This isn't a MIDI file: " + file.getFullPathName());

        midi.convertTimestampTicksToSeconds();

        for (int track = 0; track < midi.getNumTracks(); ++track)
            song.addSequence (*midi.getTrack (track), 0.0);

        return juce::Result::ok();
    }

    juce::Result writeMidi (const juce::File& file, const juce::MidiMessageSequence& song,
                            const juce::MidiMessageSequence& sent, const TempoMap& map)
    {
        juce::MidiMessageSequence track;
        const auto add = [&] (juce::MidiMessage message)
        {
            message.setTimeStamp (map.getPosition (message.getTimeStamp()).quarterNotes * ticksPerQuarterNote);
            track.addEvent (message);
        };

        for (const auto* event : song)
            if (event->message.isTempoMetaEvent() || event->message.isTimeSignatureMetaEvent())
                add (event->message);

        for (const auto* event : sent)
            add (event->message);

        juce::MidiFile midi;
        midi.setTicksPerQuarterNote (ticksPerQuarterNote);
        midi.addTrack (track);

        file.deleteFile();
        juce::FileOutputStream stream (file);

        if (stream.openedOk() && midi.writeTo (stream))
            return juce::Result::ok();

        return juce::Result::fail ("Can't write " + file.getFullPathName());
    }

    juce::Result openSound (const RenderJob& job, std::unique_ptr<juce::AudioFormatWriter>& writer)
    {
        if (job.sound == juce::File())
            return juce::Result::ok();

        job.sound.deleteFile();
        auto stream = job.sound.createOutputStream();

        if (stream != nullptr)
            writer.reset (juce::WavAudioFormat().createWriterFor (stream.get(), job.sampleRate, 2, 24, {}, 0));

        if (writer == nullptr)
            return juce::Result::fail ("Can't write " + job.sound.getFullPathName());

        stream.release();   // the writer's now
        return juce::Result::ok();
    }
}

juce::Result renderOffline (juce::AudioPluginInstance& plugin, const RenderJob& job, juce::String& report)
{
    juce::MidiMessageSequence song, sent;

    if (const auto result = readSong (job.song, song); result.failed())
        return result;

    std::unique_ptr<juce::AudioFormatWriter> writer;

    if (const auto result = openSound (job, writer); result.failed())
        return result;

    const TempoMap map (song);
    SongPlayHead playHead (map, job.sampleRate);
    const auto length = static_cast<juce::int64> (std::ceil ((song.getEndTime() + job.tail) * job.sampleRate));

    plugin.setPlayHead (&playHead);

    const auto channels = juce::jmax (2, plugin.getTotalNumInputChannels(), plugin.getTotalNumOutputChannels());
    double peak = 0.0, energy = 0.0;
    bool valid = true, written = true;
    std::atomic<bool> finished { false };

    std::thread audioThread ([&]
    {
        juce::AudioBuffer<float> audio (channels, job.blockSize);
        juce::MidiBuffer midi;
        int next = 0;

        while (playHead.sample < length && written)
        {
            const auto start = playHead.sample;
            const auto size = static_cast<int> (juce::jmin<juce::int64> (job.blockSize, length - start));
            juce::AudioBuffer<float> block (audio.getArrayOfWritePointers(), channels, size);
            block.clear();
            midi.clear();

            for (; next < song.getNumEvents(); ++next)
            {
                const auto& message = song.getEventPointer (next)->message;
                const auto sample = std::llround (message.getTimeStamp() * job.sampleRate) - start;

                if (sample >= size)
                    break;
                if (! message.isMetaEvent())
                    midi.addEvent (message, static_cast<int> (sample));
            }

            plugin.processBlock (block, midi);

            for (int channel = 0; channel < 2; ++channel)
            {
                for (int i = 0; i < size; ++i)
                {
                    const double value = block.getSample (channel, i);
                    valid = valid && std::isfinite (value);
                    peak = juce::jmax (peak, std::abs (value));
                    energy += value * value;
                }
            }

            for (const auto event : midi)
                sent.addEvent (event.getMessage().withTimeStamp (static_cast<double> (start + event.samplePosition)
                                                                 / job.sampleRate));

            if (writer != nullptr)
                written = writer->writeFromAudioSampleBuffer (block, 0, size);

            playHead.sample += size;
        }
        finished = true;
    });

    while (! finished)
        juce::MessageManager::getInstance()->runDispatchLoopUntil (5);

    audioThread.join();
    plugin.setPlayHead (nullptr);
    writer.reset();

    if (! written)
        return juce::Result::fail ("Can't write " + job.sound.getFullPathName());
    if (! valid)
        return juce::Result::fail ("The instrument's sound holds values that aren't numbers");

    const auto average = std::sqrt (energy / juce::jmax (1.0, 2.0 * static_cast<double> (length)));
    report << juce::String (static_cast<double> (length) / job.sampleRate, 2) << " s, peak "
           << juce::String (juce::Decibels::gainToDecibels (peak, -200.0), 1) << " dB, average "
           << juce::String (juce::Decibels::gainToDecibels (average, -200.0), 1) << " dB, "
           << sent.getNumEvents() << " MIDI events sent";

    return job.midi == juce::File() ? juce::Result::ok() : writeMidi (job.midi, song, sent, map);
}

}
