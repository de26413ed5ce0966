#pragma once

#include "base/engine/ParameterAccess.h"
#include "sampler/QvSamplerEngine.h"

namespace norx
{

/** Connects the modulation wheel's parameters to the vibrato and tremolo of the voices. Audio thread: it looks at the
    parameters itself, so that changing one needs no call. */
class ModWheelSettings
{
public:
    ModWheelSettings (const QvSamplerEngine& samplerEngine, const ParameterAccess& parameterAccess);

    /** Start of a chunk: takes up what was changed. */
    void applyPendingVoiceParameterChanges();

    /** A voice starts: it joins when the wheel is raised. */
    void addVoice (QvVoice& voice);
    void removeVoice (QvVoice& voice);

private:
    void startVoice (QvVoice& voice);
    void refresh();

    const QvSamplerEngine& engine;
    const ParameterAccess& parameters;
    FixedList<QvVoice*, QvAudioModule::maxVoices> voices;
    bool active = false;
    std::array<float, 4> applied {};         // the settings that reach sounding voices
};

}
