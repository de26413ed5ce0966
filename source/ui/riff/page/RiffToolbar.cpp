#include "ui/riff/page/RiffToolbar.h"

#include "base/SharedTables.h"
#include "base/engine/ParameterIndex.h"
#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/displays/Indicators.h"
#include "ui/riff/maps/RiffMapBase.h"

namespace norx
{

namespace
{
using namespace BinaryData;

constexpr int rowWidth = 1077, hostPlaybackToggle = "R-Sync Host Playback Toggle"_param;

constexpr Bounds at (int x, int width = 26) { return { x, 0, width, 26 }; }

constexpr ControlSpec dragRow { TabButtonDrag_png, at (19), "RiffExport" },
    fileRow { RiffButtonFile_png, at (0), "File" }, previousRow { RiffButtonPre_png, at (36), "__prevRiff" },
    nextRow { RiffButtonNext_png, at (72), "__nextRiff" },
    feedbackRow { RiffButtonAcoustic_png, at (340), "RiffFeedback", "R-Feedback"_param },
    insertIconRow { RiffIconInsert_png, at (376) },
    insertVelocityRow { noPicture, at (403, 60), "RiffInsVel", "R-Insert Vel"_param, 1 },
    fixedVelocityRow { RiffButtonFixed_png, at (464), "RiffQuanVel" },
    quantizeOnRow { RiffButtonQon_png, at (500), "RiffQuanOn" },
    quantizeOffRow { RiffButtonQoff_png, at (536), "RiffQuanOffWin" },
    firstBarRow { TabButtonFirst_png, at (593), "Go2FirstBarWin" },
    playRow { RiffButtonPlay_png, at (639), "RiffPlay", Param::riffPlay },
    loopRow { TabButtonLoop_png, at (685), "RiffLoop" },
    hostRow { TabButtonHost_png, at (731), "RiffSyncHostPlayback", hostPlaybackToggle },
    metronomeRow { RiffButtonMetro_png, at (878), "RiffMetro", "R-Metronome"_param },
    snapRow { RiffButtonGrid_png, at (968), "snap2grid" };

constexpr int firstToolX = 119, toolSpacing = 29, separators[] { 108, 329, 572, 777 };

// clang-format off
constexpr std::pair<Picture, EditTool> tools[]
{
    { RiffButtonSelect_png, EditTool::Select }, { RiffButtonMute_png, EditTool::Mute },
    { RiffButtonDraw_png, EditTool::Draw },     { RiffButtonErase_png, EditTool::Erase },
    { RiffButtonSplit_png, EditTool::Split },   { RiffButtonGlue_png, EditTool::Glue },
    { RiffButtonStrum_png, EditTool::Strum }
};
// clang-format on
}

template <typename Control, typename... Args>
Control& RiffToolbar::add (const ControlSpec& spec, Args&&... more)
{
    auto& control = controls.add<Control> (spec, std::forward<Args> (more)...);
    row.emplace_back (&control, spec.bounds.x);
    return control;
}

RiffToolbar::RiffToolbar (juce::Component& pageToFill, const RiffPageContext& pageContext, RiffViewer& view,
                          RiffFileCommands& files)
    : page (pageToFill), parameters (pageContext.parameters), viewer (view), context (view.getContext()),
      controls (page, pageContext.guitar.controls), settingsControls (page, pageContext, view)
{
    addFileButtons (files);
    addEditButtons();
    addTransport();

    syncToolButtons();
    playChanged();
    hostPlaybackChanged();
}

void RiffToolbar::addFileButtons (RiffFileCommands& files)
{
    dragButton = &controls.add<QvExportClickButton> (dragRow, context.riffer);

    auto& menuButton = add<QvPopUpClickButtonV1> (fileRow);
    menuButton.createMenu = RiffFileCommands::createMenu;
    menuButton.setPopupCallback ([&files] (int item) { files.handleFileMenu (item); });

    add<FXClickButton> (previousRow).onClick = [&files] { files.step (-1); };
    add<FXClickButton> (nextRow).onClick = [&files] { files.step (1); };
}

void RiffToolbar::addEditButtons()
{
    for (const auto& [picture, tool] : tools)
    {
        auto& button = add<FXStateButton> ({ picture, at (firstToolX + toolSpacing * (int) toolButtons.size()) });
        const juce::String key (toolKeys[(int) tool]);

        describeControl (button, juce::translate (key, juce::translate (key + "Win")));
        toolButtons.emplace_back (&button, tool);

        button.onClick = [this, chosen = tool] { viewer.setForcedTool (chosen); };
    }

    add<FXStateButton> (feedbackRow);
    add<QvSimpleImageComponent> (insertIconRow);
    add<QvTextSlider> (insertVelocityRow);

    fixedVelocityButton = &add<FXClickButton> (fixedVelocityRow);
    fixedVelocityButton->onClick = [this] {
        const auto& selection = context.selection;
        context.commands.beginTransaction (
            selection.notes.isEmpty() ? selection.velocityChangeName() : "Change Notes' Velocity", true);
        viewer.activeMap().setSelectionProperty (RiffPropertyId::velocity, context.riffer.getDefaultVelocity(), true);
    };

    add<FXClickButton> (quantizeOnRow).onClick = [this] { viewer.quantize(); };
    add<FXClickButton> (quantizeOffRow).onClick = [this] { viewer.quantizeNoteEnds(); };
}

void RiffToolbar::addTransport()
{
    add<FXClickButton> (firstBarRow).onClick = [this] { viewer.moveCursorToStart(); };

    auto& play = add<FXStateButton> (playRow);
    play.onParameterChange = [this] { playChanged(); };
    playButton = &play;

    loopButton = &add<FXStateButton> (loopRow);
    loopButton->onClick = [this] { setLoop (loopButton->getToggleState()); };

    add<FXStateButton> (hostRow).onParameterChange = [this] { hostPlaybackChanged(); };
    add<FXStateButton> (metronomeRow);

    snapButton = &add<FXStateButton> (snapRow);
    snapButton->setToggleState (context.riffer.snapToGrid, juce::dontSendNotification);
    snapButton->onClick = [this] { context.riffer.snapToGrid = snapButton->getToggleState(); };
}

//==============================================================================
void RiffToolbar::playChanged()
{
    const bool playing = playButton->getToggleState();

    if (playing && ! context.playing)
        context.setFollowPlayback (true);

    viewer.setPlaying (playing);
}

void RiffToolbar::hostPlaybackChanged()
{
    viewer.setHostPlayback (parameters.parameterOn (hostPlaybackToggle));
    viewer.riffSettingsChanged();
}

void RiffToolbar::setLoop (bool on)
{
    if (on && context.riff.loopEnd <= context.riff.loopStart)
        context.riffer.setLoopRange ({ 0, context.riff.getLengthInTicks() });

    context.riffer.setLoopEnabled (on);
    viewer.repaintRuler();
}

void RiffToolbar::refresh()
{
    loopButton->setToggleState (context.riff.loopMode, juce::dontSendNotification);
    fixedVelocityButton->setEnabled (context.selection.findLeadingElement() != nullptr);
    settingsControls.refresh();
}

void RiffToolbar::syncToolButtons()
{
    // What the mouse is over makes tools that have no button: moving, stretching. Then the chosen one stays lit.
    const auto current = context.noteTools.getCurrentTool();
    const auto hasButton = std::ranges::any_of (tools, [current] (auto& entry) { return entry.second == current; });
    const auto lit = hasButton ? current : context.noteTools.getForcedTool();

    for (const auto& [button, tool] : toolButtons)
        button->setToggleState (tool == lit, juce::dontSendNotification);
}

bool RiffToolbar::keyPressed (const juce::KeyPress& key)
{
    switch (findShortcut (key).first)
    {
        case RiffCommand::snapToGrid: snapButton->triggerClick(); return false;         // the host hears of it too
        case RiffCommand::play: playButton->triggerClick(); return true;
        case RiffCommand::takeFixedVelocity:
            if (! RiffEditorContext::isGestureRunning())
                fixedVelocityButton->triggerClick();

            return true;

        default: return false;
    }
}

//==============================================================================
int RiffToolbar::getLeftEdge() const { return (page.getWidth() - rowWidth) >> 1; }

void RiffToolbar::layOut()
{
    const juce::Point origin (getLeftEdge(), page.getHeight() - 38);

    for (const auto& [control, x] : row)
        control->setTopLeftPosition (origin.translated (x, 0));

    dragButton->setTopLeftPosition (dragRow.bounds.x, origin.y);
    settingsControls.layOut (origin);
}

void RiffToolbar::paint (juce::Graphics& g) const
{
    g.setColour (juce::Colour (0xff0f0f0f));
    g.fillRect (page.getLocalBounds().removeFromBottom (50));
    g.setColour (juce::Colour (0x40ffffff));

    for (const int x : separators)
        g.fillRect (getLeftEdge() + x, page.getHeight() - 40, 1, 30);

    settingsControls.paintFrame (g);
}

}
