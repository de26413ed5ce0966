#include "support/ui/PageDriver.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/windows/ClickFocusKeeper.h"

#include <gtest/gtest.h>

namespace norx
{
namespace
{

/** Hears of the window's focus as under X11: only after the press that took it. */
struct LateControl : juce::Component
{
    void mouseDown (const juce::MouseEvent&) override
    {
        juce::MessageManager::callAsync ([peer = getPeer()] { peer->handleFocusGain(); });
    }
};

TEST (ClickFocusKeeper, TheClickedControlKeepsTheKeysWhenTheWindowGetsItsFocusLate)
{
    juce::Component page;
    LateControl control;
    ClickFocusKeeper keeper (page);

    page.setSize (200, 100);
    page.setWantsKeyboardFocus (true);
    page.addAndMakeVisible (control);
    control.setBounds (0, 0, 100, 100);
    control.setWantsKeyboardFocus (true);

    PageDriver driver (page);
    page.grabKeyboardFocus();
    page.getPeer()->handleFocusLoss();
    driver.click (control);
    EXPECT_TRUE (control.hasKeyboardFocus (false));

    // A control may hand the keys back later, and then they stay there.
    page.grabKeyboardFocus();
    pumpMessages();
    EXPECT_TRUE (page.hasKeyboardFocus (false));
}

TEST (ClickFocusKeeper, AButtonGetsTheKeysThroughTabOnly)
{
    juce::Component page;
    FXClickTextButton button;
    ClickFocusKeeper keeper (page);
    int presses = 0;

    page.setSize (200, 100);
    page.setWantsKeyboardFocus (true);
    page.addAndMakeVisible (button);
    button.setBounds (0, 0, 100, 100);
    button.onClick = [&] { ++presses; };

    PageDriver driver (page);
    driver.press (driver.centreOf (button));
    EXPECT_TRUE (page.hasKeyboardFocus (false)) << "later, a window that the click opens would lose them";
    driver.release();
    driver.pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (presses, 1);

    driver.pressKey (juce::KeyPress::tabKey);
    driver.pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (presses, 2);
}

}
}
