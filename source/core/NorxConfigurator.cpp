#include "core/NorxConfigurator.h"

#include "base/SharedRandom.h"
#include "base/engine/SampleGroups.h"
#include "base/parameters/ParameterTable.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace norx
{

namespace
{
constexpr float pickSpeaks = 35.0f;          // ms after which a recorded note speaks, from its pick's first touch
constexpr float transitionSpeaks = 40.0f;    // and a hammered or pulled one, from its start

using Group::isHammerOrPull, Group::isLegatoSlide, Group::isStrokeNoise;
bool isSlide (int id) { return isLegatoSlide (id) || Group::isIn (id, Group::slideOut); }
bool isTransition (int id) { return isHammerOrPull (id) || isSlide (id); }
bool isReleaseNoise (int id) { return Group::isIn (id, Group::releaseNoise); }
bool isNoise (int id) { return isSpecialArticulationId (id) || isReleaseNoise (id); }
bool isScratch (int id) { return id == Group::scratch1 || id == Group::scratch2; }

void applyGain (float* samples, int count, float gain)
{
    if (gain != 1.0f)
        juce::FloatVectorOperations::multiply (samples, gain, count);
}
}

NorxConfigurator::NorxConfigurator (const QvSamplerEngine& samplerEngine, const ParameterAccess& parameterAccess,
                                    const PerformanceState& state)
    : engine (samplerEngine), parameters (parameterAccess), performance (state),
      modWheel (samplerEngine, parameterAccess)
{
}

void NorxConfigurator::beginChunk()
{
    modWheel.applyPendingVoiceParameterChanges();

    pickFeedback = (float) std::exp (-2.2 / 0.003 / engine.engineSampleRate());
    releaseLevel.setTarget (value ("M-Rel Gain"_param));
    effectLevel.setTarget (value ("M-Fx Gain"_param));
    fretLevel.setTarget (value ("M-FR Gain"_param));
    strokeLevel.setTarget (value ("S-Stroke Vol"_param));
}

//==== the start of a voice ====================================================
/** Seconds by which a transition starts before its new note speaks, when notes are set to start earlier than usual. */
float NorxConfigurator::getLeadIn() const
{
    return std::max (0.0f, pickSpeaks - value ("M-Start Time"_param)) / 1000.0f;
}

float NorxConfigurator::getAmplifierDistance() const
{
    return parameters.parameterOn ("AMP-Enabled"_param)
             ? amplifierDistances[parameters.parameterInt ("AMP-Type-Index"_param)]
             : 1.0f;
}

void NorxConfigurator::prepareVoiceStart (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command)
{
    const auto id = zone.config.groupId;
    if (engine.isFingerPicked() && (isTransition (id) || isReleaseNoise (id)))
    {
        setFingeredStartPoint (start, zone, command);
        start.transitionLevel = command.transitionLevel;
        setEnvelope (start, Group::sustain, command);
        start.envelope.curveType = EnvelopeSettings::shapedAttack;
    }
    else
    {
        setStartPoint (start, zone, command);
        setEnvelope (start, id, command);
        if (isReleaseNoise (id) || id == Group::fretNoise)
            start.transitionLevel = command.transitionLevel;
        else if (isScratch (id))
            start.transitionLevel = std::pow (command.transitionLevel, getAmplifierDistance());
    }

    auto& envelope = start.envelope;
    envelope.fastRelease = 0.05f;
    const auto isNote = ! isSpecialArticulationId (id);
    envelope.longRelease = isNote && ! isReleaseNoise (id) && parameters.parameterOn ("Hold Pedal Tog"_param);
    noteHasBegun = noteHasBegun || (isNote && ! isReleaseNoise (id));
    if (command.mutedNote && isNote && performance.ccMuteMode != MuteMode::muteWithReleaseNoise)
        setMutedEnvelope (envelope);
    envelope.attack += command.attackOffset;

    const auto ratio = value ("M-Pick A Ratio"_param);
    start.gainSmoother = 1.0f;
    if (Group::isPlainNote (command.articulationId))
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
    else if (isSlide (id) || (isNoise (id) && ! isStrokeNoise (id) && id != Group::slap))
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
        envelope.curveType = EnvelopeSettings::shapedAttack;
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
    if (isTransition (id))
        gain = transition;
    else if (isReleaseNoise (id))
    {
        level = &releaseLevel;
        gain = transition;
    }
    else if (id == Group::fretNoise)
    {
        level = &fretLevel;
        gain = transition;
    }
    else if (isStrokeNoise (id))
    {
        level = &strokeLevel;
        gain = strokeNoise;
    }
    else if (id == Group::silentPress)
    {
        level = &effectLevel;
        gain = 0.5f;
    }
    else if (isScratch (id))
    {
        level = &effectLevel;
        gain = 2.0f * transition;
    }
    else if (isSpecialArticulationId (id))
        level = &effectLevel;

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
    settings.curveType = EnvelopeSettings::quadratic;
    if (next == Legato::hammerOrPull)
        settings.delay = getLeadIn();
    voice.envelope.update();
}

}
