#pragma once

#include "amp/stages/QvAmpCompressorWrap.h"
#include "amp/stages/knobs/VolumeControl.h"

#include <optional>
#include <span>

namespace norx
{

/** A nonlinear model as a table entry; write it with the functions below. Levels in dB, times in ms. */
struct ModelRow
{
    enum class Kind { cm, cmARSmooth, cmhk, cmhkARSmooth, tovrin };

    Kind kind;
    float level;  // threshold, ceiling or drive
    float knee = 0, attack = 0, release = 0, lowPass = 0;
};

/** One band of a distortion: its edges in Hz, its model and the levels into and out of the model in dB. */
struct BandRow
{
    float lowEdge, highEdge;
    ModelRow model;
    float inputLevel = 0, outputLevel = 0;
};

namespace rows
{
constexpr ModelRow cmModel (float threshold, float knee) { return { ModelRow::Kind::cm, threshold, knee }; }
constexpr ModelRow cmModelARSmooth (float threshold, float knee, float attack, float release, float lowPass)
{
    return { ModelRow::Kind::cmARSmooth, threshold, knee, attack, release, lowPass };
}
constexpr ModelRow cmhkModel (float ceiling) { return { ModelRow::Kind::cmhk, ceiling }; }
/** Without the last argument there is no low-pass. */
constexpr ModelRow cmhkModelARSmooth (float ceiling, float attack, float release, float lowPass = 0)
{
    return { ModelRow::Kind::cmhkARSmooth, ceiling, 0, attack, release, lowPass };
}
constexpr ModelRow tovrinModel (float drive) { return { ModelRow::Kind::tovrin, drive }; }

/** A level that no knob position changes. */
constexpr KnobPoints constant (float level) { return { { 10, 5, 0 }, { level, level, level } }; }
}

std::unique_ptr<QvAmpCompressorBasic> makeModel (const ModelRow& row);

/** What a gain knob is made of. */
struct GainKnobTable
{
    float initialValue;
    std::optional<KnobPoints> inputGain, outputGain;  // in dB, driven by the knob itself
    std::span<const BandRow> bands;
};

/** The gain knob of an amplifier or pedal, built from a table. */
class GainKnob final : public VolumeControl
{
public:
    explicit GainKnob (const GainKnobTable& table);

    /** The model of a band and its levels, counted from 1 as the tables do. */
    QvAmpCompressorWrap& band (int number) { return *bands[(std::size_t) (number - 1)]; }

private:
    std::optional<QvAmpGainWrap> inputGainWrap, outputGainWrap;
    std::vector<std::unique_ptr<QvAmpCompressorWrap>> bands;
};

}
