#include "core/routing/ModWheelSettings.h"

#include "base/parameters/ParameterTable.h"

namespace norx
{

namespace
{
struct Setting
{
    VoiceModulator::Parameter parameter;
    int index;
};

constexpr int wheel = "M-Vibrato"_param;

// clang-format off
constexpr Setting settings[] =
{
    // these reach sounding voices, too
    { VoiceModulator::IntensityTarget,  wheel },
    { VoiceModulator::Period,           "S-Mod Time"_param },
    { VoiceModulator::AmpDepth,         "S-Mod Volume Range"_param },
    { VoiceModulator::PitchDepth,       "S-Mod Pitch Range"_param },
    // these only voices that join
    { VoiceModulator::Delay,            "S-Mod Start Time"_param },
    { VoiceModulator::Fade,             "S-Mod Attack Time"_param },
    { VoiceModulator::Sustain,          "S-Mod Hold Time"_param },
    { VoiceModulator::Smoothing,        "S-Mod Decay Time"_param },
    { VoiceModulator::Intensity,        "S-Mod Sustain"_param }
};
// clang-format on

constexpr float wheelAtRest = 0.001f;
}

ModWheelSettings::ModWheelSettings (const QvSamplerEngine& samplerEngine, const ParameterAccess& parameterAccess)
    : engine (samplerEngine), parameters (parameterAccess)
{
}

void ModWheelSettings::applyPendingVoiceParameterChanges()
{
    for (size_t i = 0; i < applied.size(); ++i)
    {
        const auto value = parameters.parameterValue (settings[i].index);
        if (value == std::exchange (applied[i], value))
            continue;

        if (settings[i].index == wheel)
            refresh();
        for (auto* voice : voices)
            voice->modulator.setParameter (settings[i].parameter, value);
    }
}

/** Lowered to its rest, the wheel leaves the voices listed: their vibrato fades out by itself. */
void ModWheelSettings::refresh()
{
    if (parameters.parameterValue (wheel) <= wheelAtRest)
    {
        active = false;
        return;
    }

    if (! active || voices.empty())
    {
        voices.clear();
        for (auto* voice : engine.getActiveVoices())
            if (voice->parameters.liveParameterUpdates)
                startVoice (*voice);
    }
    active = true;
}

void ModWheelSettings::startVoice (QvVoice& voice)
{
    voices.push (&voice);
    for (const auto& setting : settings)
        voice.modulator.setParameter (setting.parameter, parameters.parameterValue (setting.index));
    voice.modulator.start (engine.engineSampleRate(), parameters.parameterOn ("S-Auto Mod Toggle"_param));
}

void ModWheelSettings::addVoice (QvVoice& voice)
{
    if (active && voice.parameters.liveParameterUpdates)
        startVoice (voice);
}

void ModWheelSettings::removeVoice (QvVoice& voice)
{
    voices.removeIf ([&] (const QvVoice* v) { return v == &voice; });
}

}
