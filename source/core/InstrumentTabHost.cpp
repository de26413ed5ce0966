/*
 * Hands the tab player references to parts that the instrument owns, so they are valid only as
 * long as it lives.
 */
#include "core/InstrumentTabHost.h"

#include "core/Instrument.h"

namespace norx
{

EngineAccess& InstrumentTabHost::getEngine()             { return instrument.engine; }
ParameterAccess& InstrumentTabHost::getParameters()      { return instrument.parameters; }
EditorUpdates& InstrumentTabHost::getEditorUpdates()     { return instrument.controller; }
QvStrummer& InstrumentTabHost::getStrummer()             { return instrument.strummer; }
const TempoState& InstrumentTabHost::getTempo() const    { return instrument.parameters.tempo; }

void InstrumentTabHost::setNumberOfTracks (int count)
{
    // Tracks are counted from 0: with four of them the highest index is 3.
    instrument.parameters["T-Track Index"_param].maxValue = (float) (count - 1);
}

}
