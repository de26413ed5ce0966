#pragma once

#include "riff/model/QvRiffNote.h"

#include <span>

namespace norx
{

/** The notes of one pitch, one string, the legato marks or the noises: by begin, then by pitch, then by rank.
    Only the riff changes it. */
class QvRiffNoteLane
{
public:
    using Position = NoteList::const_iterator;

    const NoteList& getNotes() const { return notes; }
    Position begin() const { return notes.begin(); }
    Position end() const { return notes.end(); }
    bool isEmpty() const { return notes.empty(); }

    /** end() when the note isn't here. */
    Position findNotePosition (const QvRiffNote& note) const;

    //==== these give null when there is none
    /** The latest note that covers the tick; a note's end counts as covered. */
    NotePtr findNoteAtTick (int tick) const;
    NotePtr findNextNote (int tick, bool skipHarmonics = false, const QvRiffNote* exclude = nullptr) const;  // from
    NotePtr findPreviousNote (int tick, bool skipHarmonics = false, const QvRiffNote* exclude = nullptr) const;

    bool intersects (int from, int to) const;
    int maxEndTick() const;

    /** For the notes that begin in the range or, with byEnd, that sound in it. */
    template <typename Function>
    void forEachNoteFrom (Function&& function, TickRange range, bool byEnd) const
    {
        // Ends are in no order: a long note may begin anywhere before the range.
        for (auto note = byEnd ? begin() : firstBeginningFrom (notes, range.first);
             note != end() && (*note)->begin < range.last; ++note)
            if (! byEnd || (*note)->end > range.first)
                function (*note);
    }

private:
    friend class QvRiff;

    void insertNote (const NotePtr& note);
    void moveToItsPlace (Position changed);
    void sort();

    NoteList notes;
};

/** Where at least two of the spans lie over each other: sorted, and joined where they touch. */
std::vector<TickRange> findOverlapRanges (std::vector<TickRange> spans);

}
