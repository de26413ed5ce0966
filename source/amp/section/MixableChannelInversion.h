#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** The polarity switch of a mixer channel. The polarity moves through silence over 0.1 s. */
class MixableChannelInversion
{
public:
    MixableChannelInversion();

    void setInverted (bool shouldBeInverted);
    bool isInverted() const { return inverted; }

protected:
    void setInversionRate (float rate);

    juce::SmoothedValue<float> polarity { 1.0f };

private:
    bool inverted = false;
};

}
