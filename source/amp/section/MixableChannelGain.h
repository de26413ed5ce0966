#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** The volume of a mixer channel: a linear gain from 0 to 2, smoothed over 0.1 s. */
class MixableChannelGain
{
public:
    MixableChannelGain();

    void setVolume (float gain);
    float getVolumeGain() const { return volume.getTargetValue(); }

protected:
    void setVolumeRate (float rate);
    /** Ends a glide. */
    void settleVolume() { volume.setCurrentAndTargetValue (volume.getTargetValue()); }

    juce::SmoothedValue<float> volume { 1.0f };
};

}
