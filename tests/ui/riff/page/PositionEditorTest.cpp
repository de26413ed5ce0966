/*
 * Operates a position editor by dragging, wheel, keys and typing, and compares its text with the
 * expected bar, beat, sixteenth and tick. Every case is a pair of an action and a text, run from
 * the same starting position, so the cases don't depend on each other's values. A last check sets
 * a field through the accessibility interface.
 */
#include "../RiffRig.h"

#include "support/ui/PageDriver.h"
#include "ui/riff/page/NotePositionEditor.h"

namespace norx
{

TEST (PositionEditor, IsDraggedTurnedSteppedAndTyped)
{
    using Key = juce::KeyPress;
    using Keys = juce::ModifierKeys;

    RiffRig rig;
    juce::Component bar;
    NotePositionEditor editor (rig.riffer, NotePositionEditor::Kind::noteStart);
    bar.setSize (200, 26);
    bar.setWantsKeyboardFocus (true);
    bar.addAndMakeVisible (editor);
    editor.onEdit = [] (int tick) { return std::max (0, tick); };

    PageDriver hand (bar);
    // The children 0 to 3 are bar, beat, sixteenth and tick, from left to right in the text.
    const auto field = [&] (int index) { return editor.getChildComponent (index)->getBounds().getCentre(); };
    // An empty text just presses Return, which shows whether an earlier entry is still pending.
    const auto enter = [&] (const char* text) {
        hand.type (text);
        hand.pressKey (Key::returnKey);
    };
    const auto tab = [&] (Keys keys = {}) { hand.pressKey (Key::tabKey, keys); };
    // A double click opens the whole position as one text, so all four parts are typed at once.
    const auto typeAll = [&] (const char* text) {
        hand.doubleClick (field (0));
        enter (text);
    };

    // clang-format off
    const std::pair<std::function<void()>, const char*> cases[]
    {
        { [&] { hand.drag (field (0), field (0).translated (0, -10)); },                            "2.2.2.10" },
        { [&] { hand.drag (field (0), field (0).translated (0, -35)); },                            "5.2.2.10" },
        { [&] { hand.drag (field (0), field (0).translated (0, 90)); },                             "1.1.1.0" },
        { [&] { hand.wheel (field (2), -0.2f); },                                                   "2.2.1.10" },
        { [&] { hand.click (field (1)); enter ("05"); },                                            "3.1.2.10" },
        { [&] { hand.click (field (1)); hand.type ("123"); enter ("4"); },                          "2.2.4.10" },
        { [&] { hand.click (field (3)); hand.pressKey (Key::backspaceKey); enter ("7"); },          "2.2.2.17" },
        { [&] { hand.click (field (0)); hand.type ("9"); hand.pressKey (Key::escapeKey); },         "2.2.2.10" },
        { [&] { hand.click (field (0)); hand.type ("9"); hand.pressKey (Key::rightKey); enter (""); }, "2.2.2.10" },
        { [&] { hand.click (field (3)); hand.pressKey (Key::leftKey); hand.pressKey (Key::upKey); }, "2.2.3.10" },
        { [&] { hand.click (field (3)); hand.pressKey (Key::downKey); },                            "2.2.2.9" },
        { [&] { hand.click (field (0)); hand.type ("3"); tab(); hand.type ("4"); tab(); enter ("1"); }, "3.4.1.10" },
        { [&] { hand.click (field (2)); hand.type ("1"); tab (shift); enter ("4"); },               "2.4.1.10" },
        { [&] { hand.click (field (3)); hand.type ("7"); tab(); },                                  "2.2.2.7" },
        { [&] { hand.doubleClick (field (0)); hand.type ("4.1.1.0"); tab(); },                      "4.1.1.0" },
        { [&] { hand.doubleClick (field (0)); hand.doubleClick (field (2)); enter ("5.1.1.0"); },   "5.1.1.0" },
        { [&] { typeAll ("3.4.4.119"); },                                                           "3.4.4.119" },
        { [&] { typeAll ("1.1.1"); },                                                               "2.2.2.10" },
        { [&] { typeAll ("257.1.1.0"); },                                                           "2.2.2.10" }
    };
    // clang-format on

    int index = 0;

    // Values too large for a field may carry: beat 5 of bar 2 becomes 3.1.2.10. A whole text that
    // is incomplete, or names bar 257, leaves the position as it was.
    for (const auto& [use, expected] : cases)
    {
        // One bar of 1920, one beat of 480, one sixteenth of 120 and 10 ticks; counting from 1
        // except for the ticks, that reads 2.2.2.10.
        editor.setPosition (1920 + 480 + 130);
        use();
        EXPECT_EQ (editor.getText(), expected) << "case " << index;
        ++index;
    }

#if ! JUCE_WINDOWS       // there only a real window has anything for screen readers
    // The fraction is cut off, not rounded: 3.9 sets beat 3.
    editor.getChildComponent (1)->getAccessibilityHandler()->getValueInterface()->setValue (3.9);
    EXPECT_EQ (editor.getText(), "2.3.2.10");
#endif
}

}
