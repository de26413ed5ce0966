#include "ui/riff/page/QvRiffPanel.h"

#include "ui/riff/page/PageKeys.h"
#include "ui/riff/page/SelectionEdits.h"

namespace norx
{

static constexpr int tabBarHeight = 50, infoBarHeight = 40, toolbarHeight = 50;

/** A host has put its new window in its place usually by the first look, on a busy machine by the last. */
static constexpr int lookAtDisplayMs = 300, numLooksAtDisplay = 10;

QvRiffPanel::QvRiffPanel (const RiffPageContext& pageContext)
    : context (pageContext), guitar (context.guitar, false),
      viewer ({ context.riffer, context.parameters, context.parameters.settings,
                [&controller = context.controller] (QvMidiEvent event) {
                    event.player = Borrower::audition;
                    controller.postMidiEvent (event);
                } },
              guitar),
      viewButtons (*this, context.window, viewer.getContext(), [this] { applyViewSettings(); }),
      screen (*this, [this] (bool) { takeKeysBack (*this); })
{
    setOpaque (true);

    // Behind the controls that lie over them.
    addAndMakeVisible (viewer, 0);
    addAndMakeVisible (infoBar, 0);

    viewer.onToolChanged = [this] { toolbar.syncToolButtons(); };
    viewer.onFollowPlaybackChanged = [this] { viewButtons.refresh(); };
    viewer.onRiffFileDropped = [this] (const juce::File& file) { files.openRiffFile (file); };

    files.onRiffReplaced = [this] { updateFromRiffer(); };
    files.onSaved = [this] { refreshControls(); };

    guitar.onTunerUsed = [this] {
        viewer.repaint();
        refreshControls();
    };
    guitar.addFretBoardListener (this);
    viewer.getContext().selection.addChangeListener (this);
    context.commands.addChangeListener (this);

    applyViewSettings();
    updateFromRiffer();
}

QvRiffPanel::~QvRiffPanel()
{
    context.commands.removeChangeListener (this);
    viewer.getContext().selection.removeChangeListener (this);

    viewer.onToolChanged = viewer.onFollowPlaybackChanged = nullptr;
    viewer.setRightPane (nullptr);
}

void QvRiffPanel::applyViewSettings()
{
    if (context.parameters.settings.riffRightPanelVisible && rightPane == nullptr)
    {
        rightPane = std::make_unique<RifferRightPane> (viewer.getContext(), context.document);
        rightPane->onRiffChanged = [this] { riffChanged(); };
        rightPane->onSwingQuantize = [this] (int amount) { viewer.quantizeWithSwing (amount); };
        viewer.setRightPane (rightPane.get());
    }

    viewer.settingsChanged();
}

//==============================================================================
void QvRiffPanel::updateFromRiffer()
{
    viewer.riffLoaded();
    refreshControls();

    if (rightPane != nullptr)
        rightPane->refreshOptions();        // a song brings its metronome
}

void QvRiffPanel::riffChanged()
{
    viewer.riffSettingsChanged();
    viewer.reselectAfterUndoRedo();
    refreshControls();
}

void QvRiffPanel::refreshControls()
{
    infoBar.refreshTitle();
    infoBar.refreshNoteDetails();
    toolbar.refresh();
}

void QvRiffPanel::editorUpdated (EditorUpdate update)
{
    guitar.editorUpdated (update);

    if (update == EditorUpdate::RiffChanged)
    {
        updateFromRiffer();
    }
    else if (update == EditorUpdate::TempoChanged || update == EditorUpdate::RiffPageRefresh)
    {
        viewer.riffSettingsChanged();
        refreshControls();
    }
    else if (update == EditorUpdate::RiffRulerRefresh)
    {
        viewer.repaintRuler();
    }
}

void QvRiffPanel::actionListenerCallback (const juce::String& stringAndFret)
{
    moveNoteToFret (viewer.getContext(), stringAndFret.getIntValue(),
                    stringAndFret.fromFirstOccurrenceOf (":", false, false).getIntValue());
}

void QvRiffPanel::showRiffAtBar (int bar)
{
    context.controller.deliverUpdates();        // news of another riff would scroll the view back afterwards
    riffChanged();
    viewer.scrollToBar (bar);
}

void QvRiffPanel::openAsRiff (const juce::MidiFile& events, const juce::File& file, const Pegs& pegs)
{
    files.confirmDiscardUnsavedRiff (events, file, pegs);
}

void QvRiffPanel::saveShortcutPressed (bool saveAs, std::function<void()> goOn)
{
    files.save (saveAs, std::move (goOn));
}

//==============================================================================
bool QvRiffPanel::useKey (const juce::KeyPress& key)
{
    auto& editor = viewer.getContext();
    const auto command = findShortcut (key).first;

    if (command == RiffCommand::followPlayback)
        editor.setFollowPlayback (! editor.isFollowingPlayback());
    else if (command != RiffCommand::newRiff && command != RiffCommand::openRiff)
        return toolbar.keyPressed (key) || viewer.keyPressed (key);
    else if (! editor.isGestureRunning())
        files.handleFileMenu (command == RiffCommand::newRiff ? RiffFileCommands::newItem : RiffFileCommands::openItem);

    return true;
}

void QvRiffPanel::parentHierarchyChanged()
{
    looksLeft = numLooksAtDisplay;
    startTimer (lookAtDisplayMs);
}

void QvRiffPanel::timerCallback()
{
    if (RiffEditorContext::isGestureRunning() || isCurrentlyBlockedByAnotherModalComponent())
        return;         // whoever drags or types there by now isn't interrupted

    if (--looksLeft == 0)
        stopTimer();

    if (isVisible() && viewButtons.fitDisplay())
        viewer.showWholeRiff();
}

void QvRiffPanel::resized()
{
    auto area = getLocalBounds().withTrimmedTop (tabBarHeight).withTrimmedBottom (toolbarHeight);

    infoBar.setBounds (area.removeFromTop (infoBarHeight));
    viewer.setBounds (area);
    toolbar.layOut();
    viewButtons.layOut();
}

void QvRiffPanel::paint (juce::Graphics& g)
{
    constexpr float shadowTop = tabBarHeight, shadowBottom = tabBarHeight + 8;

    g.setColour (juce::Colour (0xff1e1e1e));
    g.fillRect (0, 0, getWidth(), tabBarHeight);

    g.setGradientFill (
        juce::ColourGradient::vertical (juce::Colour (0xff101010), shadowTop, juce::Colour (0xff191919), shadowBottom));
    g.fillRect (infoBar.getBounds());
    toolbar.paint (g);
}

}
