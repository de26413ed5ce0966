/*
 * Builds the lists of sample groups that a library consists of, from constant tables. addStrings
 * turns one table row into a group for each string it covers; natural harmonics and noises don't
 * fit that pattern and are added by libraryGroups itself. Both public functions make a new list on
 * each call and keep no state.
 */
#include "GuitarLayout.h"

#include "base/engine/SampleGroups.h"

namespace norx::guitar
{

namespace
{
// One row stands for up to six groups, which differ in id, name, string and notes.
struct StringArticulation
{
    Articulation articulation;
    // So the ids from baseId - 5 to baseId belong to this row.
    int baseId;                 // of the low E string; each higher string has the next lower id
    const char* name;           // the string's number follows
    // Frets count from the open string, and both ends are included. With firstString 2 the two
    // lowest strings get no group.
    int firstFret, lastFret, firstString;
};

// clang-format off
constexpr StringArticulation stringArticulations[] =
{
    { Articulation::sustain,       Group::sustain,       "Sus", 0, 22, 0 },
    { Articulation::palmMute,      Group::palmMute,      "PM",  0, 22, 0 },
    { Articulation::pinchHarmonic, Group::pinchHarmonic, "PH",  0, 22, 0 },
    { Articulation::pop,           Group::pop,           "Pop", 0, 22, 0 },
    { Articulation::hammerOn,      Group::hammerOn,      "HO",  1, 22, 0 },
    { Articulation::pullOff,       Group::pullOff,       "PO",  0, 21, 0 },
    { Articulation::slideUp,       Group::slideUp,       "SU",  1, 22, 0 },
    { Articulation::slideDown,     Group::slideDown,     "SD",  0, 21, 0 },
    { Articulation::slideOut,      Group::slideOut,      "SO",  2, 22, 0 },
    { Articulation::slideIn,       Group::slideIn,       "SI",  0, 22, 2 },
    { Articulation::releaseNoise,  Group::releaseNoise,  "Rel", 1, 22, 0 }
};
// clang-format on

constexpr StringArticulation slideGuitar { Articulation::slideGuitar, Group::slideGuitar, "SG", 0, 22, 2 };

// Frets at which a harmonic rings, as root notes: the recording sounds an octave above them.
// clang-format off
const std::vector<int> harmonicNotes[strings] =
{
    { 40, 47, 56 }, { 45, 52, 61 }, { 50, 57, 69 }, { 55, 62, 67, 74 }, { 59, 66, 75, 78 }, { 64, 71, 76, 80, 83 }
};
// clang-format on

struct Noise
{
    int id;
    const char* name;
};

// clang-format off
constexpr Noise noises[] =
{
    { Group::silentPress, "Silent Press" },   { Group::raking,       "Raking" },
    { Group::scratch1,    "Scratch 1" },      { Group::pickScrape,   "Pick Scrape" },
    { Group::scratch2,    "Scratch 2" },      { Group::slide1,       "FX Slide 1" },
    { Group::slide2,      "FX Slide 2" },     { Group::slap,         "Slap" },
    { Group::downstroke1, "Downstroke 1" },   { Group::downstroke2,  "Downstroke 2" },
    { Group::silentStroke, "Silent Stroke" }, { Group::upstroke1,    "Upstroke 1" },
    { Group::upstroke2,   "Upstroke 2" },     { Group::wheel1,       "Wheel 1" },
    { Group::wheel2,      "Wheel 2" }
};
// clang-format on

std::vector<int> notesBetween (int first, int last)
{
    // Both ends belong to the list. If last is below first, it stays empty.
    std::vector<int> notes;
    for (int note = first; note <= last; ++note)
        notes.push_back (note);
    return notes;
}

// For "SO" on string 2 the name becomes "SO4" and the id baseId - 2. Its notes run from 50 + 2 =
// 52 to 50 + 22 = 72.
void addStrings (std::vector<LibraryGroup>& groups, const StringArticulation& a)
{
    for (int string = a.firstString; string < strings; ++string)
        groups.push_back ({ a.baseId - string, a.name + juce::String (strings - string), a.articulation, string,
                            notesBetween (openNotes[string] + a.firstFret, openNotes[string] + a.lastFret) });
}
}

std::vector<LibraryGroup> libraryGroups()
{
    std::vector<LibraryGroup> groups;
    for (const auto& articulation : stringArticulations)
        addStrings (groups, articulation);
    // The notes of a harmonic are not a run of frets, so they come from their own table, with ids
    // and names formed as in addStrings.
    for (int string = 0; string < strings; ++string)
        groups.push_back ({ Group::naturalHarmonic - string, "NH" + juce::String (strings - string),
                            Articulation::naturalHarmonic, string, harmonicNotes[string] });
    // Unlike the other noises this one has a sample for each note of the neck, from 40 to 64 + 22
    // = 86.
    groups.push_back (
        { Group::fretNoise, "Fret Noise", Articulation::noise, -1, notesBetween (openNotes[0], openNotes[5] + frets) });
    for (const auto& noise : noises)
        groups.push_back ({ noise.id, noise.name, Articulation::noise, -1, { 0 } });
    return groups;
}

std::vector<LibraryGroup> commonGroups()
{
    std::vector<LibraryGroup> groups;
    addStrings (groups, slideGuitar);
    return groups;
}

}
