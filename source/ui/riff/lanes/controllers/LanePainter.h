#pragma once

#include "ui/riff/lanes/controllers/LaneHover.h"
#include "ui/riff/lanes/controllers/PointGestures.h"

namespace norx
{

/** Paints one slot of the controller strip, as far as the clip region reaches. */
class LanePainter
{
public:
    /** No marker or label reaches further from its tick, in pixels. */
    static constexpr int reach = 40;

    /** How much detail is drawn depends on all that is in view, so that any strip can be repainted by itself. */
    LanePainter (juce::Graphics&, const LaneGeometry&, int slot, juce::Range<int> xInView);

    /** Hover and preview count only for the current slot. */
    void paint (const LaneHover&, const LanePreview&) const;

private:
    using Points = std::vector<const ControlPoint*>;
    using Elements = NoteOnVelocityController::Elements;

    Points collectPoints (const LanePreview&) const;
    void drawPoints (const LaneHover&, const LanePreview&) const;
    void drawCurve (const Points&, bool crowded) const;
    void drawMarkers (const Points&, const LanePreview&, bool crowded) const;
    void drawLabels (const LaneHover&, const LanePreview&, bool crowded) const;
    void drawPointLabel (ControlValue) const;

    void drawVelocityLane (const QvRiffElementBase* hovered) const;
    void drawCrowdedVelocities (const Elements&) const;
    void drawVelocityElement (const QvRiffElementBase&) const;
    void drawVelocityLabel (const QvRiffElementBase&) const;

    void drawDot (juce::Point<float> centre, float diameter, juce::Colour fill, juce::Colour ring) const;

    juce::Graphics& g;
    const LaneGeometry view;
    const bool current;
    const float alpha;
    const juce::Colour colour;
    const juce::Range<int> inView;
    const TickRange ticksInView, ticksToPaint;
};

}
