#pragma once

#include "ui/kit/BoundSlider.h"

namespace norx
{

class QvLabel;

/** A slider that is drawn from a picture and can keep a label up to date. */
class QvSliderAndKnob : public BoundSlider, public QvImageControl
{
public:
    QvSliderAndKnob (ControlContext, const ControlSpec&);

    /** The label, or null, that shows every value from now on. Either may be deleted first. */
    void setValueLabel (QvLabel*);

    /** The value with as many decimals as the interval calls for. */
    juce::String getValueText() const;

protected:
    void valueShown() override;

    /** Where the value lies in the range, 0..1. */
    double getProportion() const;

private:
    SafePointer<QvLabel> valueLabel;
};

}
