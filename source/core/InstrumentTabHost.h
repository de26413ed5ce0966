#pragma once

#include "tab/player/TabHost.h"

namespace norx
{

struct Instrument;

/** Shows the tab player the parts of the instrument that it plays with. */
class InstrumentTabHost : public TabHost
{
public:
    explicit InstrumentTabHost (Instrument& i) noexcept : instrument (i) {}

    EngineAccess& getEngine() override;
    ParameterAccess& getParameters() override;
    EditorUpdates& getEditorUpdates() override;
    QvStrummer& getStrummer() override;
    const TempoState& getTempo() const override;
    void setNumberOfTracks (int count) override;

private:
    Instrument& instrument;
};

}
