#pragma once

#include "amp/models/rectifier/Ch3Schematics.h"
#include "amp/models/rectifier/ClipCurves.h"
#include "amp/models/rectifier/TubeStage.h"

/** The tube stages that the rectifier amplifier's second and third channels have in common, in the order of the signal.
    Each takes one channel of sound, in volts, and works in place. */
namespace norx::MesaDouble3CH
{

class Ch3V1a
{
public:
    Ch3V1a (float sampleRate, const TriodeTablesInUse& tables) : stage (sampleRate, tables) {}

    void process (int numSamples, float* samples) noexcept;
    void reset() noexcept { stage.reset(); }
    void takeStateOf (const Ch3V1a& other) noexcept { stage.takeStateOf (other.stage); }

    static float clip (const ClipCurves&, float volts) noexcept;

private:
    TubeStage<Ch3V1aSchematic, TriodeStage::ch3V1a> stage;
    const WdfNode& CpNext { stage.node ("CpNext") };
    const ClipCurves& curves { ClipCurves::get() };
};

class Ch3V2a
{
public:
    Ch3V2a (float sampleRate, const TriodeTablesInUse& tables) : stage (sampleRate, tables) {}

    void process (int numSamples, float* samples) noexcept;
    void reset() noexcept { stage.reset(); }
    void takeStateOf (const Ch3V2a& other) noexcept { stage.takeStateOf (other.stage); }

    static float clip (const ClipCurves&, float volts) noexcept;

private:
    TubeStage<Ch3V2aSchematic, TriodeStage::ch3V2a> stage;
    const WdfNode& Rp { stage.node ("Rp") };
    const ClipCurves& curves { ClipCurves::get() };
};

/** Inverts and clips. */
float ch3InterStageClip (const ClipCurves&, float volts) noexcept;

/** The plate voltage of the last tube for a voltage at its grid. */
float ch3PlateVoltage (float gridVoltage) noexcept;

}
