#include "OfflineRender.h"
#include "TempoMap.h"

#include <juce_audio_formats/juce_audio_formats.h>

#include <algorithm>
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
        const auto seconds = (double) sample / sampleRate;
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

    if (! stream.openedOk() || ! midi.readFrom (stream, false))
        return juce::Result::fail ("This isn't a MIDI file: " + file.getFullPathName());

    midi.convertTimestampTicksToSeconds();

    for (int track = 0; track < midi.getNumTracks(); ++track)
        song.addSequence (*midi.getTrack (track), 0.0);

    return juce::Result::ok();
}

juce::Result cannotWrite (const juce::File& file)
{
    return juce::Result::fail ("Can't write " + file.getFullPathName());
}

juce::Result writeMidi (const juce::File& file, const juce::MidiMessageSequence& song,
                        const juce::MidiMessageSequence& sent, const TempoMap& map)
{
    juce::MidiMessageSequence track;
    const auto add = [&] (juce::MidiMessage message) {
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

    juce::MemoryOutputStream contents;
    const auto written = midi.writeTo (contents) && ! file.isDirectory()
                      && file.replaceWithData (contents.getData(), contents.getDataSize());
    return written ? juce::Result::ok() : cannotWrite (file);
}

/** A WAV file that grows beside its target and takes its place once it is whole. */
class Recorder
{
public:
    explicit Recorder (const RenderJob& job) : target (job.sound)
    {
        if (target == juce::File() || target.isDirectory())
            return;

        part = std::make_unique<juce::TemporaryFile> (target);
        if (auto stream = part->getFile().createOutputStream())
        {
            writer.reset (juce::WavAudioFormat().createWriterFor (stream.get(), job.sampleRate, 2, 24, {}, 0));
            if (writer != nullptr)
                stream.release();       // the writer's now
        }
    }

    bool isReady() const { return target == juce::File() || writer != nullptr; }

    bool write (const juce::AudioBuffer<float>& block)
    {
        return writer == nullptr || writer->writeFromAudioSampleBuffer (block, 0, block.getNumSamples());
    }

    bool finish()
    {
        writer.reset();
        return part == nullptr || part->overwriteTargetFileWithTemporary();
    }

private:
    const juce::File target;
    std::unique_ptr<juce::TemporaryFile> part;
    std::unique_ptr<juce::AudioFormatWriter> writer;
};

bool hasNotes (const juce::MidiMessageSequence& song)
{
    return std::any_of (song.begin(), song.end(), [] (const auto* event) { return event->message.isNoteOn(); });
}
}

juce::Result renderOffline (juce::AudioPluginInstance& plugin, const RenderJob& job, juce::String& report)
{
    juce::MidiMessageSequence song, sent;

    if (const auto result = readSong (job.song, song); result.failed())
        return result;

    Recorder recorder (job);

    if (! recorder.isReady())
        return cannotWrite (job.sound);

    const TempoMap map (song);
    SongPlayHead playHead (map, job.sampleRate);
    const auto length = (juce::int64) std::ceil ((song.getEndTime() + job.tail) * job.sampleRate);

    plugin.setPlayHead (&playHead);

    const auto channels = juce::jmax (2, plugin.getTotalNumInputChannels(), plugin.getTotalNumOutputChannels());
    double peak = 0.0, energy = 0.0;
    bool valid = true, written = true;
    std::atomic<bool> finished { false };

    std::thread audioThread ([&] {
        juce::AudioBuffer<float> audio (channels, job.blockSize);
        juce::MidiBuffer midi;
        int next = 0;

        while (playHead.sample < length && written)
        {
            const auto start = playHead.sample;
            const auto size = (int) juce::jmin<juce::int64> (job.blockSize, length - start);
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
                    midi.addEvent (message, (int) sample);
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
                sent.addEvent (
                    event.getMessage().withTimeStamp ((double) (start + event.samplePosition) / job.sampleRate));

            written = recorder.write (block);
            playHead.sample += size;
        }
        finished = true;
    });

    while (! finished)
        juce::MessageManager::getInstance()->runDispatchLoopUntil (5);

    audioThread.join();
    plugin.setPlayHead (nullptr);

    if (! valid)
        return juce::Result::fail ("The instrument's sound holds values that aren't numbers");
    if (peak == 0.0 && hasNotes (song))
        return juce::Result::fail ("The instrument stayed silent: can it read its recordings?");
    if (! written || ! recorder.finish())
        return cannotWrite (job.sound);

    const auto average = std::sqrt (energy / juce::jmax (1.0, 2.0 * (double) length));
    report << juce::String ((double) length / job.sampleRate, 2) << " s, peak "
           << juce::String (juce::Decibels::gainToDecibels (peak, -200.0), 1) << " dB, average "
           << juce::String (juce::Decibels::gainToDecibels (average, -200.0), 1) << " dB, " << sent.getNumEvents()
           << " MIDI events sent";

    return job.midi == juce::File() ? juce::Result::ok() : writeMidi (job.midi, song, sent, map);
}

}
