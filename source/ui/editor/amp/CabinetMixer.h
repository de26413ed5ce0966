#pragma once

#include "ui/editor/amp/CabinetBounds.h"
#include "ui/editor/amp/ValueLabel.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/displays/Meters.h"
#include "ui/kit/values/Knobs.h"

namespace norx
{

/** The five strips of the cabinet view below their names: knob, meter, fader and buttons. It puts them on the view. */
class CabinetMixer
{
public:
    enum Channel { mic1, mic2, room, direct, master };

    CabinetMixer (juce::Component& view, ControlContext, ValueLabel&);

    FXMeter& getMeter (int channel) const { return *meters[(size_t) channel]; }

private:
    void addStrip (int channel);
    void linkFadersTo (int channel);

    ValueLabel& valueLabel;
    ControlSet controls;
    std::vector<FXMeter*> meters;
    std::vector<QvKnob*> faders;
    std::vector<QvStateButton*> links;          // the master has none
};

}
