#pragma once

#include "base/parameters/ParameterTable.h"

#include <juce_graphics/juce_graphics.h>

#include <optional>

namespace norx
{

/** The parameters of the first tap; those of the others follow each of them. */
namespace TapParameter
{
inline constexpr int activated = "FX-Delay-Activated1"_param, enabled = "FX-Delay-Enabled1"_param,
                     time = "FX-Delay-Time1"_param, feedback = "FX-Delay-Feedback1"_param, pan = "FX-Delay-Pan1"_param,
                     volume = "FX-Delay-VolumeGain1"_param, highCutOn = "FX-Delay-Highcut-Enabled1"_param,
                     lowCutOn = "FX-Delay-Lowcut-Enabled1"_param, highCut = "FX-Delay-Highcut-Freq1"_param,
                     lowCut = "FX-Delay-Lowcut-Freq1"_param;
}

/** The half circle of the echo's taps: a ring for each time, and the pan as the angle from left to right. Positions
    are those of a point's centre in the panel. */
namespace TapGeometry
{
inline constexpr juce::Point<int> centre { 210, 209 };

struct Place
{
    int time;       // 1 to 8 steps of the grid
    float pan;      // -100 to 100
};

juce::Point<int> positionFor (Place);

/** On the nearest ring; none below the base line. */
std::optional<Place> map (juce::Point<int> position);
}

}
