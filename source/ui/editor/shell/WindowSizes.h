#pragma once

#include <juce_graphics/juce_graphics.h>

/** The window has one size on all pages but the riff page, for which these are the least. */
namespace norx::WindowSizes
{

inline constexpr int width = 1280, height = 640, riffHeight = 748, riffWidthWithPanel = 1440;

/** How large the riff page may become: it leaves room for the host's frame, unless the display is too small. */
inline juce::Rectangle<int> getMaximum (juce::Rectangle<int> display, juce::Rectangle<int> minimum)
{
    return { std::max (minimum.getWidth(), display.getWidth() * 87 / 100),
             std::max (minimum.getHeight(), display.getHeight() * 9 / 10) };
}

}
