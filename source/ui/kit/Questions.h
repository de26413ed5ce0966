#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Every answer that comes later: boxes, menus, file choosers, files dragged out of the window. Message thread.

    Each call returns at once. Its callback runs later, when the box or menu has gone, and never after the end of the
    owner: it may capture the owner's `this`. What is open closes with its owner. Closing and Escape mean no, and so
    does a machine without a display. Texts are shown as they are given: translate them first. Callbacks may be empty.
*/
class Questions
{
public:
    using Answer = std::function<void (int)>;
    using FileAnswer = std::function<void (const juce::File&)>;

    /** "Warning", with OK. */
    static void warn (juce::Component& owner, const juce::String& message, std::function<void()> whenRead = {});

    /** "Warning", with OK and Cancel. */
    static void askOkCancel (juce::Component& owner, const juce::String& message, std::function<void (bool ok)>);

    /** Any box of up to three buttons. The last button answers 0 (no), those before it 1 and 2. */
    static void ask (juce::Component& owner, const juce::MessageBoxOptions&, Answer);

    /** Answers the chosen item's ID, or 0. The items' own actions are as safe as the callback. */
    static void showMenu (juce::Component& owner, juce::PopupMenu, const juce::PopupMenu::Options&, Answer);

    struct Chooser
    {
        juce::String title;
        juce::File start {};
        juce::String patterns {};     // "*.mid;*.midi"
    };

    /** The choosers call back only when something was chosen. Each replaces its owner's open one of the same kind. */
    static void chooseFileToOpen (juce::Component& owner, const Chooser&, FileAnswer);
    static void chooseFolder (juce::Component& owner, const Chooser&, FileAnswer);

    /** A name that fits no pattern gets the first one's extension. Asks before a file is replaced. */
    static void chooseFileToSave (juce::Component& owner, const Chooser&, FileAnswer);

    /** Offers copies of files to other programs, also after the owner's end. Call it from mouseDrag. */
    static void dragFilesOut (juce::Component& owner, const juce::StringArray& paths);

    /** What puts the questions before the user. The newest one that exists is used: tests make their own. */
    class Presenter
    {
    public:
        /** Whatever keeps a question open: it closes when this is let go. */
        using Open = std::shared_ptr<void>;

        virtual Open showBox (const juce::MessageBoxOptions&, Answer) = 0;
        virtual Open showMenu (const juce::PopupMenu&, const juce::PopupMenu::Options&, Answer) = 0;
        virtual Open showChooser (const Chooser&, int browserFlags, FileAnswer) = 0;
        virtual void dragFilesOut (juce::Component& source, const juce::StringArray& paths) = 0;

    protected:
        Presenter();
        virtual ~Presenter();

    private:
        Presenter* const previous;

        JUCE_DECLARE_NON_COPYABLE (Presenter)
    };
};

}
