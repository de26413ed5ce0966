#pragma once

#include "ui/effects/reverb/ImpulseSpectrumAnalyser.h"
#include "ui/kit/Bounds.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The reverb's response as a waterfall of twelve layers: its spectrum at nine moments, after up to three flat lines
    that stand for the pre-delay. Empty until a response was analysed. */
class IRSpectrumUI : public juce::Component
{
public:
    static constexpr Bounds area { 385, 50, 479, 180 };
    static constexpr int numLayers = 12;

    IRSpectrumUI();

    /** Without its pre-delay. */
    void analyseImpulse (const ImpulseResponse&);
    void setPreDelay (int milliseconds);

    const std::vector<juce::Path>& getLayers() const noexcept { return layers; }

    void paint (juce::Graphics&) override;

private:
    void rebuildLayers();
    juce::Path makeLayer (int layer) const;

    std::vector<CurveLookupTable> slices;
    double highestHz = 0.0;
    int preDelayLayers = 0;
    std::vector<juce::Path> layers;
};

}
