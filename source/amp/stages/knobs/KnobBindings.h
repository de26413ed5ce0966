#pragma once

#include "amp/stages/FilterChain.h"
#include "amp/stages/knobs/GainKnob.h"

namespace norx
{

/** What a knob drives. Levels and gains in dB, frequencies in Hz. */
// clang-format off
enum class Drives
{
    filterFrequency, filterGain, filterQ,                      // of a filter in an equaliser
    inputLevel, outputLevel, lowPassFrequency                  // of a band or of the bass boost
};
// clang-format on

/** The stage that a binding row names. */
struct BindingTarget
{
    enum class Stage { preEq, postEq, band, boost };

    Stage stage;
    int number = 1;
};

/** A row of a binding table: { bass, preEq (1), Drives::filterGain, { 10, 5, 0 }, { -5, -15, -25 } }
    The knob is its place in KnobTargets::knobs; the points are { top, middle, bottom }. */
struct BindingRow
{
    int knob;
    BindingTarget target;
    Drives value;
    std::array<float, 3> knobPoints, outputs;
};

namespace rows
{
constexpr BindingTarget preEq (int filter) { return { BindingTarget::Stage::preEq, filter }; }
constexpr BindingTarget postEq (int filter) { return { BindingTarget::Stage::postEq, filter }; }
constexpr BindingTarget band (int number) { return { BindingTarget::Stage::band, number }; }
constexpr BindingTarget boost { BindingTarget::Stage::boost };
}

/** Where the rows of a table find their knobs and stages; a stage that no row names may stay null. */
struct KnobTargets
{
    std::vector<SingleValueControl*> knobs;
    FilterChain* preEq = nullptr;
    FilterChain* postEq = nullptr;
    GainKnob* bands = nullptr;
    QvAmpCompressorWrap* boost = nullptr;
};

void bindKnobs (std::span<const BindingRow> table, const KnobTargets& targets);

}
