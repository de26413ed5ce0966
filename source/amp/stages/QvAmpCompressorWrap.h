#pragma once

#include "amp/stages/QvAmpCompressorBasic.h"
#include "amp/stages/knobs/SingleValueControl.h"

#include <memory>

namespace norx
{

/** Owns a nonlinear model and binds knobs to its levels. It is never processed itself: whoever runs the model
    gets it from here. */
class QvAmpCompressorWrap final : public KnobListener
{
public:
    /** The levels are what the model's gains give while every knob is at its middle. */
    explicit QvAmpCompressorWrap (std::unique_ptr<QvAmpCompressorBasic> ownedModel, float inputLevelDb = 0.0f,
                                  float outputLevelDb = 0.0f);

    void addInputGainControl (SingleValueControl& knob, const KnobCurve& curve);
    void addOutputGainControl (SingleValueControl& knob, const KnobCurve& curve);

    void updateInputGain();
    void updateOutputGain();
    void knobMoved() override;

    QvAmpCompressorBasic& getModel() const { return *model; }

private:
    const std::unique_ptr<QvAmpCompressorBasic> model;
    const float inputLevel, outputLevel;
    ControlBindings inputGainControls, outputGainControls;
};

}
