#include "base/Language.h"
#include "support/ui/PageDriver.h"
#include "support/ui/PausedWindowManager.h"
#include "ui/kit/Questions.h"
#include "ui/kit/Screen.h"
#include "ui/kit/windows/FocusReturner.h"
#include "ui/kit/windows/HostWindowWatcher.h"
#include "ui/kit/windows/QvAlertWindow.h"
#include "ui/kit/windows/QvTableListBoxV1.h"
#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/QvViewport.h"
#include "ui/kit/windows/QvWindowWhite.h"
#include "ui/kit/windows/WhiteComponent.h"
#include "ui/kit/windows/WindowFamily.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{

struct Riffs : QvTableListBoxModel
{
    Riffs()
    {
        table.getHeader().addColumn ("Name", 1, 200);
        table.getHeader().addColumn ("Tempo", 2, 100);
        table.getHeader().setSortColumnId (1, true);
        table.setSize (400, 200);
        table.updateContent();
    }

    int getNumRows() override { return 4; }
    void paintRowBackground (juce::Graphics&, int, int, int, bool) override {}
    void activateRow (int row) override { activated.push_back (row); }

    void paintCell (juce::Graphics& g, int row, int, int width, int height, bool) override
    {
        g.setColour (juce::Colours::black);
        g.drawText (std::array { "Boogie", "Chug", "Funk", "Shuffle" }.at ((size_t) row), 4, 0, width, height,
                    juce::Justification::centredLeft);
    }

    juce::Component* refreshComponentForCell (int row, int columnId, bool, juce::Component* existing) override
    {
        if (columnId != 2)
            return nullptr;

        auto* label = existing != nullptr ? static_cast<juce::Label*> (existing) : new juce::Label();
        label->setText (juce::String (90 + 10 * row), juce::dontSendNotification);
        return label;
    }

    std::vector<int> activated;
    QvTableListBoxV1 table { "riffs", this };
};

struct Instance
{
    Instance()
    {
        window.addChildComponent (page);
        joinWindowFamily (browser, page);
    }

    std::pair<bool, bool> blocked() const
    {
        return { page.isCurrentlyBlockedByAnotherModalComponent(),
                 browser.isCurrentlyBlockedByAnotherModalComponent() };
    }

    juce::Component window, page, browser;
};

}

TEST (AlertOnScreen, ClosingAQuestionNeverAgrees)
{
    setLanguageByName ("English");
    juce::Component owner;
    const auto box = juce::MessageBoxOptions()
                         .withTitle ("Warning")
                         .withMessage ("A folder of this name exists.")
                         .withButton ("Replace")
                         .withButton ("Merge")
                         .withButton ("Cancel");

    const auto answerWith = [&] (const juce::MessageBoxOptions& options, std::function<void (PageDriver&)> act) {
        int answer = -1;
        Questions::ask (owner, options, [&] (int given) { answer = given; });
        PageDriver driver (*findWindow<QvAlertWindow>());
        act (driver);
        EXPECT_TRUE (waitUntil ([&] { return answer >= 0; }));
        return answer;
    };

    for (const auto& [text, result] : { std::pair ("Replace", 1), { "Merge", 2 }, { "Cancel", 0 }, { "__close", 0 } })
        EXPECT_EQ (answerWith (box, [label = TRANS (text)] (auto& user) { user.click (user.find (label)); }), result);

    EXPECT_EQ (answerWith (box, [] (auto& user) { user.pressKey (juce::KeyPress::escapeKey); }), 0);
    EXPECT_EQ (answerWith (box,
                           [] (auto& user) {
                               user.savePicture ("alert");
                               user.savePicture ("alert-200", 2.0f);
                               user.pressKey (juce::KeyPress::returnKey);
                           }),
               1);
    EXPECT_EQ (answerWith (juce::MessageBoxOptions().withButton ("OK"),
                           [] (auto& user) { user.pressKey (juce::KeyPress::returnKey); }),
               0);
}

TEST (AlertOnScreen, BlocksTheWindowsOfItsOwnInstanceOnly)
{
    const std::pair all (true, true), none (false, false);
    Instance first, second, third;

    Questions::warn (first.browser, "One");
    const auto* firstBox = findWindow<QvAlertWindow>();
    EXPECT_EQ (first.blocked(), all);
    EXPECT_EQ (second.blocked(), none);

    Questions::warn (second.page, "Two");
    EXPECT_EQ (first.blocked(), all);
    EXPECT_EQ (second.blocked(), all);
    EXPECT_EQ (third.blocked(), none);
    EXPECT_FALSE (firstBox->isCurrentlyBlockedByAnotherModalComponent());

    Questions::warn (first.page, "Three");
    EXPECT_TRUE (firstBox->isCurrentlyBlockedByAnotherModalComponent());
}

TEST (FamilyBlockOnScreen, StandsBesideWhateverElseIsOpenInAnyOrder)
{
    const std::pair all (true, true), allButItsWindow (true, false), none (false, false);
    Instance first, second, third;
    const auto answerQuestion = [] {
        findWindow<QvAlertWindow>()->setVisible (false);
        pumpMessages();
    };

    Questions::warn (first.page, "One");
    std::optional<FamilyBlock> block (second.browser);
    const FamilyBlock lasting (third.browser);
    showOnDesktop (second.browser);
    showOnDesktop (third.browser);
    EXPECT_EQ (first.blocked(), all);
    EXPECT_EQ (second.blocked(), allButItsWindow);
    EXPECT_EQ (third.blocked(), allButItsWindow);

    answerQuestion();
    EXPECT_EQ (first.blocked(), none);
    EXPECT_EQ (second.blocked(), allButItsWindow);
    EXPECT_EQ (third.blocked(), allButItsWindow);

    Questions::warn (second.browser, "Two");
    EXPECT_EQ (second.blocked(), all);
    answerQuestion();
    EXPECT_EQ (second.blocked(), allButItsWindow);

    block.reset();
    pumpMessages();
    EXPECT_EQ (second.blocked(), none);
    EXPECT_EQ (third.blocked(), allButItsWindow);
}

TEST (FamilyBlockOnScreen, StandsAgainAsSoonAsNothingElseIsModal)
{
    const std::pair allButItsWindow (true, false);
    Instance first, second;
    juce::Label name;
    second.browser.addAndMakeVisible (name);

    // As a chooser is. Above its window the framework would look for that of the block until the stack is full.
    juce::Component chooser;
    showOnDesktop (chooser);
    chooser.enterModalState (false);
    const FamilyBlock block (second.browser);
    std::optional<FamilyBlock> another (first.browser);
    showOnDesktop (second.browser);
    chooser.exitModalState (0);
    pumpMessages();
    EXPECT_EQ (second.blocked(), allButItsWindow);

    name.showEditor();
    another.reset();
    pumpMessages();
    name.hideEditor (false);
    EXPECT_EQ (second.blocked(), allButItsWindow) << "the press that has ended the typing would get through";
}

TEST (FamilyBlockOnScreen, ItsWindowKeepsTheKeysAndItsChooserStaysInFrontThoughAnotherInstanceAsks)
{
    const auto hasKeys = [] (juce::Component* window) {
        const auto isFocused = [&] { return window != nullptr && window->getPeer()->isFocused(); };
        const auto wasFocused = waitUntil (isFocused, 5.0);
        pumpMessages();
        letTimersFire (200);        // everybody has heard of it
        return wasFocused && isFocused();
    };

    juce::Component another, page, dialog;
    Questions::warn (another, "Somebody else's");
    EXPECT_TRUE (hasKeys (findWindow<QvAlertWindow>()));

    page.setBounds (20, 20, 200, 200);
    dialog.setBounds (300, 300, 200, 200);
    dialog.setWantsKeyboardFocus (true);
    dialog.setAlwaysOnTop (true);
    joinWindowFamily (dialog, page);
    showOnDesktop (page);
    showOnDesktop (dialog);
    const FamilyBlock block (dialog);
    EXPECT_TRUE (hasKeys (&dialog));

    if (juce::FileChooser::isPlatformDialogAvailable())
        return;

    Questions::chooseFolder (dialog, { "Folder" }, {});
    auto* chooser = findWindow<juce::FileChooserDialogBox>();
    EXPECT_TRUE (hasKeys (chooser));
    PageDriver (page).click ({ 5, 5 });
    EXPECT_TRUE (hasKeys (chooser));
    EXPECT_EQ (findWindow<juce::Component>(), chooser);
}

#if JUCE_LINUX
TEST (HostWindowOnScreen, WhatWasOpenedFromItIsHiddenWithItButNotWhenItIsMinimised)
{
    juce::Component host, instrument, opened;
    host.setBounds (100, 100, 300, 200);
    instrument.setBounds (0, 0, 300, 200);

    showOnDesktop (host);
    instrument.addToDesktop (0, host.getWindowHandle());
    instrument.setVisible (true);

    const HostWindowWatcher watcher (instrument);
    joinWindowFamily (opened, instrument);
    opened.setBounds (500, 100, 100, 100);
    showOnDesktop (opened);
    EXPECT_TRUE (waitUntil ([&] { return X11Connection::isInUse (*instrument.getPeer()); }));

    host.getPeer()->setMinimised (true);
    EXPECT_TRUE (waitUntil ([&] { return host.getPeer()->isMinimised(); }));
    letTimersFire (500);        // the watcher has looked
    EXPECT_TRUE (opened.isVisible());

    host.getPeer()->setMinimised (false);
    EXPECT_TRUE (waitUntil ([&] { return ! host.getPeer()->isMinimised(); }));
    host.setVisible (false);
    EXPECT_TRUE (waitUntil ([&] { return ! opened.isVisible(); }));
}

TEST (HostWindowOnScreen, TheInstrumentHasItsKeysBackAfterTheHostWasMinimised)
{
    juce::Component host, instrument;
    host.setBounds (100, 100, 300, 200);
    instrument.setBounds (0, 0, 300, 200);
    instrument.setWantsKeyboardFocus (true);

    bool wantsKeys = true;
    const X11Connection x11;
    const FocusReturner returner (instrument, [&] { return wantsKeys; });
    showOnDesktop (host);
    instrument.addToDesktop (0, host.getWindowHandle());
    instrument.setVisible (true);

    const auto hasKeys = [&] { return instrument.getPeer()->isFocused(); };
    const auto minimiseAndRestore = [&] {
        EXPECT_TRUE (waitUntil ([&] {
            instrument.grabKeyboardFocus();
            return hasKeys();
        }));     // once it is shown
        pumpMessages();

        for (const bool minimised : { true, false })
        {
            host.getPeer()->setMinimised (minimised);
            EXPECT_TRUE (waitUntil ([&] { return host.getPeer()->isMinimised() == minimised; }));
        }
        EXPECT_TRUE (waitUntil ([&] { return host.getPeer()->isFocused(); }));
    };

    minimiseAndRestore();
    EXPECT_TRUE (waitUntil (hasKeys));

    wantsKeys = false;
    minimiseAndRestore();
    pumpMessages();
    letTimersFire (100);        // the returner has had its chance
    EXPECT_FALSE (hasKeys());
}

TEST (HostWindowOnScreen, TheInstrumentHasItsKeysBackAfterAQuestion)
{
    juce::Component host, instrument, unseen;
    host.setBounds (100, 100, 300, 200);
    instrument.setBounds (0, 0, 300, 200);
    instrument.setWantsKeyboardFocus (true);

    const X11Connection x11;
    const FocusReturner returner (instrument, [] { return false; });
    showOnDesktop (host);
    instrument.addToDesktop (0, host.getWindowHandle());
    instrument.setVisible (true);
    joinWindowFamily (unseen, instrument);

    for (auto* asking : { &instrument, &unseen })
    {
        EXPECT_TRUE (waitUntil ([&] {
            instrument.grabKeyboardFocus();
            return instrument.getPeer()->isFocused();
        }));
        pumpMessages();

        Questions::warn (*asking, "Read this");
        EXPECT_TRUE (waitUntil ([] { return findWindow<QvAlertWindow>()->getPeer()->isFocused(); }));
        PageDriver (*findWindow<QvAlertWindow>()).pressKey (juce::KeyPress::returnKey);
        EXPECT_TRUE (waitUntil ([] { return findWindow<QvAlertWindow>() == nullptr; }));

        juce::ChildProcess gnome;           // it gives them to the host, and later than others do
        EXPECT_TRUE (gnome.start ("xdotool windowfocus " + juce::String ((juce::int64) host.getWindowHandle())));
        EXPECT_TRUE (gnome.waitForProcessToFinish (5000));
        EXPECT_FALSE (instrument.getPeer()->isFocused());
        EXPECT_TRUE (waitUntil ([&] { return instrument.getPeer()->isFocused(); }));
        letTimersFire (100);                // or the host would seem to insist
    }
}
#endif

#if JUCE_LINUX
/** Until a new window has its place, whoever asks for that is told of the frame's: the corner of the screen. */
TEST (NewWindowsOnScreen, OpenWhereTheyWerePutHoweverLongTheWindowManagerTakes)
{
    struct Mark : juce::Component
    {
        void paint (juce::Graphics&) override { isPainted = true; }
        bool isPainted = false;
    };

    const X11Connection x11;
    juce::Component owner;
    juce::Component plain;
    QvWindowWhite white ("white");
    plain.setBounds (500, 300, 200, 100);
    white.setBounds (600, 400, 200, 100);

    const std::function<juce::Component&()> windows[] {
        [&]() -> juce::Component& { return showOnDesktop (plain), plain; },
        [&]() -> juce::Component& { return showOnDesktop (white), white; },
        [&]() -> juce::Component& { return Questions::warn (owner, "Careful"), *findWindow<QvAlertWindow>(); },
        [&]() -> juce::Component& {
            return Questions::chooseFolder (owner, { "Folder" }, {}), *juce::Component::getCurrentlyModalComponent();
        }
    };

    for (const auto& open : windows)
    {
        auto manager = std::make_unique<PausedWindowManager>();
        Mark mark;
        auto& window = open();
        const auto place = window.getPosition();
        window.addAndMakeVisible (mark);
        mark.setBounds (0, 0, 1, 1);

        manager->letItFrame (window);
        pumpMessages();
        EXPECT_TRUE (waitUntil ([&] { return mark.isPainted; }));
        manager.reset();

        // What was asked for before this one opened has been done when it is there.
        juce::Component last;
        last.setBounds (0, 0, 50, 50);
        showOnDesktop (last);
        EXPECT_TRUE (waitUntil ([&] { return X11Connection::isInUse (*last.getPeer()); }));
        pumpMessages();
        EXPECT_EQ (window.getPosition(), place) << typeid (window).name();
    }
}

/** Window managers forget what a hidden window had asked for. */
TEST (NewWindowsOnScreen, StayInFrontEachTimeTheyOpenAgain)
{
    const auto getFrontWindow = [] {
        juce::ChildProcess xprop;
        EXPECT_TRUE (xprop.start ("xprop -root _NET_CLIENT_LIST_STACKING"));
        return xprop.readAllProcessOutput().trim().fromLastOccurrenceOf ("0x", false, false).getHexValue64();
    };

    const X11Connection x11;
    juce::Component instrument;
    QvWindowWhite browser ("browser");
    instrument.setBounds (100, 100, 400, 300);
    browser.setBounds (300, 200, 400, 300);
    browser.setAlwaysOnTop (true);
    showOnDesktop (instrument);

    for (const bool fillsScreen : { false, true, true })
    {
        showOnDesktop (browser);
        EXPECT_TRUE (waitUntil ([&] { return browser.getPeer()->isFocused(); }));
        EXPECT_TRUE (waitUntil ([&] {
            instrument.toFront (true);
            return instrument.getPeer()->isFocused();
        }));
        letTimersFire (200);        // it has been raised, too
        EXPECT_EQ (getFrontWindow(), (juce::int64) browser.getPeer()->getNativeHandle());

        browser.setFullScreen (fillsScreen);
        browser.setVisible (false);
        EXPECT_EQ (browser.isFullScreen(), fillsScreen);
    }
    browser.setFullScreen (false);
    EXPECT_EQ (browser.getBounds(), juce::Rectangle (300, 200, 400, 300));
}
#endif

TEST (Tooltip, GoesWithThePointerToAnotherWindow)
{
    const UserSettings settings;
    juce::Component first, second;
    first.setSize (200, 100);
    second.setSize (200, 100);
    QvTooltipWindow tooltips (first, settings);
    PageDriver hand (first), otherHand (second);

    hand.moveTo ({ 50, 50 });
    tooltips.displayTip ({ 150, 150 }, "Turns the volume up");
    hand.moveTo ({ 60, 50 });
    EXPECT_TRUE (tooltips.isVisible());
    otherHand.moveTo ({ 50, 50 });
    EXPECT_FALSE (tooltips.isVisible());
}

TEST (WhiteWindowOnScreen, IsMovedResizedAndClosedThroughItsContent)
{
    setLanguageByName ("English");
    Riffs riffs;
    QvWindowWhite window ("presetWindow");
    WhiteComponent body (&window, true);
    body.addAndMakeVisible (riffs.table);
    riffs.table.setTopLeftPosition (20, 66);
    window.setContentNonOwned (&body, false);
    window.setBounds (100, 100, 440, 335);
    window.setVisible (true);
    PageDriver driver (window);

    driver.click ({ 60, 130 });
    driver.moveTo ({ 60, 180 });
    driver.savePicture ("white-window");
    driver.savePicture ("white-window-200", 2.0f);

    EXPECT_EQ (driver.takePicture().getPixelAt (2, 2).isOpaque(), showsTransparencyAsBlack());
    EXPECT_NE (dynamic_cast<juce::ResizableBorderComponent*> (window.getComponentAt (435, 200)), nullptr);
    EXPECT_EQ (window.getComponentAt (5, 200), &body);

    const auto before = window.getPosition();
    driver.drag ({ 100, 30 }, { 140, 50 });
    EXPECT_NE (window.getPosition(), before);
    EXPECT_EQ (body.getPosition(), juce::Point (0, 0));

    driver.click (*window.getCloseButton());
    EXPECT_FALSE (window.isVisible());

    window.enterModalState (false);
    EXPECT_TRUE (window.keyPressed (juce::KeyPress (juce::KeyPress::escapeKey)));
    EXPECT_FALSE (window.isVisible() || window.isCurrentlyModal());
}

TEST (Table, ActivatesRealRowsAndMovesCellsWithTheirColumns)
{
    Riffs riffs;
    PageDriver driver (riffs.table);

    driver.doubleClick ({ 50, 26 + 26 + 13 });
    driver.doubleClick ({ 50, 26 + 5 * 26 + 13 });      // below the last row
    driver.click ({ 50, 26 + 3 * 26 + 13 });
    EXPECT_TRUE (driver.pressKey (juce::KeyPress::returnKey));

    riffs.table.setMultipleSelectionEnabled (true);
    riffs.table.selectRangeOfRows (0, 1);
    driver.pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (riffs.activated, (std::vector { 1, 3 }));

    riffs.table.getHeader().setColumnWidth (1, 120);
    pumpMessages();
    ASSERT_EQ (driver.findAll<juce::Label>().size(), 4u);
    EXPECT_EQ (driver.find<juce::Label>().getBounds(), juce::Rectangle (120, 0, 100, 26));

    riffs.table.getHeader().setColumnVisible (2, false);
    pumpMessages();
    EXPECT_TRUE (driver.findAll<juce::Label>().empty());
}

TEST (Viewport, ScrollsFasterTheFurtherTheMouseIsOutAndStopsAtTheEnds)
{
    juce::ScrollBar bar (true);
    bar.setSize (15, 100);
    bar.setRangeLimits (0, 500);
    bar.setCurrentRange (0, 100);

    QvViewPortContentComponent content, ruler;
    content.setSize (300, 500);
    QvViewport viewport (content, nullptr, &bar), companion (ruler, nullptr, &bar);
    viewport.setSize (100, 100);

    struct Case
    {
        int from, mouse, maximumStep, to;
    };

    for (const auto& [from, mouse, maximumStep, to] : { Case { 200, 3, 30, 193 },
                                                        { 4, 3, 30, 0 },
                                                        { 200, -25, 40, 165 },
                                                        { 200, -25, 30, 170 },
                                                        { 200, 90, 30, 200 },
                                                        { 200, 91, 30, 201 },
                                                        { 390, 300, 30, 400 },
                                                        { 9999, 50, 30, 400 } })
    {
        content.setViewPositionY (from);
        viewport.autoScrollVertically (mouse, maximumStep);
        viewport.autoScrollHorizontally (mouse);
        EXPECT_EQ (content.getPosition(), juce::Point (0, -to)) << from << " " << mouse;
        EXPECT_EQ (ruler.getY(), -to);
    }

    QvViewPortContentComponent other;
    viewport.setViewedComponent (other);
    EXPECT_EQ (other.getY(), -400);
    EXPECT_EQ (content.getViewport(), nullptr);
}

}
