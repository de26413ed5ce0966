/*
 * A knob that listens to itself through its own gain stage, whose law can be shifted as a whole.
 */
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

MasterControl::MasterControl (const KnobCurve& curve, float initialValue)
    : SingleValueControl (initialValue), unshiftedCurve (makeRelativeKnobCurve (curve)), gain (*this, curve)
{
    addChild (gain);
}

// Starts from the unshifted curve each time, so a new offset replaces the last one instead of
// adding to it.
void MasterControl::shiftCurve (float offset) { gain.setFirstCurve (makeShiftedKnobCurve (unshiftedCurve, offset)); }

}
