#pragma once

#include "ui/kit/buttons/PlainToggles.h"
#include "ui/riff/lanes/CCPresetComponent.h"
#include "ui/riff/lanes/ChordComponent.h"
#include "ui/riff/lanes/ControllerLeftPane.h"
#include "ui/riff/lanes/ControllerMap.h"
#include "ui/riff/maps/PianoRollMap.h"
#include "ui/riff/maps/StringMap.h"
#include "ui/riff/views/HorizontalResizer.h"
#include "ui/riff/views/InstrumentBodyContainer.h"
#include "ui/riff/views/RiffThumbnailScrollBar.h"
#include "ui/riff/views/RiffViewerFrame.h"
#include "ui/riff/views/ScoreHeadComponent.h"

namespace norx
{

/** The riff editor's main view: owns and places the maps, the lanes, the ruler and the scroll bars, and carries out
    what works on the whole selection. It knows nothing of the page around it, which it reaches through the callbacks;
    any of them may be empty. Message thread. */
class RiffViewer final : public juce::Component,
                         public juce::FileDragAndDropTarget,
                         public RiffEditorHost,
                         private juce::ChangeListener,
                         private juce::ScrollBar::Listener
{
public:
    /** The guitar is the page's, and outlives the view. */
    RiffViewer (const RiffEditorServices&, juce::Component& instrumentView);
    ~RiffViewer() override;

    /** Selection, tools, play position and whether the view follows it. */
    RiffEditorContext& getContext();
    RiffMapBase& activeMap();

    //==== to the page
    std::function<void()> onToolChanged;                        // the current one or the forced one
    std::function<void()> onFollowPlaybackChanged;

    /** A riff file or a MIDI file, which is to take the riff's place. */
    std::function<void (const juce::File&)> onRiffFileDropped;

    //==== layout
    /** The page's, which takes it out again with null before it deletes it. Shown as the settings say. */
    void setRightPane (juce::Component*);

    /** After the page changed a setting: shows the map, the panes and the colours that they ask for, and lays out. */
    void settingsChanged();

    /** As when the page opens: all bars, and the rows where most notes are. */
    void showWholeRiff();

    //==== news from the page
    /** Another riff: nothing selected, and all of it in view. */
    void riffLoaded();

    /** Bars, time signature, grid, loop, tempo or tuning may differ. Cheap where nothing does, but repaints. */
    void riffSettingsChanged();

    /** After a move through the history, or an edit that may have removed what is selected. */
    void reselectAfterUndoRedo();

    /** The play cursor follows the player only while one of these is on. */
    void setPlaying (bool);
    void setHostPlayback (bool);

    //==== commands
    void setForcedTool (EditTool);
    void quantize (std::span<const int> groovePoints = {});
    void quantizeNoteEnds();
    void quantizeWithSwing (int amount);
    void moveCursorToStart();
    void scrollToBar (int bar);

    //==== RiffEditorHost
    void repaintActiveMap() override;
    void repaintRuler() override;
    void repaintChordLane() override;
    void repaintControllerLane() override;
    void repaintTicks (TickRange) override;
    void mapSizeChanged() override;
    void pressEnded() override;
    void controllerSlotChanged() override;
    void followPlaybackChanged() override;
    void handleCommand (RiffCommand) override;
    void setSelectedVelocity (int) override;
    void setSelectedControllerValue (float) override;
    void moveSelectedChordBlocks (int tickDelta, bool copy) override;

    //==== the page hands on what it has no use for
    bool keyPressed (const juce::KeyPress&) override;
    void modifierKeysChanged (const juce::ModifierKeys&) override;

    bool isInterestedInFileDrag (const juce::StringArray& files) override;
    void filesDropped (const juce::StringArray& files, int x, int y) override;

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    void resized() override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;

private:
    void connectScrollBars();
    void connectDisplayButton (juce::Button&, bool& setting);
    void showPanes();
    void fitTimeLine();
    void dragSplitter (int y);
    void zoomByWheel (float delta, int x);
    void updatePlayCursor();
    void scrollBarMoved (juce::ScrollBar*, double) override;

    /** After every edit, undo and redo: fits and repaints the panes. */
    void changeListenerCallback (juce::ChangeBroadcaster*) override;

    bool moveCursorTo (int tick); // false while the host's transport moves it
    void walkPoints (bool forwards);
    void finishEdit (bool edited);

    RiffEditorContext context;
    RiffViewerLayout layout;
    bool editsWait = false;             // to be shown, until the mouse is let go
    bool stringViewShown = context.settings.riffStringView;

    RiffThumbnailScrollBar thumbnailScrollBar { context.commands };
    RiffScrollBar verticalScrollBar { true };
    PlayFollower playPosition { context, *this };

    StringViewLeftPane stringViewLeftPane { context };
    StringMap stringMap { context, stringViewLeftPane };
    PianoRollViewLeftPane pianoRollLeftPane { context };
    PianoRollMap pianoRoll { context, pianoRollLeftPane };
    ScoreHeadComponent ruler { context, playPosition };
    ChordComponent chordLane { context, *this };
    ControllerLeftPane controllerLeftPane { context };
    ControllerMap controllerLane { context };
    CCPresetComponent curvePresets { [this] (int preset) { controllerLane.applyCurvePreset (preset); } };

    QvViewport stringViewport { stringMap, &thumbnailScrollBar, nullptr };
    QvViewport keyboardViewport { pianoRollLeftPane, nullptr, &verticalScrollBar };
    QvViewport pianoRollViewport { pianoRoll, &thumbnailScrollBar, &verticalScrollBar };
    QvViewport rulerViewport { ruler, &thumbnailScrollBar, nullptr };
    QvViewport chordViewport { chordLane, &thumbnailScrollBar, nullptr };
    QvViewport controllerViewport { controllerLane, &thumbnailScrollBar, nullptr };

    InstrumentBodyContainer instrumentContainer;
    QvSimpleStateButton connectNotesButton, noteColourButton;
    HorizontalResizer resizer { [this] (int y) { dragSplitter (y); } };
    RiffViewerFrame frame { layout };
    juce::Component* rightPane = nullptr;
};

}
