#include "performance/generators/QvMidiMessageSequence.h"

#include "base/engine/KeySwitches.h"
#include "base/files/ReplaceFile.h"

#include <algorithm>

/** Standard MIDI Files of one track, 480 ticks to a quarter note. */
namespace norx
{

static bool choosesString (const juce::MidiMessage& message)
{
    return message.isNoteOnOrOff() && KeySwitch::choosesString (message.getNoteNumber());
}

bool QvMidiMessageSequence::writeMidiFile (const juce::File& file, bool includeStringKeys, bool channelPerString,
                                           const std::function<int (int)>& channelForTag) const
{
    juce::MidiMessageSequence track;
    {
        const std::lock_guard lock (producers);
        track.addEvent (tempoEvent);
        track.addEvent (timeSignatureEvent);
        if (lists[notes] == nullptr || lists[notes]->events.empty())
        {
            track.addEvent ({ 0xe0, 0x00, 0x40 });       // pitch bend and modulation wheel at rest
            track.addEvent ({ 0xb0, 0x01, 0x00 });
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
        track.addEvent (event.message.withTimeStamp (std::clamp<double> (event.tick(), 0.0, length)));
    }

    if (isStrumming)
        track.addEvent ({ 0xb0, StrumMark::controller, StrumMark::end, (double) length });
    if (juce::roundToInt (track.getEndTime()) < length)
        track.addEvent ({ 0xb0, 0x40, 0x00, std::max (track.getEndTime(), length - 1.0) });

    juce::MidiFile midi;
    midi.setTicksPerQuarterNote (480);
    midi.addTrack (track);
    return replaceFile (file, [&] (auto& out) { return midi.writeTo (out); });
}

}
