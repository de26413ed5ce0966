/*
 * Runs an equaliser, one of two treble shelves, the volume and the master. bass, middle and treble
 * reach the filters through followers, so that a sudden turn glides; volume and master are stages
 * themselves.
 */
#include "amp/models/QvGuitarAmp65Delux.h"

#include "amp/stages/knobs/KnobBindings.h"

namespace norx
{

namespace GAMP_65DELUX
{
using namespace rows;
enum Knob { bass, middle, treble };

// clang-format off
static constexpr FilterRow equaliser[]
{
    lowShelf  (45, 0.7, -8),
    peak      (400, 0.7, -10),
    lowShelf  (120, 0.7, 0)         // bass
};

static constexpr FilterRow trebleShelves[]
{
    highShelf (1800, 0.7, 7),       // normal
    highShelf (2300, 0.7, 14)       // bright
};

// treble moves both shelves, so that the one switched in already fits the knob.
static constexpr BindingRow bindings[]
{
    { bass,   preEq (3),  Drives::filterGain, { 10, 5.5, 1 }, { 9, 0, -18 } },
    { middle, preEq (2),  Drives::filterGain, { 10, 5.5, 1 }, { 6, 0, -9 } },
    { treble, postEq (1), Drives::filterGain, { 10, 5.5, 1 }, { 6, 0, -18 } },
    { treble, postEq (2), Drives::filterGain, { 10, 5.5, 1 }, { 6, 0, -18 } }
};
// clang-format on
}

QvGuitarAmp65Delux::QvGuitarAmp65Delux()
    : volume (makeKnobCurve ({ 10, 5.5, 1 }, { 12, 0, -18 }), 3.5),
      master (makeKnobCurve ({ 10, 5.5, 1 }, { 9, 0, -18 }), 5.5), equaliser (GAMP_65DELUX::equaliser),
      trebleShelves (GAMP_65DELUX::trebleShelves),
      brightSwitch ({ &trebleShelves.filter (1), &trebleShelves.filter (2) })
{
    // The knobs stand in the order of Knob, not of their declaration.
    bindKnobs (GAMP_65DELUX::bindings, { .knobs = { &follow (bass), &follow (middle), &follow (treble) },
                                         .preEq = &equaliser,
                                         .postEq = &trebleShelves });
    setBright (false);

    addChild (equaliser);
    // Stands for the shelves, which aren't added themselves, or both would play in a row.
    addChild (brightSwitch);
    addChild (volume);
    addChild (master);
}

// select() counts from 0, while filter() counts from 1.
void QvGuitarAmp65Delux::setBright (bool shouldBeBright) { brightSwitch.select (shouldBeBright ? 1 : 0); }

}
