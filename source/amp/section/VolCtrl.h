#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** A volume knob from 0 to 10 with a smoothed gain: unity at 5, its lowest and highest level at the ends. */
class VolCtrl
{
public:
    VolCtrl (float lowestLevel, float highestLevel);
    virtual ~VolCtrl() = default;

    virtual void setVolume (float knob);
    float getVolumeGain() const { return volume.getTargetValue(); }

protected:
    void setVolumeRate (float rate);
    /** Ends a glide. */
    void settleVolume() { volume.setCurrentAndTargetValue (volume.getTargetValue()); }

    const float lowest, highest;
    juce::SmoothedValue<float> volume { 1.0f };
};

/** The volume of a mixer channel: a linear gain from 0 to 2. */
class MixableChannelGain : public VolCtrl
{
public:
    MixableChannelGain() : VolCtrl (0.0f, 2.0f) {}
    void setVolume (float gain) override;
};

} // namespace norx
