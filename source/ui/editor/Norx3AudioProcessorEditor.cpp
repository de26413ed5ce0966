#include "ui/editor/Norx3AudioProcessorEditor.h"

#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "core/Norx3AudioProcessor.h"
#include "ui/editor/amp/AmpHeadTables.h"
#include "ui/editor/shell/QvAutomationWindowV1.h"
#include "ui/editor/shell/WindowSizes.h"
#include "ui/guitar/InstrumentBounds.h"
#include "ui/kit/Screen.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/windows/WindowFamily.h"
#include "ui/presets/PresetActions.h"
#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{
namespace
{
using namespace BinaryData;

constexpr Bounds tabAt (int place) { return { 10 + 47 * place, 11, 27, 27 }; }

// clang-format off
constexpr ControlSpec pageTabRows[]
{
    { MenuMain_png,     tabAt (0), "Main" },
    { MenuRiffer_png,   tabAt (1), "Riffer" },
    { MenuStrummer_png, tabAt (2), "Strummer" },
    { MenuTab_png,      tabAt (3), "Tab" },
    { MenuAMP_png,      tabAt (4), "Amp" },
    { MenuFX_png,       tabAt (5), "FX" }
};
// clang-format on

constexpr ControlSpec settingsTab { MenuSettings_png, tabAt (6), "Settings" },
    sampleMapTab { MenuEdit_png, tabAt (7), "Editor" }, libraryRow { noPicture, { 386, 11, 44, 27 }, "DB" };

constexpr Bounds lowerPage { 0, 330, 1280, 310 }, failureNotice { 290, 85, 650, 60 };

// In English only: the setup brings the translations.
constexpr auto setupNotice = "The recorded guitar can't be loaded. Start \"Set up\" (on Linux \"./run\"), "
                             "wait for its end, then load the guitar again.";

constexpr Picture effectBackgrounds[] { FXBGCompressor_png, FXBGEQ_png, FXBGEcho_png, FXBGReverb_png };

/** The page is on the screen before its OpenGL context is made. */
constexpr int openGLDelayMs = 300;

/** In the order of the libraries' names. */
std::vector<QvPopupImageIndexButton::Item> getLibraryItems()
{
    // clang-format off
    return { { "LibNeck",   getCachedImage (MenuLibraryNeck01_png) },
             { "LibBoth",   getCachedImage (MenuLibraryNB01_png) },
             { "LibBridge", getCachedImage (MenuLibraryBridge01_png) },
             { "LibFinger", getCachedImage (MenuLibraryFinger01_png) } };
    // clang-format on
}

bool fillsWindow (EditorState::Page page) { return page == EditorState::Page::riff || page == EditorState::Page::amp; }
}

template <typename Role>
Role* Norx3AudioProcessorEditor::getPageAs (Page page) const
{
    return dynamic_cast<Role*> (pages[(size_t) page].get());
}

template <typename Role>
std::vector<Role*> Norx3AudioProcessorEditor::findParts()
{
    std::vector<Role*> found;

    const auto consider = [&found] (juce::Component* part) {
        if (auto* role = dynamic_cast<Role*> (part))
            found.push_back (role);
    };

    consider (&guitar);
    consider (presetBar.get());

    for (const auto& page : pages)
        consider (page.get());

    consider (settingsWindow->get());
    consider (sampleMapWindow->get());
    return found;
}

//==============================================================================
/** Before the first page is built: it needs the translations. */
static Norx3AudioProcessor& finishStartUp (Norx3AudioProcessor& processor)
{
    processor.finishStartUp();
    return processor;
}

Norx3AudioProcessorEditor::Norx3AudioProcessorEditor (Norx3AudioProcessor& processorToShow)
    : AudioProcessorEditor (processorToShow), owner (finishStartUp (processorToShow)),
      instrument (owner.getInstrument()), settings (instrument.parameters.settings), parts (owner, *this),
      openGLEnabled (getPreference ("GLEnabled") != "false"), background (getCachedImage (GlobalBGEG01_png)),
      guitar (parts.getGuitarContext(), true), logo (ControlSpec { TitleNORX_png, InstrumentBounds::logo }),
      librarySelector (libraryRow, getLibraryItems()), tooltips (*this, settings, 1000)
{
    setOpaque (true);
    setWantsKeyboardFocus (true);
    setLookAndFeel (&getLookAndFeelV1());

    // First listen, then read: nothing that happens in between is missed.
    owner.addChangeListener (this);
    instrument.parameters.setEditorOpen (true);
    instrument.controller.setEditorListener ([this] (EditorUpdate update) { dispatchUiMessage (update); });
    instrument.playerSwitches.colourKeyboard();

    addAndMakeVisible (guitar);
    addAndMakeVisible (logo);
    addTabs();

    addAndMakeVisible (librarySelector);
    librarySelector.setLookAndFeel (&getLookAndFeelWhite());
    librarySelector.setMenuWidth (210);             // for the longest name, the French one of both pickups
    librarySelector.onClick = [this] { selectLibrary(); };

    addPresetBar();
    addChildComponent (resizer);
    spinner.setAlwaysOnTop (true);
    addChildComponent (spinner);

    sizeLimits.setMinimumSize (settings.riffRightPanelVisible ? WindowSizes::riffWidthWithPanel : WindowSizes::width,
                               WindowSizes::riffHeight);
    setScaleFactor (1.0f);
    showPage (instrument.editorState.page);
    showLibrary();
    showLoadingState();

    // Page by page, as the tabs stand. The small ones are decoded faster than anyone could notice.
    const auto& amplifier = getAmpHeadTables()[(size_t) instrument.parameters["AMP-Type-Index"_param].getInt()];
    picturesOfPages = pictures->decodeAhead ({ RifferInsBG01_png, StrummerBG01_png, Knob02_png, DetectBG01_png,
                                               FingerBoard6str_png, StrummerTitle01EN_png, TabBG01_png,
                                               amplifier.faceplate, amplifier.knobs.front().picture,
                                               effectBackgrounds[(size_t) instrument.editorState.effectEditor] });
}

Norx3AudioProcessorEditor::~Norx3AudioProcessorEditor()
{
    instrument.controller.setEditorListener ({});
    instrument.parameters.setEditorOpen (false);
    owner.removeChangeListener (this);
    leavePage();

    // They go while the window is whole: they may still call it.
    sampleMapWindow->close();
    settingsWindow->close();
    presetBar.reset();

    for (auto& page : pages)
        page.reset();
}

juce::AudioProcessorEditor* Norx3AudioProcessorEditor::create (Norx3AudioProcessor& processorToShow)
{
    return new Norx3AudioProcessorEditor (processorToShow);
}

void Norx3AudioProcessorEditor::addTabs()
{
    for (int place = 0; place < (int) pages.size(); ++place)
        controls.add<QvRadioButton> (pageTabRows[place], &pageTabs, place).onClick = [this, place] {
            showPage ((Page) place);
        };

    settingsWindow.emplace (controls.add<QvStateButton> (settingsTab), settings, SideWindow::Manner::fades,
                            [this] { return parts.createSettingsWindow(); });
    sampleMapWindow.emplace (controls.add<QvStateButton> (sampleMapTab), settings, SideWindow::Manner::mayRefuseToClose,
                             [this] { return parts.createSampleMapWindow(); });
}

void Norx3AudioProcessorEditor::addPresetBar()
{
    presetBar = parts.createPresetBar();
    addAndMakeVisible (presetBar.get());
}

//==============================================================================
void Norx3AudioProcessorEditor::showPage (Page page)
{
    instrument.editorState.page = page;
    pageTabs.setSelectedValue ((int) page);

    if (currentPage == page)
        return;

    leavePage();
    buildPage (page);
    currentPage = page;
    guitar.setVisible (! fillsWindow (page));
    resizer.setVisible (page == Page::riff);

    auto& shown = *pages[(size_t) page];

    if (page == Page::riff)
    {
        updateSizeLimits();
        const auto wanted = settings.riffFullSize ? getMaximumWindowSize()
                                                  : juce::Rectangle (settings.riffPanelWidth, settings.riffPanelHeight);

        // The size may have been stored on a larger display.
        setWindowSize (juce::jlimit (sizeLimits.getMinimumWidth(), sizeLimits.getMaximumWidth(), wanted.getWidth()),
                       juce::jlimit (sizeLimits.getMinimumHeight(), sizeLimits.getMaximumHeight(), wanted.getHeight()));
    }
    else
    {
        setSize (WindowSizes::width, WindowSizes::height);
    }

    shown.setBounds (fillsWindow (page) ? getLocalBounds() : juce::Rectangle<int> (lowerPage));
    shown.setVisible (true);
    repaint();

    if (openGLEnabled && getPageAs<OpenGLPage> (page) != nullptr)
        startTimer (openGLDelayMs);
}

void Norx3AudioProcessorEditor::buildPage (Page page)
{
    auto& slot = pages[(size_t) page];

    if (slot != nullptr)
        return;

    slot = parts.createPage (page);
    slot->setVisible (false);
    slot->setWantsKeyboardFocus (true);     // after a click in it, Tab goes on from there

    // The logo stays in front of the amp page, and the tabs in front of both pages that fill the window.
    const auto logoPlace = getIndexOfChildComponent (&logo);
    addChildComponent (*slot, page == Page::amp ? logoPlace : page == Page::riff ? logoPlace + 1 : -1);
}

void Norx3AudioProcessorEditor::leavePage()
{
    stopTimer();

    if (const auto page = std::exchange (currentPage, std::nullopt))
    {
        if (auto* drawing = getPageAs<OpenGLPage> (*page))
            drawing->stopOpenGL();

        pages[(size_t) *page]->setVisible (false);
    }
}

void Norx3AudioProcessorEditor::timerCallback()
{
    stopTimer();
    getPageAs<OpenGLPage> (*currentPage)->startOpenGL();
}

void Norx3AudioProcessorEditor::showAutomationWindow (int parameterIndex)
{
    assignmentWindow = std::make_unique<QvAutomationWindowV1> (instrument.parameters, parameterIndex);
    joinWindowFamily (*assignmentWindow, *this);
    centreOnMainDisplay (*assignmentWindow);
    assignmentWindow->setAlwaysOnTop (true);
    showOnDesktop (*assignmentWindow);
}

//==============================================================================
void Norx3AudioProcessorEditor::refreshRiffTitle()
{
    if (auto* riffPage = getPageAs<RiffPageAccess> (Page::riff))
        riffPage->refreshRiffTitle();
}

void Norx3AudioProcessorEditor::showRiffAtBar (int bar)
{
    showPage (Page::riff);

    if (auto* riffPage = getPageAs<RiffPageAccess> (Page::riff))
        riffPage->showRiffAtBar (bar);
}

void Norx3AudioProcessorEditor::openAsRiff (const juce::MidiFile& events, const juce::File& file, const Pegs& pegs)
{
    showPage (Page::riff);

    if (auto* riffPage = getPageAs<RiffPageAccess> (Page::riff))
        riffPage->openAsRiff (events, file, pegs);
}

//==============================================================================
juce::Rectangle<int> Norx3AudioProcessorEditor::getDisplaySize() const { return norx::getDisplaySize (*this); }

juce::Rectangle<int> Norx3AudioProcessorEditor::getMaximumWindowSize() const
{
    return WindowSizes::getMaximum (getDisplaySize(), { sizeLimits.getMinimumWidth(), sizeLimits.getMinimumHeight() });
}

void Norx3AudioProcessorEditor::updateSizeLimits()
{
    const auto maximum = getMaximumWindowSize();
    sizeLimits.setMaximumSize (maximum.getWidth(), maximum.getHeight());
}

void Norx3AudioProcessorEditor::setMinimumWindowSize (int width, int height)
{
    // Both at once: on a small display the new minimum lies above the old maximum.
    sizeLimits.setSizeLimits (width, height, width, height);
    updateSizeLimits();
}

void Norx3AudioProcessorEditor::setWindowSize (int width, int height)
{
    settings.riffPanelWidth = width;
    settings.riffPanelHeight = height;

    if (currentPage == Page::riff)
        setSize (width, height);
}

void Norx3AudioProcessorEditor::setScaleFactor (float hostScale)
{
    settings.scalingIndex = UserSettings::load().scalingIndex;      // it may have been chosen in another instance
    const auto percent = (float) scalingPercents[settings.scalingIndex];
    juce::Desktop::getInstance().setGlobalScaleFactor (percent / 100.0f * hostScale);
    updateSizeLimits();
}

void Norx3AudioProcessorEditor::resized()
{
    spinner.setBounds ((getWidth() - 50) / 2, 167, 50, 50);
    resizer.setBounds (getWidth() - 26, getHeight() - 26, 26, 26);
    presetBar->setBounds ((getWidth() - 312) / 2, 11, 312, 26);

    if (currentPage == Page::riff)
    {
        settings.riffPanelWidth = getWidth();
        settings.riffPanelHeight = getHeight();
        pages[(size_t) Page::riff]->setBounds (getLocalBounds());
    }
}

//==============================================================================
void Norx3AudioProcessorEditor::selectLibrary()
{
    const auto name = getAppInfo().getLibraryName (librarySelector.getSelectedIndex());
    showSelectedLibrary();              // until the answer

    showPresetUnsavedWarning (*this, owner.getPresetLibraries(), PresetKind::SampleTuning, [this, name] {
        sampleMapWindow->close();       // before its samples go

        if (name != instrument.libraries.getLibraryName())
            instrument.parameters.markContentModified();

        instrument.selectLibrary (name);
        instrument.parameters.songChanged();
        dispatchUiMessage (EditorUpdate::LibraryChanged);
        showLoadingState();
    });
}

void Norx3AudioProcessorEditor::showLibrary()
{
    sampleMapWindow->close();
    showSelectedLibrary();
}

void Norx3AudioProcessorEditor::showSelectedLibrary()
{
    if (const auto index = instrument.libraries.getLibraryIndex(); index >= 0)
        librarySelector.setSelectedIndex (index);
}

void Norx3AudioProcessorEditor::showLoadingState()
{
    const auto loading = instrument.libraries.isLoading();

    sampleMapWindow->close();           // also at the end: a quick load is over before its start is heard

    loadFailed = ! loading && owner.getStatusText() != "Success";
    if (loadFailed)
    {
        const auto folder = getLibraryFolder();
        needsSetup = folder == juce::File() || folder == getAppInfo().getOwnInstrumentFolder();
    }
    spinner.setVisible (loading);
    setEnabled (! loading);
    repaint();
}

// Most texts, and the pictures of some, were chosen when the parts were built.
void Norx3AudioProcessorEditor::changeLanguage()
{
    const auto page = *currentPage;
    leavePage();

    for (auto& oldPage : pages)
        oldPage.reset();

    addPresetBar();
    controls.translateTooltips();
    applySpec (librarySelector, libraryRow);
    showPage (page);
    resized();

    for (int i = 0; i < juce::ComponentPeer::getNumPeers(); ++i)
        juce::ComponentPeer::getPeer (i)->getComponent().repaint();
}

void Norx3AudioProcessorEditor::dispatchUiMessage (EditorUpdate update)
{
    if (update == EditorUpdate::LanguageChanged)
    {
        changeLanguage();
    }
    else if (update == EditorUpdate::ArticulationChanged || update == EditorUpdate::KeyboardColoursChanged)
    {
        instrument.playerSwitches.colourKeyboard();
    }
    else if (update == EditorUpdate::LibraryChanged)
    {
        showLibrary();
    }
    else if (update == EditorUpdate::AlwaysOnTopChanged)
    {
        settingsWindow->applyAlwaysOnTop();
        sampleMapWindow->applyAlwaysOnTop();
    }

    for (auto* listener : findParts<EditorUpdateListener>())
        listener->editorUpdated (update);
}

/** None while a text is typed or a menu is open. What lies open in windows of its own, such as a browser, keeps the keys
    until the page is clicked. While samples load there is one: the menu that chose them gives the keys back then. */
KeyboardPage* Norx3AudioProcessorEditor::findPageForKeys() const
{
    const auto isFree =
        ! isCurrentlyBlockedByAnotherModalComponent()
        && dynamic_cast<const juce::TextInputTarget*> (getCurrentlyFocusedComponent()) == nullptr
        && (pages[(size_t) *currentPage]->hasKeyboardFocus (true) || findWindowsOpenedFrom (*this).empty());

    return isFree ? getPageAs<KeyboardPage> (*currentPage) : nullptr;
}

bool Norx3AudioProcessorEditor::useKey (const juce::KeyPress& key)
{
    if (! key.isKeyCode ('S') && ! key.isKeyCode ('s'))
    {
        auto* page = isEnabled() ? findPageForKeys() : nullptr;
        return page != nullptr && page->useKey (key);
    }

    // A drag in the riff would lose the step that it takes back as it goes on.
    const bool isDragged = currentPage == Page::riff && RiffEditorContext::isGestureRunning();

    if (key.getModifiers().isCtrlDown() && ! isDragged)
        saveAll (key.getModifiers().isShiftDown());

    return true;
}

void Norx3AudioProcessorEditor::saveAll (bool saveAs)
{
    // Asked now: once the sound is saved, its file holds the riff too.
    const auto riffJoins = owner.getPresetLibraries().getContents().hasUnsavedChanges (PresetKind::Riff);

    dynamic_cast<SaveShortcutListener&> (*presetBar).saveShortcutPressed (saveAs, [this, saveAs, riffJoins] {
        if (auto* riffPage = getPageAs<SaveShortcutListener> (Page::riff); riffPage != nullptr && riffJoins)
            riffPage->saveShortcutPressed (saveAs, {});
    });
}

std::unique_ptr<juce::ComponentTraverser> Norx3AudioProcessorEditor::createKeyboardFocusTraverser()
{
    return std::make_unique<ClickFocusKeeper::Traverser>();
}

//==============================================================================
void Norx3AudioProcessorEditor::paint (juce::Graphics& g)
{
    g.fillAll (Palette::darkGround);

    if (currentPage != Page::riff)
        drawImageAtHalfSize (g, 0, 0, background);
}

void Norx3AudioProcessorEditor::paintOverChildren (juce::Graphics& g)
{
    if (! loadFailed || currentPage == Page::riff || ! g.clipRegionIntersects (failureNotice))
        return;

    g.setColour (juce::Colour (0x99980000));
    g.fillRect (juce::Rectangle<int> (failureNotice));
    g.setColour (juce::Colours::white);
    g.setFont (getBodyFont().withHeight (16.0f));
    g.drawMultiLineText (needsSetup ? setupNotice : TRANS ("LoadSamplesFailed"), 310, 105, 612,
                         juce::Justification::left, 2.0f);
}

}
