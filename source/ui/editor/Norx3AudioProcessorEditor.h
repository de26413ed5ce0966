#pragma once

#include "ui/editor/EditorParts.h"
#include "ui/editor/shell/PicturePreloader.h"
#include "ui/editor/shell/SideWindow.h"
#include "ui/guitar/InstrumentBody.h"
#include "ui/kit/PageRoles.h"
#include "ui/kit/buttons/ImageSelectors.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/displays/QvSpinner.h"
#include "ui/kit/windows/ClickFocusKeeper.h"
#include "ui/kit/windows/DropProxy.h"
#include "ui/kit/windows/FocusReturner.h"
#include "ui/kit/windows/HostWindowWatcher.h"
#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/UnusedKeys.h"
#include "ui/kit/windows/X11Connection.h"

namespace norx
{

/** The plug-in's window: a row of tabs, the guitar, and one of six pages. Pages are built when they are first shown
    (EditorParts makes them) and stay until the window closes. Only the riff page changes its size. Message thread. */
class Norx3AudioProcessorEditor : public juce::AudioProcessorEditor,
                                  public EditorShell,
                                  private juce::ChangeListener,
                                  private juce::Timer
{
public:
    using Page = EditorState::Page;

    explicit Norx3AudioProcessorEditor (Norx3AudioProcessor&);
    ~Norx3AudioProcessorEditor() override;

    /** What a processor is handed to make its window. */
    static juce::AudioProcessorEditor* create (Norx3AudioProcessor&);

    //==== EditorShell
    void showAutomationWindow (int parameterIndex) override;
    void showPage (Page) override;
    void refreshRiffTitle() override;
    void showRiffAtBar (int bar) override;
    void openAsRiff (const juce::MidiFile& events, const juce::File& file, const Pegs&) override;
    juce::Rectangle<int> getDisplaySize() const override;
    juce::Rectangle<int> getMaximumWindowSize() const override;
    void setMinimumWindowSize (int width, int height) override;
    void setWindowSize (int width, int height) override;

    //==== the framework's
    /** The host's scale times the user's. It holds for the windows of all instances. */
    void setScaleFactor (float hostScale) override;
    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;
    std::unique_ptr<juce::ComponentTraverser> createKeyboardFocusTraverser() override;

private:
    /** A drag of the corner ends at what the display allows on which it begins. */
    struct SizeLimits final : juce::ComponentBoundsConstrainer
    {
        explicit SizeLimits (Norx3AudioProcessorEditor& limited) : editor (limited) {}
        void resizeStart() override { editor.updateSizeLimits(); }
        Norx3AudioProcessorEditor& editor;
    };

    void addTabs();
    void addPresetBar();
    void buildPage (Page);
    void leavePage();
    void updateSizeLimits();

    void selectLibrary();
    void showLibrary();
    void showSelectedLibrary();
    void showLoadingState();
    void changeLanguage();
    void saveAll (bool saveAs);
    bool useKey (const juce::KeyPress&);
    KeyboardPage* findPageForKeys() const;
    void dispatchUiMessage (EditorUpdate);

    template <typename Role>
    Role* getPageAs (Page) const;
    template <typename Role>
    std::vector<Role*> findParts();

    void changeListenerCallback (juce::ChangeBroadcaster*) override { showLoadingState(); }
    void timerCallback() override;                                      // starts OpenGL

    const juce::SharedResourcePointer<PicturePreloader> pictures;       // first in, last out
    PicturePreloader::Kept picturesOfPages;
    const juce::SharedResourcePointer<X11Connection> x11;
    Norx3AudioProcessor& owner;
    Instrument& instrument;
    UserSettings& settings;
    const EditorParts parts;
    const bool openGLEnabled;
    const juce::Image background;

    InstrumentBody guitar;
    QvSimpleImageComponent logo;
    QvRadioGroup pageTabs;
    ControlSet controls { *this };
    QvPopupImageIndexButton librarySelector;

    std::array<EditorParts::Part, 6> pages;
    std::optional<Page> currentPage;
    EditorParts::Part presetBar;
    std::optional<SideWindow> settingsWindow, sampleMapWindow;
    std::unique_ptr<juce::Component> assignmentWindow;

    SizeLimits sizeLimits { *this };
    CornerResizer resizer { this, &sizeLimits };
    QvSpinner spinner { true };
    QvTooltipWindow tooltips;
    ClickFocusKeeper focusKeeper { *this };
    FocusReturner focusReturner { *this, [this] { return findPageForKeys() != nullptr; } };
    HostWindowWatcher hostWindow { *this };
    DropProxy drops { *this };
    UnusedKeys unusedKeys { *this, [this] (const juce::KeyPress& key) { return useKey (key); } };
    bool loadFailed = false, needsSetup = false;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Norx3AudioProcessorEditor)
};

}
