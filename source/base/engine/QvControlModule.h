#pragma once

#include "base/engine/QvMidiEvent.h"
#include "base/engine/QvVoiceCommand.h"

namespace norx
{

/** The engine's view of the guitarist: it turns MIDI events into voice commands. Audio thread only. */
class QvControlModule
{
public:
    virtual ~QvControlModule() = default;

    /** Start of a chunk of at most 512 samples, before its events. */
    virtual void beginBlock (int numSamples) = 0;

    /** After the chunk. The module keeps its own count of elapsed samples and rebases it before it overflows. */
    virtual void endBlock (int numSamples) = 0;

    /** Handles one due event. May change the event (capo); the returned command is echoed and executed. */
    virtual QvVoiceCommand processMidiEvent (QvMidiEvent& event) = 0;

    /** After an event was handled: the doubled note of the fifth and octave modes, or an event that isn't valid. */
    virtual QvMidiEvent deriveSecondEvent (const QvMidiEvent& event, const QvVoiceCommand& command) = 0;

    /** Completes a command that a player, a clock or the editor built: string, fret, articulation, legato. */
    virtual void prepareVoiceCommand (QvVoiceCommand& command) = 0;

    /** A recording started on a string: displays may follow it. */
    virtual void zoneStarted() {}
};

}
