/*
 * Maps a knob or a linear gain to the target of a smoothed volume.
 */
#include "amp/section/VolCtrl.h"

#include "dsp/Decibels.h"

namespace norx
{

VolCtrl::VolCtrl (float lowestLevel, float highestLevel) : lowest (lowestLevel), highest (highestLevel)
{
    setVolumeRate (44100.0f);
}

void VolCtrl::setVolume (float knob)
{
    constexpr float taper = -33.0f; // dB at 0.1, where the steep start of the travel ends
    const auto x = knob > 0.0f ? std::min (knob, 10.0f) : 0.0f;

    // Three stretches, linear in decibels, that meet at 0.1 and 5. With a lowest level of -60 dB,
    // 0.05 gives -46.5 dB, 0.1 gives -33 dB, 2.55 gives -16.5 dB and 5 gives 0 dB.
    if (x < 0.1f)
        volume.setTargetValue (gainFromDecibels (lowest + (taper - lowest) * 10.0f * x));
    else if (x <= 5.0f)
        volume.setTargetValue (gainFromDecibels (taper * (1.0f - (x - 0.1f) / 4.9f)));
    else
        volume.setTargetValue (gainFromDecibels (highest * (x - 5.0f) / 5.0f));
}

void VolCtrl::setVolumeRate (float rate)
{
    volume.reset (static_cast<int> (rate * 0.1f));
}

void MixableChannelGain::setVolume (float gain)
{
    // Here the limits are linear gains, not decibels; NaN becomes the lowest.
    volume.setTargetValue (gain > lowest ? std::min (gain, highest) : lowest);
}

} // namespace norx
