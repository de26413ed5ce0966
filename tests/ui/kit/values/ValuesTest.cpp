#include "../ControlBench.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvMultipleSlidersV1.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/kit/values/Sliders.h"
#include "ui/kit/values/ValueLabels.h"

namespace norx
{
namespace
{

using namespace BinaryData;

constexpr int pan = "M-Pan"_param, bass = "FX-EQ-Gain1"_param, mid = "FX-EQ-Gain2"_param;

struct Values : testing::Test, ControlBench
{
    static ControlSpec knob (int place, int parameter, double interval = 0.0)
    {
        return { Knob01_png, { 20 + 60 * place, 150, 54, 58 }, nullptr, parameter, interval };
    }

    static ControlSpec field (int parameter = noParameter, double interval = 0.0)
    {
        return { noPicture, { 250, 150, 80, 26 }, nullptr, parameter, interval };
    }

    ControlSet controls { page, context };
};

TEST_F (Values, AKnobShowsTheFrameOfItsValue)
{
    juce::Image strip (juce::Image::ARGB, 20, 20 * 31, true);
    for (int frame = 0; frame < 31; ++frame)
        strip.clear ({ 0, 20 * frame, 20, 20 }, juce::Colour ((juce::uint8) frame, 0, 0));

    QvKnob dial ({}, { noPicture, { 0, 0, 10, 10 } });
    dial.setImage (strip);

    const auto frameAt = [&] (double position) {
        dial.setValue (position, juce::dontSendNotification);
        return (int) dial.createComponentSnapshot (dial.getLocalBounds()).getPixelAt (5, 5).getRed();
    };

    EXPECT_EQ ((std::vector { frameAt (0), frameAt (5), frameAt (9.99), frameAt (10) }),
               (std::vector { 0, 15, 29, 30 }));
    dial.setFramesForValues ({ 12, 18 });
    EXPECT_EQ ((std::vector { frameAt (0), frameAt (1) }), (std::vector { 12, 18 }));
}

TEST_F (Values, LinkedKnobsMoveTogetherUntilOneMeetsItsEnd)
{
    auto& first = controls.add<QvKnob> (knob (0, bass, 1.0));
    auto& second = controls.add<QvKnob> (knob (1, mid, 1.0));
    first.setLinkedKnobs ({ &second });
    second.setLinkedKnobs ({ &first });

    setFromOutside (mid, -13.0f);
    EXPECT_EQ (value (bass), 0.0f) << "a preset's value moves no other knob";

    dragBy (first, 0, 40);
    EXPECT_EQ (value (bass), -5.0f);
    EXPECT_EQ (value (mid), -18.0f);
    EXPECT_EQ (host.take(), "((v))");

    driver.press (driver.centreOf (second));
    driver.dragTo (driver.centreOf (second).translated (0, -10));
    page.setEnabled (false);
    EXPECT_EQ (value (bass), -1.0f);
    EXPECT_EQ (host.take(), "((v))");
    driver.release();
}

TEST_F (Values, TheBenderSpringsBackWithinItsGesture)
{
    constexpr auto bend = "M-Pitch Bend"_param;
    auto& wheel = controls.add<QvBender> (knob (0, bend));

    dragBy (wheel, 0, -30);
    EXPECT_EQ (value (bend), 0.0f);
    EXPECT_EQ (host.take(), "(v)");

    driver.wheel (driver.centreOf (wheel), 0.2f);
    EXPECT_EQ (value (bend), 0.0f) << "the mouse's wheel has no release";
}

TEST_F (Values, TheBenderSpringsBackWhenItGoesUnderTheHand)
{
    constexpr auto bend = "M-Pitch Bend"_param;
    auto wheel = std::make_unique<QvBender> (context, knob (0, bend));
    page.addAndMakeVisible (*wheel);

    driver.press (driver.centreOf (*wheel));
    driver.dragTo (driver.centreOf (*wheel).translated (0, -30));
    ASSERT_NE (value (bend), 0.0f);

    wheel.reset();
    driver.release();
    EXPECT_EQ (value (bend), 0.0f);
    EXPECT_EQ (host.take(), "(v)");
}

TEST_F (Values, PegsAndFadersAreGrippedOnlyWhereTheyAreSeen)
{
    auto& peg = controls.add<QvTuner> ({ NORXTuner01_png, { 20, 20, 29, 43 }, nullptr, bass });
    EXPECT_FALSE (peg.hitTest (0, 0));
    EXPECT_TRUE (peg.hitTest (14, 21));

    auto& fader = controls.add<FXSlider> ({ FXSlider01_png, { 100, 0, 14, 204 }, nullptr, pan });
    EXPECT_EQ (fader.valueToThumbY (50.0f), 50);
    driver.drag ({ 105, 90 }, { 105, 40 });
    EXPECT_EQ (value (pan), 0.0f);
    driver.drag ({ 105, 107 }, { 105, 57 });
    EXPECT_EQ (value (pan), 50.0f);
}

TEST_F (Values, VelocityHandlesKeepTheirOrder)
{
    auto& line = controls.add<QvMultipleSlidersV1> ({ noPicture, { 0, 0, 269, 26 } }, std::vector { 100, 60, 20 });
    int changes = 0;
    line.onChange = [&] { ++changes; };

    driver.press ({ 140, 7 });
    driver.dragTo ({ 0, 7 }, 140);
    driver.release();
    EXPECT_EQ (line.getValues(), (std::vector { 100, 99, 20 }));
    EXPECT_GT (changes, 0);

    driver.click ({ 5, 20 }, Keys::ctrlModifier);
    EXPECT_EQ (line.getValues(), (std::vector { 95, 63, 31 }));
}

TEST_F (Values, ATextSliderHasTheDecimalsOfItsInterval)
{
    // clang-format off
    const std::tuple<double, double, const char*> cases[] =
    {
        { 0.0, 2.7, "2" }, { 0.0, -2.7, "-2" }, { 0.5, 2.5, "2.5" }, { 0.05, 1.0, "1.00" }, { 0.001, -0.0004, "0.000" }
    };
    // clang-format on

    for (const auto& [interval, number, text] : cases)
    {
        QvTextSlider slider ({}, field (noParameter, interval));
        slider.setRange (-10.0, 10.0, 0.0);
        slider.setValue (number, juce::dontSendNotification);
        EXPECT_EQ (slider.getValueText(), text);
    }
}

TEST_F (Values, ALogarithmicDragMovesByFactors)
{
    constexpr auto frequency = "FX-EQ-Freq1"_param;
    auto& slider = controls.add<QvTextSlider> (field (frequency, 1.0), QvTextSlider::Scale::logarithmic);
    setFromOutside (frequency, 20.0f);

    dragBy (slider, 0, -50);
    EXPECT_EQ (value (frequency), 632.0f);
    EXPECT_NEAR (slider.getDragDelta(), 31.62, 0.01);
    EXPECT_FALSE (slider.isEditing());
}

TEST_F (Values, ADragFollowsTheSkewOfTheRangeAndCanReachEveryValue)
{
    auto& slider = controls.add<QvTextSlider> (field (noParameter, 0.01));
    slider.setRange (0.1, 40.0, 0.01);
    slider.setSkewFactor (0.1);
    slider.setValue (1.0);
    dragBy (slider, 0, -10);
    EXPECT_NEAR (slider.getValue(), 3.62, 0.001);

    slider.setSkewFactor (1.0);
    slider.setRange (1.0, 300.0, 1.0);
    slider.dragToEveryValue();
    slider.setValue (120.0);
    dragBy (slider, 0, -7);
    EXPECT_EQ (slider.getValue(), 127.0);
}

TEST_F (Values, ANotchOfTheWheelIsOneStepOfWhatIsShown)
{
    using Scale = QvTextSlider::Scale;

    // clang-format off
    const struct { Scale scale; double minimum, maximum, interval, value, oneUp; } fields[] =
    {
        { Scale::linear, 1.0, 300.0, 1.0, 120.0, 121.0 },
        { Scale::linear, -18.0, 18.0, 0.1, 3.0, 3.1 },
        { Scale::linear, 0.0, 2.0, 0.01, 0.6, 0.61 },
        { Scale::logarithmic, 20.0, 20000.0, 1.0, 1000.0, 1122.0 },
        { Scale::logarithmic, 1.0, 1000.0, 1.0, 2.0, 3.0 }
    };
    // clang-format on

    for (const auto& [scale, minimum, maximum, interval, value, oneUp] : fields)
    {
        QvTextSlider slider ({}, field (noParameter, interval), scale);
        page.addAndMakeVisible (slider);
        slider.setRange (minimum, maximum, interval);
        slider.setValue (value);

        driver.wheel (driver.centreOf (slider), 0.2f);
        EXPECT_NEAR (slider.getValue(), oneUp, 1.0e-9);

        for (int piece = 0; piece < 10; ++piece)            // as a touchpad sends it
            driver.wheel (driver.centreOf (slider), -0.02f);

        EXPECT_NEAR (slider.getValue(), value, 1.0e-9);
    }
}

TEST_F (Values, ATextSliderReportsADragBeyondItsEnd)
{
    auto& slider = controls.add<QvTextSlider> (field (pan, 1.0));
    setFromOutside (pan, 100.0f);
    double reported = 0.0;
    slider.onValueChange = [&] { reported = slider.getDragDelta(); };

    dragBy (slider, 0, -20);
    EXPECT_EQ (reported, 40.0);

    slider.setValueAsDrag (97.0);       // as a screen reader does
    EXPECT_EQ (reported, -3.0);
}

TEST_F (Values, ATextSliderTakesTypedNumbersAndWheelSteps)
{
    auto& slider = controls.add<QvTextSlider> (field (pan, 0.5));
    slider.setTextValueSuffix ("%");

    for (const auto& [typed, expected] :
         { std::pair { "-1x2,5", -12.5f }, { "999", 100.0f }, { "4:1", 4.0f }, { "-", 0.0f } })
    {
        driver.click (slider);
        EXPECT_TRUE (slider.isEditing());
        enter (typed);
        EXPECT_EQ (value (pan), expected);
        EXPECT_EQ (host.take(), "(v)");
        EXPECT_FALSE (slider.isEditing());
    }

    driver.click (slider);
    driver.type ("5");
    driver.pressKey (juce::KeyPress::escapeKey);
    EXPECT_FALSE (slider.isEditing());
    EXPECT_EQ (host.take(), "");

    driver.wheel (driver.centreOf (slider), -0.2f);
    EXPECT_LT (value (pan), 0.0f);
    EXPECT_EQ (slider.getDragDelta(), value (pan));
    EXPECT_EQ (host.take(), "(v)");
}

TEST_F (Values, WhatIsTypedReplacesTheWholeNumber)
{
    auto dial = QvKnob (context, knob (0, bass, 0.01));
    auto& label = controls.add<QvSliderAndKnobLabel> (ControlSpec { .bounds = { 20, 20, 80, 26 } });
    label.setSlider (&dial);

    auto& slider = controls.add<QvTextSlider> (field (mid, 0.01));
    slider.setTextValueSuffix ("dB");

    for (const auto& [control, parameter] : { std::pair<juce::Component*, int> { &label, bass }, { &slider, mid } })
    {
        const auto centre = driver.centreOf (*control);

        for (const int x : { -30, -12, -4, 4, 12, 30 })
        {
            setFromOutside (parameter, 10.6f);
            driver.doubleClick (centre.translated (x, 0));
            enter ("0.36");
            EXPECT_EQ (value (parameter), 0.36f) << "a double click at " << x;
        }

        driver.click (centre);
        enter (" x");
        EXPECT_EQ (value (parameter), 0.36f) << "neither can be part of a number";

        driver.click (centre);
        enter (" 2");
        EXPECT_EQ (value (parameter), 2.0f) << "it is still selected";
    }

    driver.click (slider);
    driver.pressKey (juce::KeyPress::backspaceKey);
    driver.pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (value (mid), 0.0f) << "emptied on purpose";
}

TEST_F (Values, NothingIsTypedIntoAWindowThatClosedUnderThePress)
{
    auto& number = controls.add<QvTextSlider> (field (pan));
    auto& text = controls.add<FXLabelWhite> ({ noPicture, { 20, 20, 80, 26 } });
    text.setEditable (true);

    for (const juce::Component* entry : std::initializer_list<juce::Component*> { &number, &text })
    {
        driver.press (driver.centreOf (*entry));
        page.setVisible (false);
        driver.release();
        page.setVisible (true);
    }

    EXPECT_FALSE (number.isEditing() || text.isBeingEdited());
}

TEST_F (Values, AFieldTakesNoBookAndLeavesALongTextThatItHadAsItWas)
{
    auto& text = controls.add<FXLabelWhite> ({ noPicture, { 20, 20, 80, 26 } });
    const auto book = juce::String::repeatedString ("word ", 10000);
    text.setText (book, juce::dontSendNotification);
    text.showEditor();
    text.hideEditor (false);
    EXPECT_EQ (text.getText(), book);

    text.showEditor();
    text.getCurrentTextEditor()->insertTextAtCaret (book);      // pasted over it
    text.hideEditor (false);
    EXPECT_EQ (text.getText(), book.substring (0, 200));
}

TEST_F (Values, AKnobsLabelTakesOnlyNumbersWithinItsRange)
{
    auto dial = std::make_unique<QvKnob> (context, knob (0, bass, 0.01));
    dial->setTextValueSuffix (" dB");
    auto& label = controls.add<QvSliderAndKnobLabel> (field());
    label.setSlider (dial.get());

    driver.click (label);
    enter ("-0.25");
    EXPECT_EQ (value (bass), -0.25f);
    EXPECT_EQ (host.take(), "(v)");

    driver.click (label);
    enter ("-1,5");
    EXPECT_EQ (label.getText(), "-1.50 dB");
    driver.click (label);
    enter ("-0,25");
    host.take();

    for (const auto* refused : { "-", ".5", "5.", "1.2.3", "1-2", "18.1", "-0.250" })
    {
        driver.click (label);
        enter (refused);
        EXPECT_EQ (label.getText(), "-0.25 dB") << refused;
        EXPECT_EQ (host.take(), "") << refused;
    }

    setFromOutside (bass, 3.0f);
    EXPECT_EQ (label.getText(), "3.00 dB");

    auto& other = controls.add<QvKnob> (knob (1, pan, 1.0));
    label.setSlider (&other);
    setFromOutside (bass, 4.0f);
    EXPECT_EQ (label.getText(), "0");

    label.setSlider (dial.get());
    dial = nullptr;
    driver.click (label);
    enter ("1");
    EXPECT_EQ (label.getText(), "4.00 dB");
}

TEST_F (Values, ScreenReadersHearALabelsTitleWithItsText)
{
    QvSimpleLabel label ({ .name = "Tempo" }, "120");
    EXPECT_EQ (label.createAccessibilityHandler()->getTitle(), "Tempo 120");

    ReadonlyLabelAccessible cell ({}, juce::Colours::black, juce::Justification::left);
    cell.setTexts ("Style", "Blues");
    EXPECT_EQ (cell.createAccessibilityHandler()->getValueInterface()->getCurrentValueAsString(), "Style:Blues");
}

}
}
