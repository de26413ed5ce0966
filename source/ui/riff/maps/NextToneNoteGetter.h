#pragma once

#include "riff/model/QvRiff.h"

namespace norx
{

/** Walks what is fretted on one string, by begin: the notes of its lane and those that strum blocks play on it.
    Natural harmonics are passed over. Good until the next edit. */
class NextToneNoteGetter
{
public:
    NextToneNoteGetter (const QvRiff&, int string);

    /** Null at the end. Of two that begin together the lane's comes first. */
    const QvRiffNote* next();

private:
    const QvRiffNote* findLaneNote();
    const QvRiffNote* findBlockNote();

    const int string;
    std::span<const NotePtr> notes;             // what is still to come
    std::span<const StrumBlockPtr> blocks;
};

}
