/*
 * Clicks through the pages and checks where the keyboard goes afterwards. The first test uses the
 * visible, enabled controls that are bound to a parameter, presses Return and the arrow keys after
 * each, and compares the values of the whole parameter table. The second makes sure that Tab moves
 * on inside a page that was clicked.
 */
#include "support/ui/OpenEditor.h"
#include "ui/effects/FXPanelWrapped.h"
#include "ui/kit/ParameterBinding.h"
#include "ui/kit/values/QvTextSlider.h"

namespace norx
{

/** They are meant for the song by then. */
TEST (KeysAfterClicks, WorkNoButtonAndNoList)
{
    using Key = juce::KeyPress;

    OpenEditor open;
    auto& driver = open.driver;

    const auto getValues = [&] {
        std::vector<float> values;
        for (const auto& row : parameterTable)
            values.push_back (open.parameters()[row.index].getValue());
        return values;
    };

    for (const auto* tab : { "Main", "Riffer", "Strummer", "Tab", "Amp", "FX" })
    {
        driver.click (driver.find<juce::Button> (TRANS (tab)));
        int numUsed = 0;

        // A click may delete other parts of the list, and a SafePointer then turns null, which the
        // cast below passes on as a null bound.
        for (const juce::Component::SafePointer part : driver.findAll())
        {
            const auto* bound = dynamic_cast<ParameterBinding*> (part.getComponent());

            // A part that lies under another one at its centre is skipped, as the click would
            // reach the other.
            if (bound == nullptr || ! bound->isBound() || dynamic_cast<juce::ComboBox*> (part.getComponent()) != nullptr
                || ! part->isEnabled() || driver.findPartAt (driver.centreOf (*part)) != part)
                continue;

            const auto name = tab + (": " + bound->getParameter()->name);
            driver.click (*part);

            if (dynamic_cast<QvTextSlider*> (part.getComponent()) != nullptr)
            {
                driver.type ("1");
                driver.pressKey (Key::returnKey);
            }

            open.play();
            const auto before = getValues();

            for (const auto key : { Key::returnKey, Key::downKey, Key::upKey })
            {
                driver.pressKey (key);
                EXPECT_EQ (getValues(), before) << name;
            }

            ++numUsed;
        }

        // Without this, a page on which no control was found would pass unnoticed.
        EXPECT_GT (numUsed, 0) << tab;
    }
}

TEST (KeysAfterClicks, TabGoesOnFromThePageThatWasClicked)
{
    OpenEditor open;
    auto& driver = open.driver;

    driver.click (driver.find<juce::Button> (TRANS ("FX")));
    auto& page = driver.find<FXPanelWrapped>();
    driver.click (page);
    driver.pressKey (juce::KeyPress::tabKey);
    // With true, children count too. Together the two lines say that the focus is on a part inside
    // the page.
    EXPECT_TRUE (page.hasKeyboardFocus (true));
    EXPECT_FALSE (page.hasKeyboardFocus (false));
}

}
