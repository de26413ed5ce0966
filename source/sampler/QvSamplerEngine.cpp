#include "sampler/QvSamplerEngine.h"

#include "base/PitchRatio.h"
#include "base/engine/SampleGroups.h"

#include <algorithm>

namespace norx
{

QvSamplerEngine::QvSamplerEngine (std::shared_ptr<QvSampleDatabase> sampleDatabase, int streamBufferFrames)
    : database (std::move (sampleDatabase)), voices (database->getDiskThread(), streamBufferFrames, context)
{
    buildPitchRatioTable();
    events.reserve (4096);
    midiOut.ensureSize (1 << 16);
    setSampleRates (44100.0, 44100.0);
}

QvSamplerEngine::~QvSamplerEngine() = default;

void QvSamplerEngine::setSampleRates (double engineRate, double hostRate) noexcept
{
    endVoices(); // they were tuned for the old rate
    context.sampleRate = engineRate;
    eventTimeScale = engineRate / hostRate;
    for (auto& meter : meters)
        meter.setSampleRate (engineRate);
}

void QvSamplerEngine::setSampleSets (std::shared_ptr<const SampleSet> main, std::shared_ptr<const SampleSet> common,
                                     const StreamPool::ShouldStop& shouldStop)
{
    voices.setSampleSets (std::move (main), std::move (common), shouldStop);
}

void QvSamplerEngine::setPolyphony (int count) noexcept
{
    voices.polyphony = juce::jlimit (2, QvAudioModule::maxVoices, count);
    resetRequested = true;
}

void QvSamplerEngine::setCycleMode (int mode) noexcept { voices.cycleMode = (CycleMode) juce::jlimit (0, 2, mode); }

void QvSamplerEngine::setMasterTuning (int hertz) noexcept
{
    const auto isInRange = hertz >= 430 && hertz <= 450;
    tuning = isInRange ? std::exp2 (std::round (1200.0 * std::log2 (hertz / 440.0)) / 1200.0) : 1.0;
}

//==============================================================================
void QvSamplerEngine::beginHostBlock (int numHostFrames) noexcept
{
    hostFrames = numHostFrames;
    framesInHostBlock = 0;
}

void QvSamplerEngine::takeUpRequests()
{
    const auto before = renderingThread.exchange (std::this_thread::get_id());
    context.tuning = tuning;
    context.velocitySensitivity = velocitySensitivity;

    voices.beginBlock();
    if (resetRequested.exchange (false))
        voices.fadeOutAll();
    applyPendingCommands();
    renderingThread = before;
}

void QvSamplerEngine::addEvent (const QvMidiEvent& event)
{
    auto scaled = event;
    scaled.samplePosition = (int) (event.samplePosition * eventTimeScale);
    const auto place = std::upper_bound (events.begin(), events.end(), scaled.samplePosition,
                                         [] (int p, const QvMidiEvent& e) { return p < e.samplePosition; });
    events.insert (place, scaled);
}

void QvSamplerEngine::render (float* const* channels, int numChannels, int numSamples)
{
    const juce::ScopedNoDenormals noDenormals;
    renderingThread = std::this_thread::get_id();
    takeUpRequests();

    if (numChannels == 1 || numChannels == 2)
    {
        for (chunkStart = 0; chunkStart < numSamples; chunkStart += QvAudioModule::longestRun)
        {
            float* const outputs[] { channels[0] + chunkStart, channels[numChannels - 1] + chunkStart };
            renderBlock (outputs, numChannels, std::min (QvAudioModule::longestRun, numSamples - chunkStart));
        }

        // What is due later waits for the next call.
        events.erase (events.begin(), events.begin() + (std::ptrdiff_t) std::exchange (nextEvent, 0));
        for (auto& event : events)
            event.samplePosition -= numSamples;
        framesInHostBlock += numSamples;
    }

    voices.endBlock (numSamples);
    activeVoiceCount = (int) voices.getActiveVoices().size();
    chunkStart = position = 0;
    renderingThread = std::thread::id();
}

void QvSamplerEngine::renderBlock (float* const* channels, int numChannels, int numSamples)
{
    position = 0;
    if (controlModule != nullptr)
        controlModule->beginBlock (numSamples);
    context.configurator->beginChunk();

    // Voices change only when an event is due or a clock fires: they render the samples between as one run.
    while (position < numSamples)
    {
        dispatchEvents();
        clocks.tick();

        auto end = numSamples;
        if (nextEvent < events.size())
            end = std::min (end, events[nextEvent].samplePosition - chunkStart);
        const auto quietTicks = clocks.getQuietTicks (end - position - 1);
        for (int i = 0; i < quietTicks; ++i)
            clocks.tick();

        const auto length = 1 + std::max (0, quietTicks);
        context.pitchBend = pitchBendRatio;
        voices.render (mix[0].data() + position, mix[1].data() + position, length);
        position += length;
    }

    float* const sides[] { mix[0].data(), mix[1].data() };
    if (output != nullptr)
        output->process (sides, numSamples);
    for (size_t side = 0; side < 2; ++side)
        meters[side].process (sides[side], numSamples);
    for (int channel = 0; channel < numChannels; ++channel)
        std::copy_n (sides[channel], numSamples, channels[channel]);

    if (controlModule != nullptr)
        controlModule->endBlock (numSamples);
}

void QvSamplerEngine::advanceControlTime (int numSamples)
{
    if (controlModule != nullptr)
    {
        controlModule->beginBlock (numSamples);
        controlModule->endBlock (numSamples);
    }
}

//==== events and commands =====================================================
void QvSamplerEngine::dispatchEvents()
{
    while (nextEvent < events.size() && events[nextEvent].samplePosition <= chunkStart + position)
    {
        auto event = events[nextEvent++];
        event.samplePosition = position;
        handlePlayedEvent (event);
    }
}

void QvSamplerEngine::handlePlayedEvent (QvMidiEvent event)
{
    const auto command = dispatchEvent (event);
    if (controlModule != nullptr)
        if (const auto second = controlModule->deriveSecondEvent (event, command); second.valid)
            handleMidiEvent (second);
}

QvVoiceCommand QvSamplerEngine::handleMidiEvent (QvMidiEvent event) { return dispatchEvent (event); }

QvVoiceCommand QvSamplerEngine::dispatchEvent (QvMidiEvent& event)
{
    if (controlModule == nullptr)
        return {};

    const auto command = controlModule->processMidiEvent (event);
    finishCommand (command);
    return command;
}

void QvSamplerEngine::executeVoiceCommand (QvVoiceCommand& command)
{
    if (controlModule != nullptr && ! command.prepared)
        controlModule->prepareVoiceCommand (command);
    finishCommand (command);
}

void QvSamplerEngine::finishCommand (const QvVoiceCommand& command)
{
    echoVoiceCommandToMidiOut (command);
    if (const auto* zone = voices.executeVoiceCommand (command);
        zone != nullptr && Group::isPlainNote (zone->config.groupId))       // which the sample-map editor lists
    {
        lastNotifiedZone = zone;
        if (controlModule != nullptr)
            controlModule->zoneStarted();
    }
}

void QvSamplerEngine::echoVoiceCommandToMidiOut (const QvVoiceCommand& command)
{
    const auto isStart = command.type == VoiceCommandType::StartNote;
    const auto isEnd = command.type == VoiceCommandType::ReleaseNote || command.type == VoiceCommandType::StopNote;
    if (! (command.echoNoteOn || command.echoNoteOff) || ! (isStart || isEnd))
        return;

    auto channel = 0;
    if (perStringMidiChannels && performanceState != nullptr && juce::isPositiveAndBelow (command.playedString, 6))
        channel = juce::jlimit (0, 15, performanceState->midiGuitarChannels[(size_t) command.playedString].load());

    const auto velocity = command.velocity & 0xff;
    const auto note = command.getPitch() & 0x7f;
    const juce::uint8 message[] { (juce::uint8) ((isStart ? 0x90 : 0x80) | channel), (juce::uint8) note,
                                  (juce::uint8) std::min (velocity, 127) };
    // What is played between two blocks belongs to the start of the next.
    const auto isRendering = renderingThread.load() != std::thread::id();
    const auto hostPosition = isRendering ? (int) ((framesInHostBlock + chunkStart + position) / eventTimeScale) : 0;
    midiOut.addEvent (message, 3, juce::jlimit (0, std::max (0, hostFrames - 1), hostPosition));
}

void QvSamplerEngine::playLeftOverEvents (bool alsoTheHosts)
{
    for (size_t i = 0; i < events.size();)
    {
        if (! (alsoTheHosts || events[i].player))
        {
            ++i;
            continue;
        }
        auto event = events[i];
        events.erase (events.begin() + (std::ptrdiff_t) i);
        event.samplePosition = 0;
        handlePlayedEvent (event);
    }
}

//==== clocks ==================================================================
void QvSamplerEngine::addClock (QvClock& clock, double period, double multiplier, const double* step, double start,
                                bool fireAtStart, bool autoDelete)
{
    clock.start (period, multiplier, step, start, fireAtStart, autoDelete);
    clocks.add (clock);
}

void QvSamplerEngine::removeClock (QvClock& clock) { clocks.remove (clock); }

void QvSamplerEngine::queueStartClock (QvClock& clock, double period, double multiplier, const double* step,
                                       double start)
{
    queue ({ ClockCommand::Type::Start, &clock, period, multiplier, step, start });
}

void QvSamplerEngine::queueStopClock (QvClock& clock) { queue ({ ClockCommand::Type::Stop, &clock }); }
void QvSamplerEngine::queueStopAllClocks() { queue ({ ClockCommand::Type::StopAll }); }

void QvSamplerEngine::queue (const ClockCommand& command)
{
    if (renderingThread.load() == std::this_thread::get_id())
        apply (command);
    else if (! pendingCommands.push (command))
        jassertfalse;      // a thousand commands, and the host hasn't rendered a block meanwhile
}

void QvSamplerEngine::applyPendingCommands()
{
    ClockCommand command;
    while (pendingCommands.pop (command))
        apply (command);
}

void QvSamplerEngine::apply (const ClockCommand& command)
{
    switch (command.type)
    {
        case ClockCommand::Type::Start:
            addClock (*command.clock, command.period, command.multiplier, command.step, command.start, true, false);
            break;
        case ClockCommand::Type::Stop: clocks.remove (*command.clock); break;
        case ClockCommand::Type::StopAll: allNotesOff(); break;
    }
}

void QvSamplerEngine::allNotesOff()
{
    clocks.removeAll();
    sendToAllVoices (VoiceCommandType::ReleaseAll);
}

//==== sounding voices =========================================================
void QvSamplerEngine::holdPedalMoved()
{
    for (auto* voice : voices.getActiveVoices())
        context.configurator->holdPedalMoved (*voice);
}

void QvSamplerEngine::fadeInto (Legato next, int note)
{
    for (auto* voice : voices.getActiveVoices())
        if (voice->parameters.note == note)
            context.configurator->fadeInto (next, *voice);
}

void QvSamplerEngine::quickStopString (int playedString, StringVoices which)
{
    for (auto* voice : voices.getActiveVoices())
        if (voice->parameters.playedString == playedString && (which == StringVoices::all || voice->isReleasing()))
            voice->quickStop();
}

void QvSamplerEngine::quickStopHeldVoices()
{
    for (auto* voice : voices.getActiveVoices())
        if (voice->parameters.stopsOthersOnString)
            voice->quickStop();
}

void QvSamplerEngine::stopFollowingPitchBend (int note, int articulationId)
{
    for (auto* voice : voices.getActiveVoices())
        if (voice->parameters.note == note && voice->getZone()->config.groupId == articulationId)
            voice->parameters.followPitchBend = false;
}

bool QvSamplerEngine::isStillPlaying (int note, int articulationId) const
{
    for (const auto* voice : voices.getActiveVoices())
        if (voice->parameters.note == note && voice->getZone()->config.groupId == articulationId)
            return voice->isBeforeEnd();
    return false;
}

float QvSamplerEngine::levelOfString (int playedString) const
{
    auto level = 0.0f;
    for (const auto* voice : voices.getActiveVoices())
        if (voice->parameters.playedString == playedString)
            level = std::max (level, voice->getRecordedLevel());
    return level;
}

}
