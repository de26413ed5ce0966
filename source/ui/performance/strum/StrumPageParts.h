#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/QvTextSlider.h"

namespace norx
{

/** What the three areas of the strummer page have in common. */
inline juce::Font getStrumPageFont (float height) { return baseFontSpec.createFont().withHeight (height); }

/** A knob with its number below it; the row's name is the number's. */
struct KnobWithValue
{
    ControlSpec knob;
    Bounds valueBounds;
    const char* unit = "";

    std::array<juce::Component*, 2> addTo (ControlSet& controls) const
    {
        auto row = knob;
        row.picture = noPicture;
        row.bounds = valueBounds;

        auto& dial = controls.add<QvKnob> (knob);
        auto& value = controls.add<QvTextSlider> (row);
        value.setFont (getStrumPageFont (14.0f));
        value.setTextValueSuffix (unit);
        return { &dial, &value };
    }
};

}
