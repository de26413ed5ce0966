#pragma once

#include "core/FxDisplays.h"
#include "ui/effects/common/EffectParameters.h"
#include "ui/effects/equaliser/EqGeometry.h"

namespace norx
{

/** The equaliser's curve area: the curve and the point of each band, their sum and the range of a soloed band.
    Hovering over a point selects its band, dragging changes it, a double click beside them adds one. */
class EQControlPanel : public juce::Component
{
public:
    static constexpr int numBands = std::tuple_size_v<EqBands>;

    EQControlPanel (EffectParameters&, FxDisplays);

    /** Follows parameters, solo and sample rate. Only the curves of bands that have changed are worked out again. */
    void refresh();

    /** -1 while no band is placed. */
    int getSelectedBand() const noexcept { return selected; }
    const EqBand& getBand (int index) const { return bands[(size_t) index].settings; }
    const juce::Path& getTotalCurve() const noexcept { return totalCurve; }

    /** The mouse has chosen another band. */
    std::function<void()> onSelection;

    void paint (juce::Graphics&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    struct Band
    {
        EqBand settings;
        std::vector<float> responseDb;
        juce::Path curve;
        ImageStrip icon;
    };

    void computeBandCurve (Band&) const;
    void rebuildTotalCurve();
    void select (int index);
    int findBandAt (juce::Point<int>) const;
    int addBand (float hz, float gainDb);

    EffectParameters& values;
    const FxDisplays displays;

    std::array<Band, numBands> bands;
    juce::Path totalCurve, totalArea;
    float sampleRate = 0.0f;
    int selected = -1, solo = -1;
    std::optional<EqGeometry::Drag> drag; // of the selected band
    juce::Point<int> lastDragOffset;
};

}
