/*
 * Tests how the echo's taps are placed, edited and shown. TapGeometry turns a position into a time
 * and a pan, the editor writes these to the parameters of the selected tap, and its text fields
 * follow the selection. The last two tests look at the traces, which are drawn from the histories
 * that the rack fills.
 */
#include "ui/effects/EffectsBench.h"
#include "ui/effects/echo/QvDelayUIV1.h"

namespace norx
{

namespace Tap = TapParameter;

// The cases fit rings 25 pixels apart, of which the nearest counts: 37 / 25 = 1.48 gives 1, 38 /
// 25 = 1.52 gives 2, and (70, -70), 99 from the centre, gives 4. Further out the time stays at 8.
// Pan follows the angle from straight up, 45 degrees being 50; the centre itself has pan 0.
TEST (EchoEditor, RingsAreTimesAndAnglesArePans)
{
    // clang-format off
    const std::tuple<juce::Point<int>, int, float> cases[]
    {
        { { 0, -37 }, 1, 0.0f }, { { 0, -38 }, 2, 0.0f }, { { 0, 0 }, 1, 0.0f }, { { -188, 0 }, 8, -100.0f },
        { { 400, 0 }, 8, 100.0f }, { { 70, -70 }, 4, 50.0f }
    };
    // clang-format on

    for (const auto& [fromCentre, time, pan] : cases)
    {
        const auto place = TapGeometry::map (TapGeometry::centre + fromCentre).value();
        EXPECT_EQ (place.time, time);
        EXPECT_NEAR (place.pan, pan, 0.001f);
    }

    // Below the centre's row there is no place for a tap.
    EXPECT_FALSE (TapGeometry::map (TapGeometry::centre.translated (50, 1)).has_value());
}

TEST (EchoEditor, TapsAreDraggedAddedAndRemoved)
{
    Bench b (Bench::Choice::echo);
    auto& name = b.driver.find<juce::Label> ("PointName");
    auto& time = b.control<QvTextSlider> ("DelayTime");
    EXPECT_EQ (name.getText(), "R2");

    b.driver.drag ({ 595, 147 }, { 626, 92 });
    EXPECT_EQ (name.getText(), "L1");
    EXPECT_EQ (time.getValue(), 6.0);
    EXPECT_EQ (b.value (Tap::pan), 0.0f);
    // A tap's parameters lie at the base index plus its number, counted from 0: this is the second
    // tap, which must not move.
    EXPECT_EQ (b.value (Tap::time + 1), 4.0f);
    EXPECT_EQ (b.openGestures, 0);

    b.driver.doubleClick ({ 676, 242 });
    EXPECT_EQ (name.getText(), "R3");
    EXPECT_EQ (b.value (Tap::time + 2), 2.0f);
    EXPECT_EQ (b.value (Tap::enabled + 2), 1.0f);

    b.driver.doubleClick ({ 676, 242 });
    EXPECT_EQ (b.driver.findAll<FXRoundPoint>().size(), 3u) << "another on top would double the echo";

    const auto lowCutOfFirst = b.value (Tap::lowCutOn);
    // The filter is switched off first, so that the click is known to switch it on. The new pan
    // mirrors the point about the centre, from x = 676 to 577.
    b.set ({ { Tap::lowCutOn + 2, -1.0f }, { Tap::pan + 2, -100.0f } });
    b.driver.click (b.control ("DelayLCFSwitch"));
    EXPECT_EQ (b.value (Tap::lowCutOn + 2), 1.0f);
    EXPECT_EQ (b.value (Tap::lowCutOn), lowCutOfFirst);
    EXPECT_EQ (b.driver.centreOf (*b.driver.findAll<FXRoundPoint>().back()), juce::Point (577, 242));

    // The third click removes the last tap, yet the label keeps its name.
    for (const auto* next : { "R2", "L1", "L1" })
    {
        b.driver.click (b.control ("DelayRemove"));
        EXPECT_EQ (name.getText(), next);
    }

    EXPECT_TRUE (b.driver.findAll<FXRoundPoint>().empty());
    EXPECT_FALSE (time.isEnabled() || time.isBound());
}

TEST (EchoEditor, TheTempoIsTheHostsWhileItIsFollowed)
{
    Bench b (Bench::Choice::echo, { { "FX-Delay-BPMSync"_param, 1.0f } });
    auto& tempo = b.control<QvTextSlider> ("BPM");

    b.parameters().setTempo (133.6, 4, 4);
    b.page.refreshEchoTempo();
    EXPECT_EQ (tempo.getValue(), 134.0);

    // The parameter takes the 90, but the field shows it once the host is no longer followed.
    b.set ({ { "FX-Delay-BPM"_param, 90.0f } });
    EXPECT_EQ (tempo.getValue(), 134.0);
    EXPECT_FALSE (tempo.isEnabled());

    b.driver.click (b.control ("BPMSync"));
    EXPECT_EQ (tempo.getValue(), 90.0);
    EXPECT_TRUE (tempo.isEnabled());
}

TEST (EchoEditor, MetersAndRingsShowTheEchoes)
{
    // clang-format off
    Bench b (Bench::Choice::echo, { { "FX-Delay-Toggle"_param, 1.0f }, { "FX-Delay-Send"_param, -10.0f },
                                    { "FX-Delay-Send-Reverb"_param, -20.0f }, { Tap::activated + 1, -1.0f },
                                    { Tap::pan, -100.0f }, { Tap::feedback, 0.0f }, { Tap::time, 1.0f } });
    // clang-format on
    b.play (1000.0, -20.0f, 1.0);

    const auto echoDb = b.readMeter ("SendMeter") - 60.0f;
    EXPECT_NEAR (b.readMeter ("InMeter") - 60.0f, -20.0f, 0.7f);
    EXPECT_NEAR (echoDb, -30.0f, 3.5f);         // what the pan adds

    ASSERT_EQ (b.traces().size(), 2u);
    // An echo at -28 dB gives an amplitude of about 0.376, so the curve ends near 344 + 24 + 57 =
    // 425. With the pan full left the other side stays silent, at its inner radius: 909 + 24.
    const auto amplitude = juce::Decibels::decibelsToGain (echoDb + 9.5f + 10.0f);
    EXPECT_NEAR (b.traces()[0].curve.back().x, 344.0f + 24.0f + 152.0f * amplitude, 5.0f);
    EXPECT_NEAR (b.traces()[0].curve.front().x, 344.0f - 24.0f, 0.01f);
    EXPECT_NEAR (b.traces()[1].curve.back().x, 909.0f + 24.0f, 0.1f);
}

TEST (EchoEditor, APointThatIsStillBeingPushedIsLeftForTheNextTick)
{
    Bench b (Bench::Choice::echo, { { "FX-Delay-Toggle"_param, 1.0f } });
    auto& histories = b.context.displays.getEchoHistories();

    // One history is now ahead of the others, as when the audio thread is caught between two
    // pushes. The tick must draw nothing from it until the others have caught up.
    histories.inHistoryL.pushPoint();
    b.editor().timerCallback();
    EXPECT_TRUE (b.traces().empty());

    pushPoints (histories.getAll());
    b.editor().timerCallback();
    ASSERT_EQ (b.traces().size(), 2u);
    EXPECT_NEAR (b.traces()[0].curve.back().x, 344.0f + 24.0f, 0.1f);
}

}
