/*
 * The same tests run on every kind of control that is bound to a parameter. Each Kind says how to
 * build the control, how to operate it and which value that leads to; the fixture puts it on a
 * page and operates it with the mouse. What the host is told is logged as text, with "(" for the
 * start of a gesture, "v" for a value and ")" for the end. host.take() also empties that log, so
 * each check sees only what came since the last one.
 */
#include "../ControlBench.h"
#include "ui/kit/buttons/IndexButtons.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/kit/values/Sliders.h"

namespace norx
{
namespace
{

using namespace BinaryData;
using Point = juce::Point<int>;
using Keys = juce::ModifierKeys;

constexpr int aSwitch = "M-Doubling Tog"_param, aStep = "M-Capo"_param, aMode = "S-Chord Mode"_param,
              aLevel = "M-Pan"_param;

// One row of the test table. The use decides how the fixture operates the control, and travel
// matters only for drags.
struct Kind
{
    enum Use { click, drag, menu, list };

    const char* name;
    std::function<juce::Component*(ControlContext, ControlSpec)> make;
    ControlSpec spec;
    Use use;
    float chosen;               // what the use makes of the default, which is 0 for all
    Point travel {};
    // False for a control that must not react to a right click with an assignment.
    bool assigns = true;
};

// GoogleTest finds this by its name and prints the kind's name in failures instead of its raw
// bytes.
void PrintTo (const Kind& kind, std::ostream* out) { *out << kind.name; }

// Returns a factory that keeps copies of the extra constructor arguments. The caller owns the
// control it makes.
template <typename Control, typename... Args>
auto maker (Args... more)
{
    return [=] (ControlContext context, ControlSpec spec) { return new Control (context, spec, more...); };
}

std::vector<Kind> getKinds()
{
    // The factories copy only the list, which points to its elements. Being static, those elements
    // still exist when the tests run later.
    static constexpr std::initializer_list<const char*> names { "a", "b", "c" };
    const auto row = [] (Picture picture, int w, int h, int parameter) {
        return ControlSpec { picture, { 100, 150, w, h }, nullptr, parameter, 1.0 };
    };

    // Menus and lists choose "c", which is index 2. The drags show each control's scale: 20 pixels
    // up take the knob to 40 but FXSlider to 20, and 8 pixels down take the tuner to -80.
    return {
        { "QvStateButton", maker<QvStateButton>(), row (FXSwitch01_png, 26, 26, aSwitch), Kind::click, 1 },
        { "FXStateButton", maker<FXStateButton>(), row (FXSwitch01_png, 26, 26, aSwitch), Kind::click, 1 },
        { "QvRadioButton", maker<QvRadioButton> (nullptr, 1), row (StrumSEQ01_png, 26, 26, aMode), Kind::click, 1 },
        { "QvIndexButton", maker<QvIndexButton>(), row (ButtonLegato_png, 52, 34, aMode), Kind::click, 1 },
        { "QvPopUpIndexButton", maker<QvPopUpIndexButton> (names), row (noPicture, 52, 20, aStep), Kind::menu, 2 },
        { "FXComboBox", maker<FXComboBox> (names), row (IconSelection_png, 80, 26, aStep), Kind::list, 2, {}, false },
        { "QvComboBoxV1", maker<QvComboBoxV1> (names), row (noPicture, 80, 26, aStep), Kind::list, 2 },
        { "QvKnob", maker<QvKnob>(), row (Knob01_png, 54, 58, aLevel), Kind::drag, 40, { 0, -20 } },
        { "QvTuner", maker<QvTuner>(), row (NORXTuner01_png, 29, 43, aLevel), Kind::drag, -80, { 0, 8 } },
        { "QvSliderH", maker<QvSliderH>(), row (noPicture, 100, 20, aLevel), Kind::drag, 40, { 20, 0 } },
        { "FXSlider", maker<FXSlider>(), row (FXSlider01_png, 14, 204, aLevel), Kind::drag, 20, { 0, -20 } },
        { "QvTextSlider", maker<QvTextSlider>(), row (noPicture, 60, 26, aLevel), Kind::drag, 40, { 0, -20 } }
    };
}

struct BoundControl : testing::TestWithParam<Kind>, ControlBench
{
    BoundControl()
    {
        page.addAndMakeVisible (*control);
        binding().onParameterChange = [this] { ++changes; };
    }

    ParameterBinding& binding() const { return dynamic_cast<ParameterBinding&> (*control); }

    // Reads the value from the control itself and not from the parameter, so the two can be
    // compared. Combo box ids start at 1, hence the - 1. An index button has to be tried before
    // the last line, which would report only on or off.
    float getShown() const
    {
        // clang-format off
        if (auto* slider = dynamic_cast<juce::Slider*> (control.get()))     return (float) slider->getValue();
        if (auto* box = dynamic_cast<juce::ComboBox*> (control.get()))      return (float) box->getSelectedId() - 1;
        if (auto* button = dynamic_cast<QvIndexButton*> (control.get()))    return (float) button->getIndex();
        // clang-format on
        return dynamic_cast<juce::Button&> (*control).getToggleState() ? 1.0f : 0.0f;
    }

    void use()
    {
        if (kind.use == Kind::drag)
            dragBy (*control, kind.travel.x, kind.travel.y);
        else if (kind.use == Kind::list)
            driver.select (dynamic_cast<juce::ComboBox&> (*control), "c");
        else
            driver.click (centre);

        // A click may have opened a menu that waits for an answer. Plain buttons open none and
        // skip this.
        if (user.getNumOpen() > 0)
            user.choose ("c");
    }

    // The order of these members matters: control is built from kind, and centre from control. As
    // centre is a copy, it stays usable after the control is deleted.
    const Kind kind = GetParam();
    const int index = kind.spec.parameter;
    std::unique_ptr<juce::Component> control { kind.make (context, kind.spec) };
    const Point centre = control->getBounds().getCentre();
    int changes = 0;
};

TEST_P (BoundControl, FollowsWritesAndResets)
{
    use();
    EXPECT_EQ (value (index), kind.chosen);
    EXPECT_EQ (getShown(), kind.chosen);
    // One use must be exactly one complete gesture with a single value.
    EXPECT_EQ (host.take(), "(v)");
    EXPECT_GT (changes, 0);

    // A click with ctrl returns to the default of 0 and must not open a menu. More may follow the
    // first gesture in the log, so only its beginning is compared.
    driver.click (centre, Keys::ctrlModifier);
    EXPECT_EQ (value (index), 0.0f);
    EXPECT_EQ (getShown(), 0.0f);
    EXPECT_TRUE (host.take().starts_with ("(v)"));
    EXPECT_EQ (user.getNumOpen(), 0);

    changes = 0;
    setFromOutside (index, kind.chosen);
    EXPECT_EQ (getShown(), kind.chosen);
    // A write from outside is reported to the control exactly once.
    EXPECT_EQ (changes, 1);

    // The new control is made before the old one is deleted, so for a moment both are bound to the
    // same parameter. Neither that nor messages still waiting may send anything to the host.
    control.reset (kind.make (context, kind.spec));
    EXPECT_EQ (getShown(), kind.chosen) << "a new control starts from the parameter";
    pumpMessages();
    EXPECT_EQ (host.take(), "");
}

TEST_P (BoundControl, OffersAssignmentAndDescribesItself)
{
    driver.rightClick (centre);
    if (kind.assigns)
        driver.click (centre, Keys::altModifier);

    // The right click and the alt click each ask for an assignment, which gives the index twice.
    // The round brackets make a count and a value, so a kind without assignment expects an empty
    // list.
    EXPECT_EQ (assigned, std::vector<int> (kind.assigns ? 2 : 0, index));
    EXPECT_EQ (host.take(), "");

    EXPECT_EQ (dynamic_cast<juce::TooltipClient&> (*control).getTooltip(), parameters[index].description);
    EXPECT_EQ (control->getHelpText(), parameters[index].description);
    EXPECT_TRUE (control->getTitle().isNotEmpty());
}

TEST_P (BoundControl, DoesNothingWhileDisabledAndEndsItsGestureWhateverHappens)
{
    // The value is moved off its default first; otherwise a reset by the ctrl click could go
    // unnoticed.
    setFromOutside (index, kind.chosen);
    page.setEnabled (false);
    driver.click (centre, Keys::ctrlModifier);
    driver.rightClick (centre);
    driver.wheel (centre, 0.2f);
    dragBy (*control, 20, 20);
    page.setEnabled (true);
    EXPECT_EQ (host.take(), "");
    EXPECT_TRUE (assigned.empty());

    if (kind.use != Kind::drag)
        return;

    // Deletion comes second because the first round still needs the control.
    for (const auto deleted : { false, true })
    {
        setFromOutside (index, 0.0f);
        driver.press (centre);
        driver.dragTo (centre + kind.travel);
        // The gesture is still open here: begun and with a value, but not ended.
        EXPECT_EQ (host.take(), "(v");

        if (deleted)
            control = nullptr;
        else
            page.setEnabled (false);

        // Disabling or deleting the control in the middle of a drag has to close the gesture at
        // once. The moves and the release that follow must not send a second end.
        EXPECT_EQ (host.take(), ")");
        driver.dragTo (centre - kind.travel);
        driver.release();
        EXPECT_EQ (host.take(), "");
        page.setEnabled (true);
    }
}

// The kind's name becomes part of the test's name, so it may hold only letters, digits and
// underscores and must be unique.
INSTANTIATE_TEST_SUITE_P (Kit, BoundControl, testing::ValuesIn (getKinds()),
                          [] (const auto& test) { return test.param.name; });

}
}
