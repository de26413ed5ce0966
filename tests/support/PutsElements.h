/*
 * Gives a test fixture short calls that build riff elements and insert them in one step. A fixture
 * derives from the template with itself as the argument, and its riff must be accessible from
 * here. Each call returns the inserted element, so a test can go on using it.
 */
#pragma once

#include "riff/model/QvRiff.h"

namespace norx
{

/** For a fixture with a member `riff`: each of these makes an element and puts it there, past any undo history. */
template <typename Fixture>
class PutsElements
{
public:
    ToneNotePtr putNote (int string, int fret, int begin, int end, int velocity = 80)
    {
        auto note = getFilled().getContext().makeToneNoteOnString (begin, velocity, string, fret);
        /* The end is set before the note is added, so the riff receives it with its final length. */
        note->end = end;
        getFilled().addNote (note);
        return note;
    }

    StrumBlockPtr putStrum (int type, int begin, int end, int strumTime = 30, int velocity = 100)
    {
        auto block = getFilled().makeStrumBlock (type, strumTime, velocity, 0, 0, 0, begin);
        block->setEnd (end);
        getFilled().addStrumBlock (block);
        return block;
    }

    ChordBlockPtr putChord (int basicKind, int root, int begin, int end)
    {
        auto block = getFilled().getContext().makeChordBlock (basicKind, root, { begin, end });
        getFilled().addChordBlock (block);
        return block;
    }

    ControlPointPtr putPoint (int lane, int tick, float value, int curveType = ControlPoint::curve)
    {
        auto point = getFilled().getContext().makeControlPoint (lane, tick, value, curveType);
        /* The point goes directly into its lane's controller, not through an add method of the
           riff, so the edit scope is opened here and lasts until the return. */
        const QvRiff::ScopedEdit edit (getFilled());
        getFilled().getController (lane)->insertPoint (point);
        return point;
    }

private:
    QvRiff& getFilled() { return static_cast<Fixture&> (*this).riff; }
};

}
