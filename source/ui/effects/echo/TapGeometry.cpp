/*
 * Converts between a tap's time and pan and its pixel in the panel, with time as the ring and pan
 * as the angle from straight up.
 */
#include "ui/effects/echo/TapGeometry.h"

namespace norx::TapGeometry
{

namespace
{

constexpr double radii[] = { 24, 49, 74, 100, 125, 150, 175, 200 };
constexpr int numRings = (int) std::size (radii);
constexpr double ringSpacing = 25.0, radiansPerPan = juce::MathConstants<double>::halfPi / 100.0;

}

juce::Point<int> positionFor (Place place)
{
    const auto radius = radii[std::clamp (place.time, 1, numRings) - 1];
    const auto angle = std::clamp (place.pan, -100.0f, 100.0f) * radiansPerPan;
    // Time 4 and pan 100 give radius 100 at a right angle: (310, 209).
    return centre + juce::Point (radius * std::sin (angle), -radius * std::cos (angle)).roundToInt();
}

std::optional<Place> map (juce::Point<int> position)
{
    const auto right = position.x - centre.x, up = centre.y - position.y;

    if (up < 0)
        return {};

    // 60 to the right and 80 up is 100 away: ring 4, at a pan of about 41.
    return Place { std::clamp ((int) std::lround (std::hypot (right, up) / ringSpacing), 1, numRings),
                   (float) (std::atan2 (right, up) / radiansPerPan) };
}

}
