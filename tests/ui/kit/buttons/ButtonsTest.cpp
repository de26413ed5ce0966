/*
 * Checks the kit's buttons by what a user sees and what reaches the parameters, the callbacks and
 * the host. Each test on the shared fixture adds its buttons to an empty page, clicks or drags
 * them through the driver, answers their menus as the scripted user, and reads back values, lit
 * states and callback counts. Changes from outside are mixed in, since a button has to follow its
 * parameter as well as write it. The last test opens real menus on the desktop, where their
 * position and the way they close matter.
 */
#include "../ControlBench.h"
#include "ui/kit/Screen.h"
#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/buttons/ImageSelectors.h"
#include "ui/kit/buttons/IndexButtons.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"

namespace norx
{
namespace
{

using namespace BinaryData;

struct Buttons : testing::Test, ControlBench
{
    // Places are 30 pixels apart and buttons 26 wide, so neighbours never overlap: places 0, 1 and
    // 2 start at x = 20, 50 and 80. Without a parameter the button is bound to none.
    static ControlSpec row (int place = 0, int parameter = noParameter)
    {
        return { FXSwitch01_png, { 20 + 30 * place, 20, 26, 26 }, nullptr, parameter };
    }

    // Declared before the controls and so destroyed after them, because radio buttons are given a
    // pointer to it.
    QvRadioGroup group;
    ControlSet controls { page, context };
};

TEST_F (Buttons, AMenuButtonReportsTheChoiceOrZero)
{
    std::vector<int> answers;
    auto& button = controls.add<QvPopUpClickButtonV1> (row(), QvPopUpClickButtonV1::numberedItems (3));
    button.setPopupCallback ([&] (int id) { answers.push_back (id); });

    driver.click (button);
    EXPECT_EQ (user.last().choices, juce::StringArray ("1", "2", "3"));
    user.choose ("2");
    driver.click (button);
    user.dismiss();

    // From here on this function supplies the menu in place of the numbered one, while the
    // callback set above still gets the answer.
    button.createMenu = [] {
        juce::PopupMenu menu;
        menu.addItem (7, "own");
        return menu;
    };
    driver.click (button);
    user.choose ("own");
    // In order: the second item, a menu closed without a choice, and the id from the button's own
    // menu.
    EXPECT_EQ (answers, (std::vector { 2, 0, 7 }));
}

TEST_F (Buttons, ADragExportsOnceAndAClickNever)
{
    struct Exporter : QvFileExporter
    {
        // The first export yields a file and later ones an empty name, which means there is
        // nothing to drag.
        juce::String exportToFile (int) override { return ++count == 1 ? "riff.mid" : ""; }
        int count = 0;
    } exporter;

    auto& button = controls.add<QvExportClickButton> (row(), exporter);
    // Set before the first click, so this also shows that a plain click on the export button stays
    // without effect.
    button.onClick = [] { ADD_FAILURE(); };

    driver.click (button);
    driver.drag (driver.centreOf (button), driver.centreOf (button).translated (60, 0), Keys::rightButtonModifier);
    EXPECT_EQ (exporter.count, 0) << "only the left button lets go of a file";

    dragBy (button, 60, 0);
    EXPECT_EQ (user.last().choices, juce::StringArray ("riff.mid"));
    dragBy (button, 60, 0);
    // The second drag did ask for a file, but got no name, so the user was offered just the one
    // from before.
    EXPECT_EQ (exporter.count, 2);
    EXPECT_EQ (user.asked.size(), 1u) << "nothing is dragged without a file";
}

TEST_F (Buttons, ANoteThatBeganAlwaysEnds)
{
    std::string played;
    // Held by a pointer of its own, not by the control set, so that the test can delete the button
    // while it is pressed.
    auto button = std::make_unique<QvMIDIClickButton> (row(), 40, [&] (const QvMidiEvent& event) {
        // The note's start and end carry the same 40 and 80, so only isNoteOn() tells them apart.
        EXPECT_TRUE (event.data1 == 40 && event.data2 == 80 && event.samplePosition == -1 && ! event.generated);
        played += event.isNoteOn() ? '+' : '-';
    });
    page.addAndMakeVisible (*button);
    const auto centre = driver.centreOf (*button);

    driver.click (centre);
    driver.press (centre);
    // Disabling the page ends the held note at once. The release that follows must not end it
    // again, and the click on the disabled button must not start one.
    page.setEnabled (false);
    EXPECT_EQ (played, "+-+-");

    driver.release();
    driver.click (centre);
    page.setEnabled (true);
    driver.press (centre);
    // Deleting a pressed button has to send the end of its note first, as nobody is left to hear
    // the release.
    button = nullptr;
    driver.release();
    EXPECT_EQ (played, "+-+-+-");
}

TEST_F (Buttons, TheLampFollowsItsSwitch)
{
    constexpr auto index = "M-Fret Sound"_param;
    auto& lamp = controls.add<QvStateIndicator> (row (0));
    // The lamp has no parameter of its own. It gets its state from this button, at the start, on a
    // click and on a change from outside.
    auto& button = controls.add<QvStateButton> (row (1, index), &lamp);
    EXPECT_TRUE (lamp.isOn());

    driver.click (button);
    EXPECT_FALSE (lamp.isOn());
    setFromOutside (index, 1.0f);
    EXPECT_TRUE (lamp.isOn());
}

TEST_F (Buttons, OneRadioButtonIsOnAndOnlyThatOneClicks)
{
    constexpr auto index = "S-TempoMode"_param;
    std::vector<QvRadioButton*> radios;
    std::vector<int> clicks;

    for (int i = 0; i < 3; ++i)
    {
        // All three share one group and one parameter, and each stands for the value i.
        radios.push_back (&controls.add<QvRadioButton> (row (i, index), &group, i));
        radios.back()->onClick = [&clicks, i] { clicks.push_back (i); };
    }

    const auto lit = [&] {
        std::string states;
        for (auto* radio : radios)
            states += radio->getToggleState() ? 'x' : '.';
        return states;
    };

    EXPECT_EQ (lit(), "x..");
    driver.click (*radios[2]);
    // A second click on the lit button leaves it lit and the value at 2, but still counts as a
    // click.
    driver.click (*radios[2]);
    EXPECT_EQ (lit(), "..x");
    // Values are plain steps here, not scaled to the range from 0 to 1.
    EXPECT_EQ (value (index), 2.0f);
    EXPECT_EQ (clicks, (std::vector { 2, 2 }));

    setFromOutside (index, 1.0f);
    EXPECT_EQ (group.getSelectedValue(), 1);
    // No button stands for 5, so the selection stays where it was. With -1 all go dark, yet the
    // parameter keeps its 1: setting the group does not write it.
    group.setSelectedValue (5);
    EXPECT_EQ (lit(), ".x.");
    group.setSelectedValue (-1);
    EXPECT_EQ (lit(), "...");
    EXPECT_EQ (value (index), 1.0f);
}

TEST_F (Buttons, AnIndexButtonGoesRoundItsRangeOrItsFrames)
{
    auto& bound = controls.add<QvIndexButton> (row (0, "AMP-Triple-PreODType"_param));
    auto& unbound = controls.add<QvIndexButton> ({ ButtonLegato_png, { 100, 20, 52, 34 } });
    auto& blank = controls.add<QvIndexButton> ({ noPicture, { 200, 20, 52, 34 } });

    // The bound button steps up and wraps from 3 to 2, the low end of its parameter's range. The
    // unbound one goes round its picture's three frames, 1, 2 and back to 0. Without a picture
    // there is nothing to step through, so the index stays 0.
    for (const auto& [button, expected] : { std::pair { &bound, "323" }, { &unbound, "120" }, { &blank, "000" } })
    {
        std::string steps;
        for (int i = 0; i < 3; ++i)
        {
            driver.click (*button);
            steps += std::to_string (button->getIndex());
        }
        EXPECT_EQ (steps, expected);
    }
}

TEST_F (Buttons, AnIndexMenuTicksTheValueAndChangesNothingWhenDismissed)
{
    constexpr auto index = "S-TempoMode"_param;
    auto& button = controls.add<QvPopUpIndexButton> (row (0, index), juce::StringArray ("a", "b", "c"));
    setFromOutside (index, 1.0f);

    driver.click (button);
    EXPECT_TRUE (button.isMenuShowing());

    std::string items;
    for (juce::PopupMenu::MenuItemIterator i (user.last().menu); i.next();)
        items += i.getItem().isTicked ? 'x' : '.';
    EXPECT_EQ (items, ".x.");

    user.dismiss();
    EXPECT_FALSE (button.isMenuShowing());
    EXPECT_EQ (button.getIndex(), 1);
    // setFromOutside() has emptied the log, so this shows that opening and dismissing the menu
    // sends the host neither a gesture nor a value.
    EXPECT_EQ (host.take(), "");
}

TEST_F (Buttons, ARowOfPicturesWritesTheChoiceAndHides)
{
    constexpr auto index = "FX-EQ-FilterType1"_param;
    constexpr Picture pictures[] = { FXFilterLocut_png, FXFilterLoshelf_png, FXFilterPeak_png };
    auto& chooser = controls.add<QvImageIndexButton> ({ .parameter = index }, pictures);

    EXPECT_EQ (chooser.getBounds(), juce::Rectangle (152, 26));
    // Nothing was clicked yet: the selection comes from the parameter's starting value.
    EXPECT_EQ (chooser.getSelectedIndex(), 2);
    // Three pictures have the indices 0 to 2; asking for one past the end gives a null image.
    EXPECT_TRUE (chooser.getNormalFrame (3).isNull());

    // The row is 152 wide, a third of it about 50.7, so x = 51 falls just inside the second
    // picture and writes 1.
    driver.click ({ 51, 10 });
    EXPECT_EQ (value (index), 1.0f);
    EXPECT_FALSE (chooser.isVisible());
}

TEST_F (Buttons, SomeActOnThePress)
{
    int clicks = 0;
    auto& pressed = controls.add<QvDStateButton> (row (0));
    auto& chooser = controls.add<QvPopupImageIndexButton> (
        row (1), std::vector<QvPopupImageIndexButton::Item> { { "Neck", getCachedImage (MenuLibraryNeck01_png) },
                                                              { "Bridge", getCachedImage (MenuLibraryBridge01_png) } });
    pressed.onClick = chooser.onClick = [&] { ++clicks; };

    driver.press (driver.centreOf (pressed));
    // Counted before the release. The later check for 1 shows that letting go adds no second
    // click.
    EXPECT_EQ (clicks, 1);
    driver.release();

    driver.press (driver.centreOf (chooser));
    EXPECT_EQ (user.getNumOpen(), 1);
    driver.release();
    user.dismiss();
    // The press on the chooser opened its menu, but only a choice counts as a click, not a
    // dismissal.
    EXPECT_EQ (clicks, 1);

    driver.click (chooser);
    user.choose ("Bridge");
    EXPECT_EQ (chooser.getSelectedIndex(), 1);
    EXPECT_EQ (clicks, 2);
}

TEST (MenusOnScreen, LieBesideTheirButtonWhichClosesThemAgain)
{
    const auto screen = getMainDisplayArea();
    // clang-format off
    const std::pair<juce::Point<int>, int> cases[]      // from the centre of the screen, and how many items
    {
        { { 0, 0 }, 8 }, { { 0, 0 }, 42 }, { { -600, -400 }, 8 }, { { 700, -400 }, 42 }, { { -600, 420 }, 42 },
        { { 700, 420 }, 8 }
    };
    // clang-format on

    for (const auto& [place, numItems] : cases)
    {
        SCOPED_TRACE (place.toString() + ": " + juce::String (numItems));
        std::vector<int> answers;
        QvPopUpClickButtonV1 button ({ FXSwitch01_png, { 0, 0, 26, 26 } },
                                     QvPopUpClickButtonV1::numberedItems (numItems));
        button.setLookAndFeel (&getLookAndFeelV1());
        button.setPopupCallback ([&] (int id) { answers.push_back (id); });
        button.setCentrePosition (screen.getCentre() + place);
        showOnDesktop (button);
        letTimersFire (300);        // a menu closes when the keys go elsewhere: a new window gets them late

        PageDriver driver (button);
        driver.click (button);
        const auto* menu = juce::Component::getCurrentlyModalComponent();
        ASSERT_NE (menu, nullptr);
        EXPECT_TRUE (screen.contains (menu->getScreenBounds()));
        // The button must stay uncovered, since the next press is meant for it and not for an
        // item.
        ASSERT_FALSE (menu->getScreenBounds().intersects (button.getScreenBounds()));

        // Pressing the button while its menu is open closes the menu with the answer 0, and the
        // same press must not open a new one: there is one answer, and nothing modal is left.
        driver.pressAgain (driver.centreOf (button));
        driver.release();
        EXPECT_TRUE (waitUntil ([&] { return ! answers.empty(); }, 5.0));
        EXPECT_EQ (answers, std::vector { 0 });
        EXPECT_EQ (juce::Component::getCurrentlyModalComponent(), nullptr);
    }
}

}
}
