#include "core/HostTransport.h"

#include "core/Instrument.h"

namespace norx
{

namespace
{
constexpr int riffFollowsHost = "R-Sync Host Playback Toggle"_param;
constexpr int tabFollowsHost = "T-Playback Toggle"_param;

/** In ticks: hosts round their place in beats. */
constexpr double leeway = 1.0;

juce::Optional<juce::AudioPlayHead::LoopPoints> getLoop (const juce::AudioPlayHead::PositionInfo& position)
{
    const auto loop = position.getLoopPoints();
    const bool isUsed = position.getIsLooping() && loop.hasValue() && loop->ppqStart < loop->ppqEnd;
    return isUsed ? loop : juce::nullopt;
}
}

int HostTransport::getSamplesBeforeLoopEnd (const Position& position, int numSamples, double hostRate) const
{
    const auto& parameters = instrument.parameters;
    const bool isFollowed = parameters.parameterOn (riffFollowsHost) || parameters.parameterOn (tabFollowsHost);
    const auto loop =
        isFollowed && position.hasValue() && position->getIsPlaying() ? getLoop (*position) : juce::nullopt;
    if (! loop.hasValue())
        return numSamples;

    const auto quarterNotes = loop->ppqEnd - position->getPpqPosition().orFallback (0.0);
    const auto samples = quarterNotes * 60.0 / position->getBpm().orFallback (120.0) * hostRate + 0.0005; // sums round
    return quarterNotes > 0.0 && samples >= 0.0 && samples < numSamples ? (int) samples : numSamples;
}

void HostTransport::returnToLoopStart (Position& position)
{
    position->setPpqPosition (position->getLoopPoints()->ppqStart);
    loopBeginsAgain = true;
}

void HostTransport::follow (const Position& position, int numSamples, double hostRate, juce::MidiBuffer& generated)
{
    if (! position.hasValue())
    {
        if (hostWasPlaying)
            hostStopped();
        return;
    }

    takeTempo (*position);

    auto& parameters = instrument.parameters;
    const auto given = position->getPpqPosition().orFallback (0.0);
    const auto quarterNotes = std::abs (given) < 1.0e6 ? given : 0.0; // a million last for days
    const bool playing = position->getIsPlaying() || position->getIsRecording();
    const bool isBackFromExport = instrument.riffWaitsForHost.exchange (false);
    const bool startedNow = playing && (! hostWasPlaying || isBackFromExport);

    if (playing)
    {
        const bool jumpedBack = hostWasPlaying && quarterNotes < lastPpqPosition;
        if (jumpedBack && parameters.parameterOn (tabFollowsHost) && parameters.parameterOn (Param::tabPlay))
            parameters.setParameterValue (Param::tabPlay, 0.0f, true);
        lastPpqPosition = quarterNotes;
        hostWasPlaying = true;
    }
    else if (hostWasPlaying)
    {
        hostStopped();
    }

    if (parameters.parameterOn (tabFollowsHost) && ! parameters.parameterOn (Param::tabPlay))
        followWithTab (quarterNotes);
    if (parameters.parameterOn (riffFollowsHost))
        followWithRiff (*position, quarterNotes, startedNow, numSamples, hostRate, generated);
    else if (instrument.riffer.isFollowingHost())
        instrument.riffer.stopNow(); // nobody would deliver its note-offs

    loopBeginsAgain = false;
}

void HostTransport::takeTempo (const juce::AudioPlayHead::PositionInfo& position)
{
    auto& parameters = instrument.parameters;
    const auto& tempo = parameters.tempo;
    const auto bpm = position.getBpm().orFallback (120.0);
    const auto signature = position.getTimeSignature().orFallback (juce::AudioPlayHead::TimeSignature());
    const auto isInForce = [&] {
        return bpm == tempo.tempo && signature.numerator == tempo.timeSignatureNumerator
            && signature.denominator == tempo.timeSignatureDenominator;
    };
    if (isInForce())
        return;

    parameters.setTempo (bpm, signature.numerator, signature.denominator);
    if (! isInForce())
        return; // it made no sense

    instrument.controller.postEditorUpdate (EditorUpdate::TempoChanged);
    instrument.router.pendingChanges.mark ("FX-Delay-BPMSync"_param); // the echo follows
}

void HostTransport::hostStopped()
{
    auto& parameters = instrument.parameters;
    if (parameters.parameterOn (riffFollowsHost) && instrument.riffer.isPlaying())
        instrument.riffer.stopNow();

    hostWasPlaying = false;
    lastPpqPosition = 0.0;

    const bool tabPlayed = parameters.parameterOn (Param::tabPlay);
    for (const auto player : { Param::sequencerPlay, Param::tabPlay, Param::riffPlay })
        if (parameters.parameterOn (player))
            parameters.setParameterValue (player, 0.0f, true);
    if (tabPlayed && ! parameters.parameterOn (tabFollowsHost))
        instrument.tabPlayer.seek (0, 0);

    instrument.controlModule.clearPendingNotes();
    instrument.engine.allNotesOff();
}

void HostTransport::followWithTab (double quarterNotes)
{
    auto& parameters = instrument.parameters;
    const auto& tempo = parameters.tempo;
    const auto measure = quarterNotes / (4.0 / tempo.timeSignatureDenominator * tempo.timeSignatureNumerator);
    if (instrument.tabPlayer.seekToPosition (measure) && hostWasPlaying)
        parameters.setParameterValue (Param::tabPlay, 1.0f, true);
}

void HostTransport::followWithRiff (const juce::AudioPlayHead::PositionInfo& position, double quarterNotes,
                                    bool startedNow, int numSamples, double hostRate, juce::MidiBuffer& generated)
{
    auto& riffer = instrument.riffer;
    riffer.beginBlock(); // this block's events come from the riff as it is now
    const auto timeInSamples = position.getTimeInSamples().orFallback (0);
    const auto fromTick = quarterNotes * ticksPerQuarterNote;
    const auto loop = getLoop (position);
    const auto loopTick = loop.hasValue() ? loop->ppqStart * ticksPerQuarterNote : fromTick;
    const auto tick = riffer.clampTickToLength (std::abs (fromTick - loopTick) < leeway ? loopTick : fromTick);

    if (loopBeginsAgain || (timeInSamples != expectedSample && ! expectedTicks.contains (fromTick)))
        riffer.seek (tick);
    expectedSample = timeInSamples;
    expectedTicks = {};

    if (! hostWasPlaying)
        return;

    if (startedNow && ! riffer.isPlaying())
    {
        riffer.startWithHost (tick);
        instrument.parameters.setParameterValue (Param::riffPlay, 1.0f, true);
    }
    if (riffer.isFollowingHost())
    {
        const auto perSample = instrument.parameters.tempo.beatsPerSecond / hostRate;
        const auto toTick = fromTick + numSamples * perSample * ticksPerQuarterNote;
        riffer.renderEventsToBuffer (generated, fromTick, toTick, perSample);
        instrument.riffEventsAreQueued = true;

        // The loop may begin in another tempo than it ends in, and the host hasn't told it yet.
        expectedTicks = juce::Range (toTick, toTick).expanded (leeway + (loopBeginsAgain ? toTick - fromTick : 0.0));
    }
    expectedSample = timeInSamples + numSamples;
}

}
