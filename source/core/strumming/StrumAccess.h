#pragma once

#include "performance/chords/ChordBankFile.h"
#include "performance/generators/QvSEQPattern.h"

namespace norx
{

/** The strummer's chords and patterns as pages see them: a page takes a copy, edits it and hands it back. Locking
    against a host that saves, and telling the audio thread, happen behind it. Files come and go through the preset
    libraries. Message thread. */
class StrumAccess
{
public:
    virtual ~StrumAccess() = default;

    //==== chords; slots as in ChordBank
    /** The detected chord comes with the frets that sound, a bass or top note that was placed included. */
    virtual ChordShape getChord (int slot) const = 0;

    /** Frets set by hand, with the root, type and position that were recognised from them: the slot's three parameters
        follow, and the bank counts as changed. */
    virtual void setChord (int slot, const ChordShape&) = 0;

    virtual ChordBankRef getChordBank() const = 0;

    //==== patterns; slots 0 to 7, "S-Pattern Index" selects one
    virtual QvSEQPattern getPattern (int slot) const = 0;

    /** Takes every field as it is: whoever edits clears `clean`. The sequencer plays the steps from its next one on;
        for the selected slot, the grid's parameters and the sequencer's tempo follow. */
    virtual void setPattern (int slot, const QvSEQPattern&) = 0;

    /** The same, but the grid's parameters stay as they are. */
    virtual void editPattern (int slot, const QvSEQPattern&) = 0;
};

}
