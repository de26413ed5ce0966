#pragma once

#include "base/engine/PerformanceState.h"
#include "core/routing/ModWheelSettings.h"
#include "dsp/LevelSmoother.h"

namespace norx
{

/** Makes the sampler this guitar: how loud each kind of sample plays, where it starts and how it ends. Audio thread. */
class NorxConfigurator : public QvConfigurator
{
public:
    NorxConfigurator (const QvSamplerEngine& samplerEngine, const ParameterAccess& parameterAccess,
                      const PerformanceState& state);

    /** Whether a note has begun since the last call. */
    bool takeNewNote() { return std::exchange (noteHasBegun, false); }

    void beginChunk() override;
    void prepareVoiceStart (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command) override;
    void voiceStarted (QvVoice& voice) override { modWheel.addVoice (voice); }
    void shapeVoice (QvVoice& voice, float* samples, int count) override;
    void voiceReleased (QvVoice& voice) override;
    void voiceFinished (QvVoice& voice) override;
    void holdPedalMoved (QvVoice& voice) override;
    void fadeInto (Legato next, QvVoice& voice) override;

private:
    float value (int parameter) const { return parameters.parameterValue (parameter); }
    float getLeadIn() const;
    float getAmplifierDistance() const;
    void setStartPoint (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command) const;
    void setFingeredStartPoint (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command) const;
    void setEnvelope (VoiceStart& start, int groupId, const QvVoiceCommand& command) const;
    void setMutedEnvelope (EnvelopeSettings& envelope) const;
    void applyKindOfSample (const QvVoice& voice, float* samples, int count);
    void applyPickLevel (QvVoice& voice, float* samples, int count) const;

    const QvSamplerEngine& engine;
    const ParameterAccess& parameters;
    const PerformanceState& performance;
    ModWheelSettings modWheel;
    FixedList<QvVoice*, QvAudioModule::maxVoices> releasedVoices; // in the order of their release

    LevelSmoother releaseLevel, effectLevel, fretLevel, strokeLevel;
    float pickFeedback = 0.0f; // of the glide from a pick's level to its note's
    bool noteHasBegun = false;
};

}
