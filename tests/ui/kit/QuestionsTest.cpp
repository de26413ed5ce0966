/*
 * Checks how questions, menus and file choosers report their answers, and that nothing is reported
 * once the component that asked is gone. Most tests let a scripted user answer, which makes it
 * possible to delete the owner at awkward moments. The tests on screen do the same with real
 * windows. Each collects the answers in a list and compares it as a whole, so a late or double
 * answer shows up as an extra entry.
 */
#include "support/ui/PageDriver.h"
#include "support/ui/PausedWindowManager.h"
#include "support/ui/ScriptedUser.h"
#include "ui/kit/Screen.h"
#include "ui/kit/windows/QvAlertWindow.h"

#include <gtest/gtest.h>

namespace norx
{

TEST (Questions, AreAnsweredOnlyWhileTheirOwnerLives)
{
    ScriptedUser user;
    auto owner = std::make_unique<juce::Component>();
    std::vector<int> answers;
    const auto note = [&] (int answer) { answers.push_back (answer); };

    juce::PopupMenu menu, more;
    more.addItem (7, "Deep");
    // The scripted user names an entry by its path, so the item in this submenu is "More/Deep",
    // and its answer is its id, 7.
    menu.addSubMenu ("More", more);

    Questions::askOkCancel (*owner, "Sure?", note);
    user.choose ("OK");
    Questions::askOkCancel (*owner, "Sure?", note);
    user.dismiss();
    // Buttons count from 1 and the last one gives 0, so "Merge", the second of three, answers 2.
    const auto three = juce::MessageBoxOptions().withButton ("Replace").withButton ("Merge").withButton ("Cancel");
    Questions::ask (*owner, three, note);
    user.choose ("Merge");
    Questions::showMenu (*owner, menu, {}, note);
    user.choose ("More/Deep");

    Questions::showMenu (*owner, menu, {}, note);
    Questions::chooseFolder (*owner, { "First" }, {});
    Questions::chooseFolder (*owner, { "Second" }, {});
    // Three were asked but two are open: the second chooser took the place of the first, while the
    // menu stayed.
    EXPECT_EQ (user.getNumOpen(), 2);
    // This choice is already in the queue when the owner goes. If it still got through, a second 7
    // would stand in the answers.
    juce::MessageManager::callAsync ([&] { user.choose ("More/Deep"); });       // comes while a chooser closes
    owner.reset();
    pumpMessages();
    EXPECT_EQ (user.getNumOpen(), 0);

    owner = std::make_unique<juce::Component>();
    Questions::chooseFolder (*owner, { "Third" }, [&] (const auto&) { note (-1); });
    // The inner message is queued only when the outer one runs, so the owner goes later than
    // messages that were already waiting, while the chosen file is on its way. The -1 must then
    // never be noted.
    juce::MessageManager::callAsync ([&] { juce::MessageManager::callAsync ([&] { owner.reset(); }); }); // this too
    user.chooseFile (juce::File::getCurrentWorkingDirectory());
    // Shows that the nested message did run; otherwise the missing -1 would prove nothing.
    EXPECT_EQ (owner, nullptr);
    EXPECT_EQ (answers, (std::vector { 1, 0, 2, 7 }));
}

TEST (Questions, SavingAddsTheExtensionAndAsksAboutThatName)
{
    ScriptedUser user;
    juce::Component owner;
    // Only reserves a name that is not in use and deletes the file at the end. Nothing exists
    // there until create() below.
    const juce::TemporaryFile existing (".mid");
    const auto file = existing.getFile();
    juce::Array<juce::File> saved;
    const auto saveAs = [&] (const juce::File& typed) {
        Questions::chooseFileToSave (owner, { "Export", {}, "*.mid;*.midi" }, [&] (const auto& f) { saved.add (f); });
        user.chooseFile (typed);
    };

    // Typed without an extension, the name gets ".mid", the first of the patterns. No such file
    // exists yet, so it is saved without a question.
    saveAs (file.withFileExtension ({}));
    ASSERT_TRUE (file.create().wasOk());
    // The same name again, but now the file with the extension exists. The question must come
    // although the name as typed is still free, and "Cancel" saves nothing.
    saveAs (file.withFileExtension ({}));
    user.choose ("Cancel");
    // "MIDI" matches the second pattern whatever its case, so nothing is added to it.
    saveAs (file.withFileExtension ("MIDI"));
    // An empty file stands for a chooser closed without a choice, and adds nothing to the list.
    saveAs ({});
    EXPECT_TRUE (saved == (juce::Array<juce::File> { file, file.withFileExtension ("MIDI") }));
}

TEST (Questions, WithoutADisplayTheAnswerIsNoAndComesLater)
{
    if (hasDisplay())
        GTEST_SKIP();

    juce::Component owner;
    auto leaving = std::make_unique<juce::Component>();
    juce::PopupMenu menu;
    menu.addItem (1, "One");
    std::vector<int> answers;
    const auto note = [&] (int answer) { answers.push_back (answer); };

    Questions::askOkCancel (owner, "Sure?", note);
    Questions::askOkCancel (*leaving, "Answered, but too late", note);
    Questions::showMenu (owner, menu, {}, note);
    Questions::chooseFileToOpen (owner, { "Import" }, [&] (const auto&) { note (1); });
    Questions::dragFilesOut (owner, { "riff.mid" });
    // No callback may run inside the call that asks; callers can rely on finishing their own work
    // first.
    EXPECT_TRUE (answers.empty());
    leaving.reset();
    pumpMessages();
    // One 0 each from the first question and the menu. The question of the deleted owner stays
    // silent, and the chooser does not call back at all, or a 1 would follow.
    EXPECT_EQ (answers, (std::vector { 0, 0 }));
}

TEST (QuestionsOnScreen, RealWindowsAnswerAndCloseWithTheirOwner)
{
    auto owner = std::make_unique<juce::Component>();
    std::vector<int> answers;
    const auto note = [&] (int answer) { answers.push_back (answer); };

    Questions::askOkCancel (*owner, "Sure?", note);
    PageDriver box (*findWindow<QvAlertWindow>());
    box.click (box.find<juce::Button> ("OK"));
    Questions::askOkCancel (*owner, "Sure?", note);
    PageDriver (*findWindow<QvAlertWindow>()).pressKey (juce::KeyPress::escapeKey);
    EXPECT_TRUE (waitUntil ([&] { return answers.size() == 2; }));

    juce::PopupMenu menu;
    menu.addItem (1, "One");
    Questions::askOkCancel (*owner, "Sure?", note);
    Questions::showMenu (*owner, menu, {}, note);
    // The menu opens on top of the question and both are modal, so the owner has two layers to
    // close, and then the chooser as well.
    EXPECT_EQ (juce::Component::getNumCurrentlyModalComponents(), 2);
    Questions::chooseFileToOpen (*owner, { "Import" }, [&] (const auto&) { note (-1); });
    owner.reset();
    pumpMessages();
    // Nothing may be left on the desktop, and the answers below must still be the two from before
    // the owner went.
    EXPECT_EQ (juce::Desktop::getInstance().getNumComponents(), 0);
    EXPECT_EQ (answers, (std::vector { 1, 0 }));
}

#if JUCE_LINUX
TEST (QuestionsOnScreen, TheChooserWaitsForANameAndAsksInTheUsersLanguageBeforeItReplacesAFile)
{
    // JUCE shows its own chooser only where the platform offers none, and only that one can be
    // driven as a component.
    if (juce::FileChooser::isPlatformDialogAvailable())
        GTEST_SKIP();

    // One name exists and one is merely proposed. Typing the first has to replace the second
    // completely, which works only if the proposed name is selected when the keys arrive.
    const juce::TemporaryFile existing (".mid"), proposed (".mid");
    ASSERT_TRUE (existing.getFile().create().wasOk());
    juce::Component owner;
    juce::File chosen;

    // However late the window gets the keys, the name is selected then.
    auto busy = std::make_unique<PausedWindowManager>();
    Questions::chooseFileToSave (owner, { "Save", proposed.getFile(), "*.mid" }, [&] (const auto& f) { chosen = f; });
    busy->letItFrame (*juce::Component::getCurrentlyModalComponent());
    pumpMessages();
    busy.reset();

    PageDriver chooser (*juce::Component::getCurrentlyModalComponent());
    // Keys go to whatever has the focus, so typing waits until a text field has it.
    EXPECT_TRUE (waitUntil (
        [] { return dynamic_cast<juce::TextEditor*> (juce::Component::getCurrentlyFocusedComponent()) != nullptr; }));
    chooser.type (existing.getFile().getFileName());
    chooser.pressKey (juce::KeyPress::returnKey);
    ASSERT_TRUE (waitUntil ([&] { return juce::Component::getCurrentlyModalComponent() != chooser.getPage(); }));

    PageDriver question (*juce::Component::getCurrentlyModalComponent());
    EXPECT_EQ (question.getPage()->getName(), TRANS ("Warning"));
    question.click (question.find<juce::Button> (TRANS ("OK")));
    EXPECT_TRUE (waitUntil ([&] { return chosen == existing.getFile(); }));

    Questions::chooseFileToSave (owner, { "Save", proposed.getFile(), "*.mid" }, [&] (const auto& f) { chosen = f; });
    // Escape leaves the chooser without a callback, so the file chosen before must still stand.
    PageDriver (*juce::Component::getCurrentlyModalComponent()).pressKey (juce::KeyPress::escapeKey);
    EXPECT_TRUE (waitUntil ([] { return juce::Component::getCurrentlyModalComponent() == nullptr; }));
    EXPECT_EQ (chosen, existing.getFile());
}

TEST (QuestionsOnScreen, ANewFoldersNameIsTypedAtOnceAndItsQuestionGoesWithTheChooser)
{
    if (juce::FileChooser::isPlatformDialogAvailable())
        GTEST_SKIP();

    // Used as a folder here, hence no extension. It only needs a free name.
    const juce::TemporaryFile parent ("");
    ASSERT_TRUE (parent.getFile().createDirectory());
    auto owner = std::make_unique<juce::Component>();
    Questions::chooseFileToSave (*owner, { "Save", parent.getFile().getChildFile ("a.mid"), "*.mid" }, {});
    PageDriver chooser (*juce::Component::getCurrentlyModalComponent());

    // Returns once something other than the chooser is modal, which is the question for the name.
    const auto ask = [&] {
        chooser.click (chooser.find<juce::Button> (TRANS ("New Folder")));
        ASSERT_TRUE (waitUntil ([&] { return juce::Component::getCurrentlyModalComponent() != chooser.getPage(); }));
    };

    // However late the window gets the keys.
    auto busy = std::make_unique<PausedWindowManager>();
    ask();
    busy->letItFrame (*juce::Component::getCurrentlyModalComponent());
    pumpMessages();
    busy.reset();

    PageDriver question (*juce::Component::getCurrentlyModalComponent());
    question.type ("Mine");
    question.pressKey (juce::KeyPress::returnKey);
    EXPECT_TRUE (waitUntil ([&] { return parent.getFile().getChildFile ("Mine").isDirectory(); }, 5.0));
    // The chooser must be modal again before the next click on its button can count.
    ASSERT_TRUE (waitUntil ([&] { return juce::Component::getCurrentlyModalComponent() == chooser.getPage(); }));

    ask();
    const juce::Component::SafePointer secondQuestion (juce::Component::getCurrentlyModalComponent());
    // Checked directly after this, without handling messages: the question has to be hidden by the
    // time the owner's destructor returns.
    owner.reset();
    EXPECT_FALSE (secondQuestion->isVisible()) << "perhaps no message will ever close it";
}
#endif

}
