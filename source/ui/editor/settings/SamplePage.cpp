#include "ui/editor/settings/SamplePage.h"

#include "ui/kit/buttons/StateButtons.h"

namespace norx
{

namespace
{

using namespace BinaryData;

constexpr SettingsPage::Frame sampleFrames[] = { { 16, 101 }, { 136, 199 } };

// clang-format off
constexpr SettingsPage::Caption sampleCaptions[] =
{
    { "SampleCycle",     { 33, 21, 100, 30 } },
    { "SeparateCycle",   { 77, 52, 100, 30 } },
    { "RoundRobinCycle", { 177, 52, 100, 30 } },
    { "RandomCycle",     { 301, 52, 75, 30 } },
    { "CycleX3",         { 57, 82, 100, 30 } },
    { "GlobalEnvelope",  { 33, 142, 200, 30 } }
};

constexpr struct { Bounds bounds; const char *title, *tooltip; } cycleModes[] =
{
    { { 56, 59, 15, 15 },  "SeparateCycle",   "SeparateCycleC" },
    { { 156, 59, 15, 15 }, "RoundRobinCycle", "RoundRobinC" },
    { { 280, 59, 15, 15 }, "RandomCycle",     "RandomC" }
};
// clang-format on

}

SamplePage::SamplePage (juce::Component& window, const SettingsContext& windowContext)
    : SettingsPage (window, windowContext, sampleFrames, sampleCaptions), envelope (context.controls)
{
    for (int value = 0; const auto& mode : cycleModes)
    {
        const ControlSpec row { WhiteControlRatio_png, mode.bounds, mode.tooltip, "Cycle Mode Switch"_param };
        controls.add<QvRadioButton> (row, nullptr, value++).setTitle (juce::translate (mode.title));
    }

    addTextButton ({ 380, 56, 90, 20 }, "CycleReset", nullptr, [this] { context.engine.resetRoundRobin(); });
    addCheckBox ({ 32, 89, 15, 15 }, "CycleX3C", "Cycle Plus Tog"_param);

    envelope.setTopLeftPosition (27, 174);
    addAndMakeVisible (envelope);
}

}
