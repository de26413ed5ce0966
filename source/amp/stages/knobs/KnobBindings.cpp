/*
 * Connects knobs to the stage values they drive, as listed in a table. Each row is resolved to a
 * knob, a curve and a stage; the stage then registers itself with the knob and keeps the curve.
 * Binding to a filter redesigns it at once, so the filters must be set up beforehand.
 */
#include "amp/stages/knobs/KnobBindings.h"

namespace norx
{

namespace
{
void bindFilter (Drives value, QvAmpFilter& filter, SingleValueControl& knob, const KnobCurve& curve)
{
    switch (value)
    {
        case Drives::filterFrequency:
        case Drives::lowPassFrequency: return filter.addFrequencyControl (knob, curve);
        case Drives::filterGain: return filter.addGainControl (knob, curve);
        case Drives::filterQ: return filter.addQControl (knob, curve);
        default: jassertfalse; // a level of a filter: the row is wrong
    }
}

void bindModel (Drives value, QvAmpCompressorWrap& wrap, SingleValueControl& knob, const KnobCurve& curve)
{
    switch (value)
    {
        case Drives::inputLevel: return wrap.addInputGainControl (knob, curve);
        case Drives::outputLevel: return wrap.addOutputGainControl (knob, curve);
        // Everything but the two levels goes to the model's own low-pass, so such a row needs a
        // model that has one.
        default: return bindFilter (value, *wrap.getModel().getLowPass(), knob, curve);
    }
}
}

// Bind a table once: ControlBindings doesn't look for duplicates, so a second pass would double
// what each knob adds to a filter.
void bindKnobs (std::span<const BindingRow> table, const KnobTargets& targets)
{
    using Stage = BindingTarget::Stage;

    for (const auto& [knobIndex, target, value, knobPoints, outputs] : table)
    {
        // Knobs count from 0 here, while bands count from 1. Neither the index nor the stage
        // pointers are checked, so a row may name only what the targets hold.
        auto& knob = *targets.knobs[(std::size_t) knobIndex];
        const auto curve = makeKnobCurve (knobPoints, outputs);

        switch (target.stage)
        {
            case Stage::preEq: bindFilter (value, targets.preEq->filter (target.number), knob, curve); break;
            case Stage::postEq: bindFilter (value, targets.postEq->filter (target.number), knob, curve); break;
            case Stage::band: bindModel (value, targets.bands->band (target.number), knob, curve); break;
            case Stage::boost: bindModel (value, *targets.boost, knob, curve); break;
        }
    }
}

}
