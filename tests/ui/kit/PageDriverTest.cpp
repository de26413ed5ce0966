/*
 * Checks that simulated mouse, keyboard and file drops reach real JUCE controls as a user's would.
 * A small page holds a button, a knob and a label, and writes clicks, presses on its empty area
 * and dropped files into one log, so a single string shows both what arrived and in which order.
 * The tests run the same driver on a plain page, under a global scale factor, and on a real window
 * that another one covers for a while.
 */
#include "support/ui/PageDriver.h"
#include "ui/kit/Screen.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{
struct SamplePage : juce::Component, juce::FileDragAndDropTarget
{
    SamplePage()
    {
        int x = 0;

        for (auto* part : std::initializer_list<Component*> { &button, &knob, &label })
        {
            addAndMakeVisible (part);
            // The parts lie side by side, 100 pixels each: button from x = 0, knob from 100, label
            // from 200. The half of the page below them stays empty.
            part->setBounds (std::exchange (x, x + 100), 0, 100, 100);
        }

        button.onClick = [this] { log.add (juce::ModifierKeys::currentModifiers.isCtrlDown() ? "ctrl" : "click"); };
        knob.setRange (0.0, 1.0);
        // A drag of 100 pixels covers the whole range from 0 to 1, so 60 pixels upwards add 0.6.
        knob.setMouseDragSensitivity (100);
        knob.setDoubleClickReturnValue (true, 0.25);
        label.setEditable (false, true);
        setSize (300, 200);
    }

    // Only presses that no child takes get here, in practice those below y = 100.
    void mouseDown (const juce::MouseEvent& e) override
    {
        log.add ((e.mods.isPopupMenu() ? "menu " : "down ") + e.getPosition().toString());
    }

    bool isInterestedInFileDrag (const juce::StringArray&) override { return true; }
    void filesDropped (const juce::StringArray& files, int, int) override { log.addArray (files); }

    juce::TextButton button { "Play" };
    juce::Slider knob { juce::Slider::RotaryVerticalDrag, juce::Slider::NoTextBox };
    juce::Label label;
    juce::StringArray log;
};
}

TEST (PageDriver, UsesControlsAsAUserDoes)
{
    SamplePage page;
    PageDriver driver (page);

    driver.moveTo ({ 50, 50 });
    EXPECT_TRUE (page.button.isShowing() && page.button.isMouseOver());
    driver.click (driver.find<juce::Button> ("Play"));
    driver.click ({ 50, 50 }, PageDriver::Keys::ctrlModifier);
    driver.drag ({ 50, 50 }, { 50, 150 });      // released beside the button
    EXPECT_FALSE (page.button.isMouseOver());
    page.button.setEnabled (false);
    // A click on the disabled button must leave no entry, neither from the button nor from the
    // page behind it.
    driver.click ({ 50, 50 });
    driver.rightClick ({ 20, 150 });
    driver.dropFiles ({ 150, 50 }, { "riff.mid" });
    EXPECT_EQ (page.log.joinIntoString ("|"), "click|ctrl|menu 20, 150|riff.mid");

    // From 80 up to 20 is 60 pixels, which takes the knob from 0 to 0.6. The two clicks that
    // follow must not merge into a double click, or the knob would jump to its return value of
    // 0.25.
    driver.drag ({ 150, 80 }, { 150, 20 });
    driver.click ({ 150, 50 });
    driver.click ({ 150, 50 });
    EXPECT_NEAR (page.knob.getValue(), 0.6, 1e-6);
    driver.doubleClick ({ 150, 50 });
    EXPECT_EQ (page.knob.getValue(), 0.25);
    driver.wheel ({ 150, 50 }, 0.2f);
    const auto afterWheel = page.knob.getValue();
    EXPECT_GT (afterWheel, 0.25);
    // With Ctrl held a JUCE slider goes by the speed of the mouse instead of the distance, so only
    // the direction of the change can be checked.
    driver.drag ({ 150, 80 }, { 150, 20 }, PageDriver::Keys::ctrlModifier);     // hides the pointer
    EXPECT_GT (page.knob.getValue(), afterWheel);

    // The label opens its editor on a double click only. Return then commits the text, after
    // backspace has taken off the "2".
    driver.doubleClick ({ 250, 50 });
    driver.type ("Lead 12");
    driver.pressKey (juce::KeyPress::backspaceKey);
    driver.pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (page.label.getText(), "Lead 1");

    EXPECT_EQ (driver.savePicture ("sample-page", 2.0f).getWidth(), 600);
}

TEST (PageDriver, HitsTheSamePlacesInAZoomedWindow)
{
    // The factor holds for the whole process, so it is put back at the end. The checks in between
    // are all EXPECT, which go on after a failure, so that line is reached.
    juce::Desktop::getInstance().setGlobalScaleFactor (1.5f);
    SamplePage page;
    PageDriver driver (page);
    // Both points lie near an edge: if the factor were applied once too often, 96 would become 144
    // and miss the button, and 280 would become 420, beyond the page's width of 300.
    driver.moveTo ({ 96, 96 });
    EXPECT_TRUE (page.button.isMouseOver());
    driver.click ({ 280, 180 });
    EXPECT_EQ (page.log[0], "down 280, 180");
    juce::Desktop::getInstance().setGlobalScaleFactor (1.0f);
}

TEST (PageDriverOnScreen, UsesARealWindow)
{
    SamplePage page;
    PageDriver driver (page);
    driver.click (page.button);
    EXPECT_EQ (page.log[0], "click");

    // Windows lets clicks through where a window shows nothing.
    struct Cover : juce::Component, juce::Timer
    {
        void paint (juce::Graphics& g) override { g.fillAll (juce::Colours::black); }
        void timerCallback() override { setVisible (false); }
    };

    Cover cover;
    cover.setOpaque (true);
    cover.setBounds (page.getScreenBounds());
    cover.setAlwaysOnTop (true);    // or wine may put the page in front once more
    showOnDesktop (cover);
    // The cover hides itself after about 100 ms. The click has to wait for that, and then add the
    // second entry to the page's log.
    cover.startTimer (100);
    driver.click (page.button);
    EXPECT_FALSE (cover.isVisible()) << "it waits until the other window has gone";
    EXPECT_EQ (page.log.size(), 2);
}

}
