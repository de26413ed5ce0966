/*
 * Opens the whole editor, reaches the settings window through its tab, and checks that choices
 * made there act outside it, and that a loaded song acts on it. Two drivers are at work, one for
 * the editor and one for the separate settings window. Much of this is finished by later messages,
 * hence the waiting.
 */
#include "support/ui/OpenEditor.h"
#include "ui/editor/settings/QvSettingsPanelV1.h"
#include "ui/kit/values/QvMultipleSlidersV1.h"

#include <juce_audio_utils/juce_audio_utils.h>

namespace norx
{

TEST (SettingsOnScreen, DisplaySettingsActOnTheWindowsAndEscapeCloses)
{
    OpenEditor open;
    const auto configFile = getConfigFile ("info", "NORX");
    // Kept so that the last line can put the file back, since the test writes preferences into it.
    const auto configAtStart = configFile.loadFileAsString();

    setPreference ("ScalingFactor", "150");         // in another instance

    auto& tab = open.driver.find<juce::Button> (TRANS ("Settings"));
    open.driver.click (tab);
    auto* window = findWindow<QvSettingsPanelV1>();
    ASSERT_NE (window, nullptr);

    {
        PageDriver driver (*window);
        driver.click (driver.find<juce::Button> (TRANS ("Display")));
        const auto boxes = driver.findAll<QvSimpleStateButton>();
        const auto lists = driver.findAll<juce::ComboBox>();

        auto& keyboard = open.driver.find<juce::MidiKeyboardComponent>();
        // Shrinking the snapshot to a single pixel blends the whole keyboard into one colour, so a
        // new skin shows without knowing where a key lies.
        const auto takeKeyboard = [&] {
            return keyboard.createComponentSnapshot (keyboard.getLocalBounds()).rescaled (1, 1).getPixelAt (0, 0);
        };

        const auto keyColour = takeKeyboard();
        driver.select (*lists[1], TRANS ("Dark Keys"));
        open.play();
        EXPECT_NE (takeKeyboard(), keyColour);

        EXPECT_TRUE (window->isAlwaysOnTop());
        boxes[0]->triggerClick();
        // triggerClick() only posts a message, so the result has to be waited for.
        EXPECT_TRUE (waitUntil ([&] { return ! window->isAlwaysOnTop(); }));

        EXPECT_EQ (lists[2]->getText(), "150");
        driver.select (*lists[2], "75");
        // Passes a host factor of 1 to have the scale worked out again: 75 percent times 1 gives
        // 0.75. The global scale belongs to the process, so it's set back to 100 percent below.
        open.editor->setScaleFactor (1.0f);
        EXPECT_EQ (juce::Desktop::getInstance().getGlobalScaleFactor(), 0.75f);
        driver.select (*lists[2], "100");
        open.editor->setScaleFactor (1.0f);
    }

    window->keyPressed (juce::KeyPress (juce::KeyPress::escapeKey));
    EXPECT_TRUE (waitUntil ([&] { return findWindow<QvSettingsPanelV1>() == nullptr && ! tab.getToggleState(); }));

    // Its tab fades it out, and the editor may go meanwhile.
    open.driver.click (tab);
    open.driver.click (tab);
    EXPECT_TRUE (waitUntil ([] { return findWindow<QvSettingsPanelV1>() == nullptr; }));

    // Opens and closes twice with no wait after the last click, so the editor may go while a
    // window is still closing.
    for (int click = 0; click < 4; ++click)
        open.driver.click (tab);

    configFile.replaceWithText (configAtStart);
}

TEST (SettingsOnScreen, TheVelocityLayersAreThoseOfTheSongThatWasLoaded)
{
    OpenEditor open;
    auto& hardest = open.processor->getInstrument().engine.getVelocityLayerThresholds().front();
    juce::MemoryBlock song;
    // The song is stored with 111 and the engine then set to 99, so the two readings below can't
    // be mistaken for each other.
    hardest = 111;
    open.processor->getStateInformation (song);
    hardest = 99;

    open.driver.click (open.driver.find<juce::Button> (TRANS ("Settings")));
    auto* window = findWindow<QvSettingsPanelV1>();
    ASSERT_NE (window, nullptr);

    PageDriver driver (*window);
    driver.find<juce::Button> (TRANS ("MIDI")).onClick();
    // The same component is read before and after loading, so the page that is already open has to
    // follow the song.
    const auto& handles = driver.find<QvMultipleSlidersV1>();
    EXPECT_EQ (handles.getValues().front(), 99);

    open.processor->setStateInformation (song.getData(), (int) song.getSize());
    open.waitUntilReady();
    EXPECT_EQ (handles.getValues().front(), 111);
}

}
