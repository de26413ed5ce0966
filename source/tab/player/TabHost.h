#pragma once

#include "base/engine/EditorUpdate.h"
#include "base/engine/EngineAccess.h"
#include "base/engine/ParameterAccess.h"
#include "base/engine/TempoState.h"
#include "performance/generators/QvStrummer.h"

namespace norx
{

/** All that the tab player knows of the instrument. The core implements it; tests put a recording engine behind it.

    The player is built before some of what it finds here: its constructor only keeps the reference. */
class TabHost
{
public:
    virtual ~TabHost() = default;

    //==== any thread; what each of the three allows there, it says itself
    virtual EngineAccess& getEngine() = 0;               // key switches, voice commands, the strummer's clock
    virtual ParameterAccess& getParameters() = 0;        // bend, vibrato, tuners, strum time, its own settings
    virtual EditorUpdates& getEditorUpdates() = 0;       // its position, the pick's strokes

    //==== audio thread
    /** The guitarist's strummer: a beat with a stroke fills ownChord and strums that. */
    virtual QvStrummer& getStrummer() = 0;

    /** The host's tempo, and the steps by which bends, trills and strokes advance. */
    virtual const TempoState& getTempo() const = 0;

    //==== any thread but the audio thread
    /** A song was loaded: "T-Track Index" now ends at its last track. Called before the player sets that parameter. */
    virtual void setNumberOfTracks (int count) = 0;
};

}
