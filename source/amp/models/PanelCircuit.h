#pragma once

#include "amp/stages/knobs/SingleValueControl.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <memory>

namespace norx
{

/** A chain of stages with knobs of its own that follow those of the panel. A sudden turn takes 0.2 s, so it sounds like
    a quick one instead of a click. A circuit that hasn't sounded yet, or not since its reset, follows at once. */
class PanelCircuit : public AmpProcessor
{
public:
    void process (const Block&) override;
    void reset() override;

protected:
    /** While building: makes a knob of the circuit follow one of the panel, which belongs to the same owner. */
    void follow (const SingleValueControl& panelKnob, SingleValueControl& knob);
    /** Returns a new knob of the circuit, for its stages to listen to. */
    SingleValueControl& follow (const SingleValueControl& panelKnob);

private:
    void rateChanged() override;

    struct Follower
    {
        const SingleValueControl& panelKnob;
        SingleValueControl& knob;
        juce::SmoothedValue<float> value;
    };

    /** Returns whether a knob is still on its way. */
    bool turnKnobs (int numSamples);

    std::vector<std::unique_ptr<SingleValueControl>> ownKnobs;
    std::vector<Follower> followers;
    bool hasSounded = false;
};

}
