#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

#include <limits>
#include <vector>

namespace norx
{

/** A MIDI message whose time stamp is a tick, 480 to a quarter note. */
struct TrackEvent
{
    juce::MidiMessage message;
    int tag = -1;                  // the string it is played on, where the producer knows one

    /** Of a note-off: when its note began. A player that started later leaves the note-off out. */
    double noteOnTick = std::numeric_limits<double>::infinity();

    double tick() const { return message.getTimeStamp(); }
    int status() const { return message.getRawData()[0] & 0xf0; }
};

/** Events in the order in which they are played: the producer keeps them sorted by tick. */
class QvMidiTrack
{
public:
    void addEvent (const juce::MidiMessage& message) { events.push_back ({ message }); }

    void addNotePair (const juce::MidiMessage& noteOn, const juce::MidiMessage& noteOff, int tag)
    {
        events.push_back ({ noteOn, tag });
        events.push_back ({ noteOff, tag, noteOn.getTimeStamp() });
    }

    /** Events of equal ticks keep their order. */
    void sort();

    std::vector<TrackEvent> events;
};

using QvMidiEventList = QvMidiTrack;

}
