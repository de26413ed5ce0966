/*
 * Turns the switch into a glide between 1 and -1, which takes 4410 samples at 44.1 kHz.
 */
#include "amp/section/MixableChannelInversion.h"

namespace norx
{

MixableChannelInversion::MixableChannelInversion() { setInversionRate (44100.0f); }

void MixableChannelInversion::setInverted (bool shouldBeInverted)
{
    inverted = shouldBeInverted;
    polarity.setTargetValue (inverted ? -1.0f : 1.0f);
}

void MixableChannelInversion::setInversionRate (float rate) { polarity.reset ((int) (rate * 0.1f)); }

}
