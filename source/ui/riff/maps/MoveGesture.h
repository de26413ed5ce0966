#pragma once

#include "ui/riff/maps/MapGestures.h"

namespace norx
{

/** Moves the selection, or copies of it, in time. Up and down a note changes its pitch or fret, with Shift its string,
    and a noise its kind. Notes and strum blocks move at every step; points and chords follow at the end. */
class MoveGesture final : public MapGesture
{
public:
    /** By the pressed note or, where that is null, the pressed strum block. */
    MoveGesture (RiffMapBase&, juce::Point<int> pressed, const NotePtr&, const StrumBlockPtr&);

    void dragTo (juce::Point<int>) override;

    /** May also be called on the way: what has followed so far then follows the rest at the release. */
    void finish() override;

private:
    /** A note as the press found it: every step is measured from here. */
    struct SavedNoteState { int lane, string, fretOrNoise; bool isHarmonic; };

    void step (juce::Point<int> distance);
    void start (juce::Point<int> distance);
    int getRowSteps (int dy) const;
    int limitTicks (int wanted) const;

    /** These return whether the anchor sounds different now. */
    bool moveNotes (int steps, int ticks);
    bool moveAcrossStrings (int steps, int ticks);
    bool moveInPitch (int steps, int ticks);
    bool moveAlongFrets (int steps, int ticks);
    bool moveThroughNoises (int steps, int ticks);

    void copyIfAsked();
    void movePoints (int lane, int ticks, bool copy);

    NoteList notes;
    StrumBlockList blocks;
    std::vector<SavedNoteState> savedNotes;
    const TickRange movedSpan;
    const bool anchorIsNote;
    size_t anchorIndex = 0;
    int anchorBegin = 0;

    bool started = false, copyMode = false, copiesMade = false, dragAxisHorizontal = false;
    int ticksMoved = 0, ticksFollowed = 0, stringsMoved = 0;
};

}
