/*
 * Drives a control module and its clocks sample by sample and logs commands in place of sound.
 * Events sent beforehand pass through the module when their sample comes, and the clocks tick
 * after them. Commands from events and from executeVoiceCommand both end in finish, which writes
 * the logs. Queued requests made between render calls wait for the next call, while those made
 * during one run at once. Module and clocks are held by plain pointer and must outlive their use
 * here; only clocks marked autoDelete are deleted.
 */
#pragma once

#include "base/engine/EngineAccess.h"
#include "base/engine/QvControlModule.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

namespace norx
{

/** An engine without voices: events, clocks and commands run in the real order, and what would sound is written
    down with its time. Tests of the guitarist and of the players listen to it. */
class RecordingEngine : public EngineAccess
{
public:
    struct Heard
    {
        long time;
        QvVoiceCommand command;
    };
    struct Echoed
    {
        long time;
        int status, note, velocity;
        bool operator== (const Echoed&) const = default;
    };

    QvControlModule* module = nullptr;          // none: commands are recorded as they come
    std::vector<QvMidiEvent> events;            // due in the coming render call
    std::vector<Heard> heard;                   // every executed command
    std::vector<Echoed> midiOut;
    std::vector<QvClock*> clocks;
    std::function<bool (int note, int articulationId)> stillPlaying = [] (int, int) { return true; };
    float stringLevel = 1.0f;                   // of every string
    double rate = 44100.0;
    bool fingerPicked = false;
    int roundRobinResets = 0, heldStops = 0;
    long time = 0;                              // samples rendered so far

    void render (int numSamples)
    {
        rendering = true;
        // The queue is emptied before its actions run, and since rendering is already true, a
        // request made by one of them runs directly and does not grow the list being walked.
        for (auto& action : std::exchange (queued, {}))
            action();

        // The module sees blocks of at most 512 samples, so 1000 become 512 and 488. Event
        // positions count from the start of the whole call: position 600 comes up in the second
        // block, where currentSample() gives 88.
        for (int start = 0; start < numSamples; start += 512)
        {
            const auto length = std::min (512, numSamples - start);
            if (module != nullptr)
                module->beginBlock (length);

            for (sample = 0; sample < length; ++sample, ++time)
            {
                for (size_t i = 0; i < events.size(); ++i)
                {
                    if (events[i].samplePosition != start + sample)
                        continue;

                    // A copy, and a loop by index, because handling an event may append to the
                    // vector and move its contents.
                    auto event = events[i];
                    const auto command = dispatchEvent (event);
                    // The second event is derived after the first has been carried out. It goes
                    // through handleMidiEvent, so no further event is derived from it.
                    if (module != nullptr)
                        if (const auto second = module->deriveSecondEvent (event, command); second.valid)
                            handleMidiEvent (second);
                }
                // A tick may add, remove or delete clocks, so the loop walks a copy and checks by
                // address that a clock is still listed before touching it, and again after its
                // tick. A clock started by an event ticks in that same sample; one added by
                // another clock's tick waits for the next sample.
                for (auto* clock : std::vector<QvClock*> (clocks))
                    if (isListed (*clock) && (clock->tick() || (isListed (*clock) && ! clock->active)))
                        removeClock (*clock);
            }
            if (module != nullptr)
                module->endBlock (length);
        }
        // Events are dropped even if their position lay beyond this call; nothing carries over to
        // the next.
        events.clear();
        sample = 0;
        rendering = false;
    }

    void send (QvMidiEvent event, int position = 0)
    {
        event.samplePosition = position;
        events.push_back (event);
    }

    /** Notes that were started in MIDI out and not ended since. */
    std::vector<int> hangingNotes() const
    {
        // Each end removes one start of its note, so 60 started twice and ended once is still
        // reported once. An end without a start is ignored.
        std::vector<int> notes;
        for (const auto& m : midiOut)
            if (m.status == 0x90)
                notes.push_back (m.note);
            else if (const auto it = std::find (notes.begin(), notes.end(), m.note); it != notes.end())
                notes.erase (it);
        return notes;
    }

    //==== EngineAccess
    QvVoiceCommand handleMidiEvent (QvMidiEvent event) override { return dispatchEvent (event); }

    void executeVoiceCommand (QvVoiceCommand& command) override
    {
        // The command is prepared in place, so the caller sees the changes. Commands from
        // processMidiEvent do not pass through here.
        if (module != nullptr && ! command.prepared)
            module->prepareVoiceCommand (command);
        finish (command);
    }

    void addClock (QvClock& clock, double period, double multiplier, const double* step, double start, bool fireAtStart,
                   bool autoDelete) override
    {
        // Adding a clock that is already listed restarts it with the new values without listing it
        // twice, so it still ticks once per sample.
        clock.start (period, multiplier, step, start, fireAtStart, autoDelete);
        if (! isListed (clock))
            clocks.push_back (&clock);
    }

    void removeClock (QvClock& clock) override
    {
        const auto it = std::find (clocks.begin(), clocks.end(), &clock);
        if (it == clocks.end())
            return;
        // Taken off the list first, so the clock no longer counts as listed while it stops.
        // Deletion comes last, and the caller's reference is dead afterwards if autoDelete was
        // set.
        clocks.erase (it);
        clock.stop();
        if (clock.autoDelete)
            delete &clock;
    }

    void queueStartClock (QvClock& clock, double period, double multiplier, const double* step, double start) override
    {
        // Only the pointer and reference are captured, so the clock and the step value must stay
        // alive until the action runs, which may be at the next render call.
        run ([this, &clock, period, multiplier, step, start] {
            addClock (clock, period, multiplier, step, start, true, false);
        });
    }

    void queueStopClock (QvClock& clock) override
    {
        run ([this, &clock] { removeClock (clock); });
    }
    void queueStopAllClocks() override
    {
        run ([this] { allNotesOff(); });
    }

    void allNotesOff() override
    {
        while (! clocks.empty())
            removeClock (*clocks.back());
        // Recorded like other commands, so a test finds a ReleaseAll in heard even if no clock was
        // running.
        QvVoiceCommand command;
        command.type = VoiceCommandType::ReleaseAll;
        executeVoiceCommand (command);
    }

    void fadeInto (Legato, int) override {}
    void quickStopString (int, StringVoices) override {}
    void quickStopHeldVoices() override { ++heldStops; }
    void stopFollowingPitchBend (int, int) override {}
    bool isStillPlaying (int note, int articulationId) const override { return stillPlaying (note, articulationId); }
    float levelOfString (int) const override { return stringLevel; }
    void resetRoundRobin() override { ++roundRobinResets; }
    int currentSample() const override { return sample; }
    double engineSampleRate() const override { return rate; }
    bool isFingerPicked() const override { return fingerPicked; }

private:
    bool isListed (const QvClock& clock) const
    {
        return std::find (clocks.begin(), clocks.end(), &clock) != clocks.end();
    }

    void run (std::function<void()> action)
    {
        if (rendering)
            action();
        else
            queued.push_back (std::move (action));
    }

    QvVoiceCommand dispatchEvent (QvMidiEvent& event)
    {
        QvVoiceCommand command;
        if (module != nullptr)
            command = module->processMidiEvent (event);
        finish (command);
        return command;
    }

    void finish (const QvVoiceCommand& command)
    {
        if (command.type == VoiceCommandType::NoAction)
            return;

        heard.push_back ({ time, command });
        if (command.echoNoteOn || command.echoNoteOff)
        {
            // The mask keeps the shifted note within 0 to 127 by wrapping: 126 with an offset of 3
            // becomes 1. Either echo flag opens this branch, and the command type then decides
            // between note on and note off; other types leave midiOut alone.
            const auto note = (command.note + command.pitchOffset) & 0x7f;
            if (command.type == VoiceCommandType::StartNote)
                midiOut.push_back ({ time, 0x90, note, command.velocity });
            else if (command.type == VoiceCommandType::ReleaseNote || command.type == VoiceCommandType::StopNote)
                midiOut.push_back ({ time, 0x80, note, command.velocity });
        }
    }

    std::vector<std::function<void()>> queued;
    int sample = 0;
    bool rendering = false;
};

}
