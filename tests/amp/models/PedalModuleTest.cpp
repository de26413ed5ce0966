/*
 * Checks on a new pedal module that sound passes unchanged until it is enabled, and that the
 * choice of pedal stays within 0 to 3.
 */
#include "amp/models/QvGuitarPedalModule.h"

#include <gtest/gtest.h>

using namespace norx;

TEST (QvGuitarPedalModule, PassesTheGuitarUntilItIsSwitchedOn)
{
    QvGuitarPedalModule pedals;
    std::vector<float> signal (512, 0.25f), other (512, -0.25f);
    float* const channels[] { signal.data(), other.data() };
    pedals.process ({ 512, channels });
    EXPECT_EQ (signal, std::vector<float> (512, 0.25f));

    // The first pass left the 0.25 in place, so the second gets the same input.
    pedals.setEnabled (true);
    pedals.process ({ 512, channels });
    EXPECT_NE (signal, std::vector<float> (512, 0.25f));
}

TEST (QvGuitarPedalModule, HoldsItsChoiceInRange)
{
    QvGuitarPedalModule pedals;
    EXPECT_EQ (pedals.getSelectedPedal(), 0);
    pedals.selectPedal (9);
    EXPECT_EQ (pedals.getSelectedPedal(), 3);
    pedals.selectPedal (-2);
    EXPECT_EQ (pedals.getSelectedPedal(), 0);
}
