#include "Guitarist.h"

#include "base/files/QvAppInfo.h"
#include "support/GivenTabs.h"
#include "support/OwnTabs.h"
#include "ui/editor/settings/QvSettingsPanelV1.h"
#include "ui/kit/Screen.h"
#include "ui/kit/gl/OpenGLComponent.h"
#include "ui/performance/tab/QvTabViewer.h"
#include "ui/presets/PresetSaveDialog.h"
#include "ui/presets/browser/QvPresetLoadingWindow.h"
#include "ui/riff/page/RiffFileCommands.h"
#include "ui/riff/views/RiffViewer.h"

namespace norx
{

namespace
{
using Page = EditorState::Page;

constexpr const char* pageTabs[] { "Main", "Riffer", "Strummer", "Tab", "Amp", "FX" };
constexpr auto tabPatterns = "*.gp3;*.gp4;*.gp5;*.gpx;*.gp";

/** Under a sanitizer an export takes longer than the riff plays, and a window that closes gives it up. */
constexpr double longestExportSeconds = 20.0;

template <typename Type>
bool is (const juce::Component& window)
{
    return dynamic_cast<const Type*> (&window) != nullptr;
}

bool isMenu (const juce::Component& window)
{
    return (window.getPeer()->getStyleFlags() & juce::ComponentPeer::windowIsTemporary) != 0;
}

/** Browsers, dialogs, settings and sample maps, of all instances. */
std::vector<juce::Component*> findSideWindows()
{
    std::vector<juce::Component*> found;
    const auto& desktop = juce::Desktop::getInstance();

    for (int i = 0; i < desktop.getNumComponents(); ++i)
        if (auto* window = desktop.getComponent (i); window->isShowing() && window->getNumChildComponents() > 0
                                                     && ! is<juce::AudioProcessorEditor> (*window)
                                                     && ! isMenu (*window))
            found.push_back (window);

    return found;
}

void passTime() { juce::MessageManager::getInstance()->runDispatchLoopUntil (2); }
}

class Guitarist::Turn
{
public:
    Turn (Guitarist& guitarist, Track& trackToUse) : owner (guitarist), track (trackToUse)
    {
        track.getEditor()->toFront (true);
        monkey.pickFile = [this] (auto& question) { return pickFile (question); };
    }

    void take()
    {
        // clang-format off
        static constexpr std::pair<int, void (Turn::*)()> deeds[]
        {
            { 6, &Turn::fiddle },           { 4, &Turn::editRiff },         { 6, &Turn::useSideWindow },
            { 3, &Turn::changePage },       { 3, &Turn::stepPreset },       { 3, &Turn::loadRiff },
            { 1, &Turn::playRiff },         { 3, &Turn::loadTab },          { 1, &Turn::playTab },
            { 1, &Turn::makeTabARiff },     { 3, &Turn::exportRiff },       { 2, &Turn::closeWindow },
            { 2, &Turn::useEffects },       { 4, &Turn::leaveQuestionOpen }
        };
        // clang-format on

        // Most side windows are put away before long: they cover the main one, or block it. Questions may wait longer.
        for (auto* window : findSideWindows())
            if (! oneIn (is<juce::AlertWindow> (*window) ? 2 : 4))
                window->isCurrentlyModal (false) ? window->exitModalState (0) : window->userTriedToCloseWindow();

        monkey.answerQuestions();

        // It takes no clicks while a library loads.
        if (! oneIn (8))
            std::ignore = waitUntil ([this] { return track.getEditor()->isEnabled(); });

        int total = 0;
        for (const auto& deed : deeds)
            total += deed.first;

        for (int roll = dice.nextInt (total); const auto& [weight, deed] : deeds)
            if ((roll -= weight) < 0)
                return (this->*deed)();
    }

private:
    //==== deeds
    void fiddle()
    {
        const auto& commands = instrument.riffer.getEditCommands();

        for (int i = 0; i < 8; ++i)
        {
            const auto position = commands.getHistoryPosition();
            monkey.act();
            tally.count (Tally::mainSteps);
            tally.count (Tally::riffEdits, commands.getHistoryPosition() > position);
        }
    }

    void editRiff()
    {
        show (Page::riff);
        playRiff();
        fiddle();
    }

    void useEffects()
    {
        show (Page::fx);
        const auto draws = [this] {
            return std::ranges::any_of (hand.findAll<OpenGLComponent>(), &OpenGLComponent::isOpenGLActive);
        };

        tally.count (Tally::openGLTurns, waitUntil (draws, 0.5));
        fiddle();
    }

    void useSideWindow()
    {
        constexpr const char* openers[] { "Settings", "Editor", "PresetLoad", "PresetSave" };

        if (oneIn (6))
            useFileMenu (oneIn (2) ? RiffFileCommands::openItem : RiffFileCommands::saveAsItem);
        else
            press (openers[dice.nextInt ((int) std::size (openers))]);

        const auto windows = findSideWindows();

        if (windows.empty())
            return;

        auto& window = *windows.back();
        const auto event = is<QvPresetLoadingWindow> (window) ? Tally::browserSteps
                         : is<PresetSaveDialog> (window)      ? Tally::saveDialogSteps
                         : is<QvSettingsPanelV1> (window)     ? Tally::settingsSteps
                                                              : Tally::otherSteps;

        window.toFront (true);
        Monkey other (window, user, dice, Monkey::Range::wholeWindow, passTime);
        other.pickFile = monkey.pickFile;

        for (int i = 0; i < 15 && other.hasWindow(); ++i)
        {
            // The monkey drags windows off the screen and reaches their edges there, which no mouse can.
            window.setTopLeftPosition (window.getBounds().constrainedWithin (getMainDisplayArea()).getPosition());
            other.act();
            tally.count (event);
        }
    }

    /** A question, menu or chooser on the screen, where it stands beside whatever comes next. */
    void leaveQuestionOpen()
    {
        constexpr const char* askers[] { "PresetNext", "PresetNext", "__nextRiff", "__nextRiff", "File", "TabLoad" };
        const auto& desktop = juce::Desktop::getInstance();
        const auto before = desktop.getNumComponents();
        owner.user.reset();
        click (askers[dice.nextInt ((int) std::size (askers))]);
        owner.user.emplace();
        tally.count (Tally::questionsLeftOpen, desktop.getNumComponents() > before);
    }

    void changePage() { show ((Page) dice.nextInt ((int) std::size (pageTabs))); }

    void stepPreset()
    {
        const auto before = listCurrentFiles();
        press (oneIn (3) ? "PresetPrev" : "PresetNext");
        tally.count (Tally::presets, listCurrentFiles() != before);
    }

    void loadRiff()
    {
        show (Page::riff);
        const auto before = instrument.riffer.getRiff().name;

        if (oneIn (2))
            press ("__nextRiff");
        else if (oneIn (4))
            useFileMenu (RiffFileCommands::importItem);
        else
            dropOn<RiffViewer> ("*.lumo;*.mid");

        tally.count (Tally::riffs, instrument.riffer.getRiff().name != before);
        playRiff();
    }

    /** Much stops the players, so they are never stopped on purpose. */
    void playRiff()
    {
        if (! instrument.parameters.parameterOn (Param::riffPlay))
            press ("RiffPlay");
    }

    void loadTab()
    {
        show (Page::tab);
        const auto before = track.processor.getDocumentValues().getTabFile();

        if (oneIn (2) || ! press ("TabLoad"))           // the button is locked while a tab plays
            dropOn<QvTabViewer> (tabPatterns);

        tally.count (Tally::tabs, track.processor.getDocumentValues().getTabFile() != before);
        playTab();
    }

    void playTab()
    {
        show (Page::tab);

        if (! instrument.tabPlayer.isPlaying())
            press ("TabPlayToggle");
    }

    void makeTabARiff()
    {
        show (Page::tab);
        const auto before = instrument.riffer.getRiff().name;
        press ("TabConvert2Riff");
        tally.count (Tally::tabsMadeRiffs, instrument.riffer.getRiff().name != before);
    }

    void exportRiff()
    {
        useFileMenu (oneIn (2) ? RiffFileCommands::exportMidiItem : RiffFileCommands::exportAudioItem);
    }

    void closeWindow()
    {
        if (oneIn (2))
        {
            monkey.beginDrag();
            tally.count (Tally::windowsClosedInADrag);
        }

        track.showEditor (false);
    }

    //==== the ways to them
    /** One of the buttons with this text or tooltip. Whether the click gets through is another matter. */
    bool click (const char* key)
    {
        auto buttons = hand.findAll<juce::Button> (juce::translate (key));
        std::erase_if (buttons, [] (auto* button) { return ! button->isEnabled(); });

        if (! buttons.empty())
            if (const auto place = hand.centreOf (*buttons[(size_t) dice.nextInt ((int) buttons.size())]);
                hand.findPartAt (place) != nullptr)     // a window that was left open may lie there
                hand.click (place);

        return ! buttons.empty();
    }

    bool press (const char* key)
    {
        const auto found = click (key);
        monkey.answerQuestions();
        return found;
    }

    void show (Page page)
    {
        if (instrument.editorState.page == page)
            return;

        press (pageTabs[(int) page]);
        tally.count (Tally::pages, instrument.editorState.page == page);
    }

    void useFileMenu (RiffFileCommands::Item item)
    {
        show (Page::riff);

        if (click ("File") && user.getNumOpen() > 0)
            for (juce::PopupMenu::MenuItemIterator items (user.getNewestQuestion().menu); items.next();)
                if (const auto entry = items.getItem(); entry.itemID == item && entry.isEnabled)
                {
                    user.choose (entry.text);
                    break;
                }

        monkey.answerQuestions();
    }

    template <typename Target>
    void dropOn (const juce::String& patterns)
    {
        if (const auto targets = hand.findAll<Target>(); ! targets.empty())
            hand.dropFiles (hand.centreOf (*targets[0]), { pickFileLike (patterns).getFullPathName() });

        monkey.answerQuestions();
    }

    juce::File pickFile (const ScriptedUser::Question& question)
    {
        if ((question.browserFlags & juce::FileBrowserComponent::canSelectDirectories) != 0)
            return question.chooser.start;

        if ((question.browserFlags & juce::FileBrowserComponent::saveMode) == 0)
            return pickFileLike (question.chooser.patterns);

        const auto& riffer = instrument.riffer;
        const auto seconds = 60.0 * riffer.getLengthInTicks() / ticksPerQuarterNote / riffer.getTempo();

        if (question.chooser.patterns == "*.wav" && seconds > longestExportSeconds)
            return {};

        return owner.exports.getChildFile (juce::String::toHexString (dice.nextInt()));
    }

    juce::File pickFileLike (const juce::String& patterns)
    {
        const juce::WildcardFileFilter filter (patterns, {}, {});
        auto fitting = owner.files;
        fitting.addArray (owner.exports.findChildFiles (juce::File::findFiles, false));
        fitting.removeIf ([&] (const juce::File& file) { return ! filter.isFileSuitable (file); });
        return fitting[dice.nextInt (std::max (1, fitting.size()))];
    }

    juce::Array<juce::File> listCurrentFiles() const
    {
        using enum PresetKind;
        juce::Array<juce::File> current;

        for (const auto kind : { Global, AmpPreset, FxCompressor, FxEcho, FxEq, FxReverb })
            current.add (track.processor.getPresetLibraries().get (kind).getCurrent().file);

        return current;
    }

    bool oneIn (int n) { return dice.nextInt (n) == 0; }

    Guitarist& owner;
    Track& track;
    juce::Random& dice = owner.dice;
    Tally& tally = owner.tally;
    ScriptedUser& user = *owner.user;
    Instrument& instrument = track.processor.getInstrument();
    Monkey monkey { *track.getEditor(), user, dice, Monkey::Range::wholeWindow, passTime };
    PageDriver& hand = monkey.hand;
};

//==============================================================================
Guitarist::Guitarist (std::uint32_t seed, Tally& sharedTally)
    : dice (seed), tally (sharedTally), exports (juce::File::createTempFile ({}))
{
    exports.createDirectory();

    for (const auto& folder : { getAppInfo().getMakerFolder(), getGivenTabs() })
        files.addArray (folder.findChildFiles (juce::File::findFiles, true, "*", juce::File::FollowSymlinks::no));

    const auto tabs = exports.getChildFile ("tabs");     // what is exported beside them goes after each turn
    tabs.createDirectory();
    for (const auto& tab : makeOwnTabs())
        files.add (tab.writeTo (tabs.getChildFile (tab.name)));

    files.sort();

    // The display's own pointer starts where windows open, and its events would break into the gestures.
    juce::Desktop::setMousePosition (getMainDisplayArea().getBottomRight() - juce::Point (1, 1));
}

Guitarist::~Guitarist() { exports.deleteRecursively(); }

void Guitarist::takeTurn (Track& track) { Turn (*this, track).take(); }

void Guitarist::tidyUp()
{
    for (const auto& file : exports.findChildFiles (juce::File::findFiles, false))
    {
        tally.count (Tally::midiExports, file.hasFileExtension ("mid"));
        tally.count (Tally::audioExports, file.hasFileExtension ("wav"));
        file.deleteFile();
    }

    user.emplace();
}

}
