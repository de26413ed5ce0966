#pragma once

#include "base/NoteNames.h"
#include "base/engine/FixedList.h"
#include "performance/control/GuitarContext.h"
#include "performance/control/GuitarTables.h"

namespace norx
{

/** The notes that a legato latch moves together, with the frets and pitches that they span. */
struct LegatoGroup
{
    FixedList<NoteRecord, 16> notes;
    int minFret = highestFret, maxFret = -1, minPitch = 127, maxPitch = -1;
    bool open = false;           // notes played now join it

    void resetRange();
    void widen (int pitch, int fret);
    void add (const NoteRecord& record);
    void recomputeRange();
};

/** The fretting hand: where it sits, which string it was told to use, which articulation is on, and from which
    recording a fingered note is played. Audio thread, except setHandPosition. */
class GuitarHand
{
public:
    explicit GuitarHand (GuitarContext& c) : context (c) {}

    //==== the instrument as it is tuned
    int capo() const { return context.value (Param::capo); }
    int tuner (int string) const { return context.value (Param::tuner + string); }
    int openNote (int string) const { return openStringNotes[string] + tuner (string); }

    //==== hand position: the lower edge of the frets in reach
    int position() const { return context.state.capoPosition; }
    int windowLowNote() const { return openNote (0) + position(); }
    int windowHighNote() const { return openNote (5) + windowTopFret(); }
    int windowTopFret() const { return position() + reach(); }
    int reach() const { return getReach (reachesFourFrets()); }
    int highestPosition() const { return getHighestPosition (reachesFourFrets()); }
    bool reachesFourFrets() const { return context.value (Param::capoLogic) == 1; }

    /** Any thread: the router calls it when capo or tuning change. */
    void setHandPosition (int fret);
    void moveToReach (int fret);                   // just far enough for this fret

    //==== the next note's string
    int forcedString() const { return context.state.forcedString; }
    void forceString (int string);
    void freeString();                             // it finds its own
    void setCapoSetMode (bool on);

    //==== articulation
    ArticulationMode mode() const { return context.state.articulationMode; }
    bool isLatched() const;                        // notes move those that are held

    /** The user's, or a player's that only borrows it. */
    void setArticulationMode (ArticulationMode newMode, std::optional<Borrower> player = {});
    void giveBackArticulation (Borrower);

    /** Back to the articulation before a latch, or from SlideInOut to Sustain, when nothing sounds any more. */
    void endLatchIfIdle();

    //==== from a fingered note to its recording
    void chooseArticulation (NoteRecord& record) const;
    void applyStringTuning (NoteRecord& record) const;
    void chooseRecordingAnew (NoteRecord& record) const;     // after the group changed: others begin at other frets
    void applyCyclePlus (NoteRecord& record);

    LegatoGroup group;
    bool followHand = false;         // the last string or legato key was struck hard: the hand follows the notes
    int positionAtStart = 0;         // before the note being placed moved the hand
    bool staysPut = false;           // the note being placed is the second of a pair: the first moved the hand

private:
    void enter (ArticulationMode);
    ArticulationMode getLastingMode() const;

    GuitarContext& context;
    ArticulationMode savedMode = ArticulationMode::Sustain;    // under a latch
    ArticulationMode usersMode = ArticulationMode::Sustain;
    ArticulationMode joinedMode = ArticulationMode::Sustain;   // the user's own under the last latch
    bool isUsersLatch = false;
    Loans<ArticulationMode> loans;
    std::array<std::array<std::array<std::uint8_t, highestFret + 1>, numStrings>, 10> cycleCounters {};
};

}
