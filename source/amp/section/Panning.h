#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** A balance control: turning it to one side lowers the other. Smoothed over 0.05 s. */
class Panning
{
public:
    Panning();

    /** -100 (left) to 100 (right). */
    void setPan (float newPan);
    float getPan() const { return pan; }
    void setSampleRate (float rate);

protected:
    juce::SmoothedValue<float> panLeft { 1.0f }, panRight { 1.0f };

private:
    float pan = 0.0f;
};

}
