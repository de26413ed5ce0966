/*
 * Checks which controls the parameter list tells about a change. Two controls on one parameter and
 * one on a range count their calls, while changes come from a control or from outside and are
 * delivered by runMessages.
 */
#include "base/parameters/MoxParameterList.h"
#include "support/ui/Messages.h"
#include "ui/kit/QvAutomationControl.h"

#include <gtest/gtest.h>

namespace norx
{

// Counts its calls, so that changes merged into one can be told from separate ones.
struct Knob : QvAutomationControl
{
    using QvAutomationControl::QvAutomationControl;
    void parameterChanged() override { ++changes; }
    int changes = 0;
};

struct Curve : MultiParametersAutomationControl
{
    using MultiParametersAutomationControl::MultiParametersAutomationControl;
    void parameterChanged (int index) override { changes.push_back (index); }
    std::vector<int> changes;
};

static void runMessages (QvParameterList& list)
{
    list.deliverPendingChanges();
    pumpMessages();
}

TEST (AutomationControl, HearsOfEveryChangeButItsOwn)
{
    MoxParameterList list;
    auto knob = std::make_unique<Knob> (&list, 5);
    Knob slider (&list, 5);
    Curve curve (list, 62, 69);

    list.setParameterFromControl (5, 1.5f, knob.get());
    runMessages (list);
    EXPECT_EQ (knob->changes, 0);
    EXPECT_EQ (slider.changes, 1);

    list.setEditorOpen (true);
    // Three changes before the messages run arrive as one call, with the last value left in the
    // list.
    for (const auto value : { 1.1f, 1.2f, 1.3f })
        list.setParameterValue (5, value, true);
    // 65 is reported once, the order is that of the indices, and 5 lies outside 62 to 69.
    for (const auto index : { 65, 63, 65, 5 })
        list.setParameterValue (index, 2.0f, true);
    runMessages (list);
    EXPECT_EQ (knob->changes, 1);
    EXPECT_EQ (slider.changes, 2);
    EXPECT_EQ (curve.changes, (std::vector { 63, 65 }));

    // Index -1 unbinds the slider, so its count stays at 2.
    slider.setParameterIndex (-1);
    list.setParameterValue (5, 1.4f, true);
    knob = nullptr;                        // with its message under way
    runMessages (list);
    EXPECT_EQ (slider.changes, 2);
}

}
