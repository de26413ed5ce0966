#include "ui/kit/Questions.h"
#include "ui/kit/Screen.h"
#include "ui/kit/Shared.h"
#include "ui/kit/looks/FileChooserLook.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/windows/FileDrag.h"
#include "ui/kit/windows/QvAlertWindow.h"

namespace norx
{

namespace
{
using Browser = juce::FileBrowserComponent;

std::unique_ptr<juce::AlertWindow> createAlertWindow (const juce::MessageBoxOptions& box)
{
    return std::unique_ptr<juce::AlertWindow> (getLookAndFeelWhite().createAlertWindow (
        box.getTitle(), box.getMessage(), box.getButtonText (0), box.getButtonText (1), box.getButtonText (2),
        box.getIconType(), box.getNumButtons(), box.getAssociatedComponent()));
}

template <typename Result>
Questions::Presenter::Open sayNo (const std::function<void (Result)>& answer)
{
    answer ({});
    return nullptr;
}

juce::TextEditor* findFileNameField (juce::Component& content)
{
    for (auto* part : content.getChildren())
        if (dynamic_cast<Browser*> (part) != nullptr)
            for (auto* field : part->getChildren())
                if (auto* name = dynamic_cast<juce::TextEditor*> (field))
                    return name;

    return nullptr;
}

/** The window has the keys only after a while, and would then take them itself if it wanted them. */
void giveKeys (juce::Component& window, juce::TextEditor& field)
{
    window.setWantsKeyboardFocus (false);
    field.setExplicitFocusOrder (1);
    field.grabKeyboardFocus();
}

/** The framework asks for it in a window of its own. */
void prepareFolderName (juce::FileChooserDialogBox& box)
{
    for (auto* part : box.getContentComponent()->getChildren())
        if (auto* button = dynamic_cast<juce::TextButton*> (part);
            button != nullptr && button->getButtonText() == TRANS ("New Folder"))
            button->onClick = [&box, ask = button->onClick] {
                ask();
                if (auto* question = dynamic_cast<juce::AlertWindow*> (juce::Component::getCurrentlyModalComponent()))
                {
                    joinWindowFamily (*question, box);
                    giveKeys (*question, *question->getTextEditor ("Folder Name"));
                }
            };
}

/** Escape closes, and when a file is saved its name can be typed over at once. */
void prepareFileName (juce::FileChooserDialogBox& box, bool saves)
{
    auto* name = findFileNameField (*box.getContentComponent());

    if (name == nullptr)
        return;

    name->onEscapeKey = [&box] { box.exitModalState (0); };

    if (! saves)
        return;

    name->setSelectAllWhenFocused (true);
    giveKeys (box, *name);
    prepareFolderName (box);
}

struct ScreenPresenter final : Questions::Presenter
{
    Open showBox (const juce::MessageBoxOptions& box, Questions::Answer answer) override
    {
        if (! hasDisplay())
            return sayNo (answer);

        auto window = createAlertWindow (box);
        window->setAlwaysOnTop (true);      // hosts keep the instrument's window above ordinary ones
        dynamic_cast<QvAlertWindow&> (*window).ask (
            [answer, isChoice = box.getNumButtons() > 1] (int result) { answer (isChoice ? result : 0); });
        return window;
    }

    Open showMenu (const juce::PopupMenu& menu, const juce::PopupMenu::Options& options,
                   Questions::Answer answer) override
    {
        if (! hasDisplay() || menu.getNumItems() == 0)
            return sayNo (answer);

        // The framework can only close all menus: once ours has gone, that would hit somebody else's.
        const auto isOpen = std::make_shared<bool> (true);
        juce::PopupMenu (menu).showMenuAsync (options, [isOpen, answer] (int id) {
            *isOpen = false;
            answer (id);
        });
        return { nullptr, [isOpen] (void*) {
                    if (*isOpen)
                        juce::PopupMenu::dismissAllActiveMenus();
                } };
    }

    Open showChooser (const Questions::Chooser& what, int flags, Questions::FileAnswer answer) override
    {
        if (! hasDisplay())
            return sayNo (answer);

        auto open = std::make_shared<juce::FileChooser> (what.title, what.start, what.patterns);
        open->launchAsync (flags, [answer] (const juce::FileChooser& done) { answer (done.getResult()); });

        if (auto* box = dynamic_cast<juce::FileChooserDialogBox*> (juce::Component::getCurrentlyModalComponent()))
        {
            box->setLookAndFeel (&Shared<FileChooserLook>::get());
            box->setBackgroundColour (box->findColour (juce::AlertWindow::backgroundColourId));
            box->getContentComponent()->resized();      // its title takes the colour only then
            box->setAlwaysOnTop (true);
            prepareFileName (*box, (flags & Browser::saveMode) != 0);
        }

        return open;
    }

    void dragFilesOut (juce::Component& source, const juce::StringArray& paths) override
    {
        if (hasDisplay())
            norx::dragFilesOut (source, paths);
    }
};

Questions::Presenter* newestPresenter = nullptr;

Questions::Presenter& getPresenter()
{
    if (newestPresenter == nullptr)
    {
        static ScreenPresenter screen;      // stays at the bottom of the pile from here on
    }

    return *newestPresenter;
}

/** A question that waits for its answer or for the end of its owner. */
class Pending final : private juce::ComponentListener
{
public:
    Pending (juce::Component& asking, int kindOfChooser) : owner (asking), chooserFlags (kindOfChooser)
    {
        owner.addComponentListener (this);
    }

    ~Pending() override { owner.removeComponentListener (this); }

    /** Calls show with the function that takes the answer. */
    template <typename... Result, typename Show>
    static void start (juce::Component& owner, int chooserFlags, std::function<void (Result...)> callback, Show show)
    {
        if (chooserFlags != 0)
            close ([&] (const Pending& other) { return &other.owner == &owner && other.chooserFlags == chooserFlags; });

        const auto pending = all.emplace_back (std::make_shared<Pending> (owner, chooserFlags));

        // A message of its own: a chooser can't be deleted inside its callback, nor an owner inside its question.
        const juce::Component::SafePointer alive (&owner);
        pending->open = show ([weak = std::weak_ptr (pending), alive, callback] (Result... result) {
            juce::MessageManager::callAsync ([=] {
                const auto* answered = weak.lock().get();
                if (close ([=] (const Pending& other) { return &other == answered; }) && alive != nullptr)
                    juce::NullCheckedInvocation::invoke (callback, result...);
            });
        });
    }

private:
    static bool close (const std::function<bool (const Pending&)>& isMeant)
    {
        // All leave the list before the first one closes: that may start or end other questions, and Windows'
        // file dialog delivers messages meanwhile, perhaps another answer or the owner's end.
        const auto meant =
            std::stable_partition (all.begin(), all.end(), [&] (const auto& one) { return ! isMeant (*one); });
        std::vector closing (meant, all.end());
        all.erase (meant, all.end());

        const auto found = ! closing.empty();
        while (! closing.empty())
            closing.pop_back(); // the newest first: it may lie over the others
        return found;
    }

    void componentBeingDeleted (juce::Component&) override
    {
        close ([this] (const Pending& other) { return &other.owner == &owner; });
    }

    static inline std::vector<std::shared_ptr<Pending>> all;

    juce::Component& owner;
    const int chooserFlags;
    Questions::Presenter::Open open;
};

juce::MessageBoxOptions makeWarning (const juce::String& message)
{
    return juce::MessageBoxOptions()
        .withIconType (juce::MessageBoxIconType::WarningIcon)
        .withTitle (TRANS ("Warning"))
        .withMessage (message)
        .withButton (TRANS ("OK"));
}

void choose (juce::Component& owner, const Questions::Chooser& what, int flags, Questions::FileAnswer callback)
{
    const Questions::FileAnswer ifChosen = [callback] (const juce::File& file) {
        if (file != juce::File() && callback != nullptr)
            callback (file);
    };

    Pending::start (owner, flags, ifChosen,
                    [&] (auto answer) { return getPresenter().showChooser (what, flags, answer); });

    if (auto* box = dynamic_cast<juce::FileChooserDialogBox*> (juce::Component::getCurrentlyModalComponent()))
        joinWindowFamily (*box, owner);
}

juce::File withFittingExtension (const juce::File& file, const juce::String& patterns)
{
    const auto list = juce::StringArray::fromTokens (patterns.removeCharacters (" "), ";,", {});

    for (const auto& pattern : list)
        if (file.getFileName().matchesWildcard (pattern, true))
            return file;

    return juce::File (file.getFullPathName() + list[0].fromLastOccurrenceOf ("*", false, false));
}
}

Questions::Presenter::Presenter() : previous (std::exchange (newestPresenter, this)) {}
Questions::Presenter::~Presenter() { newestPresenter = previous; }

void Questions::warn (juce::Component& owner, const juce::String& message, std::function<void()> whenRead)
{
    ask (owner, makeWarning (message), [whenRead] (int) { juce::NullCheckedInvocation::invoke (whenRead); });
}

void Questions::askOkCancel (juce::Component& owner, const juce::String& message, std::function<void (bool)> callback)
{
    ask (owner, makeWarning (message).withButton (TRANS ("Cancel")), std::move (callback));
}

void Questions::ask (juce::Component& owner, const juce::MessageBoxOptions& box, Answer callback)
{
    const auto ownedBox = box.withAssociatedComponent (&owner);
    Pending::start (owner, 0, std::move (callback),
                    [&] (auto answer) { return getPresenter().showBox (ownedBox, answer); });
}

void Questions::showMenu (juce::Component& owner, juce::PopupMenu menu, const juce::PopupMenu::Options& options,
                          Answer callback)
{
    for (juce::PopupMenu::MenuItemIterator items (menu, true); items.next();)
        if (auto& action = items.getItem().action; action != nullptr)
            action = [alive = juce::Component::SafePointer (&owner), action] {
                if (alive != nullptr)
                    action();
            };

    Pending::start (owner, 0, std::move (callback),
                    [&] (auto answer) { return getPresenter().showMenu (menu, options, answer); });
}

void Questions::chooseFileToOpen (juce::Component& owner, const Chooser& what, FileAnswer callback)
{
    choose (owner, what, Browser::openMode | Browser::canSelectFiles | Browser::filenameBoxIsReadOnly, callback);
}

void Questions::chooseFolder (juce::Component& owner, const Chooser& what, FileAnswer callback)
{
    choose (owner, what, Browser::openMode | Browser::canSelectDirectories, callback);
}

void Questions::chooseFileToSave (juce::Component& owner, const Chooser& what, FileAnswer callback)
{
    constexpr int flags = Browser::saveMode | Browser::canSelectFiles | Browser::warnAboutOverwriting
                        | Browser::doNotClearFileNameOnRootChange;

    choose (owner, what, flags, [&owner, patterns = what.patterns, callback] (const juce::File& typed) {
        // Only Windows' dialog adds the extension. The others have then asked about overwriting another name.
        const auto file = withFittingExtension (typed, patterns);
        const auto save = [file, callback] (bool ok) {
            if (ok && callback != nullptr)
                callback (file);
        };

        if (file != typed && file.exists())
            askOkCancel (owner, TRANS ("FileAlreadyExisted"), save);
        else
            save (true);
    });
}

void Questions::dragFilesOut (juce::Component& owner, const juce::StringArray& paths)
{
    getPresenter().dragFilesOut (owner, paths);
}

}
