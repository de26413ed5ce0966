#pragma once

#include "amp/nodes/AmpProcessor.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** A gain in dB that moves linearly over 0.1 s. A gain that hasn't sounded yet, or not since its reset, takes a new
    value at once: there is nothing to glide from. */
class QvAmpGain final : public AmpProcessor
{
public:
    explicit QvAmpGain (float decibels);

    /** Silence from -100 dB downwards. */
    void setGainDb (float decibels);
    float getGainDb() const { return gainDb; }

    void process (const Block&) override;
    /** Adds the input, times the gain, to the output. */
    void addTo (const Block& input, const Block& output);

    void reset() override;

private:
    void rateChanged() override;

    juce::SmoothedValue<float> gain;
    float gainDb;
    bool hasSounded = false;
};

}
