#pragma once

#include "ui/effects/common/EffectParameters.h"
#include "ui/effects/echo/TapGeometry.h"
#include "ui/kit/displays/Indicators.h"

namespace norx
{

/** The echo's taps as points on a half circle. Hovering over one selects it, dragging changes its time and pan, a
    double click beside them adds one. */
class PointsPanel : public juce::Component
{
public:
    static constexpr Bounds area { 416, 33, 420, 219 };

    explicit PointsPanel (EffectParameters&);

    /** Takes the points from the parameters. When the selected tap has gone, the last one is selected. */
    void refresh();

    /** -1 while no tap is placed. */
    int getSelectedTap() const noexcept { return selected; }

    /** Its side and its number: "L1", "R4". */
    juce::String getTapName (int tap) const;

    /** The mouse has chosen another tap. */
    std::function<void()> onSelection;

    void mouseMove (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    TapGeometry::Place getPlace (int tap) const;
    void setPlace (int tap, TapGeometry::Place);
    int findTapAt (juce::Point<int>) const;
    void select (int tap);

    EffectParameters& values;
    juce::OwnedArray<FXRoundPoint> points;
    int selected = -1;
    bool isDragging = false;                // the selected tap
};

}
