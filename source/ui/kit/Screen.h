#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** False on a machine without a screen: no window, menu or OpenGL context may be made there. */
inline bool hasDisplay() { return juce::Desktop::getInstance().getDisplays().getPrimaryDisplay() != nullptr; }

/** Whether an OpenGL context can be had. */
bool canUseOpenGL();

/** So it is with what a window leaves unpainted on X11 without a compositing manager. */
bool showsTransparencyAsBlack();

/** What windows may cover of the main display; without one, of a common screen. */
inline juce::Rectangle<int> getMainDisplayArea()
{
    const auto* display = juce::Desktop::getInstance().getDisplays().getPrimaryDisplay();
    return display != nullptr ? display->userArea : juce::Rectangle<int> (1920, 1080);
}

/** As wide as the widest display and as high as the highest. */
inline juce::Rectangle<int> getLargestDisplaySize()
{
    auto largest = getMainDisplayArea().withZeroOrigin();

    for (const auto& display : juce::Desktop::getInstance().getDisplays().displays)
        largest = largest.getUnion (display.userArea.withZeroOrigin());

    return largest;
}

/** Of the display on which the component lies. As long as it isn't in a window it may come to any, also the largest. */
juce::Rectangle<int> getDisplaySize (const juce::Component&);

inline void centreOnMainDisplay (juce::Component& window)
{
    window.setCentrePosition (getMainDisplayArea().getCentre());
}

/** Makes it a window of its own, in front and at the place that it has. */
void showOnDesktop (juce::Component& window);

}
