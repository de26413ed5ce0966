/*
 * Joins the two voicings of channel 1 with the equaliser, bright shelf and master that they share.
 * A mode selects the voicing and adjusts what follows it, and modeFade leads the sound from one to
 * the other.
 */
#include "amp/models/rectifier/DualRectifierCh1.h"

namespace norx::MesaDouble3CH
{

using namespace rows;

// clang-format off
static constexpr FilterRow ch1PostEq[]
{
    peak      (150, 0.5f, 0),        // bass
    peak      (1000, 0.5f, 0),       // mid
    peak      (4200, 0.75f, 0),      // treble
    highShelf (4500, 1, 0)           // presence
};
// clang-format on

static constexpr FilterRow ch1Bright[] { highShelf (2000, 1, 3) };

// The base class comes first, so its gain knob exists when the voicings bind to it.
DualRectifierCh1::DualRectifierCh1 (float rate, const TriodeTablesInUse& tables)
    : RectifierChannel (rate, { -21, -43.5f, -61.5f }), pushed (rate, tables, gain), clean (rate, tables, gain),
      postEq (ch1PostEq, rate), brightShelf (ch1Bright, rate)
{
    bright.addChild (brightShelf);

    // Filters count from 1, and the knobs must stand in the order of the rows in ch1PostEq. Each
    // gives 6 at position 10, 0 in the middle and -6 at 0.
    int filter = 1;
    for (auto* knob : { &bass, &middle, &treble, &presence })
        postEq.filter (filter++).addGainControl (*knob, makeKnobCurve ({ 10, 5, 0 }, { 6, 0, -6 }));
    DualRectifierCh1::setMode (0);
}

// Every mode from 1 up counts as Clean.
void DualRectifierCh1::setMode (int mode)
{
    const auto isClean = mode >= 1;
    modeFade.select (isClean ? 1 : 0);
    master.shiftCurve (isClean ? 0.0f : 1.0f);
    bright.setEnabled (! isClean);
}

void DualRectifierCh1::process (const Block& block)
{
    AmpProcessor* const voicings[] { &pushed, &clean };

    // Only the voicing depends on the mode, so only the voicing is reset on a change. The filters
    // and the master go on with their state.
    modeFade.process (
        block,
        [&] (int mode, const Block& part) {
            voicings[mode]->process (part);
            postEq.process (part);
            bright.process (part);
            master.process (part);
        },
        [&] (int mode) { voicings[mode]->reset(); });      // its tubes may still hold what was played last
}

void DualRectifierCh1::reset()
{
    pushed.reset();
    clean.reset();
    postEq.reset();
    bright.reset();
    master.reset();
    modeFade.reset();
}

}
