#pragma once

#include <juce_graphics/juce_graphics.h>

#include <optional>

namespace norx
{

/** Where the five points of an envelope lie in its plot, and what a point's place means. Places are in pixels: x from
    the plot's left edge, y upwards from its axis. A time is as wide as its fourth root, so short ones stay in reach. */
struct EnvelopeShape
{
    static constexpr int numStages = 5;
    static constexpr float fullLevel = 90.0f, sustainWidth = 15.0f, reach = 8.0f;

    enum class Kind { start, attack, hold, decay, sustain, release };
    enum class Scale { percent, decibels };         // of the sustain; with decibels, widths are whole pixels

    struct Stage
    {
        Kind kind = Kind::start;
        juce::Range<float> range;
        float value = 0.0f;
    };

    std::array<Stage, numStages> stages;
    Scale scale = Scale::percent;

    /** Where the stage ends. */
    juce::Point<float> getPoint (int stage) const;

    /** How far to the left and right the point of a time can go. */
    juce::Range<float> getTravel (int stage) const;

    /** The first stage whose point is within reach. */
    std::optional<int> findStageAt (juce::Point<float>) const;

    /** The value that brings the stage's point as near to this place as it can go. */
    float getValueAt (int stage, juce::Point<float>) const;

    /** From the origin through all points, on the curves that the sound's envelope takes. */
    juce::Path createPath() const;

private:
    float getWidth (const Stage&) const;
    float getSustainLevel() const;
};

}
