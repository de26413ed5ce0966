#pragma once

#include "ui/riff/common/RiffEditorContext.h"
#include "ui/riff/maps/RiffMapBase.h"

namespace norx
{

/** The riff editor's main view: owns and places the maps, the lanes, the ruler and the scroll bars, and carries out
    what works on the whole selection. It knows nothing of the page around it, which it reaches through the callbacks;
    any of them may be empty. Message thread. */
class RiffViewer final : public juce::Component,
                         public juce::FileDragAndDropTarget,
                         public RiffEditorHost
{
public:
    /** The guitar is the page's, and outlives the view. */
    RiffViewer (const RiffEditorServices&, juce::Component& instrumentView);
    ~RiffViewer() override;

    /** Selection, tools, play position and whether the view follows it. */
    RiffEditorContext& getContext();
    RiffMapBase& activeMap();

    //==== to the page
    std::function<void()> onEdited;
    std::function<void()> onToolChanged;                        // the current one or the forced one
    std::function<void()> onFollowPlaybackChanged;
    std::function<void()> onRefreshMidiTools;
    std::function<void (const juce::File&)> onRiffFileDropped;

    //==== layout
    /** The page's, which takes it out again with null before it deletes it. Shown as the settings say. */
    void setRightPane (juce::Component*);

    /** After the page changed a setting: shows the map, the panes and the colours that they ask for, and lays out. */
    void settingsChanged();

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

    /** When a slider's drag begins, so that it is one step of its own. */
    void beginVelocityTransaction();
    void beginControllerValueTransaction();

    //==== RiffEditorHost
    void repaintActiveMap() override;
    void repaintRuler() override;
    void repaintChordLane() override;
    void repaintControllerLane() override;
    void notifyEdited() override;
    void refreshMidiTools() override;
    void mapSizeChanged() override;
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
};

}
