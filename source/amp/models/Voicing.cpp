/*
 * Chains an equaliser, a distortion and a second equaliser, and binds controls that follow the
 * panel knobs to their settings.
 */
#include "amp/models/Voicing.h"

namespace norx
{

Voicing::Voicing (const VoicingTable& table, std::initializer_list<const SingleValueControl*> panelKnobs,
                  QvAmpCompressorWrap* boost)
    : preEq (table.preEq), gain (table.gain), postEq (table.postEq)
{
    std::vector<SingleValueControl*> knobs;
    for (const auto* panelKnob : panelKnobs)
    {
        // The first knob drives the voicing's own gain control, which takes index 0 in the
        // bindings. The others get a following control each.
        if (knobs.empty())
            follow (*panelKnob, gain);
        knobs.push_back (knobs.empty() ? &gain : &follow (*panelKnob));
    }

    for (const auto& rows : table.bindings)
        bindKnobs (rows, { .knobs = knobs, .preEq = &preEq, .postEq = &postEq, .bands = &gain, .boost = boost });

    addChild (preEq);
    addChild (distortion);
    addChild (postEq);
}

}
