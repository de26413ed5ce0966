#pragma once

#include "base/engine/QvClock.h"
#include "base/engine/QvMidiEvent.h"
#include "base/engine/QvVoiceCommand.h"

namespace norx
{

/** What the guitarist and the players may ask of the sampler engine. QvSamplerEngine implements it; tests listen
    to it with a recording one.

    Audio thread only, except where a line says otherwise. */
class EngineAccess
{
public:
    virtual ~EngineAccess() = default;

    //==== events and voices
    /** The way of a host event: control module, echo, voices. Returns the command that was executed. */
    virtual QvVoiceCommand handleMidiEvent (QvMidiEvent event) = 0;

    /** Dispatches a command: the control module completes it unless it is prepared, MIDI out hears it, the voices
        execute it. The command is left as the control module made it. */
    virtual void executeVoiceCommand (QvVoiceCommand& command) = 0;

    /** ReleaseAll or MuteAll. */
    void sendToAllVoices (VoiceCommandType type)
    {
        QvVoiceCommand command (type, {});
        executeVoiceCommand (command);
    }

    //==== clocks
    /** Starts a clock now and lists it, unless it is listed already. */
    virtual void addClock (QvClock& clock, double period, double multiplier, const double* step, double start,
                           bool fireAtStart, bool autoDelete) = 0;

    /** Stops, deletes (when autoDelete is set) and unlists a clock. An unlisted clock is left alone. Allowed inside
        the clock's own onTick and while other clocks are ticked. */
    virtual void removeClock (QvClock& clock) = 0;

    /** Any thread. On the audio thread, inside a render call, these three act at once; from elsewhere at the start
        of the next render call. A queued clock fires at its first tick and isn't deleted by the engine. */
    virtual void queueStartClock (QvClock& clock, double period, double multiplier, const double* step,
                                  double start) = 0;
    virtual void queueStopClock (QvClock& clock) = 0;
    virtual void queueStopAllClocks() = 0; // also releases every voice

    /** Stops every clock and releases every voice. */
    virtual void allNotesOff() = 0;

    //==== what the guitarist asks about, or does to, sounding voices
    /** The voices of this note fade into the note that is slid, hammered or pulled from it. */
    virtual void fadeInto (Legato next, int note) = 0;

    /** Fast fade of what sounds on a string, or only of what has been let go there. */
    virtual void quickStopString (int playedString, StringVoices which) = 0;

    /** Fast fade of every voice that was started with stopsOthersOnString. */
    virtual void quickStopHeldVoices() = 0;

    /** The voices of this note and sample group stop following the pitch bend. */
    virtual void stopFollowingPitchBend (int note, int articulationId) = 0;

    /** Whether the first voice of this note and group is looped or still before the end of its recording. */
    virtual bool isStillPlaying (int note, int articulationId) const = 0;

    /** How loud the recordings on a string are at this moment: 0 when it is silent, 1 while a note begins. */
    virtual float levelOfString (int playedString) const = 0;

    /** Any thread: every round robin starts again at its first take. */
    virtual void resetRoundRobin() = 0;

    //==== values
    virtual int currentSample() const = 0; // index inside the chunk being rendered
    virtual double engineSampleRate() const = 0;
    virtual bool isFingerPicked() const = 0; // the finger-picked library plays
    virtual int softVelocityLimit() const { return 63; } // velocity up to which a note is soft
};

}
