/*
 * Carries out the viewer's keys, commands and file drops. keyPressed() turns a key into a command
 * and an amount, then handles it here, sends it to handleCommand() or leaves it to the active map.
 * Commands that edit report whether anything changed, and finishEdit() then refits the panes
 * before it restores the selection. Changes of velocity and controller values skip finishEdit(),
 * since they alter neither the riff's length nor which notes and points exist.
 */
#include "ui/riff/views/Clipboard.h"
#include "ui/riff/views/RiffViewer.h"
#include "ui/riff/views/SelectionCommands.h"

namespace norx
{

namespace
{

bool canBeDropped (const juce::String& path)
{
    return path.endsWith (".mid") || path.endsWith (".midi") || path.endsWith (".lumo") || path.endsWith (".tavu");
}

}

//==== keys
bool RiffViewer::keyPressed (const juce::KeyPress& key)
{
    const auto [command, amount] = findShortcut (key);
    const bool gestureIsRunning = context.isGestureRunning();
    // Arrow keys walk along controller points only if the note maps don't claim them and the
    // current lane has a point selected.
    const bool walks = command == RiffCommand::selectNeighbour && ! context.noteMapsTakeArrowKeys
                    && ! context.selection.pointsOfLane (context.getCurrentLane()).isEmpty();

    // Relies on the order of RiffCommand: whatever lies from undo to chooseTool is used up here,
    // and all but chooseTool must be known to handleCommand(). During a gesture the key does
    // nothing but still counts as used, so it doesn't travel on to the parent.
    if (walks || (command >= RiffCommand::undo && command <= RiffCommand::chooseTool))
    {
        if (! gestureIsRunning)
            walks                                ? walkPoints (amount > 0)
            : command == RiffCommand::chooseTool ? setForcedTool ((EditTool) amount)
                                                 : handleCommand (command);
        return true;
    }

    if (gestureIsRunning)
        return false;

    switch (command)
    {
        // Returns false although it acts, so that the parent gets the key as well.
        case RiffCommand::dropTool: setForcedTool (EditTool::Select); return false;
        case RiffCommand::goToStart: return moveCursorTo (0);
        // Ticks count from 0, so the last one inside a riff of 7680 ticks is 7679.
        case RiffCommand::goToEnd: return moveCursorTo (context.riff.getLengthInTicks() - 1);
        default: return activeMap().keyPressed (key);
    }
}

void RiffViewer::modifierKeysChanged (const juce::ModifierKeys& keys)
{
    context.setModifierKeys (keys);
    repaintChordLane();
}

void RiffViewer::setForcedTool (EditTool tool)
{
    context.setForcedTool (tool);
    juce::NullCheckedInvocation::invoke (onToolChanged);
}

void RiffViewer::moveCursorToStart() { moveCursorTo (0); }

bool RiffViewer::moveCursorTo (int tick)
{
    // False also tells keyPressed() that the key wasn't used.
    if (playPosition.isLocked())
        return false;

    activeMap().ensureTickVisible (tick);
    playPosition.locate (tick);
    return true;
}

void RiffViewer::walkPoints (bool forwards)
{
    if (! selectNeighbouringPoint (context, forwards))
        return getLookAndFeel().playAlertSound();

    repaintControllerLane();
    context.selection.sendChangeMessage();
}

//==== commands
void RiffViewer::handleCommand (RiffCommand command)
{
    auto& commands = context.commands;

    switch (command)
    {
        case RiffCommand::cut: return finishEdit (cutSelection (context));
        case RiffCommand::duplicate: return finishEdit (duplicateSelection (context));
        case RiffCommand::deleteSelection: return finishEdit (deleteSelection (context));

        case RiffCommand::undo:
        case RiffCommand::redo:
            // A successful undo or redo needs the same refit and reselection as an edit; with
            // nothing to step to, only the alert sounds.
            if (command == RiffCommand::undo ? commands.undo() : commands.redo())
                return finishEdit (true);

            return getLookAndFeel().playAlertSound();

        case RiffCommand::copy:
            if (! context.selection.isEmpty())
                context.selection.copyToClipboard();

            return;

        case RiffCommand::paste:
            if (! pasteAtPlayPosition (context))
                return;

            // Comes before the scrolling, so that the time line already has the riff's new length
            // when the play position is brought into view.
            finishEdit (true);
            return activeMap().ensureTickVisible (context.playPosition);

        case RiffCommand::clearRiff:
            // Deselects first, so that the selection doesn't hold on to notes that are about to be
            // removed.
            context.selection.clear();
            commands.beginTransaction ("Clear Riff", true);
            commands.clearRiff();
            return finishEdit (true);

        case RiffCommand::selectAll:
            selectAll (context);
            context.selection.sendChangeMessage();
            return repaint();

        case RiffCommand::quantize: return quantize();
        case RiffCommand::quantizeEnds: return quantizeNoteEnds();
        default: jassertfalse;
    }
}

/** Any of these edits may change the riff's length or take away something that is selected. */
void RiffViewer::finishEdit (bool edited)
{
    if (! edited)
        return;

    // The time line is fitted to the new length first; then the selection is rebuilt from what the
    // riff now holds.
    riffSettingsChanged();
    reselectAfterUndoRedo();
}

void RiffViewer::quantize (std::span<const int> groove) { finishEdit (quantizeSelection (context, groove)); }
void RiffViewer::quantizeNoteEnds() { finishEdit (quantizeSelectedEnds (context)); }

void RiffViewer::quantizeWithSwing (int amount)
{
    // quantize() takes a span, which doesn't own the points, so they mustn't be used after it
    // returns.
    quantize (context.riffer.getGrid().makeGroovePoints ((float) amount));
}

void RiffViewer::setSelectedVelocity (int velocity)
{
    context.commands.restartTransaction (context.selection.velocityChangeName());
    activeMap().setSelectionProperty (RiffPropertyId::velocity, velocity);
}

void RiffViewer::setSelectedControllerValue (float value)
{
    const int lane = context.getCurrentLane();
    const auto& points = context.selection.pointsOfLane (lane);

    // The first point is read below, so there has to be one.
    if (points.isEmpty())
        return;

    context.commands.restartTransaction ("Change " + getControllerLaneName (lane) + " CC Value");

    // Only whole values can be read, except for the bend's.
    const auto shown = [lane] (float each) { return lane == ControllerLane::bend ? each : std::trunc (each); };
    // The selected points all move by one amount, measured from the first. If that stands at 64.7
    // and 70 is asked for, the shift is 70 - 64 = 6, and the distances between the points are
    // asked to stay.
    context.commands.shiftCCPointsValue (lane, points.getList(), shown (value) - shown (points.getFirst()->value));
}

//==== files
bool RiffViewer::isInterestedInFileDrag (const juce::StringArray& files)
{
    // Goes by the first file alone, while filesDropped() searches the whole list.
    return ! context.playing && canBeDropped (files[0]);
}

void RiffViewer::filesDropped (const juce::StringArray& files, int, int)
{
    const auto path = std::ranges::find_if (files, canBeDropped);

    // Playback may have started during the drag, so it is tested again.
    if (! context.playing && path != files.end())
        juce::NullCheckedInvocation::invoke (onRiffFileDropped, juce::File (*path));
}

}
