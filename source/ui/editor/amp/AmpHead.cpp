#include "ui/editor/amp/AmpHead.h"

#include "ui/kit/buttons/IndexButtons.h"
#include "ui/kit/values/Knobs.h"

namespace norx
{

AmpHead::AmpHead (const AmpHeadTable& table, ControlContext context, ValueLabel& valueLabel)
    : Item (table.faceplate), controls (*this, context)
{
    setName (table.name);

    const auto hasLamp = table.powerLamp.picture.index != noPicture.index;
    controls.add<QvStateButton> (table.power, hasLamp ? &controls.add<QvStateIndicator> (table.powerLamp) : nullptr);
    controls.addAll<QvStateButton> (table.switches);

    for (size_t channel = 0; channel < table.channelButtons.size(); ++channel)
        controls.add<QvRadioButton> (table.channelButtons[channel], &channels, (int) channel,
                                     &controls.add<QvStateIndicator> (table.channelLamps[channel]));

    controls.addAll<QvIndexButton> (table.modeSwitches);

    for (auto* knob : controls.addAll<QvKnob> (table.knobs))
    {
        knob->onDragStart = [&valueLabel, knob] { valueLabel.setSlider (knob); };

        // A selector's two positions lie to either side of the top.
        if (knob->getParameter()->kind == ParameterKind::Int)
            knob->setFramesForValues ({ 12, 18 });
    }
}

}
