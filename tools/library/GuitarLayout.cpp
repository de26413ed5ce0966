#include "GuitarLayout.h"

namespace norx::guitar
{

namespace
{
struct StringArticulation
{
    Articulation articulation;
    int baseId;                 // of the low E string; each higher string has the next lower id
    const char* name;           // the string's number follows
    int firstFret, lastFret, firstString;
};

constexpr StringArticulation stringArticulations[] =
{
    { Articulation::sustain,       91, "Sus", 0, 22, 0 },
    { Articulation::palmMute,      30, "PM",  0, 22, 0 },
    { Articulation::pinchHarmonic, 24, "PH",  0, 22, 0 },
    { Articulation::pop,           42, "Pop", 0, 22, 0 },
    { Articulation::hammerOn,      12, "HO",  1, 22, 0 },
    { Articulation::pullOff,       36, "PO",  0, 21, 0 },
    { Articulation::slideUp,       85, "SU",  1, 22, 0 },
    { Articulation::slideDown,     59, "SD",  0, 21, 0 },
    { Articulation::slideOut,      74, "SO",  2, 22, 0 },
    { Articulation::slideIn,       67, "SI",  0, 22, 2 },
    { Articulation::releaseNoise,  50, "Rel", 1, 22, 0 }
};

constexpr StringArticulation slideGuitar { Articulation::slideGuitar, 5, "SG", 0, 22, 2 };

// Frets at which a harmonic rings, as root notes: the recording sounds an octave above them.
const std::vector<int> harmonicNotes[strings] =
{
    { 40, 47, 56 }, { 45, 52, 61 }, { 50, 57, 69 }, { 55, 62, 67, 74 }, { 59, 66, 75, 78 }, { 64, 71, 76, 80, 83 }
};

struct Noise { int id; const char* name; };

constexpr Noise noises[] =
{
    { 43, "Silent Press" }, { 44, "Raking" }, { 51, "Scratch 1" }, { 52, "Pick Scrape" }, { 53, "Scratch 2" },
    { 60, "FX Slide 1" }, { 61, "FX Slide 2" }, { 68, "Slap" }, { 75, "Downstroke 1" }, { 76, "Downstroke 2" },
    { 77, "Silent Stroke" }, { 78, "Upstroke 1" }, { 79, "Upstroke 2" }, { 92, "Wheel 1" }, { 93, "Wheel 2" }
};

std::vector<int> notesBetween (int first, int last)
{
    std::vector<int> notes;
    for (int note = first; note <= last; ++note)
        notes.push_back (note);
    return notes;
}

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
    for (int string = 0; string < strings; ++string)
        groups.push_back ({ 18 - string, "NH" + juce::String (strings - string), Articulation::naturalHarmonic, string,
                            harmonicNotes[string] });
    groups.push_back ({ 6, "Fret Noise", Articulation::noise, -1, notesBetween (openNotes[0], openNotes[5] + frets) });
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
