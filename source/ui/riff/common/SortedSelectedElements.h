#pragma once

#include "riff/edit/RiffEditCommands.h"
#include "ui/riff/common/RiffEditorHost.h"
#include "ui/riff/common/SelectedElements.h"

#include <juce_events/juce_events.h>

namespace norx
{

/** Copies that lie in no riff until an edit command adds them. */
struct RiffClip
{
    NoteList notes;
    std::vector<ControlPointList> points;       // a list for each lane that has any; the points know their lane
    ChordBlockList chordBlocks;
    StrumBlockList strumBlocks;

    bool isEmpty() const { return notes.empty() && points.empty() && chordBlocks.empty() && strumBlocks.empty(); }
};

struct TransactionPart
{
    bool present;
    const char* word;
};

/** A verb and the kinds of element that it works on: "Delete Notes & CC". */
juce::String nameTransaction (const juce::String& verb, std::initializer_list<TransactionPart>);

/** The one selection of all maps and lanes, and the clipboard. The lists tell nobody when they change: whoever changed
    them repaints, and sends the change message once the gesture or command is complete. Message thread. */
class SortedSelectedElements : public juce::ChangeBroadcaster
{
public:
    SortedSelectedElements (RiffEditCommands&, RiffEditorHost&);

    SelectedNotes notes;
    SelectedStrumBlocks strumBlocks;
    SelectedChordBlocks chordBlocks;

    /** The velocity lane has no points: its list stays empty, and its entries are selected as notes and blocks. */
    SelectedControllerPoints& pointsOfLane (int lane) { return points[indexOfLane (lane)]; }
    const SelectedControllerPoints& pointsOfLane (int lane) const { return points[indexOfLane (lane)]; }
    std::vector<int> getLanesWithPoints() const;
    bool hasPoints() const;
    bool clearControllerPoints();                                   // true if any was selected

    /** With clearOthers, selecting begins with clear(). */
    void setElementSelected (bool select, bool clearOthers, QvRiffElementBase& noteOrStrumBlock);

    /** These two repaint the panes that lose something. */
    void clear();
    void deleteSelected();                                          // a transaction of its own

    bool isEmpty() const;
    TickRange selectionRange() const;
    TickRange rangeOfBegins() const; // of notes and strum blocks: what limits a move

    /** What a property edit starts from when both kinds are selected. */
    StrumBlockPtr earliestStrumBlock() const;
    bool strumBlockComesFirst() const;
    const QvRiffElementBase* findLeadingElement() const;            // null without notes and strum blocks
    juce::String velocityChangeName() const;

    /** After undo, redo or any edit that may have removed elements: drops those, and sends the change message. */
    void reselectFromRiff();

    //==== copies, in the order of the lists
    NoteList cloneNotes() const;
    StrumBlockList cloneStrumBlocks() const;
    ChordBlockList cloneChordBlocks() const;
    ControlPointList clonePoints (int lane) const;

    /** Of everything; notes and points come earliest first. */
    RiffClip cloneAll();

    /** A paste adds these very objects, and then copies the new selection again. */
    RiffClip clipboard;
    void copyToClipboard() { clipboard = cloneAll(); }

private:
    static size_t indexOfLane (int lane);

    RiffEditCommands& commands;
    QvRiff& riff;
    RiffEditorHost& host;
    std::array<SelectedControllerPoints, ControllerLane::count + 1> points;
};

}
