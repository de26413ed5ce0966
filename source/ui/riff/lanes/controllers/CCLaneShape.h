#pragma once

#include "ui/riff/lanes/controllers/LaneGeometry.h"

#include <map>

namespace norx
{

/** A line that is being drawn into a controller lane. If the riff snaps as it begins, it has one value for each grid
    step; otherwise one for each pixel, of which only the turns are kept in the end. */
class CCLaneShape
{
public:
    explicit CCLaneShape (const LaneGeometry&);

    /** The pointer has come here. What was drawn on its way is replaced. */
    void extendTo (juce::Point<int>);

    /** Both by tick. */
    std::vector<ControlValue> getVisiblePoints() const;
    std::vector<ControlValue> getReducedPoints() const;

private:
    const LaneGeometry view;
    const bool stairMode;
    std::map<int, int> heights;         // y by tick
    int lastTick = 0;
};

}
