#include "ui/editor/settings/EnvelopeShape.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

static juce::Range<float> getWidths (EnvelopeShape::Kind kind)
{
    return { kind == EnvelopeShape::Kind::start ? 6.0f : 15.0f, 120.0f };
}

float EnvelopeShape::getWidth (const Stage& stage) const
{
    if (stage.kind == Kind::sustain)
        return sustainWidth;

    const auto widths = getWidths (stage.kind);
    const auto proportion = (stage.range.clipValue (stage.value) - stage.range.getStart()) / stage.range.getLength();
    const auto width = widths.getStart() + widths.getLength() * std::pow (proportion, 0.25f);

    // A point that was dragged to a pixel must not fall short of it by a rounding error.
    return scale == Scale::decibels ? std::floor (width + 0.01f) : width;
}

float EnvelopeShape::getSustainLevel() const
{
    const auto& sustain = *std::ranges::find (stages, Kind::sustain, &Stage::kind);
    const auto value = sustain.range.clipValue (sustain.value);

    return fullLevel
         * (scale == Scale::decibels ? juce::Decibels::decibelsToGain (value, sustain.range.getStart())
                                     : value / 100.0f);
}

juce::Point<float> EnvelopeShape::getPoint (int stage) const
{
    float x = 0.0f;

    for (int i = 0; i <= stage; ++i)
        x += getWidth (stages[(size_t) i]);

    switch (stages[(size_t) stage].kind)
    {
        case Kind::attack:
        case Kind::hold: return { x, fullLevel };
        case Kind::decay:
        case Kind::sustain: return { x, getSustainLevel() };
        case Kind::start:
        case Kind::release: break;
    }

    return { x, 0.0f };
}

juce::Range<float> EnvelopeShape::getTravel (int stage) const
{
    return getWidths (stages[(size_t) stage].kind) + (stage > 0 ? getPoint (stage - 1).x : 0.0f);
}

std::optional<int> EnvelopeShape::findStageAt (juce::Point<float> place) const
{
    for (int stage = 0; stage < numStages; ++stage)
        if (const auto offset = place - getPoint (stage); std::abs (offset.x) <= reach && std::abs (offset.y) <= reach)
            return stage;

    return {};
}

float EnvelopeShape::getValueAt (int stage, juce::Point<float> place) const
{
    const auto& range = stages[(size_t) stage].range;

    if (stages[(size_t) stage].kind == Kind::sustain)
    {
        const auto gain = juce::jlimit (0.0f, 1.0f, place.y / fullLevel);
        return scale == Scale::decibels ? juce::Decibels::gainToDecibels (gain, range.getStart()) : 100.0f * gain;
    }

    const auto travel = getTravel (stage);
    const auto proportion = (travel.clipValue (place.x) - travel.getStart()) / travel.getLength();
    return range.getStart() + range.getLength() * std::pow (proportion, 4.0f);
}

juce::Path EnvelopeShape::createPath() const
{
    juce::Path path;
    path.startNewSubPath (0.0f, 0.0f);

    for (int stage = 0; stage < numStages; ++stage)
    {
        // Each stage lasts one time constant, and aims beyond its end so as to arrive there.
        const auto from = path.getCurrentPosition(), way = getPoint (stage) - from;
        const auto numSteps = way.y == 0.0f ? 1 : (int) way.x;

        for (int step = 1; step <= numSteps; ++step)
        {
            const auto time = (float) step / (float) numSteps;
            path.lineTo (from.x + way.x * time, from.y + way.y * std::expm1 (-time) / std::expm1 (-1.0f));
        }
    }

    return path;
}

}
