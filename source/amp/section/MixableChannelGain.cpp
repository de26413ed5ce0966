/*
 * Sets the volume's target and the length of its glide; a NaN gain fails the comparison and
 * becomes 0.
 */
#include "amp/section/MixableChannelGain.h"

namespace norx
{

MixableChannelGain::MixableChannelGain() { setVolumeRate (44100.0f); }

void MixableChannelGain::setVolume (float gain) { volume.setTargetValue (gain > 0.0f ? std::min (gain, 2.0f) : 0.0f); }

void MixableChannelGain::setVolumeRate (float rate) { volume.reset ((int) (rate * 0.1f)); }

}
