/*
 * Holds the state that the riff editor's panes share and spreads its changes. Keys and forced
 * tools go to both tool managers so that they stay in step, while changes of the selection or of
 * following go out through the host, which repaints or reacts.
 */
#include "ui/riff/common/RiffEditorContext.h"

#include "base/engine/ParameterIndex.h"

namespace norx
{

// The selection is built from commands and host, so both must stay declared before it.
RiffEditorContext::RiffEditorContext (const RiffEditorServices& services, RiffEditorHost& hostToUse)
    : RiffEditorServices (services), host (hostToUse), riff (riffer.getRiff()), commands (riffer.getEditCommands()),
      selection (commands, host)
{
}

bool RiffEditorContext::isAuditionOn() const { return parameters.parameterValue ("R-Feedback"_param) > 0.5f; }

bool RiffEditorContext::isGestureRunning()
{
    // A window that closes during a drag takes the release with it: the framework waits for it until the next click.
    const auto& desktop = juce::Desktop::getInstance();
    for (int i = 0; i < desktop.getNumDraggingMouseSources(); ++i)
        if (desktop.getDraggingMouseSource (i)->getComponentUnderMouse() != nullptr)
            return true;

    return false;
}

void RiffEditorContext::setFollowPlayback (bool on)
{
    // The host hears only of real changes; setting the same value again is silent.
    if (std::exchange (followingPlayback, on) != on)
        host.followPlaybackChanged();
}

void RiffEditorContext::stopFollowingPlayback()
{
    // Scrolling while stopped keeps following on for the next playback.
    if (playing)
        setFollowPlayback (false);
}

void RiffEditorContext::setModifierKeys (juce::ModifierKeys keys)
{
    // Compared before the managers take over the new keys, as afterwards the old state is gone.
    const bool shiftChanged = keys.isShiftDown() != controllerTools.isShiftDown();
    noteTools.setModifierKeys (keys);
    controllerTools.setModifierKeys (keys);

    if (shiftChanged)
        host.repaintControllerLane();
}

void RiffEditorContext::setForcedTool (EditTool tool)
{
    noteTools.setForcedTool (tool);
    controllerTools.setForcedTool (tool);
}

void RiffEditorContext::notesWereChanged()
{
    host.repaintActiveMap();
    host.repaintRuler();
    host.repaintControllerLane();
    selection.sendChangeMessage();
}

void RiffEditorContext::selectNotesOfLane (int lane)
{
    // Replacing the notes tells no pane by itself here, hence the call that follows.
    selection.notes.replaceBy (riff.getLane (lane).getNotes());
    notesWereChanged();
}

}
