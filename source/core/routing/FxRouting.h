#pragma once

#include "amp/fx/QvFxModuleV1.h"
#include "base/parameters/MoxParameterList.h"

namespace norx
{

/** What parameters mean to the effects rack. */
class FxRouting
{
public:
    FxRouting (QvFxModuleV1& effectsRack, const MoxParameterList& parameterList)
        : rack (effectsRack), parameters (parameterList)
    {
    }

    static bool drives (int index) noexcept;

    /** Whether the player keeps this send's level. Any thread. */
    bool isLocked (int index) const noexcept;

    /** Audio thread, or any while no audio runs: the rack takes over the value of a parameter. */
    void apply (int index);

    /** What displays draw: the settings that the present values stand for. Any thread. */
    static EqBand getEqBand (const ParameterAccess& parameters, int bandIndex);
    static ReverbSettings getReverbSettings (const ParameterAccess& parameters);

private:
    void applyEchoTempo();

    struct Row;
    static const Row rows[];

    QvFxModuleV1& rack;
    const MoxParameterList& parameters;
};

}
