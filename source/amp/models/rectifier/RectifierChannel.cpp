/*
 * Sets up the master knob and the mode fade of a channel, and carries panel settings from one
 * channel object to another.
 */
#include "amp/models/rectifier/RectifierChannel.h"

namespace norx
{

RectifierChannel::RectifierChannel (float rate, const std::array<float, 3>& masterCurve)
    : master (makeKnobCurve ({ 10, 5, 0 }, masterCurve), 5), modeFade (rate)
{
}

void RectifierChannel::copySettings (const RectifierChannel& other)
{
    for (const auto knob : { &RectifierChannel::gain, &RectifierChannel::bass, &RectifierChannel::middle,
                             &RectifierChannel::treble, &RectifierChannel::presence })
        (this->*knob).setValue ((other.*knob).getValue());
    master.setValue (other.master.getValue());
    // The selected mode, not the playing one: a fade under way arrives at its goal.
    setMode (other.modeFade.getSelected());
}

}
