#include "performance/generators/QvMidiMessageSequence.h"

#include "base/engine/KeySwitches.h"
#include "base/files/ReplaceFile.h"

#include <algorithm>
#include <cmath>

/** Standard MIDI Files of one track, 480 ticks to a quarter note. */
namespace norx
{

/** The data of a track chunk, event after event. */
class TrackWriter
{
public:
    TrackWriter() : data (256) {}

    void write (const juce::MidiMessage& message, double tick)
    {
        const auto* bytes = message.getRawData();
        const auto size = (size_t) message.getRawDataSize();
        const auto time = std::llrint (tick);
        writeVariableLength ((std::uint32_t) std::max (0LL, time - lastTick));
        lastTick = std::max (lastTick, time);

        if (bytes[0] == runningStatus && bytes[0] < 0xf0 && size > 1)
        {
            data.write (bytes + 1, size - 1);
        }
        else if (bytes[0] == 0xf0)
        {
            data.writeByte ((char) 0xf0);
            writeVariableLength ((std::uint32_t) (size - 1));
            data.write (bytes + 1, size - 1);
        }
        else
        {
            data.write (bytes, size);
        }
        runningStatus = bytes[0];
    }

    void writeEnd() { data.write ("\0\xff\x2f\0", 4); }
    long long getLastTick() const { return lastTick; }
    const juce::MemoryOutputStream& get() const { return data; }

private:
    void writeVariableLength (std::uint32_t value)
    {
        for (int shift = 28; shift > 0; shift -= 7)
            if (value >> shift != 0)
                data.writeByte ((char) ((value >> shift & 0x7f) | 0x80));
        data.writeByte ((char) (value & 0x7f));
    }

    juce::MemoryOutputStream data;
    long long lastTick = 0;
    int runningStatus = 0;
};

static bool choosesString (const juce::MidiMessage& message)
{
    return message.isNoteOnOrOff() && KeySwitch::choosesString (message.getNoteNumber());
}

bool QvMidiMessageSequence::writeMidiFile (const juce::File& file, bool includeStringKeys, bool channelPerString,
                                           const std::function<int (int)>& channelForTag) const
{
    TrackWriter track;
    {
        const std::lock_guard lock (producers);
        track.write (tempoEvent, tempoEvent.getTimeStamp());
        track.write (timeSignatureEvent, timeSignatureEvent.getTimeStamp());
        if (lists[notes] == nullptr || lists[notes]->events.empty())
        {
            track.write ({ 0xe0, 0x00, 0x40 }, 0.0);     // pitch bend and modulation wheel at rest
            track.write ({ 0xb0, 0x01, 0x00 }, 0.0);
        }
    }

    const int length = getLengthInTicks();
    bool isStrumming = false;
    for (auto& event : collectAllEvents())
    {
        // Behind the end lies what was cut off; of that, only notes that had begun still come to their end.
        if (event.tick() >= length && event.noteOnTick >= length)
            continue;
        if (const auto& m = event.message; m.isControllerOfType (StrumMark::controller))
            isStrumming = m.getControllerValue() > StrumMark::stopStrings;
        if (! includeStringKeys && choosesString (event.message))
            continue;
        const bool isOnString = event.tag >= 0 && event.tag < 6 && event.message.getRawData()[0] < 0xf0;
        if (channelPerString && channelForTag && isOnString)
            if (const int channel = channelForTag (event.tag); channel >= 1 && channel <= 16)
                event.message.setChannel (channel);
        track.write (event.message, std::min<double> (event.tick(), length));
    }

    if (isStrumming)
        track.write ({ 0xb0, StrumMark::controller, StrumMark::end }, length);
    if (track.getLastTick() < length)
        track.write ({ 0xb0, 0x40, 0x00 }, length - 1);
    track.writeEnd();

    static constexpr unsigned char header[] {
        'M', 'T', 'h', 'd', 0, 0, 0, 6, 0, 1, 0, 1, 0x01, 0xe0, 'M', 'T', 'r', 'k'
    };
    return replaceFile (file, [&] (juce::OutputStream& out) {
        return out.write (header, sizeof header) && out.writeIntBigEndian ((int) track.get().getDataSize())
            && out.write (track.get().getData(), track.get().getDataSize());
    });
}

}
