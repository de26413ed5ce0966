/*
 * Turns a table into a working gain knob: optional gains before and after a multiband distortion,
 * with one model per band. The knob drives its own gains by registering them as listeners to
 * itself. makeModel() picks the model class by the row's kind.
 */
#include "amp/stages/knobs/GainKnob.h"

#include "amp/stages/CMHKModelARSmooth.h"
#include "amp/stages/CMModelARSmooth.h"
#include "amp/stages/TovrinModel.h"

namespace norx
{

// Only the fields that a kind uses are read; the caller owns the result.
std::unique_ptr<QvAmpCompressorBasic> makeModel (const ModelRow& row)
{
    switch (row.kind)
    {
        case ModelRow::Kind::cm: return std::make_unique<CMModel> (row.level, row.knee);
        case ModelRow::Kind::cmARSmooth:
            return std::make_unique<CMModelARSmooth> (row.level, row.knee, row.attack, row.release, row.lowPass);
        case ModelRow::Kind::cmhk: return std::make_unique<CMHKModel> (row.level);
        case ModelRow::Kind::cmhkARSmooth:
            return std::make_unique<CMHKModelARSmooth> (row.level, row.attack, row.release, row.lowPass);
        case ModelRow::Kind::tovrin: return std::make_unique<TovrinModel> (row.level);
    }
    // Reached only by a kind outside the enumeration, and gives a null pointer.
    return {};
}

GainKnob::GainKnob (const GainKnobTable& table) : VolumeControl (table.initialValue)
{
    // emplace() returns a reference into the optional, so the base class's pointer stays valid as
    // long as the optional isn't refilled. Without a table entry it stays null.
    if (table.inputGain)
        inputGain = &inputGainWrap.emplace (*this, makeKnobCurve (*table.inputGain));

    for (const auto& row : table.bands)
    {
        // Each wrap has its own heap allocation, so references to it survive the growth of the
        // vector.
        auto& wrap = *bands.emplace_back (
            std::make_unique<QvAmpCompressorWrap> (makeModel (row.model), row.inputLevel, row.outputLevel));
        distortion.addBand (wrap.getModel(), row.lowEdge, row.highEdge);
    }

    if (table.outputGain)
        outputGain = &outputGainWrap.emplace (*this, makeKnobCurve (*table.outputGain));

    // Must come last: it adds only the gains whose pointers are set by now.
    buildChain();
}

}
