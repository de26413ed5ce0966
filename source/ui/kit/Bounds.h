#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** Where a control lies on its page. Pages place their controls by it; the pictures behind them are drawn to fit. */
struct Bounds
{
    int x, y, w, h;

    constexpr Bounds moved (int dx, int dy) const noexcept { return { x + dx, y + dy, w, h }; }
    constexpr int centreX() const noexcept { return x + w / 2; }
    constexpr int centreY() const noexcept { return y + h / 2; }
    constexpr int right() const noexcept { return x + w; }
    constexpr int bottom() const noexcept { return y + h; }

    operator juce::Rectangle<int>() const noexcept { return { x, y, w, h }; }
};

}
