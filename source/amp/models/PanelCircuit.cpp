/*
 * Moves the circuit's knobs towards the panel's while it plays. process() moves them before it
 * plays a piece, so the stages have the new values from its first sample; while a knob still
 * turns, the block is cut into pieces of at most 32 samples.
 */
#include "amp/models/PanelCircuit.h"

#include <algorithm>

namespace norx
{

static constexpr double turnSeconds = 0.2;
static constexpr int turningBlockSize = 32;     // a turn is made of steps too small to be heard

void PanelCircuit::follow (const SingleValueControl& panelKnob, SingleValueControl& knob)
{
    followers.push_back ({ panelKnob, knob, {} });
    followers.back().value.reset (sampleRate, turnSeconds);
}

SingleValueControl& PanelCircuit::follow (const SingleValueControl& panelKnob)
{
    // Held by pointer, so that the references handed out survive when the vector grows.
    auto& knob = *ownKnobs.emplace_back (std::make_unique<SingleValueControl> (panelKnob.getValue()));
    follow (panelKnob, knob);
    return knob;
}

bool PanelCircuit::turnKnobs (int numSamples)
{
    auto isTurning = false;
    for (auto& [panelKnob, knob, value] : followers)
    {
        if (hasSounded)
            value.setTargetValue (panelKnob.getValue());
        else
            value.setCurrentAndTargetValue (panelKnob.getValue());

        const auto next = value.skip (numSamples);
        if (next != knob.getValue())
            knob.setValue (next);
        isTurning = isTurning || value.isSmoothing();
    }
    return isTurning;
}

void PanelCircuit::process (const Block& block)
{
    for (int start = 0, count; start < block.numSamples; start += count)
    {
        const auto remaining = block.numSamples - start;
        const auto step = std::min (turningBlockSize, remaining);
        // At 48000 Hz a turn is 9600 samples, or 300 steps. Once the knobs have arrived, the rest
        // of the block is played in one go.
        count = turnKnobs (step) ? step : remaining;
        hasSounded = true;

        AmpProcessor::process (block.part (start, count));
    }
}

void PanelCircuit::rateChanged()
{
    // A new rate ends a turn in progress: the smoothing jumps to its target.
    for (auto& follower : followers)
        follower.value.reset (sampleRate, turnSeconds);
}

void PanelCircuit::reset()
{
    AmpProcessor::reset();
    hasSounded = false;
}

}
