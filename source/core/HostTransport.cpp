/*
 * Turns the host's report of its position into what tempo, tab player and riffer do in a block.
 * follow() takes the tempo first, then works out the block's span in ticks and whether the song
 * started or jumped, and hands that to the tab and after it to the riff, whose start depends on
 * whether the tab is playing. Much of the state is carried from one block to the next, so blocks
 * have to come in order. Where getSamplesBeforeLoopEnd() returns less than the block,
 * returnToLoopStart() comes between the two parts.
 */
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

// An empty or reversed loop counts as none, so callers can rely on an end behind the start.
juce::Optional<juce::AudioPlayHead::LoopPoints> getLoop (const juce::AudioPlayHead::PositionInfo& position)
{
    const auto loop = position.getLoopPoints();
    const bool isUsed = position.getIsLooping() && loop.hasValue() && loop->ppqStart < loop->ppqEnd;
    return isUsed ? loop : juce::nullopt;
}
}

// Returns numSamples where no split is needed. With 0.01 quarter notes left at 120 bpm and 48000
// Hz it is 0.01 * 60 / 120 * 48000 = 240 samples. Less than one sample before the end gives 0, so
// the first part may be empty.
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
    // A tempo of zero makes the quotient infinite, which fails the last comparison and leaves the
    // block whole.
    return quarterNotes > 0.0 && samples >= 0.0 && samples < numSamples ? (int) samples : numSamples;
}

void HostTransport::returnToLoopStart (Position& position)
{
    // Needs a position with loop points, which is certain after a split was found. Only the place
    // in beats moves; the flag makes the next block count as a jump.
    position->setPpqPosition (position->getLoopPoints()->ppqStart);
    loopBeginsAgain = true;
}

void HostTransport::follow (const Position& position, int numSamples, double hostRate, juce::MidiBuffer& generated)
{
    auto& riffer = instrument.riffer;
    if (! position.hasValue())
    {
        riffer.setStartsWithHost (false);
        if (hostWasPlaying)
            hostStopped();
        return;
    }

    // Has to come before perSample, which is computed from the tempo stored here.
    takeTempo (*position);

    const auto& parameters = instrument.parameters;
    const auto given = position->getPpqPosition().orFallback (0.0);
    const auto fromTick = (std::abs (given) < 1.0e6 ? given : 0.0) * ticksPerQuarterNote; // a million last for days
    const auto perSample = parameters.tempo.beatsPerSecond / hostRate;
    const bool playing = position->getIsPlaying() || position->getIsRecording();

    Block block { *position, perSample, fromTick, fromTick + numSamples * perSample * ticksPerQuarterNote };
    // Compares with the block before, so it must be read before hostWasPlaying is brought up to
    // date; noteWhereItGoesOn() below needs the new value.
    block.startedNow = playing && ! hostWasPlaying;
    if (playing)
        hostWasPlaying = true;
    else if (hostWasPlaying)
        hostStopped();
    block.jumped = noteWhereItGoesOn (block, numSamples);

    const bool tabFollows = parameters.parameterOn (tabFollowsHost),
               riffFollows = parameters.parameterOn (riffFollowsHost);
    // Taken even if the tab doesn't follow, so that an old request can't take effect when
    // following is turned on later.
    const bool isTabBack = instrument.tabWaitsForHost.exchange (false);
    if (const bool followedBefore = std::exchange (tabFollowed, tabFollows); tabFollows)
        followWithTab (block, isTabBack || ! followedBefore);

    riffer.setStartsWithHost (riffFollows && playing);
    const bool isRiffBack = instrument.riffWaitsForHost.exchange (false) && playing;
    if (riffFollows)
        followWithRiff (block, isRiffBack, generated);
    else if (riffer.isFollowingHost())
        riffer.stopNow(); // nobody would deliver its note-offs
}

/** Returns whether it went on somewhere else than was expected of it. */
bool HostTransport::noteWhereItGoesOn (const Block& block, int numSamples)
{
    const auto sample = block.position.getTimeInSamples();
    // One match is enough: after a loop the samples may run on while the beats go back, or the
    // other way round.
    const bool isExpected = (sample.hasValue() && *sample == expectedSample) || expectedTicks.contains (block.fromTick);
    const bool beganAgain = std::exchange (loopBeginsAgain, false);
    // A host that stands still is expected at the same place again, one that plays at the block's
    // end.
    const auto next = hostWasPlaying ? block.toTick : block.fromTick;

    expectedSample = sample.orFallback (-1) + (hostWasPlaying ? numSamples : 0);

    // The loop may begin in another tempo than it ends in, and the host hasn't told it yet.
    expectedTicks = juce::Range (next, next).expanded (leeway + (beganAgain ? next - block.fromTick : 0.0));
    return beganAgain || ! isExpected;
}

/** Bars of odd lengths move the beats away from the quarter notes. */
double HostTransport::getNextBeat (const Block& block) const
{
    const auto beat = 4.0 * ticksPerQuarterNote / instrument.parameters.tempo.timeSignatureDenominator;
    const auto bar = block.position.getPpqPositionOfLastBarStart().orFallback (0.0) * ticksPerQuarterNote;
    // With a bar at quarter note 7, eighths as beats and the block at 8.3, 1.3 / 0.5 = 2.6 is
    // rounded up to 3, which gives 8.5. Because of the leeway a beat passed by no more than a tick
    // still counts, so the result can lie just before the block.
    return bar + std::ceil ((block.fromTick - leeway - bar) / beat) * beat;
}

void HostTransport::takeTempo (const juce::AudioPlayHead::PositionInfo& position)
{
    auto& parameters = instrument.parameters;
    const auto& tempo = parameters.tempo;
    const auto bpm = position.getBpm().orFallback (120.0);
    const auto signature = position.getTimeSignature().orFallback (juce::AudioPlayHead::TimeSignature());
    // Reads the stored tempo by reference, so the second call sees what setTempo() made of the
    // values.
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

    // Has to be read before the loop below turns the switch off.
    const bool wasTabPlaying = parameters.parameterOn (Param::tabPlay);
    for (const auto player : { Param::sequencerPlay, Param::tabPlay, Param::riffPlay })
        if (parameters.parameterOn (player))
            parameters.setParameterValue (player, 0.0f, true);
    // A tab that follows the host is left where it is; followWithTab() puts it at the song's
    // place.
    if (wasTabPlaying && ! parameters.parameterOn (tabFollowsHost))
        instrument.tabPlayer.seek (0, 0);

    instrument.controlModule.clearPendingNotes();
    instrument.engine.allNotesOff();
}

void HostTransport::followWithTab (const Block& block, bool beginsToFollow)
{
    auto& parameters = instrument.parameters;
    auto& player = instrument.tabPlayer;
    if (! player.hasSong())
        return;

    player.takeUpChanges();
    // tabPlayed still holds the block before; together with isOn it shows that the switch was
    // turned off in between.
    const bool isOn = parameters.parameterOn (Param::tabPlay),
               played = std::exchange (tabPlayed, isOn && hostWasPlaying);
    const bool isNew = player.hasAnotherSong() || beginsToFollow;
    const auto getPlace = [&] (double begin) {
        return (block.fromTick - begin) / ticksPerQuarterNote / instrument.playerSwitches.getTabPeriod();
    };

    if (! hostWasPlaying)
    {
        tabBegin = 0.0;
        // While the host stands, the tab is moved only if something changed, not in every block.
        if (! isOn && (isNew || played || block.jumped))
            player.seekToPosition (getPlace (0.0));
        return;
    }

    // A song that has reached its end also stops playing, but that isn't the user's doing and must
    // not silence the tab.
    const bool wasTurnedOff = played && ! isOn && ! player.isOver();
    tabIsSilenced = ! isOn && ! block.startedNow && ! beginsToFollow && (tabIsSilenced || wasTurnedOff);
    const auto isWithSong = [&] {
        return parameters.parameterOn ("T-Sync Toggle"_param) ? player.stayWithSong (getPlace (tabBegin))
                                                              : player.isPlaying();
    };
    // isWithSong() comes last and is asked only while the tab is on, as stayWithSong() is a call
    // to the player and not a mere question.
    if (tabIsSilenced || ! (block.startedNow || block.jumped || isNew || (isOn && ! isWithSong())))
        return;

    // Has to be worked out before tabBegin is reset. A jump alone gives no right to begin on a
    // beat, unless the tab had begun on one before.
    const bool mayBeginOnBeat = tabBegin > 0.0 || (isOn && ! block.jumped);
    tabBegin = 0.0;
    // The song's own place comes first; only if the player can't join there does its first bar
    // move to the next beat. The place is then usually negative, as that beat is still to come.
    tabPlayed = player.joinSong (getPlace (tabBegin));
    if (! tabPlayed && mayBeginOnBeat)
    {
        tabBegin = getNextBeat (block);
        tabPlayed = player.joinSong (getPlace (tabBegin));
    }
    // The switch shows the outcome, so it goes off if neither attempt succeeded.
    if (tabPlayed != isOn)
        parameters.setParameterValue (Param::tabPlay, tabPlayed ? 1.0f : 0.0f, true);
}

void HostTransport::followWithRiff (const Block& block, bool isBack, juce::MidiBuffer& generated)
{
    auto& riffer = instrument.riffer;
    riffer.beginBlock(); // this block's events come from the riff as it is now

    const auto loop = getLoop (block.position);
    const auto loopTick = loop.hasValue() ? loop->ppqStart * ticksPerQuarterNote : block.fromTick;
    // A host that reports 3840.4 for a loop beginning at 3840 is taken to be at 3840, so that the
    // riff starts or seeks exactly there.
    const auto songTick = std::abs (block.fromTick - loopTick) < leeway ? loopTick : block.fromTick;

    const bool isStartedByHand =
        hostWasPlaying && (riffer.isStartPending() || (riffer.isPlaying() && ! riffer.isFollowingHost()));
    // A tab that follows and plays has precedence: the song's start then doesn't start the riff
    // too. This reads the switch as followWithTab() left it.
    const bool isStartedBySong =
        block.startedNow && ! (tabFollowed && instrument.parameters.parameterOn (Param::tabPlay));

    if (! hostWasPlaying || block.startedNow)
        riffBegin = 0.0;
    // If the song is still within the riff's length the riff joins at the song's place; behind it,
    // the first bar goes to the next beat. With a length of 7680 ticks, a song at 5000 gives 0,
    // one at 10000 the beat that follows.
    if (isStartedByHand || (block.jumped && riffBegin > 0.0))
        riffBegin = songTick < riffer.getLengthInTicks() ? 0.0 : getNextBeat (block);

    const auto tick = riffer.clampTickToLength (songTick - riffBegin);
    if (isStartedByHand || (! riffer.isPlaying() && (isStartedBySong || isBack)))
    {
        riffer.startWithHost (tick);
        instrument.parameters.setParameterValue (Param::riffPlay, 1.0f, true);
    }
    else if (block.jumped)
    {
        riffer.seek (tick);
    }

    if (riffer.isFollowingHost())
    {
        // Both ends are shifted by riffBegin, so the riff gets its span counted from its own first
        // bar.
        riffer.renderEventsToBuffer (generated, block.fromTick - riffBegin, block.toTick - riffBegin,
                                     block.quarterNotesPerSample);
        instrument.riffEventsAreQueued = true;
    }
}

}
