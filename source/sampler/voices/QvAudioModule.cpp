#include "sampler/voices/QvAudioModule.h"

#include "base/files/QvAppInfo.h"

#include <algorithm>

namespace norx
{

static juce::String getFingerPickedName() { return getAppInfo().getLibraryName ((int) LibraryType::Finger); }

/** The libraries that an instance plays. Made on a loading thread, freed by a disk thread. */
struct QvAudioModule::Instrument : StreamPool::Discarded
{
    Instrument (std::shared_ptr<const SampleSet> mainSet, std::shared_ptr<const SampleSet> commonSet)
        : main (std::move (mainSet)), common (std::move (commonSet)),
          isFingerPicked (main.getSet() != nullptr && main.getSet()->dbName == getFingerPickedName())
    {
    }

    bool owns (const SampleZone& zone) const noexcept
    {
        const auto holds = [&] (const SampleSet* set) {
            return set != nullptr && set->findGroup (zone.config.groupId) == &zone.group;
        };
        return holds (main.getSet()) || holds (common.getSet());
    }

    ZonePicker main, common;
    const bool isFingerPicked;
};

QvAudioModule::QvAudioModule (DiskStreamThread& diskThreads, int chunkFrames, const VoiceContext& engineContext)
    : diskThread (diskThreads), context (engineContext), streams (std::make_shared<StreamPool> (chunkFrames))
{
    for (int i = 0; i < maxVoices; ++i)
        voices.push_back (std::make_unique<QvVoice> (streams->getStream (i), context));
    for (int i = maxVoices; --i >= 0;)
        idleVoices.push (voices[(size_t) i].get());
    diskThread.add (streams);
}

QvAudioModule::~QvAudioModule()
{
    // A disk thread may still read for a voice: it then holds streams and libraries, and frees them when it is done.
    for (int i = 0; i < maxVoices; ++i)
        streams->getStream (i).stop();
    streams->close();
    diskThread.remove (*streams);

    for (auto* old : retired)
        streams->discard (old);
    for (auto* last : { instrument, table.exchange (nullptr) })
        if (last != nullptr)
            streams->discard (last);
}

//==============================================================================
void QvAudioModule::setSampleSets (std::shared_ptr<const SampleSet> main, std::shared_ptr<const SampleSet> common,
                                   const StreamPool::ShouldStop& shouldStop)
{
    // A chunk must fit the voices' buffers.
    for (auto* set : { &main, &common })
        if (*set != nullptr && (*set)->chunkFrames != streams->getChunkFrames())
        {
            jassertfalse;
            *set = nullptr;
        }

    streams->setLibraries (main, common, shouldStop);
    if (auto* previous = table.exchange (new Instrument (std::move (main), std::move (common))))
    {
        streams->discard (previous);
        diskThread.wake();
    }
}

void QvAudioModule::takeInstrument() noexcept
{
    if (table.load (std::memory_order_relaxed) == nullptr || retired.full())
        return;

    if (instrument != nullptr)
    {
        fadeOutAll();
        retired.push (instrument);
    }
    instrument = table.exchange (nullptr);
    fingerPicked = instrument->isFingerPicked;
}

void QvAudioModule::leaveInstrument() noexcept
{
    Instrument* none = nullptr;
    if (instrument != nullptr && activeVoices.empty() && table.compare_exchange_strong (none, instrument))
        instrument = nullptr;
}

void QvAudioModule::beginBlock() noexcept { takeInstrument(); }

void QvAudioModule::endBlock (int numSamples) noexcept
{
    discardUnusedInstruments();
    leaveInstrument();
    measureLead (numSamples);
    wakeReaders (std::max ((double) samplesSinceWakeUp, samplesInOneGo)); // after a long go the host may pause
}

/** Waking a thread costs more than reading for a voice, and what is wanted now is played a chunk later: collects some
    requests. One call wakes one thread; while requests stay open, because it waits for the disk, others follow. */
void QvAudioModule::wakeReaders (double samplesWithoutThem) noexcept
{
    if (context.deadline != HostPace::forever && samplesWithoutThem >= streams->getChunkFrames() / 8
        && streams->hasRequests())
    {
        samplesSinceWakeUp = 0;
        diskThread.wake();
    }
}

/** Some hosts compute many blocks ahead in one go, or longer ones than they have said. */
void QvAudioModule::measureLead (int numSamples) noexcept
{
    if (context.deadline == HostPace::forever)
        return;

    const auto now = Clock::now();
    const auto elapsed = std::chrono::duration<double> (now - std::exchange (lastBlockEnd, now)).count();
    const auto isAhead = elapsed * context.sampleRate < 0.5 * numSamples;
    samplesInOneGo = numSamples + (isAhead ? samplesInOneGo : 0.0);

    auto speed = 0.0;
    for (const auto* voice : activeVoices)
        speed = std::max (speed, voice->getLastSpeed());
    streams->askForLead (samplesInOneGo * speed);
}

void QvAudioModule::setLongestBlock (int numSamples)
{
    // Two semitones up; a note that is bent further makes itself known.
    constexpr auto usualSpeed = 1.1225;
    constexpr auto patience = std::chrono::seconds (1); // with a disk that sleeps the rest comes while we play
    streams->askForLead (numSamples * usualSpeed * SampleStream::sampleRate / context.sampleRate);
    streams->readAhead ([end = Clock::now() + patience] { return Clock::now() > end; });
}

void QvAudioModule::discardUnusedInstruments() noexcept
{
    retired.removeIf ([this] (Instrument* candidate) {
        const auto isPlayed = std::any_of (activeVoices.begin(), activeVoices.end(), [&] (const QvVoice* voice) {
            return voice->isActive() && candidate->owns (*voice->getZone());
        });
        if (! isPlayed)
            streams->discard (candidate);
        return ! isPlayed;
    });
}

//==============================================================================
void QvAudioModule::render (float* left, float* right, int count) noexcept
{
    std::fill_n (left, count, 0.0f);
    if (std::none_of (activeVoices.begin(), activeVoices.end(), [] (const auto* voice) { return voice->isDoubled(); }))
    {
        for (auto* voice : activeVoices)
            voice->render (left, count);
        std::copy_n (left, count, right);
    }
    else
    {
        // Notes that sound while doubling is switched stay where they are.
        std::array<float, longestRun> middle;
        std::fill_n (middle.begin(), count, 0.0f);
        std::fill_n (right, count, 0.0f);
        for (auto* voice : activeVoices)
            voice->render (! voice->isDoubled() ? middle.data() : voice->getSide() == 1 ? right : left, count);
        for (auto* side : { left, right })
            juce::FloatVectorOperations::add (side, middle.data(), count);
    }
    removeEndedVoices();
    samplesSinceWakeUp = std::min (samplesSinceWakeUp + count, streams->getChunkFrames());
    wakeReaders (samplesSinceWakeUp);
}

void QvAudioModule::removeEndedVoices() noexcept
{
    activeVoices.removeIf ([this] (QvVoice* voice) {
        if (! voice->isActive())
            idleVoices.push (voice);
        return ! voice->isActive();
    });
}

//==============================================================================
const SampleZone* QvAudioModule::executeVoiceCommand (const QvVoiceCommand& command) noexcept
{
    const auto numSides = doubling ? 2 : 1;
    switch (command.type)
    {
        case VoiceCommandType::StartNote: {
            const auto* zone = startNote (command, 0, nullptr);
            const auto* second = zone != nullptr && numSides == 2 ? startNote (command, 1, zone) : nullptr;
            return second != nullptr ? second : zone;
        }

        case VoiceCommandType::ReleaseNote:
            for (int side = 0; side < numSides; ++side)
                releaseNote (command, side);
            break;

        case VoiceCommandType::StopNote:
            for (int side = 0; side < numSides; ++side)
                stopNote (command, side);
            break;

        case VoiceCommandType::ReleaseAll: releaseAll(); break;
        case VoiceCommandType::MuteAll: muteAll(); break;
        case VoiceCommandType::NoAction: break;
    }
    return nullptr;
}

const SampleZone* QvAudioModule::startNote (const QvVoiceCommand& command, int side,
                                            const SampleZone* firstSide) noexcept
{
    if (instrument == nullptr)
        takeInstrument(); // a note between two blocks
    if (instrument == nullptr)
        return nullptr;

    if (restartCycles.exchange (false))
    {
        instrument->main.restart();
        instrument->common.restart();
    }

    constexpr int firstMainGroup = 6; // below are the groups of the common library
    auto& picker = command.articulationId < firstMainGroup ? instrument->common : instrument->main;
    const auto& limits = velocityLayerThresholds;
    const auto* zone = picker.pick ({ command.articulationId, command.note, command.velocity, cycleMode, firstSide },
                                    { limits[0], limits[1], limits[2] });
    if (zone == nullptr)
        return nullptr;

    QvVoice::Entry entry { zone, side, doubling, {} };
    auto& start = entry.start;
    start.note = command.note;
    start.velocity = (float) command.velocity;
    start.pitchShift = command.pitchOffset;
    start.followPitchBend = command.followPitchBend;
    start.liveParameterUpdates = command.liveParameterUpdates;
    start.fadeAllowed = command.fadeAllowed;
    start.stopsOthersOnString = command.stopsOthersOnString;
    start.playedString = command.playedString;
    context.configurator->prepareVoiceStart (start, *zone, command);

    if ((int) activeVoices.size() < polyphony && ! idleVoices.empty())
    {
        auto* voice = idleVoices.take (&idleVoices.back());
        voice->start (entry);
        activeVoices.push (voice);
    }
    else
    {
        steal (entry);
    }
    return zone;
}

void QvAudioModule::steal (const QvVoice::Entry& entry) noexcept
{
    if (activeVoices.empty())
        return;

    // A noise that may not be faded is spared while there is another voice.
    auto** place = activeVoices.find ([] (const QvVoice* voice) { return voice->parameters.fadeAllowed; });
    if (place == nullptr)
        place = activeVoices.begin();

    auto* voice = activeVoices.take (place);
    activeVoices.push (voice); // it is the youngest now
    voice->stealFor (entry);
}

//==============================================================================
/** Whether a command to end a note means this one. */
static bool isMeant (const QvVoiceCommand& command, const SampleZone* zone, const VoiceStart& start) noexcept
{
    return zone->config.groupId == command.articulationId && start.note == command.note
        && start.pitchShift == command.pitchOffset;
}

void QvAudioModule::releaseNote (const QvVoiceCommand& command, int side) noexcept
{
    const auto sounds = [&] (const QvVoice* voice) {
        return voice->isActive() && ! voice->isReleasing() && voice->getSide() == side
            && isMeant (command, voice->getZone(), voice->parameters);
    };
    const auto waits = [&] (const QvVoice* voice) {
        const auto& note = voice->waiting;
        return note && ! voice->releaseWaiting && note->side == side && isMeant (command, note->zone, note->start);
    };

    if (auto** voice = activeVoices.find (sounds))
        (*voice)->release();
    else if (auto** next = activeVoices.find (waits)) // so short a note that it hasn't got its voice yet
        (*next)->releaseWaiting = true;
}

/** Stops the whole articulation, but only while the note is there. */
void QvAudioModule::stopNote (const QvVoiceCommand& command, int side) noexcept
{
    const auto plays = [&] (const QvVoice* voice) {
        const auto& note = voice->waiting;
        return (voice->getSide() == side && isMeant (command, voice->getZone(), voice->parameters))
            || (note && note->side == side && isMeant (command, note->zone, note->start));
    };
    if (activeVoices.find (plays) == nullptr)
        return;

    for (auto* voice : activeVoices)
    {
        if (voice->waiting && voice->waiting->zone->config.groupId == command.articulationId
            && voice->waiting->side == side)
            voice->waiting.reset();
        if (voice->isActive() && voice->getZone()->config.groupId == command.articulationId && voice->getSide() == side)
            voice->quickStop();
    }
}

void QvAudioModule::releaseAll() noexcept
{
    for (auto* voice : activeVoices)
    {
        voice->releaseWaiting = true;
        voice->release();
    }
}

void QvAudioModule::muteAll() noexcept
{
    for (auto* voice : activeVoices)
    {
        voice->waiting.reset();
        voice->quickStop();
    }
}

void QvAudioModule::fadeOutAll() noexcept
{
    for (auto* voice : activeVoices)
        voice->fadeOut();
}

void QvAudioModule::endAll() noexcept
{
    for (auto* voice : activeVoices)
        voice->end();
    removeEndedVoices();
}

}
