#pragma once

#include "riff/edit/QvUndoManager.h"
#include "riff/edit/RiffEditContext.h"
#include "riff/model/QvRiff.h"

#include <set>

namespace norx
{

/** The one door through which a riff is edited. The caller opens a transaction under a name, then gives commands; each
    records undoable actions and keeps the riff's saved state true. A command that would change nothing records nothing.
    Message thread. */
class RiffEditCommands
{
public:
    RiffEditCommands (RiffEditContext& contextToUse, QvRiff& riffToEdit);

    QvRiff& getRiff() const { return riff; }

    //==== history
    /** Without force, steps of the same name join the transaction that is open: a drag is one entry. */
    void beginTransaction (const juce::String& name, bool force = false);

    /** Before every step of a drag: takes back what the steps before it have done under this name. So each starts from
        what the press found, and a drag that comes back leaves nothing behind. The press must have begun a transaction,
        or this would take back the drag before it. */
    void restartTransaction (const juce::String& name);
    bool isRestarting() const { return restarting; }

    /** For an action that no command builds. */
    void perform (std::unique_ptr<QvUndoableAction> action);

    bool undo();
    bool redo();
    void clearUndoHistory() { undoManager.clearUndoHistory(); }

    bool canUndo() const { return undoManager.canUndo(); }
    bool canRedo() const { return undoManager.canRedo(); }
    int getNumTransactions() const { return undoManager.getNumTransactions(); }
    int getHistoryPosition() const { return undoManager.getHistoryPosition(); }
    juce::String getTransactionName (int index) const { return undoManager.getTransactionName (index); }

    /** Who shows the riff hears here of every edit, undo and redo. */
    void addChangeListener (juce::ChangeListener* listener) { undoManager.addChangeListener (listener); }
    void removeChangeListener (juce::ChangeListener* listener) { undoManager.removeChangeListener (listener); }

    /** After a load or a save: a file holds the riff as it is here in the history, with this many bars. With false none
        does: it came from a song. */
    void markSaved (bool isSaved = true);
    bool isRiffNew() const { return undoManager.isRiffNew(); }

    //==== notes
    void addNote (const NotePtr& note);
    void addNotes (const NoteList& notes);
    NotePtr addNoteAt (int lane, int tick); // null when no string has the pitch
    NotePtr addNoteOnString (int string, int fret, int tick);
    void deleteNote (const NotePtr& note);
    void deleteNotes (const NoteList& notes);

    /** Every paste takes copies that lie in no riff, moves them to the tick and adds these very objects. It returns
        their end, where the next paste may follow. */
    int pasteNotes (const NoteList& notes, int tick);

    void moveNotes (const NoteList& notes, int tickDelta);

    /** Where a note's string is -1 or can't play the pitch, it takes the nearest that can. */
    void moveNotesInPitchToStrings (const NoteList& notes, const std::vector<int>& strings, int pitchDelta,
                                    int tickDelta);
    void moveNotesShiftingFxArticulation (const NoteList& notes, int articulationStep, int tickDelta);
    void moveNotesOnStrings (const NoteList& notes, int stringStep, int tickStep);

    /** One string and fret for all, or one for each; a negative fret keeps the note's. The pitch stays. */
    void forceStringAndFret (const NoteList& notes, const std::vector<int>& strings, const std::vector<int>& frets);

    void setNoteEnd (const NotePtr& note, int tick);
    void shiftNotesBegin (const NoteList& notes, int delta);
    void shiftNotesEnd (const NoteList& notes, int delta);
    void setNoteMuted (const NotePtr& note, bool muted);
    void toggleNotesMuted (const NoteList& notes);

    void setNoteVelocity (const NotePtr& note, int velocity);
    void shiftNotesOffVelocity (const NoteList& notes, int delta);
    void setNoteLegato (const NotePtr& note, int legato);
    void setNoteArticulation (const NotePtr& note, int articulation); // harmonics have strings of their own
    void setNoteFret (const NotePtr& note, int fret);
    void setLegatoNoteType (const NotePtr& note, int type);
    void setFxNoteArticulation (const NotePtr& note, int articulation);

    void setElementVelocities (const NoteList& notes, const StrumBlockList& blocks,
                               const std::vector<int>& noteVelocities, const std::vector<int>& blockVelocities);
    void rampElementVelocities (const NoteOnVelocityController::Elements& elements, TickRange span, float atStart,
                                float atEnd, bool snap);

    //==== strum blocks
    void addStrumBlock (const StrumBlockPtr& block);
    void addStrumBlocks (const StrumBlockList& blocks);
    void deleteStrumBlock (const StrumBlockPtr& block);
    void deleteStrumBlocks (const StrumBlockList& blocks);
    int pasteStrumBlock (const StrumBlockPtr& block, int tick);
    void moveStrumBlocks (const StrumBlockList& blocks, int tickDelta, bool followChords);

    void setStrumBlockProperty (const StrumBlockPtr& block, RiffPropertyId property, int value);
    void setStrumBlocksValue (const StrumBlockList& blocks, RiffPropertyId property, float delta);
    void setStrumBlocksEnum (const StrumBlockList& blocks, RiffPropertyId property, int value);
    void toggleStrumBlocksMuted (const StrumBlockList& blocks);

    void updateStrumBlockChords (const StrumBlockList& blocks); // from the chord lane
    void changeStrumBlocksChord (const StrumBlockList& blocks, const ChordShape& chord);

    //==== chord blocks
    void addChordBlock (const ChordBlockPtr& block);
    void deleteChordBlock (const ChordBlockPtr& block);
    void deleteChordBlocks (ChordBlockList blocks);
    int pasteChordBlock (const ChordBlockPtr& block, int tick);
    void setChordBlockBegin (const ChordBlockPtr& block, int tick);
    void setChordBlockEnd (const ChordBlockPtr& block, int tick);
    void moveChordBlock (const ChordBlockPtr& block, int tickDelta);
    void updateChord (const ChordBlockPtr& block, const ChordShape& chord);

    //==== controller points
    void addCCPoint (int lane, const ControlPointPtr& point);
    void addCCPoints (int lane, const ControlPointList& points);
    ControlPointList addCCCurve (int lane, int curveType, int lastCurveType, const std::vector<ControlValue>& values);
    void deleteCCPoint (int lane, const ControlPointPtr& point);
    void deleteCCPoints (int lane, const ControlPointList& points);
    void deleteCCPointsInRange (int lane, TickRange range); // both ends included

    /** Before points are copied into a lane: a curve that ends where they begin ends a tick earlier, and one that begins
        where they end begins a tick later. */
    void keepCurvesBeside (int lane, const ControlPointList& coming);
    int pasteCCPoints (const ControlPointList& points, int tick, int lane, const std::set<int>& ticksToClear = {});

    void moveCCPoint (int lane, const ControlPointPtr& point, ControlValue to);
    void moveCCPointsInTime (int lane, const ControlPointList& points, int tickDelta);
    void moveCCAnchorPoint (int lane, const ControlPointPtr& point, ControlValue handle);
    void shiftCCPointsValue (int lane, const ControlPointList& points, float change);
    void resetCCPointsValue (int lane, const ControlPointList& points);
    void changeCCPointsCurve (int lane, const ControlPointList& points, int curveType);

    /** Clears the modulation lane in the ranges, and writes a vibrato for each note that is long enough. */
    void applyCcCurvePreset (const NoteList& notes, const std::vector<TickRange>& ranges);

    //==== the riff as a whole. A setter carries the value into riff, player and parameters, also on undo and redo.
    void changeMeasures (int bars, std::function<void (int)> setter);
    void changeKey (int key, std::function<void (int)> setter);
    void changeTempo (double tempo, std::function<void (float)> setter);
    void changeTimeSignature (int numerator, int denominator, std::function<void (int, int)> setter);
    void changeSyncState (bool on, std::function<void (bool)> setter);
    void changeTuning (int string, int oldValue, int newValue, std::function<void (int)> setter);

    void newRiff (std::function<void()> notify);
    void clearRiff();
    void loadRiff (const QvRiff& loaded);
    void clearTickRange (int bar);

    /** False, and nothing changes, for a file that can't be read. */
    bool loadRiffFromMidiFile (const juce::File& file);
    bool loadRiffFromMidiFile (const juce::String& name, const juce::MidiFile& midi);

    //==== many elements at once
    void roundAllNoteOns();
    void roundAllNoteOffs();
    void roundAllVelocities();
    void fixAllVelocities();
    void deoverlapAll();
    int timeStretch (int numerator, int denominator); // returns the tick up to which the riff must reach

    void expandNotes (const NoteList& notes);
    void restrictNotes (const NoteList& notes);

    /** These return what is to be selected afterwards. */
    NoteList glueNotes (const NoteList& notes);
    NoteList splitNotes (const NoteList& notes, int tick);

    void quantizeNotes (const NoteList& notes, bool begins, std::span<const int> groovePoints);
    void quantizeStrumBlock (const StrumBlockPtr& block, bool begins, std::span<const int> groovePoints);
    void quantizeCCPoints (const ControlPointList& points, std::span<const int> groovePoints);

    void humanizeNotePositions (const NoteList& notes, int amount);
    void humanizeNoteVelocities (const NoteList& notes, int amount);
    void moveChangeStrumBlocks (const StrumBlockList& blocks, int amount); // humanizes their positions
    void changeStrumBlocksValueProperty (const StrumBlockList& blocks, int amount); // and their velocities

    //==== transposing
    void transposeRiffKey (int oldKey, int newKey);

    /** A bass of -1 on both sides leaves the bass notes with the others. */
    void transposeNotes (const NoteList& notes, int oldRoot, int newRoot, int oldChordType, int newChordType,
                         int oldBass, int newBass);

private:
    bool updateModifiedState (bool wasModified);

    RiffEditContext& context;
    QvRiff& riff;
    QvUndoManager undoManager;
    bool restarting = false;

    JUCE_DECLARE_NON_COPYABLE (RiffEditCommands)
};

/** The nearest of the five levels that velocities snap to; 0 stays. */
int fixedVelocityFor (int velocity);

}
