#pragma once

#include "base/engine/PerformanceState.h"
#include "core/routing/ModWheelSettings.h"
#include "dsp/CircularBuffer.h"
#include "dsp/FadingDelay.h"
#include "dsp/LevelSmoother.h"
#include "dsp/filters/BiquadFilter.h"
#include "dsp/filters/MITFilter.h"

#include <functional>

namespace norx
{

/** Makes the sampler this guitar: how loud each kind of sample plays, where it starts and how it ends, and how the
    voices become a stereo sound. Audio thread. */
class NorxConfigurator : public QvConfigurator
{
public:
    NorxConfigurator (const QvSamplerEngine& samplerEngine, const ParameterAccess& parameterAccess,
                      const PerformanceState& state);

    /** What the sound passes after the voices, in place: the amp section, then the effects rack. Set before the first
        block; an empty one is left out. Blocks have at most 512 samples. */
    using OutputStage = std::function<void (float* const* channels, int numChannels, int count)>;
    OutputStage ampSection, effectsRack;

    void beginChunk() override;
    void prepareVoiceStart (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command) override;
    void voiceStarted (QvVoice& voice) override             { modWheel.addVoice (voice); }
    void shapeVoice (QvVoice& voice, float* samples, int count) override;
    void voiceReleased (QvVoice& voice) override;
    void voiceFinished (QvVoice& voice) override;
    void holdPedalMoved (QvVoice& voice) override;
    void fadeInto (Legato next, QvVoice& voice) override;
    void processStereoImage (float* const* mix, int count) override;
    void processOutput (float* const* channels, int numChannels, int count) override;

private:
    float value (int parameter) const                       { return parameters.parameterValue (parameter); }
    float getLeadIn() const;
    void setStartPoint (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command) const;
    void setFingeredStartPoint (VoiceStart& start, const SampleZone& zone, const QvVoiceCommand& command) const;
    void setEnvelope (VoiceStart& start, int groupId, const QvVoiceCommand& command) const;
    void setMutedEnvelope (EnvelopeSettings& envelope) const;
    void applyKindOfSample (const QvVoice& voice, float* samples, int count);
    void applyPickLevel (QvVoice& voice, float* samples, int count) const;
    int getDoublingDelay() const;                           // of the right side, in samples
    void applyOutputGain (float* const* channels, int count);
    float getMasterVolume (int count);
    void updateSampleRate();

    const QvSamplerEngine& engine;
    const ParameterAccess& parameters;
    const PerformanceState& performance;
    ModWheelSettings modWheel;
    FixedList<QvVoice*, QvAudioModule::maxVoices> releasedVoices;       // in the order of their release

    LevelSmoother mainLevel, widthLevel, releaseLevel, effectLevel, fretLevel, strokeLevel;
    LevelSmoother leftGain, rightGain, masterGain;
    float fadedVolume = 0.0f;        // of the riff that played last
    int fadedFrames = 0;             // for which its echoes keep it

    // The width signal: thin, bright and late. It is heard only when its filters and its delay are full.
    static constexpr float asPlayed = -0.5f;
    HighPassFilter widthHighPass;
    BiquadFilter widthShelf;
    CircularBufferMono widthDelay;
    float widening = asPlayed;       // from 0, both sides as they were played, to 1, the middle and its width
    FadingDelay doublingDelay;
    double preparedRate = 0.0;
    float pickFeedback = 0.0f;       // of the glide from a pick's level to its note's
};

}
