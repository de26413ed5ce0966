/*
 * Tests the editor as a whole: its pages and tabs, its size and scale, and what survives closing
 * and opening it. Shell combines a test with an open editor on a running processor, which lives on
 * while the editor is closed and opened again. The fixture's driver is used for the first editor;
 * a reopened one gets a driver of its own. Displays, language and scale are shared by the process,
 * so tests that change them have to mind what they leave behind.
 */
#include "base/Language.h"
#include "support/ui/OpenEditor.h"
#include "ui/editor/main/MoxMainPanel.h"
#include "ui/editor/shell/WindowSizes.h"
#include "ui/performance/strum/StrumPatternInserter.h"
#include "ui/riff/page/QvRiffPanel.h"

namespace norx
{
namespace
{
struct Shell : testing::Test, OpenEditor
{
    // The instance stores them for the next one, and with them the riff page's size.
    ~Shell() override
    {
        // The editor goes first, so that nothing it stores while closing can replace the settings
        // put back below.
        closeEditor();
        parameters().settings = settingsBefore;
    }

    // The key is translated at each call, so the tab is found in whatever language is set at the
    // time.
    QvStateButton& tab (const char* key) { return driver.find<QvStateButton> (juce::translate (key)); }

    template <typename Part>
    bool shows() const
    {
        return ! driver.findAll<Part>().empty();
    }

    LibraryLoader& libraries = processor->getInstrument().libraries;
    const UserSettings settingsBefore = parameters().settings;
};
}

TEST_F (Shell, FromEveryPageEveryTabLeadsToItsOwn)
{
    // Must be in the order of the Page values, since a tab's position is cast to its page.
    constexpr const char* tabs[] { "Main", "Riffer", "Strummer", "Tab", "Amp", "FX" };

    for (const auto* from : tabs)
    {
        // Has to be a reference: the subtraction below needs the address within the array, which
        // gives 1 for "Riffer". A copy would lie elsewhere.
        for (const auto& to : tabs)
        {
            SCOPED_TRACE (juce::String (from) + " to " + to);
            const auto page = (Page) (&to - tabs);
            // All 36 pairs are tried, including a second click on the same tab, which must leave
            // its page open.
            driver.click (tab (from));
            driver.click (tab (to));

            for (const auto* other : tabs)
                EXPECT_EQ (tab (other).getToggleState(), other == to);

            EXPECT_EQ (processor->getInstrument().editorState.page, page);
            EXPECT_EQ (editor->getHeight(), page == Page::riff ? 748 : 640);
            EXPECT_EQ (shows<CornerResizer>(), page == Page::riff);
            EXPECT_EQ (shows<MoxMainPanel>(), page == Page::main);

            if (page != Page::riff)
            {
                EXPECT_EQ (shows<InstrumentBody>(), page != Page::amp);
            }
        }
    }
}

TEST_F (Shell, OpensAgainOnThePageAndAtTheSizeThatItWasLeftWith)
{
    editor->showRiffAtBar (0);
    editor->setSize (1300, 760);
    // A small display may not allow 1300 by 760, so the size expected is cut to what the editor
    // permits there.
    const auto size = editor->getLocalBounds().getIntersection (editor->getMaximumWindowSize());

    closeEditor();
    openEditor();
    EXPECT_EQ (editor->getLocalBounds(), size);

    PageDriver hand (*editor);
    EXPECT_TRUE (hand.find<QvStateButton> (TRANS ("Riffer")).getToggleState());
}

TEST_F (Shell, TheRiffPagesSizeStaysWithinItsLimitsAndSuitsTheDisplay)
{
    editor->showPage (Page::riff);
    const auto corner = driver.centreOf (driver.find<CornerResizer>());

    // Both drags go far beyond the limits, so the results are the limits themselves and don't
    // depend on the exact distance.
    driver.drag (corner, corner.translated (-300, -300));
    EXPECT_EQ (editor->getLocalBounds(), juce::Rectangle (1280, 748));
    driver.drag (corner, corner.translated (7000, 7000));
    EXPECT_EQ (editor->getLocalBounds(), editor->getMaximumWindowSize());

    // The maximum is 87 percent of the width and 90 percent of the height: 1740 by 900 here. For
    // 1366 by 768 that would be 1188 by 691, less than the page's own size, which is therefore
    // returned.
    EXPECT_EQ (WindowSizes::getMaximum ({ 2000, 1000 }, { 1280, 748 }), juce::Rectangle (1740, 900));
    EXPECT_EQ (WindowSizes::getMaximum ({ 1366, 768 }, { 1280, 748 }), juce::Rectangle (1280, 748));
}

TEST_F (Shell, FullSizeIsThatOfTheDisplayOnWhichTheWindowLies)
{
    // JUCE hands its list of displays out as const. Replacing the contents lets the test choose
    // its own screens, and the copy is put back at the end because the list serves the whole
    // process.
    auto& displays = const_cast<juce::Displays&> (juce::Desktop::getInstance().getDisplays()).displays;
    const auto displaysBefore = displays;
    displays.clear();

    // The larger display comes first in the list but lies to the right, from x = 1920, so list
    // order and position can't be confused.
    for (const auto area : { juce::Rectangle (1920, 0, 2560, 1440), juce::Rectangle (0, 0, 1920, 1080) })
    {
        juce::Displays::Display display {};
        display.totalArea = display.userArea = area;
        display.scale = 1.0;
        displays.add (display);
    }

    // 87 and 90 percent again: 1920 by 1080 gives 1670 by 972, and 2560 by 1440 gives 2227 by
    // 1296.
    const juce::Rectangle onSmallDisplay (1670, 972), onLargeDisplay (2227, 1296);
    auto& window = *editor->getTopLevelComponent();
    editor->showPage (Page::riff);

    for (const auto& [x, size] : { std::pair (100, onSmallDisplay), { 2000, onLargeDisplay } })
    {
        editor->setSize (1280, 748);
        // The left edge decides the display: 100 is on the small one and 2000 on the large one.
        window.setTopLeftPosition (x, 0);
        driver.click (driver.find (TRANS ("fullsizeBtn")));
        EXPECT_EQ (editor->getLocalBounds(), size);
        // The second click leaves full size and must bring back the size from before it.
        driver.click (driver.find (TRANS ("fullsizeBtn")));
        EXPECT_EQ (editor->getLocalBounds(), juce::Rectangle (1280, 748));

        const auto corner = driver.centreOf (driver.find<CornerResizer>());
        driver.drag (corner, corner.translated (7000, 7000));
        EXPECT_EQ (editor->getLocalBounds(), size);
    }

    // Stored there, and opened on the small one.
    closeEditor();
    openEditor();
    const PageDriver hand (*editor);
    // The stored size is that of the large display, and it's fitted to this one only some time
    // after opening.
    EXPECT_TRUE (waitUntil ([&] { return editor->getLocalBounds() == onSmallDisplay; }));
    EXPECT_TRUE (hand.find<juce::Button> (TRANS ("fullsizeBtn")).getToggleState());

    // One that is too small for the page as it was left.
    displays.getReference (1).userArea.setSize (1366, 768);
    closeEditor();
    openEditor();
    const PageDriver nextHand (*editor);
    // A SafePointer becomes null when its component is deleted, which shows whether fitting the
    // size has replaced the page.
    const juce::Component::SafePointer page (nextHand.findAll<QvRiffPanel>().front());
    EXPECT_TRUE (waitUntil ([&] { return editor->getLocalBounds() == juce::Rectangle (1280, 691); }));
    EXPECT_NE (page, nullptr) << "whoever has begun to use it would lose what is selected";
    displays = displaysBefore;
}

TEST_F (Shell, TheScaleIsTheUsersTimesTheHosts)
{
    setPreference ("ScalingFactor", "50");

    for (const auto host : { 3.0f, 2.0f })
    {
        editor->setScaleFactor (host);
        // The user's 50 percent halves the host's factor, so 3 gives 1.5 and 2 gives 1.
        EXPECT_FLOAT_EQ (juce::Desktop::getInstance().getGlobalScaleFactor(), host / 2.0f);
        // JUCE's own setScaleFactor() puts a transform on the editor. Together with the global
        // scale, that would enlarge it twice.
        EXPECT_FALSE (editor->isTransformed());
    }

    // What is chosen in one instance isn't undone by another that has been there before.
    OpenEditor second;
    setPreference ("ScalingFactor", "100");
    second.closeEditor();
    second.openEditor();
    EXPECT_FLOAT_EQ (juce::Desktop::getInstance().getGlobalScaleFactor(), 1.0f);
}

TEST_F (Shell, IsBusyWhileALibraryLoadsAndSaysWhenThatFailed)
{
    // Samples one pixel where the notice appears, so a colour other than the plain one means that
    // it's showing.
    const auto getNoticeColour = [this] { return driver.takePicture().getPixelAt (295, 140); };
    const auto plain = getNoticeColour();
    auto& selector = driver.find<QvPopupImageIndexButton>();
    EXPECT_EQ (selector.getSelectedIndex(), 1);

    driver.click (selector);
    user.choose (TRANS ("LibFinger"));          // it isn't installed
    // The name changes to the chosen library even though loading it is going to fail.
    EXPECT_EQ (libraries.getLibraryName(), "NORXFg");
    waitUntilReady();
    EXPECT_NE (getNoticeColour(), plain);
    driver.savePicture ("load-failed");

    // Hosts hide a window without closing it.
    selector.menuItemChosen (2);
    // The load may already be over by now, so neither state is required, only that the spinner
    // shows exactly while the editor is disabled.
    EXPECT_EQ (shows<QvSpinner>(), ! editor->isEnabled());
    editor->setVisible (false);
    // The load ends while the window is hidden, so on its return it must have caught up by itself.
    waitUntilReady();
    editor->setVisible (true);
    EXPECT_FALSE (shows<QvSpinner>());
    EXPECT_EQ (getNoticeColour(), plain);
}

TEST_F (Shell, MayCloseWithAMenuAndAWindowOpenDuringALoad)
{
    driver.click (driver.find<QvPopupImageIndexButton>());
    editor->showAutomationWindow (Param::capo);
    // Starts a load with a menu and a second window open. The editor then closes before anyone
    // waits for the load, which has to finish without it.
    libraries.reload();

    closeEditor();
    libraries.waitUntilLoaded();
    play (noteOn (52));
    EXPECT_EQ (user.getNumOpen(), 0);
    // Counts the windows of the whole process, so the automation window must have gone along with
    // the editor.
    EXPECT_EQ (juce::TopLevelWindow::getNumTopLevelWindows(), 0);
}

TEST_F (Shell, ATabBecomesTheRiffAlsoWhileThatPlays)
{
    const auto& riff = processor->getInstrument().riffer.getRiff();
    // Starts from an empty riff, so that bar 0 is free and anything the conversion writes moves
    // the first free bar on.
    processor->getInstrument().riffer.getEditCommands().newRiff ({});
    editor->showPage (Page::tab);
    set (Param::riffPlay, 1);
    ASSERT_TRUE (parameters().parameterOn (Param::riffPlay));
    ASSERT_EQ (findFirstFreeBar (riff), 0);

    driver.click (driver.find (TRANS ("TabConvert2Riff")));
    // A question may come up first; if it does, its first choice is taken.
    if (user.getNumOpen() > 0)
        user.choose (user.last().choices[0]);

    play();
    EXPECT_FALSE (parameters().parameterOn (Param::riffPlay));
    EXPECT_GT (findFirstFreeBar (riff), 0);
}

TEST_F (Shell, TwoWindowsShowTheirOwnInstruments)
{
    OpenEditor second;
    // Only the second instrument gets a note. Both then run, so a label listening to the wrong one
    // would show it.
    second.play (noteOn (52));
    play();
    EXPECT_NE (second.driver.find<NoteLabel>().getText(), "--");
    EXPECT_EQ (driver.find<NoteLabel>().getText(), "--");
}

TEST_F (Shell, PaintsAllOfItselfInEveryLanguage)
{
    set (Param::capo, 2);

    // Ends with 0, so that later tests find the default language again.
    for (const auto language : { 1, 2, 0 })
    {
        closeEditor();
        setLanguage (language);
        openEditor();

        PageDriver hand (*editor);
        // Each language gets its own note: 57, 62 and then 52.
        play (noteOn (52 + 5 * language));
        hand.savePicture (juce::String ("main-150-") + languages[language].name, 1.5f);

        const auto picture = hand.savePicture (juce::String ("main-") + languages[language].name);
        EXPECT_EQ (picture.getBounds(), juce::Rectangle (1280, 640));
        // The pixel in the last corner is opaque only if painting reaches the far edges.
        EXPECT_TRUE (picture.getPixelAt (1279, 639).isOpaque());
    }
}

TEST_F (Shell, AnotherLanguageReachesAllOfTheOpenWindow)
{
    // Visits the riff page first, so the change of language comes after more than one page has
    // been used.
    editor->showPage (Page::riff);
    editor->showPage (Page::main);

    for (const auto language : { Language::chinese, Language::french, Language::english })
    {
        setLanguage (language);
        // setLanguage() changes only the translations; the open window learns of it through this
        // update, for which play() allows time.
        processor->getInstrument().controller.postEditorUpdate (EditorUpdate::LanguageChanged);
        play();

        // Exactly one match in the new language means the text was changed and isn't there twice.
        for (const auto* key : { "Settings", "DB", "tuner6", "SusC", "PresetPrev" })
            EXPECT_EQ (driver.findAll (juce::translate (key)).size(), 1u) << key;

        driver.click (driver.find<QvPopupImageIndexButton>());
        EXPECT_TRUE (user.last().choices.contains (TRANS ("LibFinger")));
        driver.savePicture (juce::String ("changed-to-") + languages[language].name);
        user.dismiss();
    }

    EXPECT_TRUE (shows<MoxMainPanel>());
    EXPECT_EQ (processor->getInstrument().editorState.page, Page::main);
}

TEST (SideWindow, FollowsItsTabAndItsTabFollowsIt)
{
    struct Window : juce::Component
    {
        // Refuses to close as long as there are unsaved edits, by staying visible.
        void userTriedToCloseWindow() override { setVisible (hasUnsavedEdits); }
        bool hasUnsavedEdits = true;
    };

    const UserSettings settings;
    juce::ToggleButton tab;
    // Holds on to the tab and the settings, so both are declared before it and outlive it.
    SideWindow side (tab, settings, SideWindow::Manner::mayRefuseToClose, [] { return std::make_unique<Window>(); });

    const auto click = [&tab] {
        // The click is only posted, so messages have to run before its effect can be seen.
        tab.triggerClick();
        pumpMessages();
    };

    click();
    ASSERT_NE (side.get(), nullptr);
    EXPECT_TRUE (side.get()->isAlwaysOnTop());

    // The click switches the tab off, but the window refuses, so the tab has to be switched on
    // again to match it.
    click();
    ASSERT_NE (side.get(), nullptr);
    EXPECT_TRUE (tab.getToggleState());

    static_cast<Window*> (side.get())->hasUnsavedEdits = false;
    click();
    EXPECT_EQ (side.get(), nullptr);

    click();
    // Here the window hides itself without the tab. It must be deleted and the tab switched off
    // all the same, once messages have run.
    side.get()->setVisible (false);
    pumpMessages();
    EXPECT_EQ (side.get(), nullptr);
    EXPECT_FALSE (tab.getToggleState());
}

}
