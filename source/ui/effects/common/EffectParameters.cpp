/*
 * Registers a set of parameters with the list for as long as the object lives, and gathers their
 * changes into one asynchronous callback. Writes go out inside a gesture, either one kept by hold
 * or one made for that write.
 */
#include "ui/effects/common/EffectParameters.h"

namespace norx
{

EffectParameters::EffectParameters (QvParameterList& parameters, std::set<int> indices,
                                    std::function<void()> whenChanged)
    : list (parameters), onChange (std::move (whenChanged))
{
    list.registerMultiControl (*this, std::move (indices));
}

EffectParameters::~EffectParameters() { list.unregisterMultiControl (*this); }

void EffectParameters::set (int index, float value)
{
    std::optional<ParameterGesture> ownGesture;

    // Without a held gesture, one is opened here and ends on return, after the value is set.
    if (! gestures.contains (index))
        ownGesture.emplace (list[index]);

    list.setParameterFromControl (index, value, this);
    triggerAsyncUpdate();
}

void EffectParameters::hold (std::initializer_list<int> indices)
{
    for (const auto index : indices)
        gestures.try_emplace (index, list[index]);
}

int EffectParameters::findLastOn (int first, int count) const
{
    // Runs out at -1 when none is on. With on, off, on, off it stops at 2.
    while (--count >= 0)
        if (isOn (first + count))
            break;

    return count;
}

int EffectParameters::findFirstOff (int first, int count) const
{
    for (int offset = 0; offset < count; ++offset)
        if (! isOn (first + offset))
            return offset;

    return -1;
}

}
