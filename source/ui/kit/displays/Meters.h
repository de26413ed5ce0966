#pragma once

#include "ui/kit/ControlSpec.h"

namespace norx
{

/** Two upright bars, each as much of the picture as its level lights. The page feeds it from its timer. */
class FXMeter : public juce::Component, public juce::SettableTooltipClient
{
public:
    explicit FXMeter (const ControlSpec&, juce::Range<float> decibels = { -60.0f, 0.0f });

    /** Repaints if that shows. Both start at the minimum. */
    void setValues (float first, float second);

    bool litImage = true;               // false: the picture covers what is not lit

    void paint (juce::Graphics&) override;

protected:
    /** In pixels. */
    virtual int getLitLength (float value) const;
    float getProportion (float value) const;

    const juce::Image image;
    std::array<float, 2> values;

private:
    const juce::Range<float> range;
};

/** The same, lying. */
class FXMeterH : public FXMeter
{
public:
    using FXMeter::FXMeter;

    void paint (juce::Graphics&) override;

protected:
    int getLitLength (float value) const override;
};

/** Brings what lies behind it, so that the page isn't repainted with every level. */
class FXMeterHOpaque : public FXMeterH
{
public:
    FXMeterHOpaque (const ControlSpec&, const juce::Image& background);

    void paint (juce::Graphics&) override;

private:
    const juce::Image backgroundImage;
};

}
