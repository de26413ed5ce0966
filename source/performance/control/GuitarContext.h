#pragma once

#include "base/engine/EditorUpdate.h"
#include "base/engine/EngineAccess.h"
#include "base/engine/ParameterAccess.h"
#include "base/engine/ParameterIndex.h"
#include "base/engine/PerformanceState.h"
#include "base/engine/TempoState.h"

#include <algorithm>

namespace norx
{

/** What every part of the guitarist works with. */
struct GuitarContext
{
    EngineAccess& engine;
    ParameterAccess& parameters;
    PerformanceState& state;
    const TempoState& tempo;
    EditorUpdates& updates;

    std::int64_t blockStart = 0;      // samples rendered before the current chunk

    std::int64_t now() const { return blockStart + engine.currentSample(); }
    double nowInMilliseconds() const { return 1000.0 * (double) now() / engine.engineSampleRate(); }
    int value (int index) const { return parameters.parameterInt (index); }
    bool isOn (int index) const { return parameters.parameterOn (index); }
    void set (int index, int value) const { parameters.setParameterValue (index, (float) value, true); }
    void notify (EditorUpdate update) const { updates.postEditorUpdate (update); }

    /** A MIDI guitar sends every string on a channel of its own; a keyboard beside it has another. */
    bool isChannelAString (const QvMidiEvent& e) const
    {
        const auto& channels = state.midiGuitarChannels;
        return state.midiGuitarMode && e.channelNamesString
            && std::find (channels.begin(), channels.end(), e.channel) != channels.end();
    }

    /** Starts a clock whose period is in milliseconds. */
    void startClock (QvClock& clock, double milliseconds, bool fireAtStart) const
    {
        engine.addClock (clock, milliseconds, tempo.beatsPerMillisecond, &tempo.beatsPerSample, 0.0, fireAtStart,
                         false);
    }
};

}
