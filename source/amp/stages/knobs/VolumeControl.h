#pragma once

#include "amp/stages/MultiBandDist.h"
#include "amp/stages/QvAmpGainWrap.h"

namespace norx
{

/** The drive knob of an amplifier or pedal. It carries what it drives: a gain, a distortion and a gain after it.
    Subclasses own the gains and the bands' models, and call buildChain() at the end of their construction. */
class VolumeControl : public SingleValueControl
{
public:
    using SingleValueControl::SingleValueControl;

protected:
    void buildChain();

    QvAmpGainWrap* inputGain = nullptr;
    QvAmpGainWrap* outputGain = nullptr;
    MultiBandDist distortion;
};

}
