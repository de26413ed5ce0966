#include "support/ui/PageDriver.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/windows/ClickFocusKeeper.h"

#include <gtest/gtest.h>

namespace norx
{
namespace
{

#if JUCE_LINUX
/** Every press takes the focus away for the host's frame, and the news that it is back comes late. */
TEST (ClickInAHost, WhatItHasOpenedKeepsTheKeys)
{
    juce::Component page;
    juce::Label field;

    page.setSize (200, 100);
    page.setWantsKeyboardFocus (true);
    page.addAndMakeVisible (field);
    field.setBounds (0, 0, 100, 100);
    field.setEditable (true);

    PageDriver driver (page);
    page.grabKeyboardFocus();
    page.getPeer()->handleFocusLoss();
    driver.click (field);
    page.getPeer()->handleFocusGain();
    driver.type ("3/4");
    EXPECT_EQ (field.getText (true), "3/4");
}
#endif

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
