/*
 * Holds the equaliser's drawing against its sound and works its points with the mouse. Sines
 * measure the gain at single frequencies, which has to match the total curve, the meter and both
 * spectra. The other tests drag, add, solo and remove bands and change their types, then check the
 * parameters and the row of controls, which is bound to the selected band.
 */
#include "ui/effects/EffectsBench.h"
#include "ui/effects/equaliser/QvEQUIV1.h"

namespace norx
{

namespace
{

namespace Band = BandParameter;

constexpr int equaliserOn = "FX-EQ-Toggle"_param;
constexpr juce::Point<int> firstPoint { 715, 149 };

// EqGeometry counts from the corner of the curve's area, the mouse from that of the page, hence
// the shift.
juce::Point<int> pointAt (float hz, float decibels)
{
    return juce::Point (EqGeometry::frequencyToX (hz), EqGeometry::gainToY (decibels))
        .roundToInt()
        .translated (EqGeometry::curveArea.x, EqGeometry::curveArea.y);
}

// The buttons of the types can be found once the menu is open, so the two clicks cannot change
// places.
void chooseType (Bench& b, const char* name)
{
    b.driver.click (b.control ("EQFT"));
    b.driver.click (b.control (name));
}

bool shows (Bench& b, const char* tooltip) { return ! b.driver.findAll (juce::translate (tooltip)).empty(); }

}

TEST (EqualiserEditor, TheCurveIsTheMeasuredResponse)
{
    // A band's parameters lie at the base index plus its number. The first band takes the six
    // types in turn and the fourth cuts at 1200 Hz. The sixth is active, but its enabled is left
    // at the default; its 12 dB at 900 Hz would stand out if curve and sound disagreed about that.
    for (int type = 0; type <= 5; ++type)
    {
        // clang-format off
        Bench b (Bench::Choice::equaliser,
                 { { equaliserOn, 1.0f }, { Band::type, (float) type }, { Band::gain, 9.0f }, { Band::q, 1.5f },
                   { Band::upperFrequency, 2000.0f },
                   { Band::activated + 3, 1.0f }, { Band::enabled + 3, 1.0f }, { Band::frequency + 3, 1200.0f },
                   { Band::gain + 3, -4.0f },
                   { Band::activated + 5, 1.0f }, { Band::frequency + 5, 900.0f }, { Band::gain + 5, 12.0f } });
        // clang-format on

        for (const auto hz : { 810.0f, 1010.0f, 1510.0f })
        {
            // The sine goes in at -30 dB, so adding 30 leaves the gain. With a gain of 5 the meter
            // reads 35 of 60, and taking off 30 gives 5 again.
            const auto gainDb = b.play (hz, -30.0f) + 30.0f;
            const auto& curve = b.driver.find<EQControlPanel>().getTotalCurve();
            EXPECT_NEAR (b.heightOf (curve, EqGeometry::frequencyToX (hz)), EqGeometry::gainToY (gainDb), 1.0f)
                << "type " << type << " at " << hz;
            EXPECT_NEAR (b.readMeter ("OutMeter") - 30.0f, gainDb, 0.7f);
        }
    }
}

TEST (EqualiserEditor, ASinePeaksAtItsMarkInBothSpectra)
{
    for (const auto hz : { 200.0f, 1000.0f, 4000.0f, 10000.0f })
    {
        Bench b (Bench::Choice::equaliser, { { equaliserOn, 1.0f }, { Band::frequency, hz }, { Band::gain, -12.0f } });
        b.play (hz, -6.0f, 2.0);
        ASSERT_EQ (b.traces().size(), 2u);

        // Half of a sine lies at the negative frequency: it reads 6 dB below its peak.
        for (const auto& [side, decibels] : { std::pair (0u, -12.0f), { 1u, -24.0f } })
        {
            // y grows downwards, so the smallest is the peak. -12 dB stands at 44 + 12 * 211 / 90
            // = 72.1.
            const auto peak = std::ranges::min (b.traces()[side].curve, {}, &juce::Point<float>::y);
            EXPECT_NEAR (peak.x, (float) pointAt (hz, 0.0f).x, 2.5f);
            EXPECT_NEAR (peak.y, 44.0f - decibels * 211.0f / 90.0f, 2.5f) << hz;
        }
    }
}

TEST (EqualiserEditor, APointIsDraggedAsTypeAndKeysSay)
{
    struct Case
    {
        // Shift and ctrl hold the frequency: 10 pixels down with shift take 3.6 dB, 10 up with
        // ctrl raise q from 1 to 3.62. A soloed point, or one of type 0, keeps its gain and
        // follows the mouse in frequency, in solo even with shift.
        int type, keys;
        bool solo;
        juce::Point<int> to;
        float hz, upperHz, gain, q;
    };
    using Keys = Bench::Keys;

    // clang-format off
    const Case cases[]
    {
        { 2, 0,                   false, pointAt (4000.0f, 6.0f),  4000.0f,  4000.0f,  6.0f,   1.0f },
        { 2, 0,                   false, { 1270, 300 },            19866.0f, 4000.0f,  -17.8f, 1.0f },
        { 2, Keys::shiftModifier, false, { 800, 159 },             1000.0f,  4000.0f,  -3.6f,  1.0f },
        { 2, Keys::ctrlModifier,  false, { 800, 139 },             1000.0f,  4000.0f,  0.0f,   3.62f },
        { 2, Keys::shiftModifier, true,  pointAt (200.0f, 6.0f),   200.0f,   4000.0f,  0.0f,   1.0f },
        { 0, 0,                   false, pointAt (200.0f, 6.0f),   200.0f,   4000.0f,  0.0f,   1.0f },
        { 5, 0,                   false, { 60, 100 },              20.0f,    80.0f,    0.0f,   1.0f },
        { 5, 0,                   false, { 1270, 100 },            5000.0f,  20000.0f, 0.0f,   1.0f }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        SCOPED_TRACE (&c - cases);
        Bench b (Bench::Choice::equaliser, { { Band::type, (float) c.type }, { Band::upperFrequency, 4000.0f } });

        if (c.solo)
            b.driver.click (b.control ("EQSolo"));

        // Type 5 is gripped midway between its two frequencies, at sqrt (1000 * 4000) = 2000 Hz.
        // They move together, keep their ratio of 4 and stop when one of them reaches 20 or 20000
        // Hz.
        b.driver.drag (c.type == 5 ? pointAt (2000.0f, 0.0f) : firstPoint, c.to, c.keys);
        EXPECT_NEAR (b.value (Band::frequency), c.hz, 0.005f * c.hz);
        EXPECT_NEAR (b.value (Band::upperFrequency), c.upperHz, 0.005f * c.upperHz);
        EXPECT_NEAR (b.value (Band::gain), c.gain, 0.1f);
        EXPECT_NEAR (b.value (Band::q), c.q, 0.02f);
        EXPECT_EQ (b.openGestures, 0);
    }
}

TEST (EqualiserEditor, TheRowFollowsTheSelectedBand)
{
    Bench b (Bench::Choice::equaliser);
    auto& frequency = b.control<QvTextSlider> ("EQFreq");

    b.driver.doubleClick (pointAt (80.0f, 9.0f));
    b.driver.doubleClick (pointAt (60.0f, 6.0f));
    EXPECT_EQ (b.value (Band::type + 1), 0.0f);         // one low cut is enough
    EXPECT_EQ (b.value (Band::gain + 1), 0.0f);
    EXPECT_EQ (b.value (Band::type + 2), 2.0f);
    EXPECT_NEAR (b.value (Band::gain + 2), 6.0f, 0.1f);
    EXPECT_EQ (frequency.getValue(), 60.0);

    b.driver.doubleClick (pointAt (60.0f, 6.0f));
    EXPECT_EQ (frequency.getParameterIndex(), Band::frequency + 2) << "another on top would double the gain";

    // Pointing at a band is enough to select it. Dragging the field up by 20 pixels then
    // multiplies its frequency by 10 to the power of 0.6, from 1000 to 3981 Hz.
    b.driver.moveTo (firstPoint);
    b.driver.drag (b.driver.centreOf (frequency), b.driver.centreOf (frequency).translated (0, -20));
    EXPECT_NEAR (b.value (Band::frequency), 3981.0f, 1.0f);

    b.driver.click (b.control ("EQSolo"));
    EXPECT_EQ (b.context.displays.getSoloBand(), 0);
    EXPECT_FALSE (b.control ("EQGain").isEnabled());

    b.driver.click (b.control ("EQRemove"));
    // Removing the soloed band also ends the solo, and the selection passes to a band that
    // remains.
    EXPECT_EQ (b.context.displays.getSoloBand(), -1);
    EXPECT_EQ (frequency.getParameterIndex(), Band::frequency + 2);

    // A preset takes the band from under the mouse: no other is dragged in its place.
    b.driver.press (pointAt (60.0f, 6.0f));
    b.set ({ { Band::activated + 2, -1.0f } });
    b.driver.dragTo (firstPoint);
    b.driver.release();
    EXPECT_NEAR (b.value (Band::frequency + 1), 80.0f, 0.5f);
    EXPECT_EQ (b.openGestures, 0);

    b.driver.click (b.control ("EQRemove"));
    EXPECT_FALSE (frequency.isEnabled() || frequency.isBound());

    // No band is left at this point: eight double clicks add one each, and the ninth finds no
    // room, so the selection ends at index 7.
    for (int band = 0; band < 9; ++band)
        b.driver.doubleClick ({ 400 + 40 * band, 100 });

    EXPECT_EQ (frequency.getParameterIndex(), Band::frequency + 7);
}

TEST (EqualiserEditor, AnotherTypeBringsItsOwnValuesAndControls)
{
    Bench b (Bench::Choice::equaliser, { { Band::gain, 5.0f }, { Band::order, 4.0f } });

    // The new type sets the gain to 0 and replaces order 4 by its own. "EQGain" now names a box of
    // slopes, in which 6 stands for order 1.
    chooseType (b, "LCF");
    EXPECT_EQ (b.value (Band::gain), 0.0f);
    EXPECT_EQ (b.control<juce::ComboBox> ("EQGain").getText(), "12");
    EXPECT_TRUE (shows (b, "EQQ"));

    // A box reports a choice one message later: the news of another parameter may come in between.
    b.parameters().setParameterValue (Band::frequency + 1, 200.0f, true);
    // Without pumpMessages, unlike in the bench's set, so that the news is still under way when
    // the box is used.
    b.parameters().deliverPendingChanges();
    b.driver.select (b.control<juce::ComboBox> ("EQGain"), "6");
    EXPECT_EQ (b.value (Band::order), 1.0f);
    EXPECT_FALSE (shows (b, "EQQ"));

    chooseType (b, "LSF");
    EXPECT_EQ (b.control<QvTextSlider> ("EQGain").getValue(), 6.0);

    chooseType (b, "BPF");
    EXPECT_EQ (b.value (Band::type), 5.0f);
    EXPECT_EQ (b.control<QvTextSlider> ("EQFreqEx").getValue(), 1200.0);
    EXPECT_TRUE (shows (b, "EQFreqLf"));

    b.driver.click (b.control ("EQFT"));
    // A click beside the menu closes it without a choice.
    b.driver.click ({ 300, 80 });
    EXPECT_FALSE (shows (b, "BPF"));
    EXPECT_EQ (b.openGestures, 0);
}

}
