/*
 * Carries out the keys and the context menu of a note map. A menu choice goes through carryOut,
 * which hands entries without a transaction name to the host and runs the others here as one named
 * step. Keys are resolved to a command and a signed step, and go to a handler that checks its
 * limits before it opens a transaction, so that a refused edit leaves no step in the history.
 * Handlers share the selection, whose notes are sorted before they are used. Changes of pitch also
 * share lastPitchChangeTime, by which quick repeats join one step.
 */
#include "ui/riff/maps/MapCommands.h"

#include "riff/model/Fingering.h"
#include "ui/kit/Questions.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/riff/common/EditorImageSet.h"
#include "ui/riff/common/Velocities.h"
#include "ui/riff/maps/MoveGesture.h"

namespace norx
{

namespace
{

// What must be there for a menu entry to be enabled. carryOut does not ask again, so a command
// that comes from a key has to cope with an empty selection itself.
enum class Needs { nothing, selection, clipboard, strumBlocks };

// A row of the menu and, through its transaction, the choice of who carries the command out: null
// sends it to the host, a name keeps it here. A new entry with a name also needs a case in
// carryOut.
struct MenuEntry
{
    // Its integer value serves as the menu item's id, so it must not be 0, which JUCE keeps for a
    // dismissed menu.
    RiffCommand command;
    const char* key;
    MenuIcon icon;
    const char* transaction = nullptr;          // of those that the map carries out itself
    Needs needs = Needs::nothing;
};

// clang-format off
constexpr MenuEntry menuEntries[] = {
    { RiffCommand::undo,            "__RiffUndo",         MenuIcon::undo },
    { RiffCommand::redo,            "__RiffRedo",         MenuIcon::redo },
    { RiffCommand::cut,             "__RiffCutWin",       MenuIcon::cut,             nullptr, Needs::selection },
    { RiffCommand::copy,            "__RiffCopyWin",      MenuIcon::copy,            nullptr, Needs::selection },
    { RiffCommand::duplicate,       "__RiffDupWin",       MenuIcon::duplicate,       nullptr, Needs::selection },
    { RiffCommand::paste,           "__RiffPasteWin",     MenuIcon::paste,           nullptr, Needs::clipboard },
    { RiffCommand::deleteSelection, "__RiffDelWin",       MenuIcon::deleteSelection, nullptr, Needs::selection },
    { RiffCommand::clearRiff,       "__RiffClrAllWin",    MenuIcon::clearAll },
    { RiffCommand::selectAll,       "__RiffSelAllWin",    MenuIcon::selectAll },
    { RiffCommand::deoverlap,       "__RiffDeoverlapWin", MenuIcon::deoverlap,    "Deoverlap All" },
    { RiffCommand::roundVelocities, "__RiffVelRound",     MenuIcon::rounding,     "Rounding All Note's Velocity" },
    { RiffCommand::fixVelocities,   "__RiffVelFixed",     MenuIcon::rounding,     "Fixing All Note's Velocity" },
    { RiffCommand::roundBegins,     "__RiffNoteOnRound",  MenuIcon::rounding,     "Rounding All Note's Note On" },
    { RiffCommand::roundEnds,       "__RiffNoteOffRound", MenuIcon::rounding,     "Rounding All Note's Note Off" },
    { RiffCommand::expandNotes,     "__RiffLegatoTool",   MenuIcon::legatoTool,   "Expand Selected Notes" },
    { RiffCommand::restrictNotes,   "__RiffRestrictTool", MenuIcon::restrictTool, "Restrict Selected Notes" },
    { RiffCommand::ungroup, "__RiffUngroupStrum", MenuIcon::ungroup, "Ungroup Strum", Needs::strumBlocks },
    { RiffCommand::updateStrums, "__RiffStrumRefresh", MenuIcon::refresh, "Update Strum Blocks", Needs::strumBlocks } };
// clang-format on

bool isMet (Needs needs, const SortedSelectedElements& selection)
{
    switch (needs)
    {
        case Needs::nothing: return true;
        case Needs::selection: return ! selection.isEmpty();
        case Needs::clipboard: return ! selection.clipboard.isEmpty();
        case Needs::strumBlocks: return ! selection.strumBlocks.isEmpty();
    }
    return false;
}

/** A string further for each fourth, so that the hand stays where it is; else the nearest that has the pitch. */
int stringAfterTransposing (const RiffContext& neck, const QvRiffNote& note, int semitones)
{
    // No string is chosen for these; -1 takes its place, so that the caller's list still has an
    // entry for the note.
    if (! note.isToneNote() || note.isNaturalHarmonic())
        return -1;

    // Division truncates towards zero: 7 semitones give one string further, -12 give two strings
    // back, and 4 give none. The clamp keeps the aim on the neck.
    const int fourths = semitones / 5, aim = std::clamp (note.string + fourths, 0, numRiffStrings - 1);

    // Searches from the aim in the direction of the move first, then the other way. With fourths
    // at 0 the first try is downwards. A negative result means that this direction has no string
    // for the pitch.
    for (const bool upwards : { fourths > 0, fourths <= 0 })
        if (const int string = nearestStringFor (neck, upwards, aim, note.getMidiNote() + semitones); string >= 0)
            return string;

    // Neither direction has the pitch, so the aim itself is returned.
    return aim;
}

}

//==== the menu
void MapCommands::showMenu (juce::Point<int> screenPosition)
{
    juce::PopupMenu menu;
    menu.setLookAndFeel (&getLookAndFeelV1());

    for (const auto& entry : menuEntries)
    {
        menu.addItem ((int) entry.command, juce::translate (entry.key), isMet (entry.needs, selection), false,
                      getEditorImageSet().getMenuIcon (entry.icon));

        // Separators follow these two entries, so the groups depend on the order of menuEntries.
        if (entry.command == RiffCommand::redo || entry.command == RiffCommand::clearRiff)
            menu.addSeparator();
    }

    const auto options = juce::PopupMenu::Options()
                             .withTargetComponent (map)
                             .withTargetScreenArea ({ screenPosition, screenPosition })
                             .withStandardItemHeight (27);
    // The choice arrives in a callback that holds this, so the object must still exist when it
    // runs.
    Questions::showMenu (map, menu, options, [this] (int id) { carryOut ((RiffCommand) id); });
}

void MapCommands::carryOut (RiffCommand command)
{
    // Looks the command up by its command field. An id that belongs to no entry is dropped here
    // without any effect.
    const auto entry = std::ranges::find (menuEntries, command, &MenuEntry::command);

    if (entry == std::end (menuEntries))
        return;

    if (entry->transaction == nullptr)
        return context.host.handleCommand (command);

    // The comparison relies on the order of RiffCommand: commands for the whole riff must stand up
    // to roundEnds, those for the selection after it. expandNotes and restrictNotes would
    // otherwise find their notes deselected.
    if (command <= RiffCommand::roundEnds)        // these work on the whole riff, and some of them delete notes
        selection.notes.clear();

    selection.notes.sort();
    // Opened before the switch, so that all edits of a command, such as the deletion and additions
    // of an ungrouping, are undone together.
    commands.beginTransaction (entry->transaction, true);

    switch (command)
    {
        case RiffCommand::deoverlap: commands.deoverlapAll(); break;
        case RiffCommand::roundVelocities: commands.roundAllVelocities(); break;
        case RiffCommand::fixVelocities: commands.fixAllVelocities(); break;
        case RiffCommand::roundBegins: commands.roundAllNoteOns(); break;
        case RiffCommand::roundEnds: commands.roundAllNoteOffs(); break;
        case RiffCommand::ungroup: ungroupStrumBlocks(); break;
        case RiffCommand::updateStrums: commands.updateStrumBlockChords (selection.strumBlocks.getList()); break;
        case RiffCommand::expandNotes: commands.expandNotes (selection.notes.getList()); break;
        case RiffCommand::restrictNotes: commands.restrictNotes (selection.notes.getList()); break;
        default: break;
    }

    context.notesWereChanged();
}

void MapCommands::ungroupStrumBlocks()
{
    // A copy, because the selection is cleared below while the blocks are still needed. Strokes
    // are taken out of it and so are not ungrouped; if nothing else is selected, the selection
    // stays as it was.
    auto blocks = selection.strumBlocks.getList();
    std::erase_if (blocks, [] (const auto& block) { return block->isStroke(); });

    if (blocks.empty())
        return;

    // Copies: the block keeps its own notes, for an undo.
    NoteList notes;

    for (const auto& block : blocks)
        for (const auto& note : block->getNotes())
            if (QvRiff::canHold (note.get()))
                notes.push_back (note->clone (context.riffer));

    // The blocks leave the selection before they leave the riff, so that it does not refer to
    // deleted blocks. The new notes then take their place as the selection.
    selection.strumBlocks.clear();
    commands.deleteStrumBlocks (blocks);
    commands.addNotes (notes);
    selection.notes.replaceBy (notes);
}

//==== the keys
bool MapCommands::keyPressed (const juce::KeyPress& key)
{
    // A running gesture works on the same selection and history, so keys have to wait. False lets
    // the key travel on to other components, as it does below for a command that does not apply.
    if (context.isGestureRunning())
        return false;

    const auto [command, step] = findShortcut (key);
    const bool isPianoRoll = map.getRows().isPianoRoll();
    // Handlers below read the first and last selected note, so the order must be right before any
    // of them runs.
    selection.notes.sort();

    switch (command)
    {
        case RiffCommand::zoomOut: zoomOnPlayPosition (context.zoom.steppedOut()); return true;
        case RiffCommand::zoomIn: zoomOnPlayPosition (context.zoom.steppedIn()); return true;
        case RiffCommand::loopSelection: return loopSelection();
        case RiffCommand::deoverlap: carryOut (command); return true;
        case RiffCommand::selectNeighbour: selectNeighbourNote (step); return true;
        case RiffCommand::nudge: nudgeSelection (step); return true;
        case RiffCommand::transpose: transposeSelection (step); return true;
        case RiffCommand::louder: changeSelectionVelocity (step); return true;
        // An octave on a piano roll; on strings, the same key moves the notes to another string.
        case RiffCommand::leapUp:
            isPianoRoll ? transposeSelection (12 * step) : shiftSelectedNotesAcrossStrings (step);
            return true;

        // Strum blocks without notes change their type, with the sign turned: a step of 1 lowers
        // the type's number by 1. Otherwise only a piano roll uses the key.
        case RiffCommand::stepUp:
            if (selection.notes.isEmpty() && ! selection.strumBlocks.isEmpty())
                changeStrumTypes (-step);
            else if (isPianoRoll)
                transposeSelection (step);
            else
                return false;

            return true;

        default: return false;
    }
}

void MapCommands::zoomOnPlayPosition (float newZoom)
{
    // The order matters: the content gets its size for the new zoom before the view is scrolled
    // within it. The play position lands in the middle: at x 1000 with 600 pixels visible, the
    // view starts at 700.
    context.zoom.set (newZoom);
    map.updateContentSize();
    map.scrollToX ((int) map.tickToX (context.playPosition) - map.getVisibleArea().getWidth() / 2);
}

bool MapCommands::loopSelection()
{
    // Covers notes, chord blocks and strum blocks together, gaps included. Selected control points
    // do not count; with nothing else selected the span is empty and the loop stays as it is.
    const auto span =
        selection.notes.range().united (selection.chordBlocks.range()).united (selection.strumBlocks.range());
    if (span.getLength() <= 0)
        return false;

    context.riffer.setLoopRange (span);
    context.host.repaintRuler();
    return true;
}

void MapCommands::selectNeighbourNote (int direction)
{
    // Going back starts from the first selected note, going forward from the last, so a group is
    // left on the side of the direction.
    const auto from = direction < 0 ? selection.notes.getFirst() : selection.notes.getLast();

    if (from == nullptr)
        return;

    const auto& lane = context.riff.getLane (map.getRows().laneOf (*from));
    // The search forward begins one tick later so as not to find the note itself: from a note at
    // 480 it starts at 481. If there is no neighbour, the selection shrinks to the note it started
    // from.
    const auto found = direction < 0 ? lane.findPreviousNote (from->begin) : lane.findNextNote (from->begin + 1);
    selection.notes.selectOnly (found != nullptr ? found : from);

    if (found != nullptr)
        map.ensureTickVisible (found->begin);

    commands.beginTransaction ({}, true);
    // Forgets the time of the last change, so that transposing the newly selected note is a step
    // of its own even within two seconds.
    beginNewPitchTransaction();
    context.notesWereChanged();
}

void MapCommands::nudgeSelection (int direction)
{
    const auto& notes = selection.notes;

    if (selection.isEmpty())
        return;

    // Chord blocks with nothing else selected are moved by the host; in any other mix
    // moveAllButChords does the work and the chord blocks stay.
    const bool chordsAlone = notes.isEmpty() && selection.strumBlocks.isEmpty() && ! selection.hasPoints();
    const int grid = context.riffer.getGridTicks(), length = context.riff.getLengthInTicks();
    // Chord blocks are limited by their whole range, other elements by their begins, which must
    // stay a grid step clear of the end. With a length of 1920 and a grid of 120, the limit is
    // 1800.
    int delta = chordsAlone ? selection.chordBlocks.range().limitMove (direction * grid, length)
                            : selection.rangeOfBegins().limitMove (direction * grid, length - grid);
    // Each lane with selected points may cut the move down further. All share the one remaining
    // delta, so their distances to each other are kept.
    for (const int lane : selection.getLanesWithPoints())
        delta = selection.pointsOfLane (lane).range().limitMove (delta, length);

    if (delta == 0)
        return;

    const auto name = nameMove (selection, "Move", chordsAlone);
    // The singular is used if one note is all that moves; a name that mentions other elements
    // stays as it is.
    commands.beginTransaction (notes.size() == 1 && name == "Move Notes" ? "Move Note" : name, true);

    if (chordsAlone)
        context.host.moveSelectedChordBlocks (delta, false);
    else
        moveAllButChords (context, delta);

    if (const auto* leader = selection.findLeadingElement())
        map.ensureTickVisible (leader->begin);
}

void MapCommands::transposeSelection (int semitones)
{
    const auto& notes = selection.notes.getList();
    std::vector<int> strings;

    for (const auto& note : notes)
    {
        // One tone note that would leave the pitch range refuses the whole change, before anything
        // is edited. The intervals between the notes thus stay intact.
        if (note->isToneNote() && ! juce::isPositiveAndBelow (note->pitchLane + semitones, RiffLane::numPitches))
            return;

        // One entry for each note, in the same order, since the command is given both lists side
        // by side.
        strings.push_back (stringAfterTransposing (context.riffer, *note, semitones));
    }

    if (notes.empty())
        return;

    const auto now = juce::Time::getMillisecondCounter();
    const auto last = std::exchange (lastPitchChangeTime, now);
    // The second argument asks for a new step. Each change renews the time, so presses at 0, 1500
    // and 3000 ms form one step although the last is 3000 ms after the first. The unsigned
    // difference also holds when the counter wraps.
    commands.beginTransaction ("Change Notes' Pitch", ! last.has_value() || now - *last >= 2000);
    commands.moveNotesInPitchToStrings (notes, strings, semitones, 0);

    // The view travels with the notes, until it meets the end of the keyboard.
    if (const auto rows = map.getRows(); rows.isPianoRoll() && map.getViewport() != nullptr)
    {
        // The far edge of the keyboard in the direction of the move: the top of the highest row or
        // the bottom of the lowest. Adding the map's y turns it into the viewport's coordinates.
        const int y =
            semitones > 0 ? rows.laneBounds (RiffLane::numPitches - 1).getStart() : rows.laneBounds (0).getEnd();
        map.getViewport()->autoScrollVertically (y + map.getY(), rows.rowHeight() * std::abs (semitones));
    }

    map.auditionNote (notes.front());
}

void MapCommands::shiftSelectedNotesAcrossStrings (int step)
{
    const auto& notes = selection.notes.getList();
    const auto numTones = std::ranges::count_if (notes, &QvRiffNote::isToneNote);

    // Only tone notes can block the move; for the others the string is not checked. If one would
    // leave the neck, none of the notes moves.
    const auto leavesNeck = [step] (const NotePtr& note) {
        return note->isToneNote() && ! juce::isPositiveAndBelow (note->string + step, numRiffStrings);
    };

    if (numTones == 0 || std::ranges::any_of (notes, leavesNeck))
        return;

    commands.beginTransaction (numTones == 1 ? "Move Note's Position" : "Move Group Notes' Position", true);
    commands.moveNotesOnStrings (notes, step, 0);
    map.auditionNote (notes.front());
}

void MapCommands::changeSelectionVelocity (int delta)
{
    if (selection.notes.isEmpty() && selection.strumBlocks.isEmpty())
        return;

    const bool notesOnly = selection.strumBlocks.isEmpty();
    // With strum blocks involved the selection supplies the name; otherwise the number of notes
    // decides.
    commands.beginTransaction (! notesOnly                  ? selection.velocityChangeName()
                               : selection.notes.size() > 1 ? "Change Group Notes' Velocity"
                                                            : "Change Note's Velocity",
                               true);
    commands.setElementVelocities (selection.notes.getList(), selection.strumBlocks.getList(),
                                   shiftVelocities (selection.notes, delta),
                                   shiftVelocities (selection.strumBlocks, delta));
}

void MapCommands::changeStrumTypes (int step)
{
    commands.beginTransaction ("Change Strum Type", true);

    // Each block is clamped by itself, so types can meet at the ends: 0 and 1 lowered by 1 both
    // become 0.
    for (const auto& block : selection.strumBlocks)
        commands.setStrumBlockProperty (block, RiffPropertyId::strumType,
                                        std::clamp (block->getStrumType() + step, 0, (int) StrumType::strokeNoise));
}

}
