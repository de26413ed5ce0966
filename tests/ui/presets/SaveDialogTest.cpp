/*
 * Takes the save dialog from opening to the file it writes, and checks saving in place, which
 * either writes the current file without a word or falls back on the dialog. A test brings the
 * bench into a state with add() and edit(), acts through OpenSaveDialog, and then compares the
 * file on disk, isUnsaved() and getSaveDialog(). That pointer tells the outcome: it is null once a
 * save or Escape has closed the dialog, and set as long as a save was refused or is still to be
 * decided.
 */
#include "ui/kit/Screen.h"
#include "ui/kit/windows/WindowFamily.h"
#include "ui/presets/PresetBench.h"

namespace norx
{

using enum PresetKind;

TEST (PresetSaveDialogOnScreen, EveryKindsFieldsReachItsFile)
{
    using Field = PresetField;
    // The tooltip finds the control, the text is put into it, and the field says where the same
    // text must turn up in the saved record.
    struct Choice
    {
        const char* tooltip;
        Field field;
        const char* text;
    };

    // clang-format off
    const std::pair<PresetKind, std::vector<Choice>> cases[] =
    {
        { Global,       { { "PSDistBox", Field::distortion, "Metal" }, { "PSTypeBox", Field::type, "Ambience" } } },
        { FxReverb,     {} },
        { AmpPreset,    {} },
        { ChordBank,    { { "PSKeyBox", Field::key, "F#" } } },
        { StrumPattern, { { "PSSigBox", Field::timeSignature, "6/8" }, { "PSQuanBox", Field::quantize, "1/8" },
                          { "PSBPMLbl", Field::tempo, "97" } } },
        { Riff,         { { "PSTypeBox", Field::type, "Fill" } } },
    };
    // clang-format on

    for (auto [kind, choices] : cases)
    {
        SCOPED_TRACE ((int) kind);
        PresetBench bench (kind);
        bench.add ("sub/old");
        // Each kind has a category. The binding copies the table's entry, so adding to choices
        // leaves the constant table as it is.
        choices.push_back ({ "Cat", Field::category, "Funk" });
        const auto name = juce::String::fromUTF8 ("~Été 夜");

        OpenSaveDialog dialog (bench.windows);
        EXPECT_EQ (dialog.field ("PresetNameLbl").getText(), "old");

        for (const auto& choice : choices)
        {
            // The tempo is a label to type into; the other choices are combo boxes.
            if (choice.field == Field::tempo)
                dialog.enter (choice.tooltip, choice.text);
            else
                dialog.select (dialog.find<juce::ComboBox> (juce::translate (choice.tooltip)), choice.text);
        }

        // No notification is sent, so the dialog has to read the labels when it saves and can't
        // rely on having heard of each change.
        dialog.field ("AuthorLbl").setText ("Bo", juce::dontSendNotification);
        dialog.field ("PresetNameLbl").setText (name, juce::dontSendNotification);
        dialog.save();

        // The current file was "sub/old", so the dialog starts in that folder and the new name
        // lands beside it.
        const auto saved = PresetRecord::fromFile (bench.fileOf ("sub/" + name));
        EXPECT_EQ (saved.author, "Bo");
        for (const auto& choice : choices)
            EXPECT_EQ (getFieldText (saved, choice.field), choice.text);

        EXPECT_EQ (bench.current(), name);
        // The bench's own add() goes straight to the library and isn't counted; this one is the
        // dialog's.
        EXPECT_EQ (bench.numSaved, 1);
        EXPECT_EQ (bench.windows.getSaveDialog(), nullptr);
    }
}

TEST (PresetSaveDialogOnScreen, BadNamesTakenNamesAndFailuresLeaveItOpenAndTheWorkUnsaved)
{
    PresetBench bench (Riff);
    const auto taken = bench.add ("taken");
    const auto before = taken.loadFileAsString();
    // A folder with the full file name of the preset "blocked": the name itself is valid, but
    // writing to it fails.
    bench.fileOf ("blocked").createDirectory();
    bench.edit();

    OpenSaveDialog dialog (bench.windows);

    // clang-format off
    for (const auto& [name, complaint] : { std::pair ("", "EmptyNameWarning"), { "a.b", "InvalidNameWarning" },
                                           { "../up", "InvalidNameWarning" }, { "blocked", "Failed2SavePreset" },
                                           { "taken", "FileAlreadyExisted" } })
    // clang-format on
    {
        // "taken" comes last on purpose: the name stays in the field, and the save after the loop
        // uses it again.
        dialog.enter ("PresetNameLbl", name);
        dialog.save();
        EXPECT_EQ (bench.user.last().message, juce::translate (complaint));
        bench.user.dismiss();
        EXPECT_NE (bench.windows.getSaveDialog(), nullptr);
        EXPECT_TRUE (bench.isUnsaved());
    }

    // A bare component plays the question. It joins the dialog's family, and while the block
    // exists the attempt to close the dialog must do nothing.
    juce::Component question;
    joinWindowFamily (question, *dialog.getPage());
    std::optional<FamilyBlock> asking (question);
    dialog.getPage()->userTriedToCloseWindow();
    asking.reset();
    EXPECT_NE (bench.windows.getSaveDialog(), nullptr) << "the question could still save";

    EXPECT_EQ (taken.loadFileAsString(), before);
    EXPECT_EQ (bench.numSaved, 0);

    // The same name raises the same question, and this time the answer is OK: the file is
    // overwritten and the work counts as saved.
    dialog.save();
    bench.user.choose ("OK");
    EXPECT_NE (taken.loadFileAsString(), before);
    EXPECT_FALSE (bench.isUnsaved());
}

TEST (PresetSaveDialogOnScreen, BrowsingChoosesFolderAndNameAndEscapeCloses)
{
    PresetBench bench (FxEq);
    const auto elsewhere = bench.fileOf ("other/New");
    // Only the folder is made. Choosing the file must fill in folder and name without writing
    // anything; Return then does the saving.
    elsewhere.getParentDirectory().createDirectory();

    {
        OpenSaveDialog dialog (bench.windows);
        dialog.click (dialog.find<juce::Button> (TRANS ("__browse")));
        bench.user.chooseFile (elsewhere);
        EXPECT_FALSE (elsewhere.exists());
        dialog.pressKey (juce::KeyPress::returnKey);
        EXPECT_TRUE (elsewhere.existsAsFile());
    }

    OpenSaveDialog dialog (bench.windows);
    dialog.click (PageDriver::Point (300, 30));
    dialog.pressKey (juce::KeyPress::escapeKey);
    EXPECT_EQ (bench.windows.getSaveDialog(), nullptr);
    // The window is gone by now, so the key finds nobody and the driver reports that it wasn't
    // taken.
    EXPECT_FALSE (dialog.pressKey ('A')) << "it was on its way";
}

TEST (PresetSaveDialogOnScreen, TakesTheKeys)
{
    using Key = juce::KeyPress;
    PresetBench bench (AmpPreset);
    bench.add ("old");
    // Nothing is clicked before typing: the name field must have the keys from the start with its
    // text selected, or "Typed over" would be added to "old". Whatever use does has to end with
    // the dialog closed.
    const auto openAndType = [&] (const char* text, const std::function<void (OpenSaveDialog&)>& use) {
        OpenSaveDialog dialog (bench.windows);
        dialog.type (text);
        use (dialog);
        EXPECT_EQ (bench.windows.getSaveDialog(), nullptr) << text;
    };
    const auto chooseFrom = [&] (OpenSaveDialog& dialog, const char* list) {
        // An open list is a modal component on the desktop, while the dialog's own isn't. This may
        // be called only while the dialog is up, as without any modal component there is nothing
        // to ask.
        const auto isOpen = [] { return juce::Component::getCurrentlyModalComponent()->isOnDesktop(); };

        // A click that takes a busy machine long opens the list and closes it again.
        ASSERT_TRUE (waitUntil ([&] {
            dialog.click (dialog.find<juce::ComboBox> (juce::translate (list)));
            return isOpen();
        }));
        dialog.pressKey (Key::downKey);
        dialog.pressKey (Key::returnKey);
        // The list closes with a delay, and the window gets the keys back later still. Without
        // both waits the keys that follow could go to the wrong place. A failed ASSERT leaves only
        // this lambda; the test goes on.
        ASSERT_TRUE (waitUntil ([&] { return ! isOpen(); }));
        EXPECT_TRUE (waitUntil ([&] { return dialog.getPage()->getPeer()->isFocused(); }));
    };

    openAndType ("Typed over", [] (auto& dialog) { dialog.pressKey (Key::returnKey); });
    openAndType ("With a category", [&] (auto& dialog) {
        chooseFrom (dialog, "Cat");
        dialog.pressKey (Key::returnKey);
    });
    openAndType ("Not wanted", [&] (auto& dialog) {
        chooseFrom (dialog, "Cat");
        // After the list the name must be selected again, so this text replaces "Not wanted" as a
        // whole.
        dialog.type ("After the list");
        dialog.enter ("AuthorLbl", "Bo");
        dialog.pressKey (Key::returnKey);
    });
    openAndType ("Given up", [] (auto& dialog) { dialog.pressKey (Key::escapeKey); });
    openAndType ("Given up", [&] (auto& dialog) {
        chooseFrom (dialog, "Cat");
        dialog.pressKey (Key::escapeKey);
    });

    juce::StringArray names;
    for (const auto& record : bench.library.getRecords())
        names.add (record.name);
    // Sorting heeds case, which puts "old" behind the capitals. Neither "Not wanted" nor "Given
    // up" may appear: the one was typed over, the other ended with Escape.
    names.sort (false);
    EXPECT_EQ (names.joinIntoString ("|"), "After the list|Typed over|With a category|old");
}

TEST (PresetSaveDialogOnScreen, TabGoesFromTheNameToTheAuthorAndRoundAllTheRest)
{
    // clang-format off
    const std::pair<PresetKind, juce::String> cases[]
    {
        { Global,       "Category, Distortion, Type" },
        { FxEq,         "Category" },
        { AmpPreset,    "Category" },
        { ChordBank,    "Category, Key" },
        { StrumPattern, "Category, Tempo, Time signature, Quantize value" },
        { Riff,         "Category, Type" }
    };
    // clang-format on

    for (const auto& [kind, fields] : cases)
    {
        PresetBench bench (kind);
        bench.add ("old");
        OpenSaveDialog dialog (bench.windows);

        juce::StringArray reached;
        // One tab for each field of the kind and four for Author, Browse, Save and Close. For
        // Global that is 3 + 4 = 7, and the first tab already leaves the name.
        for (int i = 0; i < 4 + juce::StringArray::fromTokens (fields, ",", {}).size(); ++i)
        {
            dialog.pressKey (juce::KeyPress::tabKey);
            auto* control = juce::Component::getCurrentlyFocusedComponent();
            ASSERT_NE (control, nullptr);

            // While text is being edited the focus is on a child of the control, so one step up
            // gives the control that the page holds.
            if (control->getParentComponent() != dialog.getPage())
                control = control->getParentComponent();            // it is typed into

            const auto* button = dynamic_cast<juce::TextButton*> (control);
            reached.add (button != nullptr ? button->getButtonText() : control->getTitle());
        }

        EXPECT_EQ (reached.joinIntoString (", "), "Author, " + fields + ", Browse, Save, Close");

        dialog.pressKey (juce::KeyPress::escapeKey);

        // The same way without the mouse: name, tab, author, Return. The first dialog was closed
        // with Escape, so this one starts afresh.
        OpenSaveDialog next (bench.windows);
        next.type ("Mine");
        next.pressKey (juce::KeyPress::tabKey);
        next.type ("Bo");
        next.pressKey (juce::KeyPress::returnKey);
        EXPECT_EQ (PresetRecord::fromFile (bench.fileOf ("Mine")).author, "Bo") << (int) kind;
    }
}

TEST (PresetSaveDialogOnScreen, BlocksItsOwnInstanceAndLeavesTheKeysToOthers)
{
    PresetBench bench (AmpPreset);
    // The two desktop windows lie far apart, so a click meant for one can't land on the other.
    bench.page.setBounds (20, 20, 200, 200);
    showOnDesktop (bench.page);
    juce::Component another;
    juce::Label field;
    another.setBounds (20, 700, 200, 200);
    another.setWantsKeyboardFocus (true);
    another.addAndMakeVisible (field);
    field.setBounds (0, 0, 100, 30);
    showOnDesktop (another);

    OpenBrowser browser (bench.windows);
    OpenSaveDialog dialog (bench.windows);
    // Having the keys once isn't enough. The window is asked again after messages and 200 ms of
    // timers, which shows up one that gets the focus and then loses it to another.
    const auto hasKeys = [] (juce::Component& window) {
        const auto isFocused = [&] { return window.getPeer()->isFocused(); };
        const auto wasFocused = waitUntil (isFocused);
        pumpMessages();
        letTimersFire (200);        // everybody has heard of it
        return wasFocused && isFocused();
    };
    const auto keepsKeys = [&] (juce::Component& window) {
        PageDriver user (window);   // gives it the keys
        return hasKeys (window);
    };
    EXPECT_TRUE (hasKeys (*dialog.getPage()));

    for (auto* own : { &bench.page, browser.getPage() })
    {
        EXPECT_TRUE (own->isCurrentlyBlockedByAnotherModalComponent());
#if JUCE_LINUX      // elsewhere they hand them to the dialog at once
        EXPECT_TRUE (keepsKeys (*own)) << "a host's window may hold it";
        PageDriver (*own).click ({ 5, 5 });
        EXPECT_TRUE (hasKeys (*dialog.getPage())) << "whoever clicks there is shown why nothing happens";
#endif
    }

    EXPECT_TRUE (keepsKeys (another));
    // Editing text in a window outside the family, and ending it, must not make the dialog fetch
    // the keys back.
    field.showEditor();
    field.hideEditor (true);
    EXPECT_TRUE (hasKeys (another));
    EXPECT_TRUE (keepsKeys (*dialog.getPage()));
}

TEST (PresetSaveDialogOnScreen, MayGoWhileAFieldHasTheKeysWithoutBeingTypedInto)
{
    PresetBench bench (Riff);
    // These windows belong to the test and not to the bench, so they are destroyed first. That is
    // what is tried here: the dialog goes while the label has the focus but no editor.
    PresetWindows windows (bench.page, bench.context, Riff);
    OpenSaveDialog dialog (windows);
    auto& name = dialog.field ("PresetNameLbl");
    name.hideEditor (false);
    name.grabKeyboardFocus();
    EXPECT_TRUE (name.hasKeyboardFocus (false));
}

/** As after two quick tabs. A click into the one that was left would otherwise end both, and then go to what has gone. */
TEST (PresetSaveDialogOnScreen, OnlyOneFieldAtATimeIsTypedInto)
{
    PresetBench bench (Riff);
    OpenSaveDialog dialog (bench.windows);
    auto &name = dialog.field ("PresetNameLbl"), &author = dialog.field ("AuthorLbl");
    // Called directly, showEditor() leaves both fields open at once, which the click then has to
    // sort out.
    name.showEditor();
    author.showEditor();
    dialog.click (dialog.centreOf (name));
    EXPECT_TRUE (name.isBeingEdited());
    EXPECT_FALSE (author.isBeingEdited());

    dialog.getPage()->userTriedToCloseWindow();
    EXPECT_EQ (bench.windows.getSaveDialog(), nullptr);
}

TEST (PresetSaveDialogOnScreen, SavingInPlaceWritesOnlyTheCurrentFile)
{
    for (const auto kind : { Global, Riff })
    {
        PresetBench bench (kind);
        // Windows allows no question mark in a file name, so it is used only where paths are
        // separated by a slash. Saving in place must write back to that very file.
        const auto file = bench.add (juce::File::getSeparatorChar() == '/' ? "mine?" : "mine", "Jazz", "Cy");
        bench.edit();
        bench.windows.saveInPlace();
        EXPECT_FALSE (bench.isUnsaved());
        EXPECT_EQ (PresetRecord::fromFile (file).category, "Jazz");
        EXPECT_EQ (PresetRecord::fromFile (file).author, "Cy");
        EXPECT_TRUE (bench.user.asked.empty());

        bench.edit();
        // The new author is as long as the old one, so the size of the file doesn't give the
        // change away. What stands there now is someone else's work and must not be overwritten
        // unasked.
        file.replaceWithText (file.loadFileAsString().replace ("\"Cy\"", "\"Bo\""));       // by another guitar
        const auto others = file.loadFileAsString();
        bench.windows.saveInPlace();
        EXPECT_NE (bench.windows.getSaveDialog(), nullptr);
        EXPECT_EQ (file.loadFileAsString(), others);

        // A file that has vanished isn't created again in place; the work stays unsaved.
        file.deleteFile();
        bench.windows.saveInPlace();
        EXPECT_NE (bench.windows.getSaveDialog(), nullptr);
        EXPECT_FALSE (file.exists());
        EXPECT_TRUE (bench.isUnsaved());
    }
}

TEST (PresetSaveDialogOnScreen, WhatASongBringsIsNotSavedOverItsNamesakeUnasked)
{
    for (const auto kind : { Global, Riff })
    {
        PresetBench bench (kind);
        const auto file = bench.add ("Mine");
        // The song keeps the state of the first "Mine". The edit and the second add() then put one
        // more measure into the file of that name, so what the song brings back differs from what
        // the file holds.
        juce::MemoryBlock song;
        bench.processor->getStateInformation (song);
        bench.edit();
        bench.add ("Mine");
        const auto mine = file.loadFileAsString();

        bench.processor->setStateInformation (song.getData(), (int) song.getSize());
        pumpMessages();
        bench.windows.saveInPlace();
        EXPECT_NE (bench.windows.getSaveDialog(), nullptr);
        EXPECT_EQ (file.loadFileAsString(), mine);
    }
}

}
