#include "ui/riff/views/Clipboard.h"
#include "ui/riff/views/RiffViewer.h"
#include "ui/riff/views/SelectionCommands.h"

namespace norx
{

namespace
{

using Key = juce::KeyPress;
using Keys = juce::ModifierKeys;

std::optional<RiffCommand> findCommand (const Key& key)
{
    struct Shortcut
    {
        int code, modifiers;
        RiffCommand command;
    };
    constexpr int ctrl = Keys::commandModifier;

    // clang-format off
    const Shortcut shortcuts[] = {
        { 'a', ctrl, RiffCommand::selectAll },                  { 'c', ctrl, RiffCommand::copy },
        { 'd', ctrl, RiffCommand::duplicate },                  { 'v', ctrl, RiffCommand::paste },
        { 'x', ctrl, RiffCommand::cut },
        { 'z', ctrl, RiffCommand::undo },                       { 'z', ctrl | Keys::shiftModifier, RiffCommand::redo },
        { Key::deleteKey, ctrl, RiffCommand::clearRiff },       { Key::backspaceKey, ctrl, RiffCommand::clearRiff },
        { Key::deleteKey, 0, RiffCommand::deleteSelection },
        { Key::backspaceKey, 0, RiffCommand::deleteSelection } };
    // clang-format on

    for (const auto& shortcut : shortcuts)
        if (key == Key (shortcut.code, shortcut.modifiers, 0))
            return shortcut.command;

    return {};
}

/** -1 for any other key, and for the number pad's 0. */
int findDigit (const Key& key)
{
    const int code = key.getKeyCode();
    return code >= '0' && code <= '9'                         ? code - '0'
         : code >= Key::numberPad1 && code <= Key::numberPad9 ? code - Key::numberPad0
                                                              : -1;
}

/** Digits 1 to 7. */
constexpr EditTool digitTools[] = { EditTool::Select, EditTool::Strum, EditTool::Split, EditTool::Glue,
                                    EditTool::Erase,  EditTool::Draw,  EditTool::Mute };

bool canBeDropped (const juce::String& path)
{
    return path.endsWith (".mid") || path.endsWith (".midi") || path.endsWith (".lumo") || path.endsWith (".tavu");
}

}

//==== keys
std::function<void()> RiffViewer::findKeyAction (const Key& key)
{
    if (const auto command = findCommand (key))
        return [this, command] { handleCommand (*command); };

    if (key == Key ('q'))
        return [this] { quantize(); };

    if (key == Key ('q', Keys::altModifier, 0))
        return [this] { quantizeNoteEnds(); };

    if (const int row = findDigit (key) - 1; juce::isPositiveAndBelow (row, std::size (digitTools)))
        return [this, row] { setForcedTool (digitTools[row]); };

    if ((key == Key::leftKey || key == Key::rightKey) && ! context.noteMapsTakeArrowKeys
        && ! context.selection.pointsOfLane (context.getCurrentLane()).isEmpty())
        return [this, key] { walkPoints (key == Key::rightKey); };

    return {};
}

bool RiffViewer::keyPressed (const Key& key)
{
    const bool gestureIsRunning = context.isGestureRunning();

    if (const auto action = findKeyAction (key))
    {
        if (! gestureIsRunning)
            action();

        return true;
    }

    if (gestureIsRunning)
        return false;

    if (findDigit (key) >= 0)
        setForcedTool (EditTool::Select);

    if (activeMap().keyPressed (key))
        return true;

    const bool toStart = key == Key (Key::leftKey, Keys::altModifier, 0);

    if (playPosition.isLocked() || ! (toStart || key == Key (Key::rightKey, Keys::altModifier, 0)))
        return false;

    moveCursorTo (toStart ? 0 : context.riff.getLengthInTicks() - 1);
    return true;
}

void RiffViewer::modifierKeysChanged (const Keys& keys)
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

void RiffViewer::moveCursorTo (int tick)
{
    if (playPosition.isLocked())
        return;

    activeMap().ensureTickVisible (tick);
    playPosition.locate (tick);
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

            finishEdit (true);
            return activeMap().ensureTickVisible (context.playPosition);

        case RiffCommand::clearRiff:
            context.selection.clear();
            commands.beginTransaction ("Clear Riff", true);
            commands.clearRiff();
            return finishEdit (true);

        case RiffCommand::selectAll:
            selectAll (context);
            context.selection.sendChangeMessage();
            return repaint();
    }
}

/** Any of these edits may change the riff's length or take away something that is selected. */
void RiffViewer::finishEdit (bool edited)
{
    if (! edited)
        return;

    riffSettingsChanged();
    reselectAfterUndoRedo();
}

void RiffViewer::quantize (std::span<const int> groove) { finishEdit (quantizeSelection (context, groove)); }
void RiffViewer::quantizeNoteEnds() { finishEdit (quantizeSelectedEnds (context)); }

void RiffViewer::quantizeWithSwing (int amount)
{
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

    if (points.isEmpty())
        return;

    context.commands.restartTransaction ("Change " + getControllerLaneName (lane) + " CC Value");

    // Only whole values can be read, except for the bend's.
    const auto shown = [lane] (float each) { return lane == ControllerLane::bend ? each : std::trunc (each); };
    context.commands.shiftCCPointsValue (lane, points.getList(), shown (value) - shown (points.getFirst()->value));
    repaintControllerLane();
}

//==== files
bool RiffViewer::isInterestedInFileDrag (const juce::StringArray& files)
{
    return ! context.playing && canBeDropped (files[0]);
}

void RiffViewer::filesDropped (const juce::StringArray& files, int, int)
{
    const auto path = std::ranges::find_if (files, canBeDropped);

    if (! context.playing && path != files.end())
        juce::NullCheckedInvocation::invoke (onRiffFileDropped, juce::File (*path));
}

}
