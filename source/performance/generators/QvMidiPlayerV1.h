#pragma once

#include "base/engine/EngineAccess.h"
#include "base/engine/FixedList.h"
#include "base/engine/MidiSource.h"
#include "base/engine/ParameterAccess.h"
#include "performance/generators/MidiGeneratorBase.h"

#include <array>
#include <atomic>

namespace norx
{

/** Plays a sequence of events through the engine: at its own tempo, tick by tick, or along with the host's transport.

    Other threads only leave wishes; the audio thread fulfils them at the start of the next block. Whatever ends a run,
    every note, strum and key switch that it began ends with it, and what its controllers moved is the user's again. */
class QvMidiPlayerV1 : public QvClock, public MidiGeneratorBase
{
public:
    enum EndMode { returnToStart = 0, stayAtEnd = 1 };

    QvMidiPlayerV1 (EngineAccess& engineToUse, ParameterAccess& parametersToUse);

    //==== any thread
    void requestStart() { playingRequested = true; }
    void requestStop() { playingRequested = false; }
    bool isPlaying() const { return running; }
    bool isFollowingHost() const { return running && hostSync; }
    void locate (int tick) { requestedTick = tick; }
    int currentTick() const;
    void setTempo (float bpm);                       // values that make no sense are ignored
    void setSampleRate (double rate);                // the engine's
    void setLoop (bool enabled, int start, int end);

    std::atomic<int> endMode { returnToStart };      // where the position goes when a run ends

    //==== audio thread
    /** At the start of every block, before the clocks. */
    void beginBlock();

    /** The host's transport jumped, or started: from here on renderEventsToBuffer() delivers the events. */
    void seek (int tick);
    void startWithHost (int tick);

    /** While the host's song rolls and the player follows it, a start that is asked for waits for startWithHost(). */
    void setStartsWithHost (bool shouldWait) { startsWithHost = shouldWait; }
    bool isStartedByHost() const { return startsWithHost; }
    bool isStartPending() const { return playingRequested && ! active; }

    void stopNow();

    /** Adds the events of one host block to a buffer that has room for them.
        @param quarterNotesPerSample  at the rate that the buffer's positions count in */
    void renderEventsToBuffer (juce::MidiBuffer& buffer, double fromTick, double toTick, double quarterNotesPerSample);

    bool onTick() override;
    void stop() override;

    /** Step of clocks that run at the player's tempo, such as previews. */
    const double* getStep() const { return &quarterNotesPerSample; }

protected:
    /** Audio thread, no lock and no allocation: puts what must be in force when play goes on from a tick into
        resumeControllers and resumeNotes, which are empty. */
    virtual void onPositionJump (int tick) = 0;
    virtual bool isMetronomeTick (int) const { return false; }

    FixedList<QvMidiEvent, MidiSource::count> resumeControllers;
    FixedList<QvMidiEvent, 16> resumeNotes;          // key switches, pressed and released
    std::atomic<int> metronomeNote { 1 }, metronomeVelocity { 80 };

private:
    struct LoopRange
    {
        int start, end;
    };            // without a loop: end is not after start

    void applyPlayState();
    void endRun();
    void moveTo (int tick);                          // the next sample plays it
    void jumpTo (int tick);
    void seekAndResend (int tick);
    void collectResumeEvents (int tick);
    void silence();
    void endRingingNotes (bool onlyForgotten);
    void send (const TrackEvent& event);
    void play (QvMidiEvent event);
    bool wasNeverBegun (const TrackEvent& event) const { return event.noteOnTick < playStartTick; }
    void remember (const juce::MidiMessage& message);
    void rememberController (int status, int data1, int data2);
    void endStrum();
    void restControllers();
    void takeUpLanes (double tick);
    void leaveLane (int slot);

    EngineAccess& engine;
    ParameterAccess& parameters;

    std::atomic<bool> playingRequested { false }, running { false }, hostSync { false };
    std::atomic<int> requestedTick { -1 }, shownTick { 0 };
    std::atomic<float> tempo { 60.0f };
    std::atomic<double> sampleRate { 44100.0 };
    std::atomic<LoopRange> loop { LoopRange { 0, 0 } };

    // The audio thread's own.
    double quarterNotesPerSample = 1.0 / 44100.0;
    int resumeTick = 0;                              // where the run began: a stop may lead back there
    int playStartTick = 0;                           // notes that began earlier were never played
    bool positionChanged = false;
    bool resendPending = false;                      // with the host: the resume events are still to come
    bool startsWithHost = false;
    double seekedTick = 0.0, renderedEnd = 0.0;

    struct Ringing
    {
        int note, channel;
        bool operator== (const Ringing&) const = default;
    };
    FixedList<Ringing, 128> ringing;                 // begun and not ended
    bool isStrumming = false;

    /** What the lanes said last, by MidiSource. */
    static constexpr int silent = -1;
    std::array<int, MidiSource::count> laneValues;
};

}
