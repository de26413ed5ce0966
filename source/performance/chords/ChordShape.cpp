/*
 * Keeps a guitar chord in two forms, as root, type, position and bass and as a fret for each
 * string, and derives either from the other. The setters end in takeType(), which fetches a stored
 * voicing unless the frets are the user's own and then refreshes the notes and display values.
 * Recognition goes the other way: frets become notes, findType() looks for a type that holds them,
 * and setAll() stores the result. In the frets -1 is a muted string and index 0 the lowest string.
 */
#include "performance/chords/ChordShape.h"

#include "base/NoteNames.h"
#include "base/SharedTables.h"
#include "performance/chords/ChordTables.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>

namespace norx
{

// Counts the open string, so the frets run from 0 to 22.
static constexpr int numFrets = 23;

static constexpr int noteOn (int string, int fret) noexcept { return openStringNotes[string] + fret; }

// Differences between notes may be negative; -1 has to give 11 here, where a plain % would give
// -1.
static int pitchClassOf (int note) noexcept { return juce::negativeAwareModulo (note, 12); }

/** The lowest string that sounds, or numStrings. */
static int lowestSounding (const std::array<int, 6>& frets) noexcept
{
    return (int) (std::find_if (frets.begin(), frets.end(), [] (int f) { return f >= 0; }) - frets.begin());
}

static std::array<int, 6> storedFrets (int type, int root, int position) noexcept
{
    // Each type has 36 rows: 12 roots with 3 positions each. Type 2, root 5 and position 1 give
    // row 72 + 15 + 1 = 88.
    const auto& stored = chordVoicingTable[type * 36 + root * 3 + position % 3];
    std::array<int, 6> frets {};
    std::copy (stored.begin(), stored.end(), frets.begin());
    return frets;
}

//==== making a chord
ChordShape::ChordShape()
{
    applyVoicing();
    refresh();
}

ChordShape::ChordShape (int rootToUse, int typeToUse) { set (typeToUse, rootToUse); }

void ChordShape::set (int newType, int newRoot) { setAll (newRoot, newType, 0, -1); }

void ChordShape::setAll (int newRoot, int newType, int newPosition, int newBass)
{
    // Root, position and bass must be set before takeType(), because the voicing is chosen from
    // them. A root of 14 wraps to 2, and a negative bass stands for the root.
    root = pitchClassOf (newRoot);
    position = std::clamp (newPosition, 0, customPosition);
    bass = newBass < 0 ? root : pitchClassOf (newBass);
    takeType (newType);
}

void ChordShape::setType (int newType)
{
    bass = root;
    takeType (newType);
}

void ChordShape::takeType (int newType)
{
    // A type out of range becomes the user type. For that type, and in the custom position, the
    // frets are left alone, since no table could give them back.
    type = newType >= 0 && newType < userType ? newType : userType;
    if (type != userType && position != customPosition)
        applyVoicing();
    refresh();
}

void ChordShape::refresh()
{
    rebuildNotes();
    updateDisplayValues();
}

void ChordShape::updateDisplayValues()
{
    const auto& row = chordTypes[type];
    quality = row.quality;
    extension = row.extension;
    alteration = row.alteration;
}

void ChordShape::applyVoicing()
{
    // Set for the custom position too, because dampingFret() looks up its row by this index.
    voicingIndex = type * 36 + root * 3 + position % 3;
    if (position != customPosition)
        frets = storedFrets (type, root, position);

    const int lowest = lowestSounding (frets);
    // With every string muted lowest is numStrings, which is no valid index; the first half of the
    // test catches that before the frets are read.
    if (bass >= 0 && (lowest == numStrings || noteOn (lowest, frets[lowest]) % 12 != bass))
        applyBass();
}

/** Looks on the three lowest strings for the bass note under the hand, else for the nearest one. */
void ChordShape::applyBass()
{
    // The span of the hand, open strings included. If nothing sounds it stays inverted, and the
    // distance below is then simply the fret number.
    int low = numFrets, high = 0;
    for (const int fret : frets)
        if (fret >= 0)
        {
            low = std::min (low, fret);
            high = std::max (high, fret);
        }

    int bestString = -1, bestFret = 0, bestDistance = numFrets - 1;
    bool underHand = false;
    for (int string = 0; string < 3 && ! underHand; ++string)
        for (int fret = 0; fret < numFrets && ! underHand; ++fret)
        {
            if (noteOn (string, fret) % 12 != bass)
                continue;

            // An open string or a fret within the span ends the search at once.
            underHand = fret == 0 || (low <= fret && fret <= high);
            const int distance = fret > high ? fret - high : std::abs (low - fret);
            // On a tie the later find wins. With a hand on frets 5 to 7, frets 3 and 9 are both 2
            // away, and the one tried last is taken.
            if (underHand || distance <= bestDistance)
            {
                bestString = string;
                bestFret = fret;
                bestDistance = distance;
            }
        }

    if (bestString < 0)
        return;
    frets[bestString] = bestFret;
    // Mutes the strings below the new note, so that it really is the lowest one to sound.
    std::fill_n (frets.begin(), bestString, -1);
}

//==== what it contains
void ChordShape::buildNotes (ChordNotes& notes) const
{
    notes.clear();
    // Bit k of the intervals stands for k semitones above the root, and the root itself is added
    // whatever the mask says. With bits 4 and 7 set, root 2 gives the notes 38, 42 and 45.
    for (int interval = 0; interval < 12; ++interval)
        if (interval == 0 || (chordTypes[type].intervals >> interval & 1) != 0)
            notes.push (root + 36 + interval);
}

ChordNotes ChordShape::getNoteList() const
{
    ChordNotes notes;
    buildNotes (notes);
    return notes;
}

void ChordShape::rebuildNotes()
{
    ChordNotes notes;
    // A user chord is known by its frets alone. Any other takes its notes from the type, so a
    // foreign bass isn't marked among the pitch classes.
    if (type == userType)
        collectChordNotes (notes, frets);
    else
        buildNotes (notes);

    pitchClasses.fill (false);
    for (const int note : notes)
        pitchClasses[note % 12] = true;
}

juce::String ChordShape::getName() const
{
    auto name = nameAt (noteNameTable, root) + chordTypes[type].suffix;
    if (bass >= 0 && bass != root)
        name << "/" << nameAt (noteNameTable, bass);
    return name;
}

int ChordShape::countSoundingStrings() const noexcept
{
    return (int) std::count_if (frets.begin(), frets.end(), [] (int f) { return f >= 0; });
}

FixedList<int, 6> ChordShape::soundingStrings() const noexcept
{
    FixedList<int, 6> strings;
    for (int string = 0; string < numStrings; ++string)
        if (frets[string] >= 0)
            strings.push (string);
    return strings;
}

int ChordShape::dampingFret (int string) const { return chordDampingFret (voicingIndex, string); }

int ChordShape::deadNoteFret (int string) const
{
    const int fret = frets[string];
    // A muted string falls back on the damping fret of the voicing last looked up.
    return fret >= 0 ? fret : dampingFret (string);
}

bool ChordShape::sameChord (const ChordShape& other) const noexcept
{
    // Position and frets don't count, so one chord at two places on the neck is still the same.
    return root == other.root && bass == other.bass && type == other.type;
}

bool ChordShape::sameFingering (const ChordShape& other) const noexcept
{
    return root == other.root && bass == other.bass && position == other.position && sameFrets (other);
}

bool ChordShape::sameFrets (const ChordShape& other) const noexcept { return frets == other.frets; }

bool ChordShape::fitsFretboard() const noexcept
{
    // Muted strings pass. A bank file may hold frets up to 24, so 23 and 24 are turned down here.
    return std::all_of (frets.begin(), frets.end(), [] (int f) { return f < numFrets; });
}

//==== recognising
int collectChordNotes (ChordNotes& notes, const std::array<int, 6>& frets)
{
    int lowest = -1;
    for (int string = 0; string < ChordShape::numStrings; ++string)
    {
        const int fret = frets[string];
        if (fret < 0)
            continue;

        const int note = noteOn (string, fret);
        if (lowest < 0)
            lowest = note % 12;
        // Notes an octave apart count once: after 40, a 52 is left out. The note on the lowest
        // sounding string thus comes first, which recogniseFromFrets() needs when it allows a
        // single candidate.
        if (std::none_of (notes.begin(), notes.end(), [&] (int other) { return (other - note) % 12 == 0; }))
            notes.push (note);
    }
    return lowest;
}

static int typeNamed (const char* name) noexcept
{
    int type = 0;
    while (type < ChordShape::userType && std::string_view (chordTypes[type].name) != name)
        ++type;
    // An unknown name ends at userType.
    return type;
}

/** The first type, in the order of the groups, that holds all notes above one of the candidates. */
static bool findType (int candidates, std::span<const int> notes, ChordRecognition& result) noexcept
{
    candidates = std::min (candidates, (int) notes.size());
    // Groups form the outer loop, so a type of an earlier group wins even if it needs a later
    // candidate as its root.
    for (const auto& group : chordIntervalGroups)
        for (int candidate = 0; candidate < candidates; ++candidate)
        {
            const int root = notes[candidate];
            int intervals = 0;
            for (const int note : notes)
                intervals |= 1 << pitchClassOf (note - root);
            // Notes 48, 52 and 55 above 48 set bits 0, 4 and 7. Bit 0 is dropped because the root
            // is implied. A type fits when it has every interval that is left; it may have more
            // that weren't played.
            intervals &= ~1;

            for (const char* name : group)
                if (const int type = typeNamed (name); (intervals & ~chordTypes[type].intervals) == 0)
                {
                    result.type = type;
                    result.root = result.bass = pitchClassOf (root);
                    return true;
                }
        }
    return false;
}

ChordRecognition recogniseChord (ChordShape& chord, int candidates, std::span<const int> notes, bool queryOnly)
{
    ChordRecognition result;
    // A single note is never taken for a chord.
    if (notes.size() > 1 && findType (candidates, notes, result))
    {
        // A query leaves the chord as it is and only looks for the stored voicing that equals its
        // frets; if none does, the position ends as the custom one.
        if (queryOnly)
        {
            result.position = 0;
            while (result.position < ChordShape::customPosition
                   && storedFrets (result.type, result.root, result.position) != chord.frets)
                ++result.position;
            return result;
        }

        // The inversion that was played chooses the place on the neck.
        const int lowest = *std::min_element (notes.begin(), notes.end());
        const int intervals = chordTypes[result.type].intervals;
        result.position = 0;
        // Counts the chord's notes from above the root up to the lowest note played, at most 2.
        // With intervals 4 and 7, a lowest note 7 above the root gives position 2, one 4 above
        // gives 1, and the root gives 0.
        for (int k = pitchClassOf (lowest - result.root); k > 0; --k)
            result.position = std::min (2, result.position + (intervals >> k & 1));
        chord.setAll (result.root, result.type, result.position, -1);
        return result;
    }

    result.root = result.bass = notes.empty() ? 0 : pitchClassOf (notes.front());
    if (! queryOnly)
        chord.setAll (result.root, ChordShape::userType, ChordShape::customPosition, -1);
    return result;
}

void ChordShape::recogniseFromFrets()
{
    ChordNotes notes;
    const int lowest = collectChordNotes (notes, frets);
    // With all strings muted the chord stays as it was.
    if (lowest < 0)
        return;

    // One candidate: at first only the lowest string's note may be the root.
    auto found = recogniseChord (*this, 1, notes, true);
    if (found.type == userType)
    {
        // Perhaps a chord over a foreign bass.
        auto upper = frets;
        // Without the lowest string, each of the remaining notes may be the root. The query still
        // compares the full frets, bass included, with the stored voicings.
        upper[lowestSounding (frets)] = -1;
        ChordNotes upperNotes;
        collectChordNotes (upperNotes, upper);
        const auto overBass = recogniseChord (*this, (int) upperNotes.size(), upperNotes, true);
        if (overBass.type != userType)
            found = overBass;
        else
            found.root = lowest;
    }
    // The frets come out unchanged: a position other than the custom one was found only because
    // its stored voicing equals them.
    setAll (found.root, found.type, found.position, lowest);
}

// Changes the fingering alone; root, type, bass and pitch classes stay as they were.
void ChordShape::placeNote (int note)
{
    // Fetches the position's voicing afresh, so that notes placed earlier don't pile up. In the
    // custom position the frets stay.
    applyVoicing();

    int base = 20;
    for (const int fret : frets)
        if (fret >= 0)
            base = std::min (base, fret);

    // One string, within the reach of the hand.
    const auto place = [&] (int string) {
        // Five frets from the lowest one in use, where an open string counts as 0. Only the pitch
        // class has to match, not the octave.
        for (int fret = base; fret <= base + 4; ++fret)
            if (noteOn (string, fret) % 12 == pitchClassOf (note))
            {
                frets[string] = fret;
                return true;
            }
        return false;
    };

    // A low note becomes the bass: strings are tried from the lowest up, and those that can't
    // reach it are muted so that nothing sounds below it.
    if (note < 48)
    {
        for (int string = 0; string < numStrings && ! place (string); ++string)
            frets[string] = -1;
        return;
    }
    // Other notes go to the highest string that can reach them. Strings passed over on the way
    // keep their frets.
    for (int string = numStrings - 1; string >= 0 && ! place (string);)
        --string;
}

}
