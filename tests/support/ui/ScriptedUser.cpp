/*
 * Stands in for the user whom the program asks. The show methods store a Question in asked and,
 * through record(), a Waiting entry with its index and callback. Whoever asked owns that entry;
 * waiting has only weak pointers, so a question is open for as long as its owner keeps it. An
 * answer goes to the newest open entry, and messages are pumped after it.
 */
#include "support/ui/ScriptedUser.h"
#include "support/ui/Messages.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{
using Visitor = std::function<void (const juce::String& path, const juce::PopupMenu::Item&, bool enabled)>;

// Visits the entries that can be chosen, depth first. An entry counts as enabled only if the
// submenus around it are enabled too.
void visitItems (const juce::PopupMenu& menu, const Visitor& visit, const juce::String& path = {}, bool enabled = true)
{
    for (juce::PopupMenu::MenuItemIterator items (menu); items.next();)
    {
        const auto& item = items.getItem();

        if (item.subMenu != nullptr)
            visitItems (*item.subMenu, visit, path + item.text + "/", enabled && item.isEnabled);
        else if (! item.isSeparator && ! item.isSectionHeader)
            visit (path + item.text, item, enabled && item.isEnabled);
    }
}
}

const ScriptedUser::Question& ScriptedUser::last() const
{
    if (asked.empty())
        throw std::runtime_error ("Nothing was asked");

    return asked.back();
}

int ScriptedUser::getNumOpen() const
{
    return (int) std::count_if (waiting.begin(), waiting.end(), [] (const auto& one) { return ! one.expired(); });
}

// Returns a copy, so the callback survives even if its owner drops the entry while being answered.
ScriptedUser::Waiting ScriptedUser::getNewestOpen() const
{
    for (auto one = waiting.rbegin(); one != waiting.rend(); ++one)
        if (const auto open = one->lock())
            return *open;

    throw std::runtime_error ("No question is open");
}

juce::StringArray ScriptedUser::getEnabledChoices() const
{
    const auto& question = getNewestQuestion();
    // A menu's choices also hold its disabled entries, so those are left out here and the walk
    // below adds the enabled ones. A box has an empty menu, so the walk adds nothing to its
    // buttons.
    auto choices = question.kind == Kind::box ? question.choices : juce::StringArray();

    visitItems (question.menu, [&] (const juce::String& path, const auto&, bool enabled) {
        if (enabled)
            choices.add (path);
    });

    return choices;
}

void ScriptedUser::choose (const juce::String& text)
{
    const auto open = getNewestOpen();
    // This refers into asked, which a new question may reallocate, so it isn't used once the
    // answer is out.
    const auto& question = asked[open.index];
    std::optional<int> result;

    // Buttons count from 1, except that the last gives 0: of three, the results are 1, 2 and 0,
    // and a single button gives 0.
    if (question.kind == Kind::box && question.choices.contains (text))
        result = (question.choices.indexOf (text) + 1) % question.choices.size();

    visitItems (question.menu, [&] (const juce::String& path, const juce::PopupMenu::Item& item, bool enabled) {
        // The first enabled match wins. A full path tells apart items that have the same text in
        // different submenus.
        if (result.has_value() || ! enabled || (path != text && item.text != text))
            return;

        result = item.itemID;

        // Only queued here: run at once, the action could ask something new and move asked while
        // the walk still reads this menu.
        if (item.action != nullptr)
            juce::MessageManager::callAsync (item.action);
    });

    ASSERT_TRUE (result.has_value()) << text << " can't be chosen among: " << question.choices.joinIntoString (", ");
    open.answer (*result, {});
    pumpMessages();
}

void ScriptedUser::chooseFile (const juce::File& file)
{
    const auto open = getNewestOpen();
    ASSERT_TRUE (asked[open.index].kind == Kind::chooser) << "The open question is no chooser";
    open.answer (0, file);
    pumpMessages();
}

void ScriptedUser::dismiss()
{
    getNewestOpen().answer (0, {});
    pumpMessages();
}

ScriptedUser::Open ScriptedUser::record (Question question, std::function<void (int, const juce::File&)> answer)
{
    // The size before the push is the index that the question gets, and it stays right when the
    // vector grows.
    const auto open = std::make_shared<Waiting> (Waiting { asked.size(), std::move (answer) });
    asked.push_back (std::move (question));
    waiting.push_back (open);
    return open;
}

ScriptedUser::Open ScriptedUser::showBox (const juce::MessageBoxOptions& box, Questions::Answer answer)
{
    Question question { .kind = Kind::box, .title = box.getTitle(), .message = box.getMessage() };

    if (const auto* owner = box.getAssociatedComponent())
        question.middleOf = owner->getScreenBounds();

    for (int i = 0; i < box.getNumButtons(); ++i)
        question.choices.add (box.getButtonText (i));

    return record (question, [answer] (int result, const juce::File&) { answer (result); });
}

ScriptedUser::Open ScriptedUser::showMenu (const juce::PopupMenu& menu, const juce::PopupMenu::Options&,
                                           Questions::Answer answer)
{
    Question question { .kind = Kind::menu, .menu = menu };
    visitItems (menu, [&] (const juce::String& path, const auto&, bool) { question.choices.add (path); });
    return record (question, [answer] (int result, const juce::File&) { answer (result); });
}

ScriptedUser::Open ScriptedUser::showChooser (const Questions::Chooser& what, int flags, Questions::FileAnswer answer)
{
    auto open = record ({ .kind = Kind::chooser, .title = what.title, .chooser = what, .browserFlags = flags },
                        [answer] (int, const juce::File& file) { answer (file); });

    // Windows' dialog delivers messages while it closes.
    auto* dialog = open.get();
    // The deleter takes over the entry and drops it before it pumps, so the question no longer
    // counts as open while those messages run.
    return { dialog, [open = std::move (open)] (void*) mutable {
                open.reset();
                pumpMessages();
            } };
}

void ScriptedUser::dragFilesOut (juce::Component&, const juce::StringArray& paths)
{
    // Nobody waits for a drag, so it gets no entry: last() finds it, but no answer can go to it.
    asked.push_back ({ .kind = Kind::drag, .choices = paths });
}

}
