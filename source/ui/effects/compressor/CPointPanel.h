#pragma once

#include "ui/effects/common/EffectParameters.h"
#include "ui/kit/displays/Indicators.h"

namespace norx
{

/** The compressor's curve, output over input, with a point for the threshold and one for the ratio. Their dashed lines
    run on to the right, over the level history. */
class CPointPanel : public juce::Component
{
public:
    static constexpr Bounds area { 122, 36, 894, 228 };

    explicit CPointPanel (EffectParameters&);

    /** Takes curve and points from the parameters. */
    void refresh();

    const juce::Path& getCurve() const noexcept { return curve; }
    static juce::Point<float> levelsToPoint (float inputDb, float outputDb);

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    void rebuildPath (float thresholdDb, float ratio);
    void dragThresholdTo (int row);
    void dragRatioTo (int row);

    EffectParameters& values;
    FXRoundPoint thresholdPoint, ratioPoint;        // the one that is grabbed is the selected one
    juce::Path curve;
};

}
