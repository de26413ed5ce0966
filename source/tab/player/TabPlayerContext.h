#pragma once

#include "base/engine/EditorUpdate.h"
#include "base/engine/EngineAccess.h"
#include "base/engine/ParameterAccess.h"
#include "base/engine/TempoState.h"
#include "performance/generators/QvStrummer.h"

namespace norx
{

/** What every part of the tab player works with. */
struct TabPlayerContext
{
    EngineAccess& engine;            // key switches, voice commands, the strummer's clock
    ParameterAccess& parameters;     // bend, vibrato, tuners, strum time, its own settings
    EditorUpdates& updates;          // its position, the pick's strokes
    QvStrummer& strummer;            // the guitarist's: a beat with a stroke fills ownChord and strums that
    const TempoState& tempo;         // the host's, and the steps by which bends, trills and strokes advance
};

}
