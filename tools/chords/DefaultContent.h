#pragma once

#include "performance/chords/ChordBankFile.h"
#include "performance/chords/ChordTables.h"
#include "performance/generators/QvSEQPattern.h"

#include <algorithm>
#include <string_view>

/** The chord bank and the strum patterns that every new instance starts with. */
namespace norx::content
{

struct BankChord { const char* root; const char* type; };

/** One chord a key, from C1 to B2. The lower octave follows the keys: what songs in C, G, D and their minors need. The
    upper one has what they borrow, next to the white key that it leads to. */
inline constexpr BankChord bank[]
{
    { "C", "Maj" },   { "C#", "min" }, { "D", "min" },  { "D#", "Maj" }, { "E", "min" },  { "F", "Maj" },
    { "F#", "min" },  { "G", "Maj" },  { "G#", "min" }, { "A", "min" },  { "A#", "Maj" }, { "B", "min" },
    { "C", "add9" },  { "C", "7" },    { "D", "Maj" },  { "D", "7" },    { "E", "Maj" },  { "F", "M7" },
    { "F", "min" },   { "G", "7" },    { "E", "7" },    { "A", "Maj" },  { "A", "7" },    { "B", "7" },
};

struct Rhythm
{
    int category, timeSignature, quantize, tempo;        // rows of the shared tables
    const char* strokes;       // a character a step: see below
    const char* accents;       // of every stroke, 1 to 9
};

/** D down, d down on the treble strings, U up, X a muted stroke down, x one up, 1 to 6 a single string that rings on.
    "-" lets a stroke ring on, "." silences it. */
inline constexpr Rhythm rhythms[]
{
    { 1, 2, 2, 100, "D---D-U---U-D-U-", "8   7 5   6 7 5 " },      // fits nearly every song
    { 0, 2, 2, 140, "D-D-D-D-D-D-D-D-", "9 7 8 7 9 7 8 7 " },      // driving eighths
    { 6, 2, 2,  84, "4-3-2-3-1-3-2-3-", "7 5 6 5 7 5 6 5 " },      // picked
    { 8, 2, 2, 112, "D---d-U-4---d-U-", "6   6 5 7   6 5 " },      // bass, chord, bass, chord
    { 5, 2, 2,  96, "D.XUXxD.XxXUX.Dx", "9 58748 54577 84" },      // sixteenths between muted strings
    { 11, 2, 2, 76, "..d...d...d...dU", "  8   7   8   74" },      // off the beat
    { 6, 3, 2,  66, "D-d-U-D-d-U-",     "9 6 5 8 6 5 " },          // in six
    { 4, 4, 3, 108, "D-UD-UD-UD-U",     "8 59 58 59 5" },          // shuffle
};

inline int keyOf (char stroke)
{
    switch (stroke)
    {
        case 'D':  return 72;
        case 'd':  return 74;
        case 'U':  return 76;
        case 'X':  return 79;
        case 'x':  return 83;
        default:   break;
    }
    static constexpr int strings[] { 71, 69, 67, 65, 64, 62 };     // string 1 is the high one
    return stroke >= '1' && stroke <= '6' ? strings[stroke - '1'] : -1;
}

inline std::vector<StrumStep> makeSteps (const Rhythm& rhythm)
{
    // Up to 4 a stroke reaches three strings, from 7 on all six.
    static constexpr int velocities[] { 0, 16, 30, 44, 56, 70, 84, 98, 108, 118 };

    const std::string_view strokes (rhythm.strokes);
    std::vector<StrumStep> steps;
    for (size_t place = 0; place < strokes.size(); ++place)
        if (const int key = keyOf (strokes[place]); key >= 0)
        {
            const bool isSingle = strokes[place] >= '1' && strokes[place] <= '6';
            const auto next = isSingle ? strokes.find (strokes[place], place + 1)
                                       : strokes.find_first_not_of ('-', place + 1);
            steps.push_back ({ key, velocities[rhythm.accents[place] - '0'], static_cast<int> (place),
                               static_cast<int> (std::min (next, strokes.size())) - 1 });
        }
    return steps;
}

/** Writes the files into the folder's "Chord Banks" and "Strum Patterns". */
inline bool write (const juce::File& folder)
{
    std::vector<ChordShape> chords;
    for (const auto& chord : bank)
    {
        int root = 0, type = 0;
        while (chordChooserNoteNames.at (root) != juce::String (chord.root))
            ++root;
        while (chordTypes.at (type).name != juce::String (chord.type))
            ++type;
        chords.emplace_back (root, type);
    }

    ChordBankRef reference;
    reference.folder = folder.getChildFile ("Chord Banks").getFullPathName();
    reference.name = "Default";
    reference.author = "Vantrel";
    reference.category = 1;
    bool written = writeChordBankFile (reference, chords);

    int number = 0;
    for (const auto& rhythm : rhythms)
    {
        QvSEQPattern pattern;
        pattern.folder = folder.getChildFile ("Strum Patterns").getFullPathName();
        pattern.name = "Default" + juce::String (++number);
        pattern.author = "Vantrel";
        pattern.category = rhythm.category;
        pattern.timeSignature = rhythm.timeSignature;
        pattern.quantize = rhythm.quantize;
        pattern.tempo = rhythm.tempo;
        pattern.steps = makeSteps (rhythm);
        written = pattern.writeFile() && written;
    }
    return written;
}

}
