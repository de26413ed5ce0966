/*
 * Stores a knob's value, tells its listeners about changes and sums what several knobs add to one
 * value. Listeners and knobs are held as plain pointers, so they must outlive their use here.
 */
#include "amp/stages/knobs/SingleValueControl.h"

#include <algorithm>
#include <cmath>

namespace norx
{

void SingleValueControl::setValue (float newValue)
{
    if (! std::isfinite (newValue))
        return;

    // Stored before the calls, because listeners read it back through getValue().
    value = newValue;
    for (auto* listener : listeners)
        listener->knobMoved();
}

void SingleValueControl::addListener (KnobListener& listener)
{
    // A stage may bind the same knob to several of its values; it is still called only once per
    // move.
    if (std::find (listeners.begin(), listeners.end(), &listener) == listeners.end())
        listeners.push_back (&listener);
}

float ControlBindings::sum() const
{
    float total = 0.0f;
    for (const auto& [knob, curve] : bindings)
        total += curve.evaluate (knob->getValue());
    return total;
}

float ControlBindings::sumDb() const
{
    float total = 0.0f;
    // Outputs { 1600, 400, 100 } add 1200 at the top, 0 in the middle and -300 at the bottom.
    for (const auto& [knob, curve] : bindings)
        total += curve.evaluateDb (knob->getValue()) - curve.outputMiddle;
    return total;
}

}
