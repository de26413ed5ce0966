#pragma once

#include "performance/chords/ChordTables.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/** Makes the stored fingerings of the chord model.

    The book below holds what a guitarist plays without thinking, written like a chord chart from the low E string
    up. A movable shape serves all roots: it slides along the neck, open strings turning into the barre. For the types
    that the book doesn't know, the most comfortable fingerings are searched. */
namespace norx::voicings
{

inline constexpr std::array<int, 6> openStrings { 40, 45, 50, 55, 59, 64 };

struct MovableShapes
{
    const char* type;
    const char* onLowE;      // root on the low E string
    const char* onA;
    const char* onD;
};

// clang-format off
inline constexpr MovableShapes movableShapes[]
{
    { "Maj",   "022100", "x02220", "xx0232" },
    { "min",   "022000", "x02210", "xx0231" },
    { "7",     "020100", "x02020", "xx0212" },
    { "M7",    "021100", "x02120", "xx0222" },
    { "m7",    "020000", "x02010", "xx0211" },
    { "sus2",  "024400", "x02200", "xx0230" },
    { "sus4",  "022200", "x02230", "xx0233" },
    { "6",     "1x021x", "x02222", "xx0202" },
    { "5",     "022xxx", "x022xx", "xx023x" },
    { "oct",   "0x2xxx", "x0x2xx", "xx0x3x" },
    { "aug",   "0x211x", "x0322x", "xx0332" },
    { "dim",   "0120xx", "x0121x", "xx0131" },
    { "add9",  "32020x", "x3203x", "xx3213" },
    { "9",     "020102", "x21222", "xx2132" },
    { "7sus4", "020200", "x02030", "xx0213" },
    { "m6",    "1x011x", "x20102", "xx0201" },
    { "m7b5",  "1x110x", "x0101x", "xx0111" },
    { "dim7",  "1x010x", "x1202x", "xx0101" },
    { "6/9",   "211122", "x21122", "xx2122" },
    { "7#9",   "020103", "x2123x", "xx2133" },
    { "mM7",   "021000", "x02110", "xx0221" },
};
// clang-format on

struct OpenChord
{
    const char* type;
    const char* frets;       // the lowest string names the root
};

/** Open chords that no movable shape gives. They come first for their root. */
// clang-format off
inline constexpr OpenChord openChords[]
{
    { "Maj",   "x32010" }, { "Maj",   "320003" },
    { "min",   "x31013" }, { "min",   "310033" }, { "min",   "x42120" },
    { "7",     "x32310" }, { "7",     "320001" }, { "7",     "x21202" },
    { "M7",    "x32000" }, { "M7",    "320002" }, { "M7",    "xx3210" },
    { "m7",    "x20202" }, { "m7",    "x42100" },
    { "sus2",  "x30033" }, { "sus2",  "300233" }, { "sus2",  "xx3011" },
    { "sus4",  "x33011" }, { "sus4",  "330013" },
    { "6",     "022120" }, { "6",     "x32210" }, { "6",     "320000" },
    { "aug",   "x32110" }, { "aug",   "321003" },
    { "add9",  "022102" }, { "add9",  "x02420" }, { "add9",  "x32030" }, { "add9", "320203" },
    { "9",     "x02423" }, { "9",     "300201" },
    { "7sus4", "330011" },
    { "m6",    "022020" }, { "m6",    "x02212" },
};
// clang-format on

struct Choice
{
    const char* type;
    const char* root;
    std::array<std::string_view, 3> frets;
};

/** Where habit beats the order along the neck. */
// clang-format off
inline constexpr Choice choices[]
{
    { "Maj", "G", { "320003", "320033", "355433" } },
    { "min", "A", { "x02210", "577555", "x0(10)9(10)8" } },
    { "7",   "E", { "020100", "022130", "x79797" } },
    { "5",   "E", { "022xxx", "x799xx", "xx245x" } },
};
// clang-format on

//==== reading and judging fingerings

inline constexpr StoredFrets silent { -1, -1, -1, -1, -1, -1 };

/** "x32010"; frets from 10 on stand in brackets. */
inline StoredFrets parse (std::string_view text)
{
    StoredFrets frets {};
    size_t at = 0;
    for (auto& fret : frets)
    {
        if (text[at] == '(')
        {
            fret = (std::int8_t) std::atoi (std::string (text.substr (at + 1, 2)).c_str());
            at += 4;
        }
        else
        {
            fret = (std::int8_t) (text[at] == 'x' ? -1 : text[at] - '0');
            ++at;
        }
    }
    return frets;
}

inline int lowestString (const StoredFrets& frets)
{
    return (int) (std::find_if (frets.begin(), frets.end(), [] (int f) { return f >= 0; }) - frets.begin());
}

inline int rootOf (const StoredFrets& frets)
{
    const auto string = (size_t) lowestString (frets);
    return (openStrings[string] + frets[string]) % 12;
}

inline int lowestFret (const StoredFrets& frets)
{
    int lowest = 99;
    for (const int fret : frets)
        if (fret >= 0)
            lowest = std::min (lowest, fret);
    return lowest;
}

inline StoredFrets moved (StoredFrets frets, int by)
{
    for (auto& fret : frets)
        if (fret >= 0)
            fret = (std::int8_t) (fret + by);
    return frets;
}

/** Why a fingering can't stand in the table for a type and root, or null: the root is its lowest note, it has only
    notes of the chord, and lacks none of them except the perfect fifth. */
inline const char* findFault (const StoredFrets& frets, const ChordType& type, int root)
{
    const int wanted = (type.intervals | 1) & 0xfff;
    int lowest = 999, sounding = 0, found = 0;
    for (size_t s = 0; s < 6; ++s)
    {
        if (frets[s] < 0)
            continue;
        if (frets[s] > 18)
            return "too high";
        const int note = openStrings[s] + frets[s];
        if (note <= lowest && sounding > 0)
            return "lowest string isn't the lowest note";
        lowest = std::min (lowest, note);
        found |= 1 << ((note - root + 12) % 12);
        ++sounding;
    }

    if (sounding < 2 || lowest % 12 != root)
        return "root isn't the lowest note";
    if ((found & ~wanted) != 0)
        return "foreign note";

    const bool fifthMayLack = std::popcount ((unsigned) wanted) > 2;
    const int missing = wanted & ~found;
    return missing == 0 || (fifthMayLack && missing == 1 << 7) ? nullptr : "missing note";
}

//==== searching where the book is silent

/** How gladly a hand takes a fingering; below zero: not at all. */
inline double comfort (const StoredFrets& frets, const ChordType& type, int root)
{
    int lowest = 99, highest = 0, fretted = 0, sounding = 0, top = 0, found = 0, doubled = 0;
    for (int s = 0; s < 6; ++s)
    {
        const int fret = frets[s];
        if (fret < 0)
            continue;
        ++sounding;
        top = s;
        const int step = (openStrings[s] + fret - root + 120) % 12;
        if ((found >> step & 1) != 0 && step != 0 && step != 7)
            ++doubled;
        found |= 1 << step;
        if (fret > 0)
        {
            ++fretted;
            lowest = std::min (lowest, fret);
            highest = std::max (highest, fret);
        }
    }

    // One finger lies across all strings from its first to its last, unless an open string between them must ring.
    int barred = 0;
    bool canBar = true;
    for (const int fret : frets)
    {
        barred += fret == lowest ? 1 : 0;
        canBar = canBar && ! (barred > 0 && fret == 0);
    }
    const int fingers = canBar && barred > 1 ? fretted - barred + 1 : fretted;
    const int span = fretted > 0 ? highest - lowest : 0;
    const int damped = top - lowestString (frets) + 1 - sounding;
    if (fingers > 4 || span > 3 || damped > 1)       // a fingertip keeps one neighbour silent, not two
        return -1.0;

    const bool lacksFifth = (type.intervals >> 7 & 1) != 0 && (found >> 7 & 1) == 0;
    return 10.0 + 1.9 * sounding - 2.5 * damped - 0.4 * span - 0.55 * fingers - 0.7 * doubled
         - (lacksFifth ? 3.0 : 0.0);
}

/** The most comfortable fingering with its root on this string between two frets; all -1 when there is none.
    `openToo` asks for one that rings with open strings. */
inline StoredFrets searchShape (const ChordType& type, int root, int rootString, int firstFret, int lastFret,
                                bool openToo)
{
    StoredFrets best = silent, frets = silent;
    double bestComfort = 0.0;

    const auto tryString = [&] (auto& self, int string) -> void {
        if (string == 6)
        {
            const bool isOpen = std::count (frets.begin(), frets.end(), 0) > 0;
            if (isOpen == openToo && findFault (frets, type, root) == nullptr)
                if (const double c = comfort (frets, type, root); c > bestComfort)
                {
                    best = frets;
                    bestComfort = c;
                }
            return;
        }

        auto& fret = frets[string];
        fret = -1;
        if (string != rootString)
            self (self, string + 1);
        if (string < rootString)
            return;
        for (int f = openToo ? 0 : firstFret; f <= lastFret; f = f == 0 ? firstFret : f + 1)
        {
            const int step = (openStrings[string] + f - root + 120) % 12;
            if (string == rootString ? step != 0 : ((type.intervals | 1) >> step & 1) == 0)
                continue;
            fret = (std::int8_t) f;
            self (self, string + 1);
        }
        fret = -1;
    };
    tryString (tryString, 0);
    return best;
}

//==== the table

/** The movable shapes of a type. The searched ones come in two kinds for each root string: with the hand above the
    root's fret and with the hand below it. */
inline std::vector<StoredFrets> shapesOf (const ChordType& type)
{
    std::vector<StoredFrets> shapes;
    for (const auto& row : movableShapes)
        if (std::string_view (row.type) == type.name)
            for (const char* text : { row.onLowE, row.onA, row.onD })
                shapes.push_back (parse (text));

    if (shapes.empty())
        for (int string = 0; string < 3; ++string)
        {
            constexpr int rootFret = 7;
            const int root = (openStrings[string] + rootFret) % 12;
            for (const int firstFret : { rootFret, rootFret - 3 })
            {
                const auto shape = searchShape (type, root, string, firstFret, firstFret + 3, false);
                if (shape != silent)
                    shapes.push_back (moved (shape, -lowestFret (shape)));
            }
        }
    return shapes;
}

inline bool inBook (const ChordType& type)
{
    return std::any_of (std::begin (movableShapes), std::end (movableShapes),
                        [&] (const MovableShapes& row) { return std::string_view (row.type) == type.name; });
}

/** The chord in the first position that rings with open strings, if the hand has one. */
inline std::vector<StoredFrets> openChordsOf (const ChordType& type, int root)
{
    std::vector<StoredFrets> found;
    for (const auto& chord : openChords)
        if (std::string_view (chord.type) == type.name && rootOf (parse (chord.frets)) == root)
            found.push_back (parse (chord.frets));

    if (found.empty() && ! inBook (type))
    {
        double best = 0.0;
        for (int string = 0; string < 3; ++string)
        {
            const auto frets = searchShape (type, root, string, 1, 4, true);
            if (lowestString (frets) < 6 && comfort (frets, type, root) > best)
            {
                best = comfort (frets, type, root);
                found.assign (1, frets);
            }
        }
    }
    return found;
}

/** The three fingerings of a chord, from the nut upwards. */
inline std::array<StoredFrets, 3> voicingsOf (const ChordType& type, int root)
{
    for (const auto& choice : choices)
        if (std::string_view (choice.type) == type.name
            && std::string_view (choice.root) == chordChooserNoteNames[root])
            return { parse (choice.frets[0]), parse (choice.frets[1]), parse (choice.frets[2]) };

    auto found = openChordsOf (type, root);

    std::vector<StoredFrets> along;
    for (const auto& shape : shapesOf (type))
        if (const int fret = (root - rootOf (shape) + 12) % 12; fret > 0 || found.empty())
            along.push_back (moved (shape, fret));
    const auto lowerOnNeck = [] (const auto& a, const auto& b) { return lowestFret (a) < lowestFret (b); };
    std::stable_sort (along.begin(), along.end(), lowerOnNeck);

    // Three places that a player tells apart: at least two frets from each other where the shapes allow it.
    const auto isFree = [&] (const StoredFrets& frets, int distance) {
        return std::none_of (found.begin(), found.end(), [&] (const auto& other) {
            return other == frets || std::abs (lowestFret (other) - lowestFret (frets)) < distance;
        });
    };
    for (const int distance : { 2, 1, 0 })
        for (const auto& frets : along)
            if (found.size() < 3 && isFree (frets, distance))
                found.push_back (frets);
    std::stable_sort (found.begin(), found.end(), lowerOnNeck);

    // The open A string rings below an A chord that has its root on the D string.
    for (auto& frets : found)
        if (lowestString (frets) == 2 && frets[2] == 7)
            frets[1] = 0;
    return { found.at (0), found.at (1), found.at (2) };
}

/** The whole table; throws when a fingering breaks a rule. */
inline std::vector<StoredFrets> makeTable()
{
    std::vector<StoredFrets> table;
    for (const auto& type : chordTypes)
        for (int root = 0; root < 12; ++root)
        {
            if (type.intervals == 0)
            {
                table.insert (table.end(), 3, StoredFrets {});
                continue;
            }
            for (const auto& frets : voicingsOf (type, root))
            {
                if (const char* fault = findFault (frets, type, root))
                    throw std::runtime_error (std::string (chordChooserNoteNames[root]) + " " + type.name + ": "
                                              + fault);
                table.push_back (frets);
            }
        }
    return table;
}

}
