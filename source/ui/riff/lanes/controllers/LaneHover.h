#pragma once

#include "ui/riff/lanes/controllers/LaneGeometry.h"

namespace norx
{

/** What lies under the pointer in the current lane. */
struct LaneHover
{
    ControlPointPtr point;
    ControlPointPtr segment;                        // the point at which the stretch with the shown handle begins
    bool overHandle = false;
    std::shared_ptr<QvRiffElementBase> element;     // in the velocity lane

    bool canBeGrabbed() const { return point != nullptr || overHandle || element != nullptr; }
    bool operator== (const LaneHover&) const = default;
};

LaneHover findLaneHover (const LaneGeometry&, juce::Point<float> pointer);

/** Whether the way from this point to the next has a handle, and room on the screen to show it. */
bool offersHandle (const LaneGeometry&, const ControlPoint&);

/** So many pixels to either side of a velocity's head still hit it. */
inline constexpr float velocityHeadReach = 5.0f;

}
