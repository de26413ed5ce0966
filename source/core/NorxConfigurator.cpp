#include "core/NorxConfigurator.h"

#include "base/ArticulationTables.h"
#include "base/SharedRandom.h"
#include "base/parameters/ParameterTable.h"
#include "performance/control/GuitarTables.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace norx
{

namespace
{
constexpr float pickSpeaks = 35.0f;          // ms after which a recorded note speaks, from its pick's first touch
constexpr float transitionSpeaks = 40.0f;    // and a hammered or pulled one, from its start
constexpr int longestDelay = 24000;          // 50 ms at any rate the engine runs at
constexpr float wideningStep = 1.0f / 512;   // for each sample

using Group::isHammerOrPull, Group::isLegatoSlide;
bool isSlide (int id)            { return isLegatoSlide (id) || Group::isIn (id, Group::slideOut); }
bool isTransition (int id)       { return isHammerOrPull (id) || isSlide (id); }
bool isReleaseNoise (int id)     { return Group::isIn (id, Group::releaseNoise); }
bool isStrokeNoise (int id)      { return id >= 75 && id <= 79; }
bool isNoise (int id)            { return isSpecialArticulationId (id) || isReleaseNoise (id); }

/** Ordinary notes: their pick is varied. */
bool isPicked (int id)
{
    return Group::isIn (id, Group::naturalHarmonic) || Group::isIn (id, Group::palmMute)
        || Group::isIn (id, Group::sustain);
}

void applyGain (float* samples, int count, float gain)
{
    if (gain != 1.0f)
        juce::FloatVectorOperations::multiply (samples, gain, count);
}
}

NorxConfigurator::NorxConfigurator (const QvSamplerEngine& samplerEngine, const ParameterAccess& parameterAccess,
                                    const PerformanceState& state)
    : engine (samplerEngine), parameters (parameterAccess), performance (state),
      modWheel (samplerEngine, parameterAccess),
      widthDelay (0.002f, 44100.0f), doublingDelay (longestDelay)
{
    widthDelay.reserve (longestDelay);
}

void NorxConfigurator::beginChunk()
{
    if (engine.engineSampleRate() != preparedRate)
        updateSampleRate();
    modWheel.applyPendingVoiceParameterChanges();

    releaseLevel.setTarget (value ("M-Rel Gain"_param));
    effectLevel.setTarget (value ("M-Fx Gain"_param));
    fretLevel.setTarget (value ("M-FR Gain"_param));
    strokeLevel.setTarget (value ("S-Stroke Vol"_param));
}

void NorxConfigurator::updateSampleRate()
{
    preparedRate = engine.engineSampleRate();
    pickFeedback = (float) std::exp (-2.2 / 0.003 / preparedRate);
    const auto rate = (float) preparedRate;
    widthHighPass.reset();
    widthHighPass.setup (rate, 300.0f, 2, 1.0f);
    widthShelf.reset();
    widthShelf.setup (FilterType::highShelf, rate, 4000.0f, 1.0f, 6.0f);
    widthDelay.setSampleRate (rate);
    doublingDelay.setDelay (getDoublingDelay());
    doublingDelay.reset();
}

//==== the start of a voice ====================================================
/** Seconds by which a transition starts before its new note speaks, when notes are set to start earlier than usual. */
float NorxConfigurator::getLeadIn() const
{
    return std::max (0.0f, pickSpeaks - value ("M-Start Time"_param)) / 1000.0f;
}

void NorxConfigurator::prepareVoiceStart (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command)
{
    const auto id = zone.config.groupId;
    if (engine.isFingerPicked() && (isTransition (id) || isReleaseNoise (id)))
    {
        setFingeredStartPoint (start, zone, command);
        start.transitionLevel = command.transitionLevel;
        setEnvelope (start, Group::sustain, command);
        start.envelope.curveType = 4;
    }
    else
    {
        setStartPoint (start, zone, command);
        setEnvelope (start, id, command);
    }

    auto& envelope = start.envelope;
    envelope.fastRelease = 0.05f;
    const auto isNote = ! isSpecialArticulationId (id);
    envelope.longRelease = isNote && ! isReleaseNoise (id) && parameters.parameterOn ("Hold Pedal Tog"_param);
    if (isNote && ! isReleaseNoise (id))
        fadedFrames = 0;
    if (command.mutedNote && isNote && performance.ccMuteMode != 2)
        setMutedEnvelope (envelope);
    envelope.attack += command.attackOffset;

    const auto ratio = value ("M-Pick A Ratio"_param);
    start.gainSmoother = 1.0f;
    if (isPicked (command.articulationId))
    {
        const auto chance = (float) ((int) (nextSharedRandom() % 21) - 10) / 10.0f;
        start.gainSmoother = ratio / juce::jlimit (1.0f, 3.0f, ratio + chance * value ("M-Pick A Hum"_param));
    }
    if (zone.config.attackLength == 0)
        start.gainSmoother = ratio;          // the pick isn't known: the note has its own level from the start
}

void NorxConfigurator::setStartPoint (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand&) const
{
    const auto id = zone.config.groupId;
    const auto rate = engine.engineSampleRate();
    if (isHammerOrPull (id))
    {
        start.envelope.delay = getLeadIn();
        start.startPosition = std::floor (transitionSpeaks / 1000.0 * rate) - start.envelope.delay * rate;
    }
    else if (id == Group::fretNoise || (id >= 43 && id <= 61) || isSlide (id) || id == 92 || id == 93)
    {
        start.startPosition = 0.0;
    }
    else
    {
        start.startPosition = std::floor (rate * value ("M-Start Time"_param) / 1000.0 + 0.5);
    }
}

/** The finger-picked library marks in every recording where the new note begins. */
void NorxConfigurator::setFingeredStartPoint (VoiceStart& start, const SampleZone& zone,
                                              const QvVoiceCommand& command) const
{
    const auto id = zone.config.groupId;
    const auto startsEarlier = isLegatoSlide (id) && command.slidesFromAfar;
    start.startPosition = (double) (startsEarlier ? zone.config.relPos : zone.config.cueStart);

    if (isHammerOrPull (id))
    {
        const auto earlier = start.startPosition - getLeadIn() * engine.engineSampleRate();
        if (earlier >= 0.0)
        {
            start.startPosition = earlier;
            start.envelope.delay = getLeadIn();
        }
    }
}

void NorxConfigurator::setEnvelope (VoiceStart& start, int id, const QvVoiceCommand& command) const
{
    auto& envelope = start.envelope;
    if (isNoise (id))
    {
        envelope.attack = 0.005f;
        envelope.decay = 0.5f;
        envelope.sustainDb = 0.0f;
        envelope.release = 10.0f;
        return;
    }

    const auto attackMs = command.attackTime.value_or (value ("M-Attack Time"_param));
    envelope.attack = isSlide (id) ? 0.005f : std::max (0.001f, attackMs / 1000.0f);
    envelope.decay = std::max (0.02f, value ("M-Decay Time"_param) / 1000.0f);
    envelope.sustainDb = value ("M-Sustain DB"_param);
    envelope.release = std::max (0.001f, value ("M-Release Time"_param) / 1000.0f);
    if (isHammerOrPull (id))
        envelope.curveType = 4;
}

/** A strummed note that is damped: the body goes on sounding, or the note dies away at once. */
void NorxConfigurator::setMutedEnvelope (EnvelopeSettings& envelope) const
{
    if (parameters.parameterInt ("S-ADSR Switch"_param) == 0)
    {
        envelope.release = std::max (0.001f, value ("S-Body Response"_param));
        return;
    }
    envelope.decay = std::max (0.02f, value ("S-Mute Depth"_param) / 1000.0f);
    envelope.attack = std::max (0.001f, envelope.attack);
    envelope.sustainDb = -40.0f;
    envelope.release = 0.05f;
    envelope.longRelease = false;
}

//==== sounding voices =========================================================
void NorxConfigurator::shapeVoice (QvVoice& voice, float* samples, int count)
{
    applyPickLevel (voice, samples, count);
    applyKindOfSample (voice, samples, count);
}

/** The pick's attack may be louder than the note; once it is over the note glides to its own level. */
void NorxConfigurator::applyPickLevel (QvVoice& voice, float* samples, int count) const
{
    const auto ratio = value ("M-Pick A Ratio"_param);
    auto& level = voice.parameters.gainSmoother;
    const auto attackLength = voice.getZone()->config.attackLength;
    const auto inAttack = attackLength == 0 ? 0 : std::min (count, voice.getSamplesUntil (attackLength));

    applyGain (samples, inAttack, 1.0f / level);

    // The glide waits for a division at every sample, so it ends where nobody hears it any more: at 0.001 dB.
    auto i = inAttack;
    for (; i < count && std::abs (level - ratio) > 1.0e-4f * ratio; ++i)
    {
        level = pickFeedback * level + (1.0f - pickFeedback) * ratio;
        samples[i] /= level;
    }
    applyGain (samples + i, count - i, 1.0f / ratio);
}

void NorxConfigurator::applyKindOfSample (const QvVoice& voice, float* samples, int count)
{
    const auto id = voice.getZone()->config.groupId;
    const auto transition = voice.parameters.transitionLevel;
    const auto strokeNoise = engine.isFingerPicked() ? 0.5f : 1.0f;

    LevelSmoother* level = nullptr;
    auto gain = 1.0f;
    if (isTransition (id))                          gain = transition;
    else if (isReleaseNoise (id))                   { level = &releaseLevel; gain = transition; }
    else if (id == Group::fretNoise)                level = &fretLevel;
    else if (isStrokeNoise (id))                    { level = &strokeLevel; gain = strokeNoise; }
    else if (id == Group::silentPress)              { level = &effectLevel; gain = 0.5f; }
    else if (id == Group::scratch1 || id == Group::scratch2)    { level = &effectLevel; gain = 2.0f; }
    else if (isSpecialArticulationId (id))          level = &effectLevel;

    if (level != nullptr)
        for (int i = 0; i < count; ++i)
            samples[i] *= gain * level->next();
    else
        applyGain (samples, count, gain);
}

void NorxConfigurator::voiceReleased (QvVoice& voice)
{
    if (releasedVoices.find ([&] (const QvVoice* v) { return v == &voice; }) != nullptr)
        return;

    // So many voices fade out that the eldest must hurry.
    constexpr size_t most = 250;
    if (releasedVoices.size() >= most)
        if (auto** eldest = releasedVoices.find ([] (const QvVoice* v) { return ! v->isQuickStopped(); }))
            (*eldest)->quickStop();
    releasedVoices.push (&voice);
}

void NorxConfigurator::voiceFinished (QvVoice& voice)
{
    releasedVoices.removeIf ([&] (const QvVoice* v) { return v == &voice; });
    modWheel.removeVoice (voice);
}

void NorxConfigurator::holdPedalMoved (QvVoice& voice)
{
    if (voice.isQuickStopped() || isSpecialArticulationId (voice.getZone()->config.groupId))
        return;

    const auto isDown = parameters.parameterOn ("Hold Pedal Tog"_param);
    if (! (isDown && voice.envelope.isReleasing()))
        voice.envelope.setLongRelease (isDown);
}

void NorxConfigurator::fadeInto (Legato next, QvVoice& voice)
{
    if (voice.envelope.isReleasing())
        return;

    auto& settings = voice.envelope.settings;
    settings.attack = std::max (0.001f, settings.attack);
    settings.decay = std::max (0.02f, settings.decay);
    settings.longRelease = false;
    settings.release = settings.fastRelease = next == Legato::slide ? 0.05f : 0.025f;
    settings.curveType = 1;
    if (next == Legato::hammerOrPull)
        settings.delay = getLeadIn();
    voice.envelope.update();
}

//==== output ==================================================================
void NorxConfigurator::processStereoImage (float* const* mix, int count)
{
    auto* main = mix[0];
    auto* width = mix[1];
    mainLevel.setTarget (value ("M-Mic 1 Vol"_param));
    widthLevel.setTarget (value ("M-Mic 2 Vol"_param));

    const auto isWide = ! engine.isDoubling() && parameters.parameterInt ("Sound Mode"_param) == 0;
    if (! isWide && widening == asPlayed)
    {
        int i = 0;
        for (; i < count && ! mainLevel.isSettled(); ++i)
        {
            const auto level = mainLevel.next();
            main[i] *= level;
            width[i] *= level;
        }
        if (i < count)
            for (auto* samples : { main, width })
                juce::FloatVectorOperations::multiply (samples + i, mainLevel.next(), count - i);
        return;
    }

    if (widening == asPlayed)       // what the width signal holds was played before
    {
        widthHighPass.reset();
        widthShelf.reset();
        widthDelay.clear();
    }
    std::array<float, QvAudioModule::longestRun> second;
    std::copy_n (width, count, second.begin());
    widthHighPass.processMono (count, width);
    widthShelf.processMono (count, width);
    for (int i = 0; i < count; ++i)
        width[i] *= 0.5f * widthLevel.next();
    widthDelay.prepare();
    widthDelay.process (count, width);
    for (int i = 0; i < count; ++i)
    {
        widening = juce::jlimit (asPlayed, 1.0f, widening + (isWide ? wideningStep : -wideningStep));
        const auto share = std::max (0.0f, widening);
        const auto right = share * main[i] + (1.0f - share) * second[(size_t) i];
        const auto level = mainLevel.next(), side = level * share * width[i];
        main[i] = level * main[i] - side;
        width[i] = level * right + side;
    }
}

int NorxConfigurator::getDoublingDelay() const
{
    return engine.isDoubling() ? (int) (value ("M-Doubling Wid"_param) / 1000.0f * (float) preparedRate) : 0;
}

void NorxConfigurator::processOutput (float* const* channels, int numChannels, int count)
{
    if (ampSection)
        ampSection (channels, numChannels, count);

    if (numChannels == 2)
    {
        doublingDelay.setDelay (getDoublingDelay());
        doublingDelay.process (count, channels[1]);
    }

    if (effectsRack)
        effectsRack (channels, numChannels, count);
    if (numChannels == 2)
        applyOutputGain (channels, count);
}

/** A riff may fade out and then give the volume back. Its echoes don't return with it: they are over soon, and the next
    note covers them. */
float NorxConfigurator::getMasterVolume (int count)
{
    constexpr auto index = "M-Master Vol"_param;
    constexpr double longestEcho = 4.0;
    const auto volume = value (index);
    if (volume != parameters.usersValue (index))
    {
        fadedVolume = volume;
        fadedFrames = (int) (longestEcho * preparedRate);
        return volume;
    }

    fadedFrames = std::max (0, fadedFrames - count);
    return fadedFrames > 0 ? std::min (volume, fadedVolume) : volume;
}

void NorxConfigurator::applyOutputGain (float* const* channels, int count)
{
    const auto pan = value ("M-Pan"_param) / 100.0f;
    leftGain.setTarget (std::min (1.0f, 1.0f - pan));
    rightGain.setTarget (std::min (1.0f, 1.0f + pan));
    masterGain.setTarget (getMasterVolume (count));
    if (masterGain.isSettled() && leftGain.isSettled() && rightGain.isSettled())
    {
        juce::FloatVectorOperations::multiply (channels[0], leftGain.next() * masterGain.next(), count);
        juce::FloatVectorOperations::multiply (channels[1], rightGain.next() * masterGain.next(), count);
        return;
    }

    for (int i = 0; i < count; ++i)
    {
        const auto master = masterGain.next();
        channels[0][i] *= leftGain.next() * master;
        channels[1][i] *= rightGain.next() * master;
    }
}

}
