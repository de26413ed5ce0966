/*
 * Turns the echoes' levels into two half rings whose thickness follows the recent past. The
 * constructor lays a fixed inner arc for each side. Each new level shifts that side's radii by
 * one, and the outer curve is scaled anew from the arc.
 */
#include "ui/effects/echo/DelayGLCore.h"

#include "ui/kit/looks/Palette.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

DelayGLCore::DelayGLCore (TraceDisplay& displayToUse) : display (displayToUse)
{
    for (const auto centre : centres)
    {
        auto& ring = rings.emplace_back();
        ring.areaColour = Palette::accent.withAlpha (0.18f);

        for (size_t i = 0; i < numPoints; ++i)
        {
            // Runs from 0 to pi: point 0 lies left of the centre, point 50 below it, as y grows
            // downwards, and point 100 to the right.
            const auto angle = juce::MathConstants<float>::pi * (float) i / (numPoints - 1);
            ring.base.push_back (centre + juce::Point (-std::cos (angle), std::sin (angle)) * innerRadius);
        }

        ring.curve = ring.base;
    }

    // The radii have no initial values, so they must be filled before the first push.
    reset();
}

void DelayGLCore::pushLevels (QvWaveSend::Point left, QvWaveSend::Point right)
{
    pushLevel (0, left.levelDb, left.gainDb);
    pushLevel (1, right.levelDb, right.gainDb);
    display.show (rings);
}

void DelayGLCore::pushLevel (size_t side, float peakDb, float sendDb)
{
    // Nearly all of the send's level is taken out again, so that quiet echoes are seen as well as loud ones.
    const auto amplitude = juce::Decibels::decibelsToGain (peakDb - 0.95f * sendDb + 10.0f, -80.0f);

    auto& history = radii[side];
    std::shift_left (history.begin(), history.end(), 1);
    // A peak of -30 dB with a send of -20 dB gives -1 dB, an amplitude of 0.89 and a radius of
    // about 159.
    history.back() = juce::jmap (std::min (amplitude, 1.2f), innerRadius, outerRadius);

    auto& ring = rings[side];

    for (size_t i = 0; i < numPoints; ++i)
        ring.curve[i] = centres[side] + (ring.base[i] - centres[side]) * (history[i] / innerRadius);
}

void DelayGLCore::reset()
{
    for (auto& history : radii)
        history.fill (innerRadius);

    display.clear();
}

}
