#include "riff/player/RiffPlayer.h"

#include "base/ArticulationTables.h"
#include "base/engine/ParameterIndex.h"

namespace norx
{

using enum RiffRegenerationFlag;

static constexpr int noteControlTrack = ControllerLane::count;       // beyond the lanes' own

RiffPlayer::RiffPlayer (EngineAccess& engineToUse, ParameterAccess& parametersToUse, RiffHost& hostToUse)
    : QvMidiPlayerV1 (engineToUse, parametersToUse), parameters (parametersToUse), host (hostToUse)
{
    setMetronomeSound (0);
    setMetronomeVelocity (100);
}

//==== time
bool RiffPlayer::followsHostTempo() const { return parameters.parameterOn ("R-Sync Toggle"_param); }

float RiffPlayer::getPlayedTempo() const
{
    return followsHostTempo() ? (float) host.getHostTiming().tempo : ownTempo.load();
}

TimeSignature RiffPlayer::getPlayedTimeSignature() const
{
    if (followsHostTempo())
        if (const auto timing = host.getHostTiming();
            timing.numerator <= 255 && timing.denominator <= ticksPerWholeNote)
            return { timing.numerator, timing.denominator };
    return ownSignature;
}

void RiffPlayer::takePlaybackSettings (const QvRiff& riff)
{
    ownTempo = riff.tempo;
    ownSignature = riff.timeSignature;
    measures = riff.getMeasures();
    contentEnd = std::max (riff.getContentEnd(), riff.loopMode ? riff.loopEnd : 0);
    setLoop (riff.loopMode, riff.loopStart, riff.loopEnd);
    timingChanged();
}

void RiffPlayer::timingChanged()
{
    if (const float now = getPlayedTempo(); notedTempo.exchange (now) != now)
    {
        tempoOrTuningChanged = true;
        notifyChange ((int) RiffRegenerationFlag::notes);        // a strum takes milliseconds, not ticks
    }
}

void RiffPlayer::tuningChanged (int string)
{
    retunedStrings |= 1u << string;
    tempoOrTuningChanged = true;
    notifyChange ((int) RiffRegenerationFlag::notes);
}

//==== metronome
void RiffPlayer::setMetronomeSound (int index)
{
    const auto& sound = metronomeSounds[std::clamp (index, 0, (int) std::size (metronomeSounds) - 1)];
    metronomeNote = noiseKindToKey (sound.noiseKind);
}

bool RiffPlayer::isMetronomeTick (int tick) const
{
    if (! parameters.parameterOn ("R-Metronome"_param))
        return false;

    const auto signature = getPlayedTimeSignature();
    if (tick % signature.getTicksPerBeat() != 0)
        return false;

    // It slaps the backbeat; where beats come in threes, the first of them.
    const int beat = tick / signature.getTicksPerBeat() % signature.numerator;
    return signature.numerator == 1 || (signature.numerator % 3 == 0 ? beat % 3 == 0 : beat % 2 == 1);
}

//==== rendering
void RiffPlayer::render (int kind, int trackId)
{
    const bool hasChanges = tempoOrTuningChanged.exchange (false);
    auto expected = Successor::none;
    withPlayedRiff ([&] (const QvRiff& riff) {
        if (kind == everything)
            expected = successor;
        renderPart (RiffMidiRenderer (riff), (RiffRegenerationFlag) kind, trackId);
    });
    resumeTable.publish (std::make_unique<ResumeTable> (rendered));
    if (expected == Successor::toRender)
        successor.compare_exchange_strong (expected, Successor::ready);

    if (hasChanges)
        changesWereTakenUp();
}

void RiffPlayer::renderPart (const RiffMidiRenderer& renderer, RiffRegenerationFlag part, int laneId)
{
    switch (part)
    {
        case RiffRegenerationFlag::everything:
            for (int id = 0; id < ControllerLane::count && ! threadShouldExit(); ++id)
                renderControllerLane (renderer, id);
            for (const auto each : { RiffRegenerationFlag::notes, fxLane, chordMarkers, syncState })
                renderPart (renderer, each, 0);
            setPendingList (extraNotes, renderer.renderLegatoLane());
            break;

        case RiffRegenerationFlag::notes: {
            auto result = renderer.renderNotes();
            rendered.notes = std::make_shared<std::vector<ResumeKeys>> (std::move (result.resumeKeys));
            setPendingTrack (std::move (result.noteControl), noteControlTrack);
            setPendingList (QvMidiMessageSequence::notes, std::move (result.events));
            break;
        }

        case fxLane: setPendingList (fxNotes, renderer.renderFxLane()); break;
        case chordMarkers: setExportOnlyTrack (renderer.renderChordMarkers()); break;
        case controllerLane: renderControllerLane (renderer, laneId); break;

        case RiffRegenerationFlag::tempo:
        case timeSignature:
        case syncState:
            setTempoEvent (RiffMidiRenderer::makeTempoEvent (getPlayedTempo()));
            setTimeSignatureEvent (RiffMidiRenderer::makeTimeSignatureEvent (getPlayedTimeSignature()));
            break;
    }
}

void RiffPlayer::renderControllerLane (const RiffMidiRenderer& renderer, int laneId)
{
    if (laneId == ControllerLane::velocity)      // its values are the notes' own
        return;

    QvMidiTrack events;
    auto& lane = rendered.lanes[(size_t) laneId];
    lane = renderer.copyControllerLane (laneId);
    lane->renderEvents (events);
    setPendingTrack (std::move (events), laneId);
}

//==== playing
void RiffPlayer::beginBlock()
{
    const bool mayBeHeard =
        parameters.parameterOn (Param::riffPlay) || parameters.parameterOn ("R-Sync Host Playback Toggle"_param);
    if (mayBeHeard && host.isNonRealtime())
        finishRendering();

    setTempo (getPlayedTempo());
    QvMidiPlayerV1::beginBlock();

    if (auto ready = Successor::ready; successor.compare_exchange_strong (ready, Successor::none) && isStartedByHost())
        requestStart();
}

void RiffPlayer::onPositionJump (int tick)
{
    resumeTable.update();
    const auto* table = resumeTable.get();
    if (table == nullptr || tick <= 0)
        return;

    for (const auto& lane : table->lanes)
        if (const int value = lane != nullptr ? lane->midiValueAt (tick) : -1; value >= 0)
        {
            const auto message = lane->makeMessage (value, 1);
            auto event = QvMidiEvent::controller (message.getRawData()[1], message.getRawData()[2]);
            event.status = message.getRawData()[0];
            resumeControllers.push (event);
        }

    if (table->notes == nullptr)
        return;

    if (const auto next = std::ranges::lower_bound (*table->notes, tick, {}, &ResumeKeys::noteOnTick);
        next != table->notes->end())
        for (const auto& key : next->keys)
            if (key.note > 0 && key.tick < tick)
            {
                resumeNotes.push (QvMidiEvent::noteOn (key.note, 30));
                resumeNotes.push (QvMidiEvent::noteOff (key.note, 30));
            }
}

}
