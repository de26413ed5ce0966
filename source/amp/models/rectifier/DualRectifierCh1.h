/*
 * Chains four stages into one voicing of channel 1 and holds both voicings side by side in the
 * channel. The triode stages sit in BothSides, which solves one side while left and right are
 * equal. The gain and output stages have one object per channel and run for each channel of the
 * block.
 */
#pragma once

#include "amp/models/rectifier/BothSides.h"
#include "amp/models/rectifier/Ch1Stages.h"
#include "amp/models/rectifier/RectifierChannel.h"
#include "amp/nodes/SwitchableAmpProcessor.h"
#include "amp/stages/FilterChain.h"

namespace norx::MesaDouble3CH
{

/** The four tube stages of one voicing of channel 1. */
template <Ch1Voicing voicing>
class DualRectifierCh1Voiced final : public AmpProcessor
{
public:
    DualRectifierCh1Voiced (float rate, const TriodeTablesInUse& tables, SingleValueControl& gainKnob)
        : v1a (rate, tables), gain { makeGain (rate, gainKnob), makeGain (rate, gainKnob) }, v2a (rate, tables),
          v1b { Ch1V1b<voicing> (rate), Ch1V1b<voicing> (rate) }
    {
    }

    void process (const Block& block) override
    {
        v1a.process (block);
        // Runs between the triodes, so the knob sets how hard v2a is driven. Both channels' gains
        // are bound to the same knob.
        for (int c = 0; c < block.numChannels; ++c)
            gain[c].process (block.numSamples, block.channels[c]);
        v2a.process (block);
        for (int c = 0; c < block.numChannels; ++c)
            v1b[c].process (block.numSamples, block.channels[c]);
    }

    /** Back to the operating points of the tubes. */
    void reset() override
    {
        // The left circuit is enough: the right one takes over its state as soon as the sides
        // differ.
        v1a.join().reset();
        v2a.join().reset();
        // These have no such link between the sides, so both are reset, whatever the channel count
        // of the next block.
        for (int c = 0; c < 2; ++c)
        {
            gain[c].reset();
            v1b[c].reset();
        }
    }

private:
    static Ch1Gain makeGain (float rate, SingleValueControl& knob)
    {
        // The braces build the result in place. Ch1Gain refers to a node of its own circuit, and
        // in a copy that reference would still point into the old object. The knob gives 0 at 10,
        // -30 at 5 and -60 at 0.
        return { rate, knob, makeKnobCurve ({ 10, 5, 0 }, { 0, -30, -60 }) };
    }

    BothSides<Ch1V1a<voicing>> v1a;
    Ch1Gain gain[2];
    BothSides<Ch1V2a<voicing>> v2a;
    Ch1V1b<voicing> v1b[2];
};

using DualRectifierCh1Pushed = DualRectifierCh1Voiced<Ch1Voicing::pushed>;
using DualRectifierCh1Clean = DualRectifierCh1Voiced<Ch1Voicing::clean>;

/** The rectifier amplifier's first channel: one of two voicings of its own tubes, then an equaliser and the master. */
class DualRectifierCh1 final : public RectifierChannel
{
public:
    DualRectifierCh1 (float rate, const TriodeTablesInUse& tables);

    /** 0 Push, 1 Clean. */
    void setMode (int mode) override;

    void process (const Block&) override;
    void reset() override;

private:
    // Both exist from the start, so a change of mode builds no circuits.
    DualRectifierCh1Pushed pushed;
    DualRectifierCh1Clean clean;
    FilterChain postEq;
    FilterChain brightShelf;
    SwitchableAmpProcessor bright;     // in Push only
};

}
