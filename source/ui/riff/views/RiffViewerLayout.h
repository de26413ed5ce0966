#pragma once

#include "base/files/UserSettings.h"

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** Where the viewer's panes lie. One that the settings hide is empty. */
struct RiffViewerLayout
{
    static constexpr int leastWidth = 1280, leastHeight = 506;
    static constexpr int leastMapHeight = 222, leastLaneHeight = 160, guitarHeight = 262;
    static constexpr int border = 4, footHeight = 36;

    using Area = juce::Rectangle<int>;
    Area instrument, ruler, chordLane, map, splitter, controllerLane, rightPane, thumbnail, verticalBar;
    Area firstButton;

    /** The left column's share of a pane's rows. */
    static Area leftOf (Area pane) { return pane.withX (border).withWidth (89); }
};

/** The map has its least height in any case: the controller lane gives way, and the guitar what lies
    above and below its neck. */
RiffViewerLayout layoutRiffViewer (int width, int height, const UserSettings&);

}
