#pragma once

#include "amp/models/PanelCircuit.h"
#include "amp/nodes/QvOverSamplingProcessor.h"
#include "amp/stages/knobs/KnobBindings.h"

namespace norx
{

namespace rows
{
/** The drive of a TovrinModel as a level in front of it: the same gain, and a knob can move it. */
constexpr float driveLevel (float drive) { return 45.3182f * drive; }
}

/** What gives an amplifier or a pedal its voice. */
struct VoicingTable
{
    std::span<const FilterRow> preEq;
    GainKnobTable gain;
    std::span<const FilterRow> postEq;
    std::array<std::span<const BindingRow>, 2> bindings;    // the second one for rows that only one of several has
};

/** The heart of most amplifiers and pedals, built from a table: an equaliser, the gain knob with its distortion, which
    runs at four times the sample rate, and another equaliser. */
class Voicing final : public PanelCircuit
{
public:
    /** The panel's knobs in the order of the bindings; the first one is the gain. */
    Voicing (const VoicingTable& table, std::initializer_list<const SingleValueControl*> panelKnobs,
             QvAmpCompressorWrap* boost = nullptr);

private:
    FilterChain preEq;
    GainKnob gain;
    QvOverSamplingProcessor distortion { gain };
    FilterChain postEq;
};

}
