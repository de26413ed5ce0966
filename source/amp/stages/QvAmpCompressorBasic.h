#pragma once

#include "amp/stages/QvAmpGain.h"

namespace norx
{

class QvAmpFilter;

/** The base of the nonlinear models. A model doesn't run its two gains: the stage that runs the model puts them
    around it. */
class QvAmpCompressorBasic : public AmpProcessor
{
public:
    /** The filter behind the model, for knobs to bind to; null when it has none. */
    virtual QvAmpFilter* getLowPass() { return nullptr; }

    void reset() override;

    QvAmpGain inputGain { 0.0f };
    QvAmpGain outputGain { 0.0f };
};

}
