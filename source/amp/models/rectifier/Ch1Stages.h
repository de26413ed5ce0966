#pragma once

#include "amp/models/rectifier/Ch1Schematics.h"
#include "amp/models/rectifier/ClipCurves.h"
#include "amp/models/rectifier/TubeStage.h"
#include "amp/models/wdf/WdfSourceCircuit.h"
#include "amp/stages/QvAmpGainWrap.h"

/** The tube stages of the rectifier amplifier's first channel, in the order of the signal. Each takes one channel of
    sound, in volts, and works in place. Two of them differ between the voicings in more than their parts. */
namespace norx::MesaDouble3CH
{

template <Ch1Voicing voicing>
class Ch1V1a
{
public:
    Ch1V1a (float sampleRate, const TriodeTablesInUse& tables) : stage (sampleRate, tables) {}

    void process (int numSamples, float* samples) noexcept
    {
        stage.process (numSamples, samples, [this] { return (float) (-zb.voltage() - 0.5 * Rt.voltage()); });
    }

    void reset() noexcept { stage.reset(); }
    void takeStateOf (const Ch1V1a& other) noexcept { stage.takeStateOf (other.stage); }

private:
    TubeStage<Ch1V1aSchematic<voicing>,
              voicing == Ch1Voicing::clean ? TriodeStage::ch1V1aClean : TriodeStage::ch1V1aPushed>
        stage;
    const WdfNode &zb { stage.node ("zb") }, &Rt { stage.node ("Rt") };
};

class Ch1Gain
{
public:
    Ch1Gain (float sampleRate, SingleValueControl& knob, const KnobCurve& curve)
        : gain (knob, curve), circuit (Ch1GainSchematic::network (sampleRate))
    {
    }

    void process (int numSamples, float* samples);

    void reset()
    {
        gain.reset();
        circuit.settle (0.0);
    }

    static float clip (const ClipCurves&, float volts) noexcept;

private:
    QvAmpGainWrap gain;
    WdfSourceCircuit<decltype (Ch1GainSchematic::network (1.0f))> circuit;
    const WdfNode& Cnext { circuit.node ("Cnext") };
    const ClipCurves& curves { ClipCurves::get() };
};

template <Ch1Voicing voicing>
class Ch1V2a
{
public:
    Ch1V2a (float sampleRate, const TriodeTablesInUse& tables) : stage (sampleRate, tables) {}

    void process (int numSamples, float* samples) noexcept
    {
        stage.process (numSamples, samples, [this] { return (float) cpNext.voltage(); });
    }

    void reset() noexcept { stage.reset(); }
    void takeStateOf (const Ch1V2a& other) noexcept { stage.takeStateOf (other.stage); }

private:
    TubeStage<Ch1V2aSchematic<voicing>,
              voicing == Ch1Voicing::clean ? TriodeStage::ch1V2aClean : TriodeStage::ch1V2aPushed>
        stage;
    const WdfNode& cpNext { stage.node ("cpNext") };
};

/** The plate voltage of the output stage for a voltage at its grid. */
float ch1OutputPlateVoltage (Ch1Voicing, float gridVoltage) noexcept;

template <Ch1Voicing voicing>
class Ch1V1b
{
public:
    explicit Ch1V1b (float sampleRate) : circuit (Ch1V1bSchematic<voicing>::network (sampleRate)) { reset(); }

    void process (int numSamples, float* samples) noexcept
    {
        for (int i = 0; i < numSamples; ++i)
        {
            circuit.step (ch1OutputPlateVoltage (voicing, samples[i]));
            samples[i] = (float) cpNext.voltage();
        }
    }

    /** The coupling capacitor holds the plate's voltage at rest: without that the stage would start with a thump. */
    void reset() noexcept { circuit.settle (ch1OutputPlateVoltage (voicing, 0.0f)); }

private:
    WdfSourceCircuit<decltype (Ch1V1bSchematic<voicing>::network (1.0f))> circuit;
    const WdfNode& cpNext { circuit.node ("cpNext") };
};

}
