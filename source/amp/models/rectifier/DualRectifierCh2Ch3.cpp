/*
 * Runs channels 2 and 3: a mode's equaliser, the tube circuit, a second equaliser, the mode's
 * level and the master. The tube circuit is shared by a channel's modes, while every mode has its
 * own equalisers and level. Both cores begin with the same tube stages, whose output is a plate
 * voltage with its resting value in it. A reset therefore works along the signal, settling each
 * circuit on the resting voltage of the one before it.
 */
#include "amp/models/rectifier/DualRectifierCh2Ch3.h"

namespace norx::MesaDouble3CH
{

// The last two points of the knob curve are the same, so it runs from 0 at position 10 to -60 at
// 0.
DualRectifierCh2Ch3Common::DualRectifierCh2Ch3Common (float rate, const TriodeTablesInUse& tables,
                                                      SingleValueControl& gainKnob)
    : v1a (rate, tables), gain (gainKnob, makeKnobCurve ({ 10, 0, 0 }, { 0, -60, -60 })), v2a (rate, tables)
{
    gain.setSampleRate (rate);
}

void DualRectifierCh2Ch3Common::process (const Block& block)
{
    v1a.process (block);
    gain.process (block);
    v2a.process (block);

    // These two functions have no memory, so one loop serves both channels without state for
    // either.
    for (int c = 0; c < block.numChannels; ++c)
    {
        auto* samples = block.channels[c];
        for (int i = 0; i < block.numSamples; ++i)
            samples[i] = ch3PlateVoltage (ch3InterStageClip (curves, samples[i]));
    }
}

void DualRectifierCh2Ch3Common::reset()
{
    // With the input at rest v2a gives 0 V, and the last tube then stands at ch3PlateVoltage (0),
    // about 211.87 V. The cores settle their tone stacks on that value.
    gain.reset();
    v1a.join().reset();
    v2a.join().reset();
}

//======================================================================================================================
float Ch3MasterModern::process (float input) noexcept
{
    circuit.step (input);
    return (float) (-Pm.voltage());
}

// Charges the capacitors for a constant input, then takes one step with it to read the output that
// belongs to it.
float Ch3MasterModern::settle (float input) noexcept
{
    circuit.settle (input);
    return process (input);
}

//======================================================================================================================
DualRectifierCh2Core::DualRectifierCh2Core (float rate, const TriodeTablesInUse& tables, SingleValueControl& gainKnob)
    : common (rate, tables, gainKnob), toneStack (rate), masterPot { Ch3MasterModern (rate), Ch3MasterModern (rate) }
{
    // Needed before the first block: it sets restingOutput and charges the capacitors, without
    // which the sound would begin with a thump.
    reset();
}

void DualRectifierCh2Core::process (const Block& block)
{
    common.process (block);
    toneStack.process (block);
    for (int c = 0; c < block.numChannels; ++c)
    {
        auto* samples = block.channels[c];
        // The pot passes direct voltage, so its resting output is subtracted to leave silence at
        // 0.
        for (int i = 0; i < block.numSamples; ++i)
            samples[i] = masterPot[c].process (samples[i]) - restingOutput;
    }
}

void DualRectifierCh2Core::reset()
{
    common.reset();
    // Has to come before the pots, which need the tone stack's resting output as their input.
    // Joining the sides makes one settled circuit count for both.
    const auto restingTone = toneStack.join().settle (ch3PlateVoltage (0.0f));
    // Both pots are alike and get the same voltage, so one restingOutput holds for both.
    for (auto& pot : masterPot)
        restingOutput = pot.settle (restingTone);
}

DualRectifierCh3Core::DualRectifierCh3Core (float rate, const TriodeTablesInUse& tables, SingleValueControl& gainKnob)
    : common (rate, tables, gainKnob), toneStack (rate)
{
    reset();
}

void DualRectifierCh3Core::process (const Block& block)
{
    common.process (block);
    toneStack.process (block);
}

// There is no master pot here, so the resting value that settle returns is not needed.
void DualRectifierCh3Core::reset()
{
    common.reset();
    toneStack.join().settle (ch3PlateVoltage (0.0f));
}

//======================================================================================================================
DualRectifierCh2Ch3::Mode::Mode (const RectifierMode& table, float rate, DualRectifierCh2Ch3& channel)
    : preEq (table.preEq, rate), postEq (table.postEq, rate), output (table.outputLevel)
{
    // Gain is the only knob bound here, and it can move filters of preEq.
    bindKnobs (table.gainBindings, { .knobs = { &channel.gain }, .preEq = &preEq });

    const auto midCurve = makeKnobCurve ({ 10, 5, 0 }, table.midCurve);
    const auto evenCurve = makeKnobCurve ({ 10, 5, 0 }, { 6, 0, -6 });
    // The four tone filters must follow one another in the table, in the order bass, middle,
    // treble, presence. If the first is 2, presence is 5.
    auto filter = table.firstToneFilter;
    // Middle follows the mode's own curve. The others give 6 at position 10, 0 at 5 and -6 at 0.
    for (auto* knob : { &channel.bass, &channel.middle, &channel.treble, &channel.presence })
        postEq.filter (filter++).addGainControl (*knob, knob == &channel.middle ? midCurve : evenCurve);
}

DualRectifierCh2Ch3::DualRectifierCh2Ch3 (const RectifierChannelTable& table, float rate)
    : RectifierChannel (rate, table.masterCurve)
{
    // The modes bind to the knobs of this channel, which the base class has already built.
    for (std::size_t i = 0; i < modes.size(); ++i)
        modes[i] = std::make_unique<Mode> (table.modes[i], rate, *this);
}

void DualRectifierCh2Ch3::process (const Block& block)
{
    modeFade.process (
        block,
        [this] (int mode, const Block& part) {
            auto& equalisers = *modes[mode];
            equalisers.preEq.process (part);
            // The core takes no mode: it keeps its state through a change, and only the new mode's
            // filters are cleared.
            getCore().process (part);
            equalisers.postEq.process (part);
            equalisers.output.process (part);
            master.process (part);
        },
        [this] (int mode) // its filters may still hold what was played last
        {
            modes[mode]->preEq.reset();
            modes[mode]->postEq.reset();
        });
}

void DualRectifierCh2Ch3::reset()
{
    // Clears all modes, not just the selected one, so none brings back old sound later.
    for (auto& mode : modes)
    {
        mode->preEq.reset();
        mode->postEq.reset();
        mode->output.reset();
    }
    getCore().reset();
    master.reset();
    modeFade.reset();
}

}
