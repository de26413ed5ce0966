/*
 * Writes the player's events to a MIDI file, or has the instrument play them into a stereo WAV
 * file of 24 bits. Both ways wait for the generator to finish before they take the events. Sound
 * is rendered in pieces with the instrument held offline, and a result of false makes
 * replaceFile() leave the old file as it was.
 */
#include "riff/player/RiffExport.h"

#include "base/files/ReplaceFile.h"

#include <juce_audio_formats/juce_audio_formats.h>

namespace norx
{

namespace
{
/** For a writer that deletes its stream. */
struct BorrowedStream : juce::OutputStream
{
    explicit BorrowedStream (juce::OutputStream& streamToUse) : stream (streamToUse) {}

    void flush() override { stream.flush(); }
    bool setPosition (juce::int64 position) override { return stream.setPosition (position); }
    juce::int64 getPosition() override { return stream.getPosition(); }
    bool write (const void* data, size_t size) override { return stream.write (data, size); }

    juce::OutputStream& stream;
};

// From 0xf0 up come system and meta messages, which the instrument isn't given.
bool isPlayed (const TrackEvent& event) { return event.status() < 0xf0; }
}

juce::File RiffExport::writeMidi (const juce::String& name, int mode)
{
    player.notifyChange ((int) RiffRegenerationFlag::syncState);
    player.finishRendering();

    const auto file = folder.makeRoomFor (name + ".mid");
    // At most one of the two flags is set; withoutStrings sets neither.
    if (! player.writeMidiFile (file, mode == stringKeys, mode == stringChannels,
                                [this] (int string) { return host.midiChannelForString (string); }))
        return {};

    folder.deleteAtEnd (file);
    return file;
}

juce::File RiffExport::writeSound (const juce::String& name)
{
    const auto file = folder.makeRoomFor (name + ".wav");
    return writeSound (file, [] { return false; }) ? file : juce::File();
}

bool RiffExport::writeSound (const juce::File& file, const std::function<bool()>& shouldStop)
{
    return replaceFile (file, [&] (juce::OutputStream& stream) { return renderSound (stream, shouldStop); });
}

bool RiffExport::renderSound (juce::OutputStream& stream, const std::function<bool()>& shouldStop)
{
    // Kept until the function returns, which is how long the host does without the instrument.
    const auto instrument = host.beginOfflineRender();
    const double rate = host.getHostSampleRate();

    auto borrowed = std::make_unique<BorrowedStream> (stream);
    const std::unique_ptr<juce::AudioFormatWriter> writer (
        juce::WavAudioFormat().createWriterFor (borrowed.get(), rate, 2, 24, {}, 0));
    if (writer == nullptr)
        return false;
    // The writer owns the wrapper from here on. Had none been made, the wrapper would still be
    // ours to delete.
    std::ignore = borrowed.release();

    player.finishRendering();
    const auto events = player.collectAllEvents();
    const int length = player.getLengthInTicks();
    const double ticksPerMinute = (double) player.getPlayedTempo() * ticksPerQuarterNote;
    // At 120 quarter notes a minute and 48000 Hz, tick 480 is sample 24000. Each position is
    // worked out from tick 0, so rounding errors don't add up.
    const auto sampleAt = [=] (double tick) { return (juce::int64) (tick * 60.0 * rate / ticksPerMinute); };

    constexpr int pieceLength = 8192;
    juce::AudioBuffer<float> audio (2, pieceLength);
    juce::MidiBuffer midi;
    auto next = events.begin();
    bool written = true;
    juce::int64 start = 0;

    for (const auto total = sampleAt (length) + 1; start < total && written; start += pieceLength)
    {
        const auto count = (int) std::min<juce::int64> (pieceLength, total - start);
        midi.clear();
        // Events must be in order of their ticks. Sample 24000 falls into the piece that starts at
        // 16384, at position 7616. Events at or after the riff's end are left for the last step.
        for (; next != events.end() && next->tick() < length && sampleAt (next->tick()) < start + count; ++next)
            if (isPlayed (*next))
                midi.addEvent (next->message, (int) (sampleAt (next->tick()) - start));

        audio.setSize (2, count, false, false, true);
        // The buffer is reused without being reallocated, so it still holds the previous piece.
        audio.clear();
        instrument->render (audio, midi);
        // All positions were worked out for the old rate; at another one the file would be wrong,
        // so it is given up.
        const bool isRateSame = host.getHostSampleRate() == rate;    // the host may have begun anew
        written = writer->writeFromAudioSampleBuffer (audio, 0, count) && isRateSame && ! shouldStop();
    }

    // Keys that are down at the end come up, unheard.
    midi.clear();
    // After an early stop too, start lies past the last piece rendered, so only notes that began
    // are released.
    for (; next != events.end(); ++next)
        if (next->noteOnTick < length && sampleAt (next->noteOnTick) < start)
            midi.addEvent (next->message, 0);
    audio.setSize (2, pieceLength, false, false, true);
    instrument->render (audio, midi);
    return written;
}

}
