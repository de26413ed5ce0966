#include "performance/generators/QvMidiPlayerV1.h"

#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterIndex.h"

#include <algorithm>
#include <cmath>

namespace norx
{

static constexpr int controllerChange = 0xb0, pitchWheel = 0xe0;
static constexpr double ticksPerQuarterNote = 480.0;

/** The MidiSource of a lane's event; -1 for what isn't a lane's. */
static int getLaneSlot (int status, int data1)
{
    const bool isLane = status == pitchWheel || (status == controllerChange && data1 != StrumMark::controller);
    return isLane ? MidiSource::ofMessage (status, data1) : -1;
}

static int getLaneValue (int data1, int data2) { return data1 | data2 << 7; }

QvMidiPlayerV1::QvMidiPlayerV1 (EngineAccess& engineToUse, ParameterAccess& parametersToUse)
    : engine (engineToUse), parameters (parametersToUse)
{
    multiplier = 1.0 / ticksPerQuarterNote;
    period = 1.0;
    laneValues.fill (silent);
}

//==== any thread
int QvMidiPlayerV1::currentTick() const
{
    const int requested = requestedTick;
    return requested >= 0 ? requested : shownTick.load();
}

void QvMidiPlayerV1::setTempo (float bpm)
{
    if (bpm > 0.0f && std::isfinite (bpm))
        tempo = bpm;
}

void QvMidiPlayerV1::setSampleRate (double rate)
{
    if (rate > 0.0)
        sampleRate = rate;
}

void QvMidiPlayerV1::setLoop (bool enabled, int start, int end)
{
    loop = enabled ? LoopRange { start, end } : LoopRange { 0, 0 };
}

//==== starting, stopping, seeking
void QvMidiPlayerV1::beginBlock()
{
    quarterNotesPerSample = tempo / 60.0 / sampleRate;
    if (const int tick = requestedTick.exchange (-1); tick >= 0)
        seek (tick);

    if (applyPendingChanges() && active)
    {
        // Everything after what was played last.
        const double tick = hostSync ? renderedEnd : std::nextafter (fireCount - 1.0, fireCount);
        seekToTick (tick);
        endRingingNotes (true);
        takeUpLanes (tick);
    }
    applyPlayState();
}

void QvMidiPlayerV1::applyPlayState()
{
    if (playingRequested == active || (isStartPending() && startsWithHost && ! hostSync))
        return;

    silence();
    engine.removeClock (*this);
    if (! playingRequested)
    {
        hostSync = false;
        endRun();
        return;
    }

    const int tick = (int) fireCount;
    engine.addClock (*this, 1.0, 1.0 / ticksPerQuarterNote, &quarterNotesPerSample, 0.0, true, false);
    moveTo (tick);
    positionChanged = true;
    resumeTick = playStartTick = tick;
    running = true;
}

void QvMidiPlayerV1::stop()
{
    QvClock::stop();
    endRingingNotes (false);
    restControllers();
    running = false;        // only now: while no player plays, a change of strum mode stops every clock
}

void QvMidiPlayerV1::stopNow()
{
    playingRequested = false;
    applyPlayState();
}

void QvMidiPlayerV1::endRun()
{
    const int last = std::max (0, getLengthInTicks() - 1);
    moveTo (std::min (endMode == returnToStart ? resumeTick : (int) fireCount, last));
    playStartTick = (int) fireCount;
    positionChanged = true;
    parameters.setParameterValue (Param::riffPlay, 0.0f, true);
}

void QvMidiPlayerV1::moveTo (int tick)
{
    fireCount = tick;
    position = nextFire() - 0.5 * quarterNotesPerSample;     // half a sample early: sums round
    shownTick = tick;
}

void QvMidiPlayerV1::seek (int tick)
{
    moveTo (tick);
    positionChanged = true;
    resumeTick = playStartTick = tick;
    silence();
    endStrum();
    resendPending = tick > 0;
    jumpTo (tick);
    renderedEnd = tick;
}

void QvMidiPlayerV1::startWithHost (int tick)
{
    hostSync = true;
    playingRequested = true;
    seek (tick);
    applyPlayState();
}

void QvMidiPlayerV1::collectResumeEvents (int tick)
{
    resumeControllers.clear();
    resumeNotes.clear();
    onPositionJump (tick);
    for (const auto& event : resumeControllers)
        rememberController (event.status, event.data1, event.data2);
}

void QvMidiPlayerV1::jumpTo (int tick)
{
    seekToTick (tick);
    seekedTick = tick;
    visitFirstEventsAfter (tick, [this] (const TrackEvent& event) {
        if (const int slot = getLaneSlot (event.status(), event.message.getRawData()[1]); slot >= 0)
            leaveLane (slot);
    });
}

void QvMidiPlayerV1::seekAndResend (int tick)
{
    jumpTo (tick);
    engine.handleMidiEvent (QvMidiEvent::controller (StrumMark::controller, StrumMark::end));
    if (tick <= 0)
        return;

    collectResumeEvents (tick);
    for (const auto& event : resumeControllers)
        play (event);
    for (const auto& event : resumeNotes)
        play (event);
}

void QvMidiPlayerV1::play (QvMidiEvent event)
{
    event.player = Borrower::controllerLanes;
    engine.handleMidiEvent (event);
}

//==== playing at the own tempo
bool QvMidiPlayerV1::onTick()
{
    if (isEmpty())
    {
        moveTo ((int) fireCount);       // time stands still until there is something to play
        return false;
    }

    const int length = getLengthInTicks();
    int tick = (int) fireCount;
    if (hostSync)
    {
        fireCount = std::min (tick + 1, std::max (0, length - 1));
        shownTick = (int) fireCount;
        positionChanged = false;
        return false;
    }

    const auto [loopStart, wantedEnd] = loop.load();
    if (const int loopEnd = std::min (wantedEnd, length); loopEnd > loopStart && tick == loopEnd)
    {
        // The jump takes no time: the first tick of the loop sounds now.
        silence();
        position -= (loopEnd - loopStart) * multiplier;
        tick = playStartTick = loopStart;
        positionChanged = false;
        seekAndResend (tick);
    }

    fireCount = tick + 1;
    shownTick = tick;
    if (tick >= length)
    {
        silence();
        playingRequested = false;
        endRun();
        return true;
    }

    if (tick == 0)
        engine.resetRoundRobin();
    if (std::exchange (positionChanged, false))
    {
        silence();
        seekAndResend (tick);
    }

    playTick (tick, [this] (const TrackEvent& event) { send (event); });
    if (isMetronomeTick (tick))
        engine.handleMidiEvent (QvMidiEvent::noteOn (metronomeNote, metronomeVelocity));
    return false;
}

void QvMidiPlayerV1::send (const TrackEvent& event)
{
    const auto* bytes = event.message.getRawData();
    const int size = event.message.getRawDataSize();
    if (bytes[0] >= 0xf0 || size < 2 || wasNeverBegun (event))
        return;

    auto midi = QvMidiEvent::generate (bytes[0] & 0xf0, bytes[1], size > 2 ? bytes[2] : 0);
    midi.channel = bytes[0] & 0x0f;
    midi.samplePosition = engine.currentSample();
    play (midi);
    remember (event.message);
}

//==== playing with the host
void QvMidiPlayerV1::renderEventsToBuffer (juce::MidiBuffer& buffer, double fromTick, double toTick,
                                           double quarterNotesPerHostSample)
{
    const double length = getLengthInTicks();
    if (fromTick >= length)
    {
        // The end may have moved here from beyond, and may move on again: nothing rings, and nothing is caught up on.
        endRingingNotes (false);
        restControllers();
        resendPending = true;
        seekedTick = renderedEnd = toTick;
        playStartTick = (int) toTick;
        return;
    }
    if (fromTick < 0.0)
        position = fromTick * multiplier; // the count begins with the first bar
    if (toTick <= 0.0 || ! (quarterNotesPerHostSample > 0.0))
        return;
    if (fromTick <= 0.0)
        engine.resetRoundRobin();

    // Sums round: an event within a thousandth before a sample belongs to it, however the host cuts its blocks.
    const double ticksPerSample = quarterNotesPerHostSample * ticksPerQuarterNote;
    const double numSamples = std::round ((toTick - fromTick) / ticksPerSample);
    const auto offsetOf = [=] (double tick) {
        const double sample = (tick - fromTick) / ticksPerSample + 0.001;
        return (int) std::clamp (sample, 0.0, std::max (0.0, numSamples - 1.0));
    };
    const double end = std::min (length, fromTick + (numSamples - 0.001) * ticksPerSample);

    if (resendPending && seekedTick < end)
    {
        resendPending = false;
        const int place = offsetOf (seekedTick);
        const auto add = [&buffer] (const QvMidiEvent& event, int at) {
            const auto status = (std::uint8_t) (event.status | event.channel);
            const std::uint8_t bytes[] { status, event.data1, event.data2 };
            buffer.addEvent (bytes, event.byteCount, at);
        };
        collectResumeEvents ((int) seekedTick);
        for (const auto& event : resumeControllers)
            add (event, place);
        for (const auto& event : resumeNotes)
            add (event, event.isNoteOff() ? place + 1 : place);
    }

    playTick (std::nextafter (end, -1.0), [&] (const TrackEvent& event) {
        const auto* bytes = event.message.getRawData();
        if (event.tick() < seekedTick || bytes[0] >= 0xf0 || wasNeverBegun (event))
            return;
        buffer.addEvent (bytes, event.message.getRawDataSize(), offsetOf (event.tick()));
        remember (event.message);
    });
    renderedEnd = end;

    if (end >= length)
    {
        for (const auto& [note, channel] : ringing)
            buffer.addEvent (juce::MidiMessage::noteOff (channel, note), offsetOf (length));
        ringing.clear();
    }
}

//==== what sounds
void QvMidiPlayerV1::remember (const juce::MidiMessage& message)
{
    if (const auto* bytes = message.getRawData(); message.getRawDataSize() == 3)
        rememberController (bytes[0] & 0xf0, bytes[1], bytes[2]);
    if (! message.isNoteOnOrOff())
        return;

    const Ringing note { message.getNoteNumber(), message.getChannel() };
    if (message.isNoteOn())
        ringing.push (note);
    else if (const auto* begun = ringing.find ([&] (const Ringing& other) { return other == note; }))
        ringing.take (begun);
}

void QvMidiPlayerV1::rememberController (int status, int data1, int data2)
{
    if (status == controllerChange && data1 == StrumMark::controller)
        isStrumming = data2 != StrumMark::end;
    else if (const int slot = getLaneSlot (status, data1); slot >= 0)
        laneValues[(size_t) slot] = getLaneValue (data1, data2);
}

/** After an edit: what the lanes say now holds at once, and what none speaks of any more is the user's again. */
void QvMidiPlayerV1::takeUpLanes (double tick)
{
    auto left = laneValues;
    visitLastEventsBefore (tick, [&] (const TrackEvent& event) {
        const auto* bytes = event.message.getRawData();
        const int slot = getLaneSlot (event.status(), bytes[1]);
        if (slot >= 0 && std::exchange (left[(size_t) slot], silent) != getLaneValue (bytes[1], bytes[2]))
            send (event);
    });
    for (int slot = 0; slot < (int) left.size(); ++slot)
        if (left[(size_t) slot] != silent)
            leaveLane (slot);
}

void QvMidiPlayerV1::leaveLane (int slot)
{
    laneValues[(size_t) slot] = silent;
    parameters.controllerLeft (slot);
}

void QvMidiPlayerV1::endStrum()
{
    if (std::exchange (isStrumming, false))
        engine.handleMidiEvent (QvMidiEvent::controller (StrumMark::controller, StrumMark::end));
}

/** Or the next notes from the keyboard would be out of tune, silent or muted, or never end. */
void QvMidiPlayerV1::restControllers()
{
    parameters.giveBack (Borrower::controllerLanes);
    laneValues.fill (silent);
    endStrum();
}

void QvMidiPlayerV1::silence()
{
    engine.sendToAllVoices (VoiceCommandType::MuteAll);
    endRingingNotes (false);
}

/** Sends the missing note-offs: the voices may be silent already, but key switches would stay pressed. After an edit,
    only of notes whose end the new events have forgotten. */
void QvMidiPlayerV1::endRingingNotes (bool onlyForgotten)
{
    const double now = hostSync ? renderedEnd : fireCount;
    ringing.removeIf ([&] (const Ringing& note) {
        if (onlyForgotten && hasNoteOffAhead (note.note, now))
            return false;

        auto event = QvMidiEvent::noteOff (note.note, 80);
        event.channel = (std::uint8_t) (note.channel - 1);
        engine.handleMidiEvent (event);
        return true;
    });
}

}
