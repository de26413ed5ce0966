#pragma once

#include "riff/edit/ElementStates.h"

namespace norx
{

/** What the notes of a passage are heard against. A bass of -1 leaves the lowest notes with the others. */
struct Harmony
{
    int root, chordType, bass = -1;
};

/** Takes tone notes from one harmony to the same degrees of another, and keeps them playable: on their strings where it
    can, on neighbouring ones where it must, an octave away when nothing else fits. */
class NoteTransposer
{
public:
    explicit NoteTransposer (const RiffContext& contextToUse) : context (contextToUse) {}

    /** Only plans the changes. The notes move together, as one hand plays them. */
    Changes<QvRiffNote> transpose (const NoteList& notes, Harmony from, Harmony to) const;

private:
    using Group = std::vector<NoteState*>;

    void changeScale (const Group& notes, Harmony from, int toType) const;
    void changeRoot (const Group& notes, int delta) const;
    void changeBass (const Group& notes, int bass) const;

    void moveSingly (const Group& notes, int delta) const;
    void moveHarmonics (const Group& notes, int delta) const;
    void moveToNearestString (NoteState& note, int delta) const;
    bool moveShiftingStrings (const Group& notes, int delta) const;
    bool moveAcross (const Group& notes, int stringShift, int delta) const;
    int stringShiftFor (NotePlace place, int delta) const;

    const RiffContext& context;
};

}
