/*
 * Translates a key press into a command and an amount by searching a table from the top. Nothing
 * is carried out here; the caller gets the pair, and a press that fits no row gives none and 0.
 */
#include "ui/riff/common/RiffCommand.h"

#include "ui/riff/common/EditTools.h"

namespace norx
{

std::pair<RiffCommand, int> findShortcut (const juce::KeyPress& pressed)
{
    // The amount is a signed distance for moves and transpositions, the tool's number for
    // chooseTool, and 0 where the command needs none.
    struct Shortcut
    {
        int key, modifiers;
        RiffCommand command;
        int amount = 0;
    };

    using Key = juce::KeyPress;
    using Keys = juce::ModifierKeys;
    using enum RiffCommand;

    // The command modifier is Ctrl on Windows and Linux and Cmd on macOS.
    constexpr int shift = Keys::shiftModifier, ctrl = Keys::commandModifier, alt = Keys::altModifier;
    // A bit above all of the framework's modifier flags, so it can be added to them and a plain
    // comparison tells whether it is set.
    constexpr int any = 1 << 16;                // whatever else is held

    // The first that fits counts. Letters also stand for the small ones.
    // clang-format off
    static const Shortcut shortcuts[] = {
        { 'F', any, followPlayback },                       { Key::spaceKey, any, play },
        { 'N', ctrl | shift | any, newRiff },               { 'O', ctrl | any, openRiff },
        { 'J', any, snapToGrid },                           { 'V', shift | any, takeFixedVelocity },

        { 'Z', ctrl, undo },                                { 'Z', ctrl | shift, redo },
        { 'X', ctrl, cut },                                 { 'C', ctrl, copy },
        { 'V', ctrl, paste },                               { 'D', ctrl, duplicate },
        { 'A', ctrl, selectAll },
        { Key::deleteKey, 0, deleteSelection },             { Key::backspaceKey, 0, deleteSelection },
        { Key::deleteKey, ctrl, clearRiff },                { Key::backspaceKey, ctrl, clearRiff },
        { 'Q', 0, quantize },                               { 'Q', alt, quantizeEnds },
        { 'L', alt | any, deoverlap },                      { 'P', any, loopSelection },

        { '1', any, chooseTool, (int) EditTool::Select },   { '2', any, chooseTool, (int) EditTool::Strum },
        { '3', any, chooseTool, (int) EditTool::Split },    { '4', any, chooseTool, (int) EditTool::Glue },
        { '5', any, chooseTool, (int) EditTool::Erase },    { '6', any, chooseTool, (int) EditTool::Draw },
        { '7', any, chooseTool, (int) EditTool::Mute },     { '8', any, dropTool },
        { '9', any, dropTool },                             { '0', any, dropTool },

        { Key::leftKey, 0, selectNeighbour, -1 },           { Key::rightKey, 0, selectNeighbour, 1 },
        { Key::leftKey, alt, goToStart },                   { Key::rightKey, alt, goToEnd },
        { Key::leftKey, ctrl | shift | any, transpose, -12 }, { Key::rightKey, ctrl | shift | any, transpose, 12 },
        { Key::leftKey, ctrl | any, transpose, -1 },        { Key::rightKey, ctrl | any, transpose, 1 },
        { Key::leftKey, shift | any, nudge, -1 },           { Key::rightKey, shift | any, nudge, 1 },

        { Key::downKey, ctrl | shift | any, louder, -10 },  { Key::upKey, ctrl | shift | any, louder, 10 },
        { Key::downKey, ctrl | any, louder, -1 },           { Key::upKey, ctrl | any, louder, 1 },
        { Key::downKey, shift | any, leapUp, -1 },          { Key::upKey, shift | any, leapUp, 1 },
        { Key::downKey, any, stepUp, -1 },                  { Key::upKey, any, stepUp, 1 },
        { 'G', any, zoomOut },                              { 'H', any, zoomIn } };
    // clang-format on

    const int pressedCode = pressed.getKeyCode(), held = pressed.getModifiers().getRawFlags();
    // Digits on the number pad are turned into those of the main row, so that the table needs each
    // only once: pad 4 gives 3, and '1' + 3 is '4', the Glue tool.
    const int padDigit = pressedCode - Key::numberPad1;         // its 0 is none
    // The text character is left at 0, which KeyPress ignores when it compares, so only key code
    // and modifiers count.
    const Key key (juce::isPositiveAndBelow (padDigit, 9) ? '1' + padDigit : pressedCode, held, 0);

    // Without the any bit the modifiers must be exactly those held. With it, the required ones are
    // joined with those held, which equals the latter only if none is missing: for Ctrl, held
    // Ctrl+Alt fits and held Alt doesn't. Such rows also catch richer combinations, so the
    // stricter ones must stand above them. Ctrl+Shift+Left transposes by -12 only because its row
    // precedes the one for Ctrl, which would give -1.
    for (const auto& [code, modifiers, command, amount] : shortcuts)
        if (key == Key (code, modifiers < any ? modifiers : (modifiers - any) | held, 0))
            return { command, amount };

    return {};
}

}
