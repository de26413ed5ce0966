/*
 * Keeps the effect presets as tables and uses each row in two ways: to set up an effect inside a
 * whole sound, and to fill a preset file of its own. Both ways go through the same set()
 * overloads, which write a row into the parameters of a sound. For a file, the row is set in a
 * copy of the start sound, and the parameters of that effect's section are then copied out, so
 * whatever a row doesn't mention comes from the start sound. Rows are found by name, and a name
 * without a row throws.
 */
#include "Recipe.h"

#include "amp/fx/DelayNoteValues.h"
#include "base/parameters/ParameterTable.h"
#include "dsp/filters/BiquadFilter.h"

namespace norx::content
{

namespace
{
using enum FilterType;

struct Compressor
{
    // The folder and the category serve the preset file alone. The name is the file name and also
    // the key for setByName(), so it should be unique within its table: the first match wins. The
    // same goes for the other tables.
    const char *folder, *name, *category;
    double threshold, ratio, attack, release, makeUp;
};

// clang-format off
constexpr Compressor compressors[]
{
    { "Gentle", "Even Strum",   "Pop",         -24, 3,  0.1, 200, 8 },
    { "Gentle", "Round Off",    "Jazz",        -26, 4,  0.1, 240, 10 },
    { "Gentle", "Hold Peaks",   "Rock",        -24, 8,  0.1, 160, 11 },
    { "Firm",   "Funk Snap",    "Funk",        -20, 6,  0.1,  90, 7.2 },
    { "Firm",   "Country Pop",  "Country",     -24, 5,  0.1, 140, 9 },
    { "Firm",   "Long Sustain", "Alternative", -32, 8,  0.1, 400, 16 },
};
// clang-format on

struct Band
{
    FilterType type;
    // The defaults let a pass filter be written as type and frequency only: { highPass, 70 } gets
    // 0 decibels and a q of 0.7.
    double hertz, decibels = 0, q = 0.7;
};
struct Equaliser
{
    const char *folder, *name, *category;
    std::vector<Band> bands;
};

// clang-format off
const Equaliser equalisers[]
{
    { "Clean", "Sparkle",    "Pop",  { { highPass, 70 }, { peak, 320, -2, 1 }, { highShelf, 4000, 2.5 } } },
    { "Clean", "Warm Body",  "Jazz", { { highPass, 60 }, { peak, 450, 1.5, 0.8 }, { highShelf, 3000, -3 } } },
    { "Clean", "Thin Chops", "Funk", { { highPass, 140 }, { peak, 400, -2.5, 1 }, { peak, 2400, 2, 0.9 } } },
    { "Driven", "Mid Push",  "Rock", { { highPass, 85 }, { peak, 850, 2.5, 0.8 }, { lowPass, 7500 } } },
    { "Driven", "Tame Fizz", "Rock", { { highPass, 70 }, { peak, 3800, -2.5, 2 }, { lowPass, 8000 } } },
    { "Driven", "Tight Low End", "Metal",
      { { highPass, 75 }, { peak, 220, -2, 1.4 }, { peak, 500, -2, 1 }, { peak, 1800, 1.5, 1 },
        { lowPass, 8500 } } },
};
// clang-format on

struct Tap
{
    // A count of grid steps: 3 on the grid "16" makes three sixteenths, which is the dotted eighth
    // of the row with that name.
    int steps;
    double feedback, pan, decibels = 0;
};
struct Echo
{
    // The grid has to be spelt like a name in DelayNoteValues, or the lookup throws.
    const char *folder, *name, *category, *grid;
    double send, highCut;
    std::vector<Tap> taps;
};

// clang-format off
const Echo echoes[]
{
    { "Short", "Slapback",      "Country",     "32T", -9,  4000, { { 3, 8, 0 } } },
    { "Short", "Thickener",     "Rock",        "32T", -11, 6000, { { 1, 0, -80 }, { 2, 0, 80, -3 } } },
    { "Long",  "Dotted Eighth", "Alternative", "16",  -7,  5000, { { 3, 38, -35 }, { 6, 25, 35, -5 } } },
    { "Long",  "Behind a Lead", "Rock",        "16",  -12, 3200, { { 4, 30, -45 }, { 6, 25, 45, -2 } } },
    { "Long",  "Worn Tape",     "Blues",       "16",  -14, 2200, { { 3, 42, 0 } } },
    { "Long",  "Scattered",     "Alternative", "8",   -3,  3600,
      { { 2, 50, -70 }, { 3, 50, 70 }, { 5, 45, -30, -3 }, { 7, 45, 30, -5 } } },
};
// clang-format on

enum Space { room, smallHall, hall, largeHall };
struct Reverb
{
    const char *folder, *name, *category;
    // Stored as a number, from room as 0 to largeHall as 3, so reordering the enumeration would
    // change the space of existing presets.
    Space space;
    int size, preDelay;
    double bass, treble, send;
};

// clang-format off
constexpr Reverb reverbs[]
{
    { "Rooms", "Booth",       "Metal",       room,       60,  0, -6, -2, -18 },
    { "Rooms", "Live Room",   "Rock",        room,      100,  8, -3,  0, -12 },
    { "Rooms", "Small Club",  "Jazz",        smallHall,  80, 15, -3, -4, -13 },
    { "Halls", "Bright Hall", "Pop",         hall,       90, 25, -6,  2, -12 },
    { "Halls", "Big Stage",   "Rock",        hall,      115, 55, -6, -3, -13 },
    { "Halls", "Cathedral",   "Alternative", largeHall, 150, 70, -6, -2,  -4 },
};
// clang-format on

void set (Xml& sound, const Compressor& c)
{
    setParameters (sound, "FX-Comp-", "Toggle=1, SoftKnee=1, CFAttackTime=0.01");     // it sees the pick
    setParameter (sound, "FX-Comp-Thres", c.threshold);
    setParameter (sound, "FX-Comp-Ratio", c.ratio);
    setParameter (sound, "FX-Comp-AttackTime", c.attack);
    setParameter (sound, "FX-Comp-ReleaseTime", c.release);
    setParameter (sound, "FX-Comp-MakeupGain", c.makeUp);
}

/** Sets a value of one band or tap. */
struct Numbered
{
    void operator() (const char* name, const juce::var& value) const
    {
        // The number goes last: "FX-EQ-", "Freq" and 2 become "FX-EQ-Freq2".
        setParameter (sound, prefix + juce::String (name) + juce::String (number), value);
    }

    Xml& sound;
    const char* prefix;
    int number;
};

// Bands are numbered from 1 in the order of the row. Those past its end keep what the sound
// already has.
void set (Xml& sound, const Equaliser& equaliser)
{
    setParameter (sound, "FX-EQ-Toggle", 1);
    int number = 0;
    for (const auto& band : equaliser.bands)
    {
        const Numbered put { sound, "FX-EQ-", ++number };
        put ("Activated", 1);
        put ("Enabled", 1);
        put ("FilterType", (int) band.type);
        put ("Freq", band.hertz);
        put ("Gain", band.decibels);
        put ("Q", band.q);
    }
}

void set (Xml& sound, const Echo& echo)
{
    // The second tap is switched off before the loop, which switches it on again if the row has
    // one. Thus "Slapback", with its single tap, doesn't inherit a second one from the sound.
    // Later taps are touched only when the row reaches them.
    setParameters (sound, "FX-Delay-", "Toggle=1, Activated2=0, Enabled2=0");
    // The parameter takes the position of the row in DelayNoteValues, not its name.
    setParameter (sound, "FX-Delay-Grid", findRow (DelayNoteValues, echo.grid, &DelayNoteValue::name));
    setParameter (sound, "FX-Delay-Send", echo.send);
    // The echo goes to the reverb 3 lower than its own send: -9 gives -12.
    setParameter (sound, "FX-Delay-Send-Reverb", echo.send - 3);
    int number = 0;
    for (const auto& tap : echo.taps)
    {
        const Numbered put { sound, "FX-Delay-", ++number };
        for (const auto* on : { "Activated", "Enabled", "HighcutEnabled", "LowcutEnabled" })
            put (on, 1);
        put ("Time", tap.steps);
        put ("Feedback", tap.feedback);
        put ("Pan", tap.pan);
        put ("VolumeGain", tap.decibels);
        put ("HighcutFreq", echo.highCut);
        put ("LowcutFreq", 160);
    }
}

void set (Xml& sound, const Reverb& reverb)
{
    setParameters (sound, "FX-Reverb-", "Toggle=1, BassGainEnabled=1, TrebleGainEnabled=1");
    setParameter (sound, "FX-Reverb-IRType", (int) reverb.space);
    setParameter (sound, "FX-Reverb-Size", reverb.size);
    setParameter (sound, "FX-Reverb-PreDelay", reverb.preDelay);
    setParameter (sound, "FX-Reverb-BassGain", reverb.bass);
    setParameter (sound, "FX-Reverb-TrebleGain", reverb.treble);
    setParameter (sound, "FX-Reverb-Send", reverb.send);
}

// The table comes as a reference to an array, because findRow() needs its end. The type of its
// rows picks both the name to search by and the set() overload.
template <typename Effect, size_t size>
void setByName (Xml& sound, const Effect (&table)[size], const juce::String& name, const char* toggle)
{
    // Without a name only the switch changes; the other values of the effect stay in the sound.
    if (name.isEmpty())
        setParameter (sound, toggle, 0);
    else
        set (sound, table[findRow (table, name, &Effect::name)]);
}

struct Section
{
    const char *folder, *extension, *tag;
    // Both ends belong to the section. This relies on the parameters of one effect having
    // consecutive indexes.
    int first, last;
};

template <typename Table>
void writeAll (const juce::File& folder, const Xml& start, const Table& table, const Section& section)
{
    for (const auto& effect : table)
    {
        // A fresh copy for each row, so that no value of one effect gets into the file of the
        // next.
        Xml sound (start), preset (section.tag);
        set (sound, effect);
        preset.setAttribute ("Author", author);
        preset.setAttribute ("Category", effect.category);
        preset.setAttribute ("Rating", 0);

        // The range is tested on the Index attribute, but the preset keeps only Name and Value, so
        // its entries are tied to parameters by name.
        for (const auto* parameter : sound.getChildWithTagNameIterator ("Parameter"))
            if (const int index = parameter->getIntAttribute ("Index"); index >= section.first && index <= section.last)
            {
                auto* copy = preset.createNewChildElement ("Parameter");
                copy->setAttribute ("Name", parameter->getStringAttribute ("Name"));
                copy->setAttribute ("Value", parameter->getDoubleAttribute ("Value"));
            }

        if (preset.hasTagName ("Reverb"))
            preset.createNewChildElement ("third_IR")->setAttribute ("path", "");

        // The first row of the compressors ends up as FX/Compressor/Gentle/Even Strum.fxcompstate
        // below the content folder; write() makes the folders that are missing.
        write (preset, folder.getChildFile (section.folder)
                           .getChildFile (effect.folder)
                           .getChildFile (effect.name + juce::String (section.extension)));
    }
}
}

// An unknown name throws on the spot, when the effects before it have already been changed in the
// sound.
void setEffects (Xml& sound, const char* compressor, const char* equaliser, const char* echo, const char* reverb)
{
    setByName (sound, compressors, compressor, "FX-Comp-Toggle");
    setByName (sound, equalisers, equaliser, "FX-EQ-Toggle");
    setByName (sound, echoes, echo, "FX-Delay-Toggle");
    setByName (sound, reverbs, reverb, "FX-Reverb-Toggle");
}

// The start sound is only read here. The last parameter named for each section is the last one
// that gets into its files: one that is added behind it is left out until the range is widened.
void writeEffects (const juce::File& folder, const Xml& start)
{
    writeAll (folder, start, compressors,
              { "FX/Compressor", ".fxcompstate", "Compressor", "FX-Comp-Toggle"_param, "FX-Comp-CFReleaseTime"_param });
    writeAll (folder, start, equalisers, { "FX/EQ", ".fxeqstate", "EQ", "FX-EQ-Toggle"_param, "FX-EQ-Enabled8"_param });
    writeAll (folder, start, echoes,
              { "FX/Echo", ".fxechostate", "Delay", "FX-Delay-Toggle"_param, "FX-Delay-LowcutFreq6"_param });
    writeAll (folder, start, reverbs,
              { "FX/Reverb", ".fxreverbstate", "Reverb", "FX-Reverb-Toggle"_param, "FX-Reverb-Send"_param });
}

}
