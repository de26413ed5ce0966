#include "ui/kit/values/PanKnob.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/looks/Palette.h"

namespace norx
{

void PanKnob::paint (juce::Graphics& g)
{
    constexpr float fullTurn = juce::MathConstants<float>::twoPi, travel = 0.75f * fullTurn;
    constexpr float bodyShare = 0.6f, roundEnd = 0.06f;         // of the picture's width; radians

    const auto strip = FrameStrip::forHeight (image, getHeight());
    const auto last = strip.size() - 1, frame = strip.getFrameAt (getProportion());
    const auto pointer = travel * ((float) frame / (float) std::max (1, last) - 0.5f);
    const auto litFrom = std::min (pointer, 0.0f) - roundEnd, litTo = std::max (pointer, 0.0f) + roundEnd;

    const auto area = getLocalBounds().toFloat();
    const auto size = area.getWidth();

    // The picture's first frame has the whole ring dark, its last one the whole ring lit.
    const auto drawRing = [&] (int source, float from, float to) {
        juce::Path sector;
        sector.addPieSegment (area.withSizeKeepingCentre (2.0f * size, 2.0f * size), from, to, bodyShare / 2.0f);

        const juce::Graphics::ScopedSaveState saved (g);
        g.reduceClipRegion (sector);
        strip.draw (g, source, getLocalBounds());
    };

    g.setOpacity (! isEnabled() || isMouseOver() ? Palette::hoverOpacity : 1.0f);
    drawRing (last, litFrom, litTo);
    drawRing (0, litTo, litFrom + fullTurn);

    juce::Path body;
    body.addEllipse (area.withSizeKeepingCentre (bodyShare * size + 1.0f, bodyShare * size + 1.0f));
    g.reduceClipRegion (body);
    strip.draw (g, frame, getLocalBounds());
}

}
