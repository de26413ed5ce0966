#pragma once

#include "amp/models/rectifier/CircuitStates.h"
#include "amp/models/rectifier/TriodeTables.h"
#include "amp/models/wdf/WdfTriodeCircuit.h"

namespace norx
{

/** A tube stage of the amplifier for one channel of sound: starts from its state document and looks into the table that
    is there for it, if any. */
template <class Schematic, TriodeStage stage>
class TubeStage
{
public:
    TubeStage (float sampleRate, const TriodeTablesInUse& tablesInUse)
        : circuit (sampleRate), table (tablesInUse[(std::size_t) stage])
    {
        circuit.readState (juce::SharedResourcePointer<CircuitStates>()->get (Schematic::document, sampleRate));
    }

    /** Every sample becomes what output() says after the circuit has taken it. */
    template <class Output>
    void process (int numSamples, float* samples, Output&& output) noexcept
    {
        circuit.useTable (table);
        for (int i = 0; i < numSamples; ++i)
        {
            circuit.step (samples[i]);
            samples[i] = output();
        }
    }

    void reset() noexcept { circuit.reset(); }
    void takeStateOf (const TubeStage& other) noexcept { circuit.takeStateOf (other.circuit); }
    const WdfNode& node (const char* name) const { return circuit.node (name); }

private:
    WdfTriodeCircuit<Schematic> circuit;
    const TubeTableSet* const& table;
};

}
