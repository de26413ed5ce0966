#pragma once

#include "ui/kit/Questions.h"

namespace norx
{

/** While it exists, Questions come here instead of to the screen and stay open until the test answers them.
    Each answer goes to the newest open question, pumps messages, and fails the test if it doesn't fit. */
class ScriptedUser final : private Questions::Presenter
{
public:
    enum class Kind { box, menu, chooser, drag };

    struct Question
    {
        Kind kind {};
        juce::String title {}, message {};
        juce::StringArray choices {};       // buttons, menu items ("Submenu/Item") or dragged files
        juce::Rectangle<int> middleOf {};   // where a box appears on the screen
        juce::PopupMenu menu {};
        Questions::Chooser chooser {};
        int browserFlags = 0;
    };

    ScriptedUser() = default;

    /** Everything that was asked, oldest first. */
    std::vector<Question> asked;

    /** The last of them; without one the test ends. */
    const Question& last() const;
    int getNumOpen() const;

    /** The one that the next answer goes to. */
    const Question& getNewestQuestion() const { return asked[getNewestOpen().index]; }

    /** What choose() would take now; nothing for a chooser. */
    juce::StringArray getEnabledChoices() const;

    /** A box's button or a menu's enabled item, by its text. */
    void choose (const juce::String& text);
    void chooseFile (const juce::File&);

    /** Escape. */
    void dismiss();

private:
    struct Waiting
    {
        size_t index;
        std::function<void (int, const juce::File&)> answer;
    };

    Open showBox (const juce::MessageBoxOptions&, Questions::Answer) override;
    Open showMenu (const juce::PopupMenu&, const juce::PopupMenu::Options&, Questions::Answer) override;
    Open showChooser (const Questions::Chooser&, int browserFlags, Questions::FileAnswer) override;
    void dragFilesOut (juce::Component&, const juce::StringArray& paths) override;

    Open record (Question, std::function<void (int, const juce::File&)> answer);
    Waiting getNewestOpen() const;

    std::vector<std::weak_ptr<Waiting>> waiting;
};

}
