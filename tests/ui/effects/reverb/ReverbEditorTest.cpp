/*
 * Tests the picture of the reverb's impulse response, a stack of layers that the editor renews
 * when size, pre-delay or room change. Copies of the layers are compared before and after a step
 * to see whether the picture has changed. The last test feeds the spectrum analyser directly with
 * sines.
 */
#include "ui/effects/EffectsBench.h"
#include "ui/effects/reverb/QvReverbUIV1.h"
#include "ui/kit/values/Knobs.h"

namespace norx
{

namespace
{

constexpr int size = "FX-Reverb-Size"_param, room = "FX-Reverb-IRType"_param;

ImpulseResponse makeSine (int length, double hz, double rate)
{
    ImpulseResponse sine { { 2, length }, rate };

    for (int i = 0; i < length; ++i)
        sine.samples.setSample (0, i, (float) std::sin (juce::MathConstants<double>::twoPi * hz * i / rate));

    return sine;
}

}

TEST (ReverbEditor, TheResponseChangesWhenAKnobIsLetGo)
{
    Bench b (Bench::Choice::reverb);
    // A reference, so it follows the display, whereas before is a copy.
    const auto& layers = b.driver.find<IRSpectrumUI>().getLayers();
    const auto before = layers;
    const auto knob = b.driver.centreOf (b.control<QvKnob> ("ReverbRoomSize"));
    auto& field = b.control<QvTextSlider> ("ReverbRoomSize");

    b.driver.press (knob);
    b.driver.dragTo (knob.translated (0, 50));
    // During the drag the field runs ahead of the parameter, which keeps its 100 until the knob is
    // released.
    EXPECT_LT (field.getValue(), 50.0);
    EXPECT_EQ (b.value (size), 100.0f);
    EXPECT_TRUE (layers == before);

    b.driver.release();
    EXPECT_EQ (b.value (size), field.getValue());
    EXPECT_FALSE (layers == before);

    // The same size has to bring back the same picture, whichever control has set it.
    b.driver.click (field);
    b.driver.type ("100");
    b.driver.pressKey (juce::KeyPress::returnKey);
    EXPECT_TRUE (layers == before);
}

TEST (ReverbEditor, FlatLinesStandForThePreDelay)
{
    Bench b (Bench::Choice::reverb);
    const auto& layers = b.driver.find<IRSpectrumUI>().getLayers();

    // One flat line stands for 125 ms, rounded down, with three as the limit. 300 ms give 2:
    // layers 0 and 1 are flat, 2 to 10 have height, and 11 is flat again.
    for (const auto& [ms, numFlat] : { std::pair (124.0f, 0), { 125.0f, 1 }, { 300.0f, 2 }, { 500.0f, 3 } })
    {
        b.set ({ { "FX-Reverb-PreDelay"_param, ms } });
        ASSERT_EQ (layers.size(), 12u);

        for (int i = 0; i < 12; ++i)
            EXPECT_EQ (layers[(size_t) i].getBounds().getHeight() > 0.0f, i >= numFlat && i < numFlat + 9) << ms;
    }
}

TEST (ReverbEditor, AMissingResponseLeavesThePicture)
{
    Bench b (Bench::Choice::reverb);
    const auto& layers = b.driver.find<IRSpectrumUI>().getLayers();
    const auto hall = layers;
    auto& button = b.control<juce::Button> ("ReverbRoom");

    b.driver.click (button);
    const auto smallRoom = layers;
    EXPECT_EQ (b.value (room), 0.0f);
    EXPECT_TRUE (button.getToggleState());
    EXPECT_FALSE (smallRoom == hall);

    // There is no response for this value: the button lets go, but the last picture stays.
    b.set ({ { room, 4.0f } });
    EXPECT_FALSE (button.getToggleState());
    EXPECT_TRUE (layers == smallRoom);
}

TEST (ReverbEditor, ASineIsFoundAtAnyRateAndInAShortResponse)
{
    for (const auto& [length, rate] : { std::pair (20000, 44100.0), { 20000, 96000.0 }, { 1500, 44100.0 } })
    {
        const auto slice = ImpulseSpectrumAnalyser::analyse (makeSine (length, 3000.0, rate)).front();
        const auto peak = std::ranges::max_element (slice.getValues());
        // Index times step is the frequency in Hz, and a sine may fall between two values, hence
        // the tolerance of one step. The level has to be the same for the three lengths and rates.
        EXPECT_NEAR ((double) (peak - slice.getValues().begin()) * slice.getStep(), 3000.0, slice.getStep());
        EXPECT_NEAR (*peak, -25.0, 0.01);
    }
}

}
