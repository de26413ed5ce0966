#pragma once

#include "base/parameters/QvParameterList.h"
#include "performance/chords/ChordShape.h"

#include <atomic>

namespace norx
{

/** The 24 chords of the strummer page, and the one that is recognised from the keys as the 25th.

    Root, type and position of a chord are parameters; only the frets are kept here. Any thread, no lock. */
class ChordBank
{
public:
    static constexpr int numSlots = 24, detectedSlot = 24;

    explicit ChordBank (QvParameterList& p) : parameters (p) { update (detectedSlot); }

    ChordShape getChord (int slot) const;
    std::array<ChordShape, numSlots> getChords() const;

    /** After root, type or position changed: takes the stored voicing, unless the frets are the user's own. */
    void update (int slot);

    /** Frets set by hand, -1 for a muted string. They count while the slot's type is "User" or its position custom. */
    void setFrets (int slot, const std::array<int, 6>& frets);

    /** Those of the detected chord are the frets that sound, with a bass or top note that a key has placed. */
    std::array<int, 6> getFrets (int slot) const;

    /** Shifts the 24 chords by semitones. */
    void transpose (int semitones);

    static int rootParameter (int slot) noexcept { return "S-Chord Root 1"_param + slot; }
    static int typeParameter (int slot) noexcept { return "S-Chord Type 1"_param + slot; }
    static int positionParameter (int slot) noexcept { return "S-Chord Pos 1"_param + slot; }

    /** The bank is as it was loaded or saved. */
    std::atomic<bool> chordBankUnchanged { true };

private:
    QvParameterList& parameters;
    std::array<std::atomic<std::uint64_t>, numSlots + 1> frets {}; // a byte a string: fret + 1
};

}
