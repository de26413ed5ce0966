/*
 * Turns one pan position into two smoothed side gains: at 50 the left aims at 0.5 while the right
 * stays at 1.
 */
#include "amp/section/Panning.h"

namespace norx
{

Panning::Panning() { setSampleRate (44100.0f); }

void Panning::setPan (float newPan)
{
    // NaN fails the comparison and becomes 100.
    pan = newPan < 100.0f ? std::max (newPan, -100.0f) : 100.0f;
    panLeft.setTargetValue (std::min (1.0f, 1.0f - pan / 100.0f));
    panRight.setTargetValue (std::min (1.0f, 1.0f + pan / 100.0f));
}

void Panning::setSampleRate (float rate)
{
    panLeft.reset ((int) (rate * 0.05f));
    panRight.reset ((int) (rate * 0.05f));
}

}
