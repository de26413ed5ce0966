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

/** They go on from the numbers of RiffCommand. */
// clang-format off
enum MenuId
{
    deoverlap = 11, roundVelocities, fixVelocities, roundBegins, roundEnds, ungroup, updateStrums, expandNotes,
    restrictNotes
};
// clang-format on

enum class Needs { nothing, selection, clipboard, strumBlocks };

struct MenuEntry
{
    int id;
    const char* key;
    MenuIcon icon;
    Needs needs = Needs::nothing;
    const char* transaction = nullptr;          // of those that the map carries out itself
};

// clang-format off
constexpr MenuEntry menuEntries[] = {
    { (int) RiffCommand::undo,              "__RiffUndo",       MenuIcon::undo },
    { (int) RiffCommand::redo,              "__RiffRedo",       MenuIcon::redo },
    { (int) RiffCommand::cut,               "__RiffCutWin",     MenuIcon::cut,              Needs::selection },
    { (int) RiffCommand::copy,              "__RiffCopyWin",    MenuIcon::copy,             Needs::selection },
    { (int) RiffCommand::duplicate,         "__RiffDupWin",     MenuIcon::duplicate,        Needs::selection },
    { (int) RiffCommand::paste,             "__RiffPasteWin",   MenuIcon::paste,            Needs::clipboard },
    { (int) RiffCommand::deleteSelection,   "__RiffDelWin",     MenuIcon::deleteSelection,  Needs::selection },
    { (int) RiffCommand::clearRiff,         "__RiffClrAllWin",  MenuIcon::clearAll },
    { (int) RiffCommand::selectAll,         "__RiffSelAllWin",  MenuIcon::selectAll },
    { deoverlap,       "__RiffDeoverlapWin", MenuIcon::deoverlap,    Needs::nothing, "Deoverlap All" },
    { roundVelocities, "__RiffVelRound",     MenuIcon::rounding,     Needs::nothing, "Rounding All Note's Velocity" },
    { fixVelocities,   "__RiffVelFixed",     MenuIcon::rounding,     Needs::nothing, "Fixing All Note's Velocity" },
    { roundBegins,     "__RiffNoteOnRound",  MenuIcon::rounding,     Needs::nothing, "Rounding All Note's Note On" },
    { roundEnds,       "__RiffNoteOffRound", MenuIcon::rounding,     Needs::nothing, "Rounding All Note's Note Off" },
    { expandNotes,     "__RiffLegatoTool",   MenuIcon::legatoTool,   Needs::nothing, "Expand Selected Notes" },
    { restrictNotes,   "__RiffRestrictTool", MenuIcon::restrictTool, Needs::nothing, "Restrict Selected Notes" },
    { ungroup,         "__RiffUngroupStrum", MenuIcon::ungroup,      Needs::strumBlocks, "Ungroup Strum" },
    { updateStrums,    "__RiffStrumRefresh", MenuIcon::refresh,      Needs::strumBlocks, "Update Strum Blocks" } };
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
    if (! note.isToneNote() || note.isNaturalHarmonic())
        return -1;

    const int fourths = semitones / 5, aim = std::clamp (note.string + fourths, 0, numRiffStrings - 1);

    for (const bool upwards : { fourths > 0, fourths <= 0 })
        if (const int string = nearestStringFor (neck, upwards, aim, note.getMidiNote() + semitones); string >= 0)
            return string;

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
        menu.addItem (entry.id, juce::translate (entry.key), isMet (entry.needs, selection), false,
                      getEditorImageSet().getMenuIcon (entry.icon));

        if (entry.id == (int) RiffCommand::redo || entry.id == (int) RiffCommand::clearRiff)
            menu.addSeparator();
    }

    const auto options = juce::PopupMenu::Options()
                             .withTargetComponent (map)
                             .withTargetScreenArea ({ screenPosition, screenPosition })
                             .withStandardItemHeight (27);
    Questions::showMenu (map, menu, options, [this] (int id) { handleMenuResult (id); });
}

void MapCommands::handleMenuResult (int id)
{
    const auto entry = std::ranges::find (menuEntries, id, &MenuEntry::id);

    if (entry == std::end (menuEntries))
        return;

    if (entry->transaction == nullptr)
        return context.host.handleCommand ((RiffCommand) id);

    if (id <= roundEnds)        // these work on the whole riff, and some of them delete notes
        selection.notes.clear();

    selection.notes.sort();
    commands.beginTransaction (entry->transaction, true);

    switch ((MenuId) id)
    {
        case deoverlap: commands.deoverlapAll(); break;
        case roundVelocities: commands.roundAllVelocities(); break;
        case fixVelocities: commands.fixAllVelocities(); break;
        case roundBegins: commands.roundAllNoteOns(); break;
        case roundEnds: commands.roundAllNoteOffs(); break;
        case ungroup: ungroupStrumBlocks(); break;
        case updateStrums: commands.updateStrumBlockChords (selection.strumBlocks.getList()); break;
        case expandNotes: commands.expandNotes (selection.notes.getList()); break;
        case restrictNotes: commands.restrictNotes (selection.notes.getList()); break;
    }

    context.notesWereChanged();
}

void MapCommands::ungroupStrumBlocks()
{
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

    selection.strumBlocks.clear();
    commands.deleteStrumBlocks (blocks);
    commands.addNotes (notes);
    selection.notes.replaceBy (notes);
}

//==== the keys
bool MapCommands::keyPressed (const juce::KeyPress& key)
{
    if (context.isGestureRunning())
        return false;

    const int code = key.getKeyCode();
    const auto keys = key.getModifiers();
    const auto is = [code] (char capital) { return code == capital || code == capital - 'A' + 'a'; };
    selection.notes.sort();

    if (code == juce::KeyPress::leftKey || code == juce::KeyPress::rightKey)
        return horizontalKeyPressed (code == juce::KeyPress::rightKey ? 1 : -1, keys);

    if (code == juce::KeyPress::upKey || code == juce::KeyPress::downKey)
        return verticalKeyPressed (code == juce::KeyPress::upKey ? 1 : -1, keys);

    if (is ('G') || is ('H'))
        zoomOnPlayPosition (is ('H') ? context.zoom.steppedIn() : context.zoom.steppedOut());
    else if (is ('L') && keys.isAltDown())
        handleMenuResult (deoverlap);
    else
        return is ('P') && loopSelection();

    return true;
}

bool MapCommands::horizontalKeyPressed (int direction, juce::ModifierKeys keys)
{
    if (keys.isCtrlDown())
        transposeSelection (direction * (keys.isShiftDown() ? 12 : 1));
    else if (keys.isShiftDown())
        nudgeSelection (direction);
    else if (! keys.isAltDown())
        selectNeighbourNote (direction);
    else
        return false;

    return true;
}

bool MapCommands::verticalKeyPressed (int direction, juce::ModifierKeys keys)
{
    if (keys.isCtrlDown())
        changeSelectionVelocity (direction * (keys.isShiftDown() ? 10 : 1));
    else if (! keys.isShiftDown() && selection.notes.isEmpty() && ! selection.strumBlocks.isEmpty())
        changeStrumTypes (-direction);
    else if (map.getRows().isPianoRoll())
        transposeSelection (direction * (keys.isShiftDown() ? 12 : 1));
    else if (keys.isShiftDown())
        shiftSelectedNotesAcrossStrings (direction);
    else
        return false;

    return true;
}

void MapCommands::zoomOnPlayPosition (float newZoom)
{
    context.zoom.set (newZoom);
    map.updateContentSize();
    map.scrollToX ((int) map.tickToX (context.playPosition) - map.getVisibleArea().getWidth() / 2);
}

bool MapCommands::loopSelection()
{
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
    const auto from = direction < 0 ? selection.notes.getFirst() : selection.notes.getLast();

    if (from == nullptr)
        return;

    const auto& lane = context.riff.getLane (map.getRows().laneOf (*from));
    const auto found = direction < 0 ? lane.findPreviousNote (from->begin) : lane.findNextNote (from->begin + 1);
    selection.notes.selectOnly (found != nullptr ? found : from);

    if (found != nullptr)
        map.ensureTickVisible (found->begin);

    commands.beginTransaction ({}, true);
    beginNewPitchTransaction();
    context.notesWereChanged();
}

void MapCommands::nudgeSelection (int direction)
{
    const auto& notes = selection.notes;

    if (selection.isEmpty())
        return;

    const bool chordsAlone = notes.isEmpty() && selection.strumBlocks.isEmpty() && ! selection.hasPoints();
    const int grid = context.riffer.getGridTicks(), length = context.riff.getLengthInTicks();
    int delta = chordsAlone ? selection.chordBlocks.range().limitMove (direction * grid, length)
                            : selection.rangeOfBegins().limitMove (direction * grid, length - grid);
    for (const int lane : selection.getLanesWithPoints())
        delta = selection.pointsOfLane (lane).range().limitMove (delta, length);

    if (delta == 0)
        return;

    const auto name = nameMove (selection, "Move", chordsAlone);
    commands.beginTransaction (notes.size() == 1 && name == "Move Notes" ? "Move Note" : name, true);

    if (chordsAlone)
        context.host.moveSelectedChordBlocks (delta, false);
    else
        moveAllButChords (context, delta);

    context.host.repaintControllerLane();
    context.notesWereChanged();

    if (const auto* leader = selection.findLeadingElement())
        map.ensureTickVisible (leader->begin);
}

void MapCommands::transposeSelection (int semitones)
{
    const auto& notes = selection.notes.getList();
    std::vector<int> strings;

    for (const auto& note : notes)
    {
        if (note->isToneNote() && ! juce::isPositiveAndBelow (note->pitchLane + semitones, RiffLane::numPitches))
            return;

        strings.push_back (stringAfterTransposing (context.riffer, *note, semitones));
    }

    if (notes.empty())
        return;

    const auto now = juce::Time::getMillisecondCounter();
    const auto last = std::exchange (lastPitchChangeTime, now);
    commands.beginTransaction ("Change Notes' Pitch", ! last.has_value() || now - *last >= 2000);
    commands.moveNotesInPitchToStrings (notes, strings, semitones, 0);

    // The view travels with the notes, until it meets the end of the keyboard.
    if (const auto rows = map.getRows(); rows.isPianoRoll() && map.getViewport() != nullptr)
    {
        const int y =
            semitones > 0 ? rows.laneBounds (RiffLane::numPitches - 1).getStart() : rows.laneBounds (0).getEnd();
        map.getViewport()->autoScrollVertically (y + map.getY(), rows.rowHeight() * std::abs (semitones));
    }

    map.auditionNote (notes.front());
    context.notesWereChanged();
}

void MapCommands::shiftSelectedNotesAcrossStrings (int step)
{
    const auto& notes = selection.notes.getList();
    const auto numTones = std::ranges::count_if (notes, &QvRiffNote::isToneNote);

    const auto leavesNeck = [step] (const NotePtr& note) {
        return note->isToneNote() && ! juce::isPositiveAndBelow (note->string + step, numRiffStrings);
    };

    if (numTones == 0 || std::ranges::any_of (notes, leavesNeck))
        return;

    commands.beginTransaction (numTones == 1 ? "Move Note's Position" : "Move Group Notes' Position", true);
    commands.moveNotesOnStrings (notes, step, 0);
    map.auditionNote (notes.front());
    context.notesWereChanged();
}

void MapCommands::changeSelectionVelocity (int delta)
{
    if (selection.notes.isEmpty() && selection.strumBlocks.isEmpty())
        return;

    const bool notesOnly = selection.strumBlocks.isEmpty();
    commands.beginTransaction (! notesOnly                  ? selection.velocityChangeName()
                               : selection.notes.size() > 1 ? "Change Group Notes' Velocity"
                                                            : "Change Note's Velocity",
                               true);
    commands.setElementVelocities (selection.notes.getList(), selection.strumBlocks.getList(),
                                   shiftVelocities (selection.notes, delta),
                                   shiftVelocities (selection.strumBlocks, delta));
    context.notesWereChanged();
}

void MapCommands::changeStrumTypes (int step)
{
    commands.beginTransaction ("Change Strum Type", true);

    for (const auto& block : selection.strumBlocks)
        commands.setStrumBlockProperty (block, RiffPropertyId::strumType,
                                        std::clamp (block->getStrumType() + step, 0, (int) StrumType::strokeNoise));

    context.notesWereChanged();
}

}
