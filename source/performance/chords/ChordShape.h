#pragma once

#include "base/engine/FixedList.h"

#include <juce_core/juce_core.h>

#include <array>
#include <span>

namespace norx
{

/** The notes of a chord, at most one for each pitch class. */
using ChordNotes = FixedList<int, 12>;

/** The strings s with first < s < end; -1 and 6 leave the range open towards the lowest or the highest string. */
struct StringRange
{
    int first = -1;
    int end = 6;

    bool contains (int string) const noexcept { return first < string && string < end; }
    bool operator== (const StringRange&) const = default;
};

/** A guitar chord: root, chord type and a fingering on six strings.

    A plain value: whoever owns it may use it on any thread, nothing here locks or allocates except the name.
    Strings run from 0, the low E string, to 5; a fret of -1 mutes the string. Pitch classes run from 0, C, to 11. */
class ChordShape
{
public:
    static constexpr int numStrings = 6;
    static constexpr int userType = 41;          // frets set by hand, no stored voicings
    static constexpr int customPosition = 3; // frets from the user or from recognition, not from the voicing table

    int root = 0; // pitch class
    int type = 0; // row of chordTypes, ChordTables.h
    int quality = 0; // the type's three display values: rows of chordQualityNames,
    int extension = 5; // chordExtensionNames (5 = none)
    int alteration = 9; // and chordAlterationNames (9 = none)
    int position = 0; // stored voicing 0-2, or customPosition
    int bass = 0; // pitch class that must be the lowest note, -1 = any
    int voicingIndex = 0; // entry of the voicing and damping-fret tables last selected
    std::array<int, 6> frets {};
    std::array<bool, 12> pitchClasses {}; // what the chord contains

    /** C major, open position. */
    ChordShape();
    ChordShape (int rootToUse, int typeToUse);

    void set (int newType, int newRoot);
    void setAll (int newRoot, int newType, int newPosition, int newBass); // a negative bass follows the root
    void setType (int newType);

    /** Takes the stored voicing of type, root and position, then puts the bass at the bottom. */
    void applyVoicing();
    /** Brings pitchClasses up to date with type, root and frets. */
    void rebuildNotes();
    void updateDisplayValues();

    /** The notes of the chord type from root + 36 upwards; the fingering plays no part. */
    void buildNotes (ChordNotes& notes) const;
    ChordNotes getNoteList() const;
    /** "C", "F#m7", "C/E". */
    juce::String getName() const;

    /** Finds root, type, position and bass of the frets as they stand. */
    void recogniseFromFrets();
    /** Fits one played note into the chord: below 48 as its bass, from there on as its top. */
    void placeNote (int note);

    int countSoundingStrings() const noexcept;
    /** Indices of the sounding strings, ascending. */
    FixedList<int, 6> soundingStrings() const noexcept;

    /** Partial strums: code 0 strikes all strings, 1 to 11 a part of them (PartialStrums.cpp). */
    StringRange strumRangeForCode (int code, bool preferLow) const;
    int strumCodeForRange (int first, int end) const;

    /** Where the hand lies on a string in the stored voicing, also on one that it mutes. */
    int dampingFret (int string) const;
    /** The fret that a string struck as a dead note plays: its own, or where the hand damps it. */
    int deadNoteFret (int string) const;

    bool sameChord (const ChordShape& other) const noexcept; // root, bass and type
    bool sameFingering (const ChordShape& other) const noexcept; // root, bass, position and frets
    bool sameFrets (const ChordShape& other) const noexcept;
    bool fitsFretboard() const noexcept; // no fret above 22

private:
    void takeType (int newType);
    void applyBass();
    void refresh();
};

/** What recogniseChord() found. */
struct ChordRecognition
{
    int root = 0;
    int type = ChordShape::userType;
    int position = ChordShape::customPosition;
    int bass = 0;
};

/** Finds the chord that contains all the notes; only the first `candidates` notes may be its root.
    Changes the chord to the result, unless `queryOnly`: then the position tells which stored voicing has the chord's
    frets. */
ChordRecognition recogniseChord (ChordShape& chord, int candidates, std::span<const int> notes, bool queryOnly);

/** Adds the notes that the frets sound, one for each pitch class; returns the lowest string's pitch class or -1. */
int collectChordNotes (ChordNotes& notes, const std::array<int, 6>& frets);

/** Whether one chord is a partial strum of another. */
struct ChordComparison
{
    bool contained = false;
    bool identical = false;
    bool firstIsOuter = true; // the first chord is the fuller one; only when contained and not identical
    int first = -1; // the strings of the fuller chord that the other strikes, exclusive bounds
    int end = 6;
    ChordShape chord; // the fuller chord
};

ChordComparison compareChordShapes (const ChordShape& a, const ChordShape& b);

}
