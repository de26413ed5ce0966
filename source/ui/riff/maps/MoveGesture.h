#pragma once

#include "ui/riff/maps/MapGestures.h"

namespace norx
{

/** What the history calls a move of the selection: "Move Notes & Strum". */
juce::String nameMove (const SortedSelectedElements&, const juce::String& verb, bool withChords);

/** For keys and typed positions: unlike a drag it leaves the selected chords, and the points that it passes, in place. */
void moveAllButChords (RiffEditorContext&, int ticks);

/** Moves the selection, or copies of it, in time. Up and down a note changes its pitch or fret, with Shift its string,
    and a noise its kind. Notes and strum blocks move at every step; points and chords follow at the release. */
class MoveGesture final : public MapGesture
{
public:
    /** By the pressed note or, where that is null, the pressed strum block. */
    MoveGesture (RiffMapBase&, juce::Point<int> pressed, const NotePtr&, const StrumBlockPtr&);

    void dragTo (juce::Point<int>) override;
    void finish() override;

private:
    /** From where the press found the selection. */
    struct Move
    {
        int ticks = 0, steps = 0; // a step is a semitone, a fret, a string or a noise; up is positive
        bool acrossStrings = false;

        bool isNone() const { return ticks == 0 && steps == 0; }
        bool operator== (const Move&) const = default;
    };

    Move findMove (juce::Point<int> distance);
    int findStringSteps (int dy) const;
    void start();
    void carryOut();
    void copySelection();
    void moveNotes (const NoteList&) const;

    const NoteList notes;
    const StrumBlockList blocks;
    const TickRange span;
    const bool anchorIsNote;
    size_t anchorIndex = 0;
    int anchorBegin = 0, anchorString = -1;

    Move move;
    std::optional<bool> startedSideways;
    juce::String transaction; // empty until something has moved
    bool copies = false;
};

}
