#pragma once

#include "amp/models/rectifier/RectifierToneStackNetwork.h"
#include "amp/models/wdf/WdfSourceCircuit.h"

namespace norx
{

enum class ToneStackVariant { modern, nonModern };

/** The tone network behind the tubes of channels 2 and 3, for one channel of sound. It takes plate voltages and works
    around 213 V. Its knobs stand still at 0.5: the tone knobs are filters of their own. */
template <ToneStackVariant variant>
class RectifierToneStack
{
public:
    explicit RectifierToneStack (float sampleRate) : circuit (makeNetwork (1.0 / sampleRate)) {}

    void process (int numSamples, float* samples) noexcept
    {
        for (int i = 0; i < numSamples; ++i)
            samples[i] = step (samples[i]);
    }

    /** As after a constant input for ever; returns the output that belongs to it. */
    float settle (float input) noexcept
    {
        circuit.settle (input - 213.0f);
        return step (input);
    }

    void takeStateOf (const RectifierToneStack& other) noexcept { circuit.takeStateOf (other.circuit); }

private:
    static constexpr auto isModern = variant == ToneStackVariant::modern;

    static auto makeNetwork (double T)
    {
        if constexpr (isModern)
            return makeToneStack<ToneStackKind::plain> ("Sall", channel3Modern, T);
        else
            return makeToneStack<ToneStackKind::bright> ("Sall", channel3NonModern, T);
    }

    float step (float input) noexcept
    {
        const double x = input - 213.0f;
        circuit.step (x);
        const auto capacitor = isModern ? C.voltage() : -C.voltage();    // the modern sound is voiced around the sum
        return (float) (x + capacitor + (1.0 - treble) * Rt.voltage());
    }

    static constexpr auto treble = 0.5;

    WdfSourceCircuit<decltype (makeNetwork (1.0))> circuit;
    const WdfNode &C { circuit.node (isModern ? "C1" : "C2") }, &Rt { circuit.node ("Rt") };
};

}
