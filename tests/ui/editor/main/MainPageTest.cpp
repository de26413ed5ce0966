#include "base/engine/KeySwitches.h"
#include "support/ui/OpenEditor.h"
#include "ui/editor/main/MoxMainPanel.h"
#include "ui/editor/shell/QvAutomationWindowV1.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/QvTextSlider.h"

namespace norx
{
namespace
{
struct MainPage : testing::Test, OpenEditor
{
    template <typename Control>
    Control& find (const char* tooltipKey)
    {
        return driver.find<Control> (juce::translate (tooltipKey));
    }

    juce::String getLitArticulations()
    {
        juce::StringArray lit;

        for (const auto* key : { "PHC", "SusC", "NHC", "PMC", "SIOC", "LSC", "HPC", "SGC" })
            if (find<QvStateButton> (key).getToggleState())
                lit.add (key);

        return lit.joinIntoString (" ");
    }

    /** By a right click on the pan knob, unless the window is still open and lies over it. */
    QvAutomationWindowV1& openAssignments()
    {
        if (const auto* window = juce::TopLevelWindow::getTopLevelWindow (0);
            window == nullptr || ! window->isVisible())
            driver.rightClick (driver.centreOf (find<QvKnob> ("PAN")));

        EXPECT_EQ (juce::TopLevelWindow::getNumTopLevelWindows(), 1);
        return dynamic_cast<QvAutomationWindowV1&> (*juce::TopLevelWindow::getTopLevelWindow (0));
    }

    /** True if that closed the window. */
    bool assign (int row, const char* buttonKey)
    {
        auto& window = openAssignments();
        PageDriver hand (window);
        hand.find<juce::TableListBox>().selectRow (row);
        hand.click (hand.find (juce::translate (buttonKey)));
        return ! window.isVisible();
    }

    static constexpr int pan = "M-Pan"_param;
};
}

TEST_F (MainPage, ArticulationButtonsPressTheirKeySwitchesAndShowWhatIsPlayed)
{
    EXPECT_EQ (getLitArticulations(), "SusC");

    for (const auto* key : { "PHC", "NHC", "PMC", "PMC", "SusC", "SIOC", "LSC", "HPC", "SGC" })
    {
        driver.click (find<QvStateButton> (key));
        play();
        EXPECT_EQ (getLitArticulations(), key);
        EXPECT_EQ (processor->getInstrument().keyboard.getDisplayMode() == QvMidiKeyboardState::harmonics,
                   juce::String (key) == "NHC");
    }

    auto both = noteOn (KeySwitch::sustain);
    both.addEvents (noteOn (KeySwitch::palmMute), 0, -1, 1);
    play (both);
    EXPECT_EQ (getLitArticulations(), "SusC PMC");
}

TEST_F (MainPage, APianoThatIsPlayedWithTheComputersKeysKeepsThemWhileTheWheelTurnsANumber)
{
    auto& piano = driver.find<juce::MidiKeyboardComponent>();
    driver.click (driver.centreOf (*piano.getParentComponent()));
    EXPECT_TRUE (piano.hasKeyboardFocus (false));

    const auto panBefore = parameters()[pan].getValue();
    for (auto* part : driver.findAll())
        if (auto* number = dynamic_cast<QvTextSlider*> (part); number != nullptr && number->isShowing())
            driver.wheel (driver.centreOf (*number), 0.2f);

    EXPECT_NE (parameters()[pan].getValue(), panBefore);
    EXPECT_TRUE (piano.hasKeyboardFocus (false));
}

TEST_F (MainPage, EveryControlCanBeReachedAndMovesItsParameter)
{
    set ("Sound Mode"_param, 0);
    int numUsed = 0;

    for (auto* part : driver.findAll())
    {
        auto* bound = dynamic_cast<ParameterBinding*> (part);

        if (bound == nullptr || ! bound->isBound() || dynamic_cast<juce::ComboBox*> (part) != nullptr)
            continue;

        if (bound->getParameterIndex() == Param::riffPlay)      // the preset bar's: it would disable others
            continue;

        const auto before = bound->getParameterValue();
        const auto centre = driver.centreOf (*part);
        const auto isAtTop = before >= bound->getParameter()->maxValue;

        if (dynamic_cast<juce::Button*> (part) != nullptr)
            driver.click (*part);
        else
            driver.drag (centre, centre.translated (0, isAtTop ? 20 : -20));

        const auto springsBack = bound->getParameterIndex() == Param::pitchBend;
        EXPECT_EQ (std::abs (bound->getParameterValue() - before) < 0.001f, springsBack) << bound->getParameter()->name;
        ++numUsed;
    }

    EXPECT_GE (numUsed, 37) << "some can't be seen; the guitar's ten count, too";
}

TEST_F (MainPage, TheDoublingWidthChangesOnRelease)
{
    const auto centre = driver.centreOf (find<QvKnob> ("DoublingWidth"));
    driver.press (centre);
    driver.dragTo (centre.translated (0, -50));
    EXPECT_EQ (parameters().parameterInt ("M-Doubling Wid"_param), 15);
    driver.release();
    EXPECT_EQ (parameters().parameterInt ("M-Doubling Wid"_param), 35);
}

TEST_F (MainPage, ANumberTakesKeysThoughTheHostHadTheFocusWhenItWasTapped)
{
    driver.click (find<QvTextSlider> ("PAN"));
    juce::Component::unfocusAllComponents();
    driver.type ("-25");
    driver.pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (parameters().parameterInt (pan), -25);
}

TEST_F (MainPage, ANumberThatIsBeingTypedIsSavedToo)
{
    driver.click (find<QvTextSlider> ("PAN"));
    driver.type ("-25");
    driver.pressKey ('S', juce::ModifierKeys::ctrlModifier | juce::ModifierKeys::shiftModifier);
    EXPECT_EQ (parameters().parameterInt (pan), -25);
}

TEST_F (MainPage, ThePanKnobsRingIsLitFromTheMiddle)
{
    auto& knob = find<QvKnob> ("PAN");

    for (const auto value : { -100, 0, 100 })
    {
        set (pan, value);
        const auto picture = knob.createComponentSnapshot (knob.getLocalBounds());
        const auto isLit = [&picture] (int x) { return picture.getPixelAt (x, 28).getBlue() > 150; };

        EXPECT_EQ (isLit (7), value < 0) << value;
        EXPECT_EQ (isLit (46), value > 0) << value;
    }
}

TEST_F (MainPage, ControlsThatHaveNoEffectAreDisabled)
{
    EXPECT_FALSE (find<QvKnob> ("StereoDIC").isEnabled());
    driver.select (find<QvComboBoxV1> ("MicModeC_Electric"), TRANS ("stereoMode"));
    EXPECT_TRUE (find<QvKnob> ("StereoDIC").isEnabled());

    for (const auto playing : { 1, 0 })
    {
        set (Param::riffPlay, playing);
        EXPECT_EQ (find<QvComboBoxV1> ("PlayingModeSwitchC").isEnabled(), playing == 0);
        EXPECT_EQ (find<QvIndexButton> ("AutoLegatoModeSwitchC").isEnabled(), playing == 0);
    }
}

TEST_F (MainPage, TheKeyboardPlaysAndShowsTheHostsNotes)
{
    auto& keys = driver.find<QvMidiKeyboardV1>();
    const auto key = keys.getRectangleForKey (52).toNearestInt();

    driver.press (editor->getLocalPoint (&keys, juce::Point (key.getCentreX(), key.getBottom() - 5)));
    play();
    EXPECT_TRUE (driver.find<NoteLabel>().getText().endsWith ("E2"));
    driver.release();

    play (noteOn (60));
    EXPECT_TRUE (waitUntil ([this] { return processor->getInstrument().keyboard.isNoteOnForChannels (0xffff, 60); }));
}

/** These open the window of the assignments. */
using MainPageOnScreen = MainPage;

TEST_F (MainPageOnScreen, AControlIsGivenAControllerMovedToAnotherAndFreed)
{
    auto& map = parameters().ccMap;
    const int modulation = map[5];

    EXPECT_TRUE (assign (4, "__cpcAssign"));
    EXPECT_TRUE (assign (100, "__cpcAssign"));
    EXPECT_EQ (map[4], -1);
    EXPECT_EQ (map[100], pan);
    EXPECT_TRUE (parameters().isModified());

    {
        PageDriver hand (openAssignments());
        auto& table = hand.find<juce::TableListBox>();
        EXPECT_EQ (table.getSelectedRow(), 100);
        EXPECT_NE (table.getComponentForRowNumber (100), nullptr);
        EXPECT_TRUE (table.getModel()->getCellTooltip (100, 1).endsWith (" is attached to parameter M-Pan"));
        hand.savePicture ("assignments");
    }

    EXPECT_FALSE (assign (122, "__cpcClearCC"));        // the riffer's own
    EXPECT_EQ (map[100], pan);

    EXPECT_TRUE (assign (5, "__cpcClearCC"));
    EXPECT_EQ (map[100], -1);
    EXPECT_EQ (map[5], modulation);

    EXPECT_TRUE (assign (14, "__cpcAssign"));           // where it was at first
    EXPECT_FALSE (parameters().isModified());
}

TEST_F (MainPageOnScreen, AControlLearnsTheNextControllerAndFollowsIt)
{
    EXPECT_TRUE (assign (0, "__cpcMidiLearn"));
    EXPECT_TRUE (assign (100, "__cpcAssign"));          // from the list instead
    play (juce::MidiBuffer (juce::MidiMessage::controllerEvent (1, 21, 64)));
    EXPECT_EQ (parameters().ccMap[100], pan);
    EXPECT_EQ (parameters().ccMap[25], -1);

    EXPECT_TRUE (assign (0, "__cpcMidiLearn"));

    for (const auto value : { 0, 127 })
        play (juce::MidiBuffer (juce::MidiMessage::controllerEvent (1, 20, value)));

    EXPECT_EQ (parameters().ccMap[24], pan);
    EXPECT_EQ (find<QvKnob> ("PAN").getValue(), 100.0);
}

}
