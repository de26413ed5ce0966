#pragma once

#include "amp/nodes/AmpProcessor.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <array>

namespace norx
{

/** The chorus of the "Jazz 120": adds two delayed copies of the left input, one to each side, whose delays sway slowly
    against each other. */
class QvChorus final : public AmpProcessor
{
public:
    QvChorus();

    /** 0.001 to 0.3 Hz; other values are held at the ends. */
    void setRate (float newRate);
    float getRate() const { return rate; }

    /** 0 to 0.3 of the delay; other values are held at the ends. */
    void setDepth (float newDepth);
    float getDepth() const { return depth.getTargetValue(); }

    void process (const Block&) override;
    /** The sway goes on while there is nothing to play. */
    void skip (int numSamples);
    void reset() override;

private:
    void rateChanged() override;

    std::array<float, 2> tick (float input);

    std::vector<float> line;
    int position = 0;
    std::array<double, 2> phases {};
    float rate = 0.1f;
    juce::SmoothedValue<float> depth { 0.05f };
    juce::SmoothedValue<float> entry; // fades in what is written to the empty line: it comes out without a click
    bool hasSounded = false;
};

}
