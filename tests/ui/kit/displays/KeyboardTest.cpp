/*
 * These tests click on the on-screen keyboard and compare the keys it reports, their places and
 * the notes held in QvMidiKeyboardState. The view scrolls a keyboard inside it, so a click at x in
 * the view lands at x plus the view position on the keyboard. The same state object takes notes
 * from the mouse and from noteOn().
 */
#include "support/ui/PageDriver.h"
#include "ui/kit/displays/QvMidiKeyboardV1.h"

#include <gtest/gtest.h>

namespace norx
{

TEST (Keyboard, EverySkinPlacesAndPlaysItsKeys)
{
    struct Case
    {
        int skin, height;
        juce::Range<float> cSharp;
    };

    QvMidiKeyboardState state;
    std::vector<int> played;
    // A release is stored as the negative note, so one list shows both the keys and the order of
    // press and release.
    state.onScreenKey = [&] (int note, int velocity) { played.push_back (velocity > 0 ? note : -note); };

    int skin = 0;
    QvMidiKeyboardComponentV1 view (state, skin);
    auto& keyboard = dynamic_cast<QvMidiKeyboardV1&> (*view.getViewedComponent());
    view.setSize (900, 135);
    PageDriver driver (view);

    for (const auto& expected : { Case { 0, 102, { 711, 724 } }, { 1, 99, { 710, 730 } }, { 2, 98, { 712, 722 } } })
    {
        // The view has to read this variable again in refreshSkin(); changing it alone is not the
        // whole switch.
        skin = expected.skin;
        view.refreshSkin();
        EXPECT_EQ (keyboard.getHeight(), expected.height);
        // With white keys 20 wide, the 35 of them below note 60 put its left edge at 700. Each
        // skin places the C sharp a little to the right of that.
        EXPECT_EQ (keyboard.getKeyPosition (61, 20.0f), expected.cSharp);
        EXPECT_EQ (view.getViewPositionX(), 20);

        played.clear();
        // Both clicks share one x. At y 30 the black key 61 lies on top, at y 90 only the white
        // key 60 is there.
        driver.click ({ 437, 30 });
        driver.click ({ 437, 90 });
        EXPECT_EQ (played, (std::vector { 61, -61, 60, -60 }));

        state.setDisplayMode (skin);

        for (const auto note : { 25, 48, 52, 54 })
            state.noteOn (2, note, 1.0f);

        driver.savePicture ("keyboard" + juce::String (skin));
        driver.savePicture ("keyboard" + juce::String (skin) + "-200", 2.0f);
    }

    // With a number outside the three skins above, the place of a key must stay unpainted.
    skin = 7;
    view.refreshSkin();
    EXPECT_TRUE (driver.takePicture().getPixelAt (430, 90).isTransparent());
}

TEST (Keyboard, NamesTheKeyUnderTheMouseAndLeavesNoNoteHanging)
{
    QvMidiKeyboardState state;
    const int skin = 0;
    juce::Component page;
    auto keyboard = std::make_unique<QvMidiKeyboardV1> (state, skin);
    page.setSize (1100, 120);
    page.addAndMakeVisible (*keyboard);
    PageDriver driver (page);

    EXPECT_TRUE (keyboard->getTooltip().isEmpty());
    driver.moveTo ({ 30, 90 });
    EXPECT_TRUE (keyboard->getTooltip().isNotEmpty());
    EXPECT_EQ (keyboard->getTooltip(), juce::translate (state.keyCaption (24)));

    driver.press ({ 450, 90 });
    EXPECT_TRUE (state.isNoteOn (1, 60));
    // The key is still held by the mouse, so the keyboard has to release note 60 while it is being
    // deleted.
    keyboard.reset();
    EXPECT_FALSE (state.isNoteOn (1, 60));
}

}
