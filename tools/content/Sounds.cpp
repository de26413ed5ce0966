#include "Recipe.h"

#include "presets/ParameterTexts.h"
#include "presets/PresetKind.h"

namespace norx::content
{

namespace
{
struct Amplifier
{
    const char *name, *prefix;
};

constexpr Amplifier tweed { "57 Tweed", "AMP-57D-" }, twang { "65 Twang", "AMP-65T-" },
    delight { "65 Delight", "AMP-65Delux-" }, jazz { "Jazz 120", "AMP-JC120-" }, lead { "Lead 800", "AMP-Rock800-" },
    treble { "Metal Treble", "AMP-Triple-" }, dual { "Mesa Double", "AMP-Double-" };

constexpr auto neck = "NORXNk", both = "NORXBt", bridge = "NORXBg", fingers = "NORXFg";

struct Sound
{
    const char *folder, *name, *category, *distortion, *type, *library;
    Amplifier amplifier;
    const char* knobs;
    const char *cabinet, *leftMicrophone, *rightMicrophone;
    double level;                     // the cabinet's master: measured: as loud as Default, without clipping
    const char *compressor, *equaliser, *echo, *reverb;
    const char *style, *riff;         // a sound replaces chords, rhythms and riff: these suit it
    const char* others = "";
};

/** All play from the keys as Default does: standard tuning, strum mode off, the same controllers.
    The 65 Delight's "Reverb" and "Speed" are its pedal's drive and level; "Intensity" is its master. */
// clang-format off
constexpr Sound sounds[]
{
    { "Clean", "Studio Clean", "Pop", "Clean", "Strum", both,
      twang, "Volume=6, Treble=3.5, Mid=7, Bass=5.5", "2x12-65T", "Rib121", "Con87", 0.848,
      "Even Strum", "", "", "Bright Hall", "Pop", "Open Road" },
    { "Clean", "Glass Chorus", "Pop", "Clean", "Rhythm", both,
      jazz, "Volume=5, Treble=2.5, Mid=6, Bass=5, Chorus=1, Speed=2, Depth=5", "2x12-120", "Rib160", "Con87", 1.5,
      "Even Strum", "Sparkle", "", "Bright Hall", "Pop", "Neon Rain" },
    { "Clean", "Soft Fingers", "Folk", "Clean", "Rhythm", fingers,
      delight, "Volume=5.5, Treble=6, Mid=6, Bass=5", "1x12-65D", "Rib160", "Con87", 1.08,
      "Hold Peaks", "Sparkle", "", "Small Club", "Pop", "Porch Light" },
    { "Clean", "Country Snap", "Country", "Clean", "Lead", bridge,
      twang, "Volume=6, Treble=4.5, Mid=6.5, Bass=5.5", "2x12-65T", "Dyn57", "Rib121", 0.697,
      "Country Pop", "", "Slapback", "Live Room", "Pop", "Hot Gravy" },

    { "Funk", "Tight Sixteenths", "Funk", "Clean", "Rhythm", both,
      twang, "Volume=7, Treble=3.5, Mid=7, Bass=5", "2x12-65T", "Dyn57", "Rib160", 0.79,
      "Funk Snap", "Thin Chops", "", "Booth", "Funk", "Pocket Change" },
    { "Funk", "Offbeat Chop", "Reggae", "Clean", "Strum", bridge,
      jazz, "Volume=5, Treble=2.5, Mid=7, Bass=5", "2x12-120", "Dyn421", "Dyn609", 1.14,
      "Funk Snap", "Thin Chops", "Worn Tape", "Live Room", "Funk", "Harbour Skank" },

    { "Jazz", "Late Set", "Jazz", "Clean", "Lead", neck,
      jazz, "Volume=5, Treble=2, Mid=7, Bass=5", "2x12-120", "Rib121", "Rib160", 0.849,
      "Round Off", "Warm Body", "", "Small Club", "Jazz", "Last Tram Home" },
    { "Jazz", "Thumb and Valves", "Jazz", "Clean", "Rhythm", fingers,
      delight, "Volume=5.5, Treble=5, Mid=7, Bass=5", "1x12-65D", "Rib121", "Con87", 1.54,
      "Round Off", "Warm Body", "", "Live Room", "Jazz", "Last Tram Home" },

    { "Blues", "Edge of Breakup", "Blues", "Overdrive", "Lead", neck,
      delight, "Volume=6, Treble=6, Mid=6, Bass=4, PreODEnabled=1, Reverb=1.5", "1x12-65D", "Dyn57", "Rib121", 0.387,
      "Hold Peaks", "", "", "Small Club", "Blues", "Low Embers", "M-Mic 1 Vol=0.4" },
    { "Blues", "Juke Joint", "Blues", "Overdrive", "Rhythm", both,
      tweed, "Gain=7, Tone=7", "1x12-57D", "Dyn57", "Rib160", 0.479,
      "", "Tame Fizz", "", "Live Room", "Blues", "Boxcar Shuffle" },
    { "Blues", "Bottleneck", "Blues", "Overdrive", "Lead", fingers,
      tweed, "Gain=8, Tone=8, PreODEnabled=1", "1x12-57D", "Dyn421", "Rib121", 0.204,
      "", "Mid Push", "Slapback", "Small Club", "Blues", "Muddy Boots", "M-Fret Sound=0" },

    { "Crunch", "Garage Jangle", "Alternative", "Overdrive", "Strum", bridge,
      twang, "Volume=4, Treble=4, Mid=7, Bass=5, PreODEnabled=1, PreOD-Drive=3",
      "2x12-65T", "Dyn609", "Rib121", 0.433,
      "", "Tame Fizz", "", "Live Room", "Pop", "Open Road" },
    { "Crunch", "Half Stack", "Rock", "Overdrive", "Rhythm", bridge,
      lead, "Preamp=6, Bass=5, Mid=7, Treble=5.5, Presence=4.5", "4x12-60A", "Dyn57", "Rib121", 0.304,
      "", "Tame Fizz", "", "Live Room", "Rock", "Loose Gravel", "M-Fret Sound=0" },
    { "Crunch", "Thick Rhythm", "Rock", "Distortion", "Rhythm", both,
      dual, "ChannelIndex=1, Ch2-Mode=2, Ch2-Gain=6, Ch2-Bass=4, Ch2-Mid=6, Ch2-Treble=6",
      "4x12-Ri", "Dyn57", "Dyn421", 0.656,
      "", "Tame Fizz", "Thickener", "Booth", "Rock", "Loose Gravel", "M-Fret Sound=0" },

    { "Lead", "Stadium Solo", "Rock", "Distortion", "Lead", bridge,
      lead, "Preamp=7.5, Bass=5, Mid=7, Treble=5, Presence=4, PreODEnabled=1", "4x12-60B", "Dyn57", "Rib121", 0.223,
      "", "Mid Push", "Behind a Lead", "Big Stage", "Rock", "High Wire", "M-Fret Sound=0" },
    { "Lead", "Singing Neck", "Rock", "Distortion", "Lead", neck,
      dual, "ChannelIndex=1, Ch2-Mode=1, Ch2-Gain=7, Ch2-Bass=4, Ch2-Mid=7, Ch2-Treble=5, Ch2-Presence=4",
      "4x12-Ro", "Rib160", "Dyn421", 0.552,
      "", "Mid Push", "Worn Tape", "Big Stage", "Rock", "High Wire", "M-Fret Sound=0" },

    { "Metal", "Tight Chug", "Metal", "Metal", "Rhythm", bridge,
      treble, "Ch3-Mode=1, Ch3-Gain=7, Ch3-Bass=5, Ch3-Mid=5, Ch3-Treble=6", "4x12-Ro", "Dyn57", "Dyn421", 1.53,
      "", "Tight Low End", "", "Booth", "Rock", "Iron Filings", "M-Fret Sound=0" },
    { "Metal", "Modern Wall", "Metal", "Metal", "Rhythm", bridge,
      dual, "Ch3-Gain=7, Ch3-Bass=5.5, Ch3-Mid=4, Ch3-Treble=6", "4x12-Ri", "Dyn57", "Rib121", 1.09,
      "", "Tight Low End", "", "Booth", "Rock", "Iron Filings", "M-Fret Sound=0, M-Doubling Tog=1" },
    { "Metal", "Molten Lead", "Metal", "Metal", "Lead", both,
      treble, "Ch3-Gain=8, Ch3-Bass=4, Ch3-Mid=7, Ch3-Treble=5", "4x12-60B", "Dyn421", "Rib160", 0.797,
      "", "Mid Push", "Behind a Lead", "Big Stage", "Rock", "High Wire", "M-Fret Sound=0" },

    { "Ambient", "Dotted Skies", "Alternative", "Clean", "Ambience", both,
      delight, "Volume=5, Treble=5, Mid=6, Bass=5", "1x12-65D", "Rib160", "Dyn57", 1.85,
      "Even Strum", "Sparkle", "Dotted Eighth", "Big Stage", "Pop", "Long Exposure" },
    { "Ambient", "Northern Lights", "Alternative", "Clean", "Ambience", neck,
      jazz, "Volume=5, Treble=4, Mid=5, Bass=4, Chorus=1, Speed=1, Depth=6", "2x12-120", "Con87", "Rib121", 0.905,
      "Long Sustain", "Sparkle", "Scattered", "Cathedral", "Pop", "Frost on Glass" },
};
// clang-format on

Xml makeSound (const Sound& recipe, const Xml& start)
{
    Xml sound (start);
    sound.setAttribute ("Name", recipe.name);
    sound.setAttribute ("Category", recipe.category);
    sound.setAttribute ("Dist", recipe.distortion);
    sound.setAttribute ("Type", recipe.type);
    sound.setAttribute ("Lib", getLibraryDisplayName (recipe.library));
    sound.getChildByName ("DBName")->setAttribute ("Value", recipe.library);

    setParameter (sound, "AMP-Type-Index", recipe.amplifier.name);
    setParameters (sound, recipe.amplifier.prefix, recipe.knobs);
    setParameter (sound, "AMP-Cabinet Type Index", recipe.cabinet);
    setParameter (sound, "AMP-Cabinet Mic1 Index", recipe.leftMicrophone);
    setParameter (sound, "AMP-Cabinet Mic2 Index", recipe.rightMicrophone);
    setParameter (sound, "AMP-Cabinet Master", recipe.level);
    setEffects (sound, recipe.compressor, recipe.equaliser, recipe.echo, recipe.reverb);
    setStrumming (sound, recipe.style);
    setParameters (sound, {}, recipe.others);
    setRiff (sound, recipe.riff);
    return sound;
}

Xml makeAmpPreset (const Xml& sound)
{
    Xml preset ("amp");
    preset.setAttribute ("Ver", documentVersion);
    preset.setAttribute ("Author", author);
    preset.setAttribute ("Category", sound.getStringAttribute ("Category"));
    preset.setAttribute ("Rating", 0);

    for (const auto* parameter : sound.getChildWithTagNameIterator ("Parameter"))
        if (const auto& name = parameter->getStringAttribute ("Name");
            name.startsWith ("AMP-") || name.startsWith ("Pedal-"))
            preset.addChildElement (new Xml (*parameter));
    return preset;
}
}

void writeSounds (const juce::File& folder, const Xml& start)
{
    for (const auto& recipe : sounds)
    {
        const auto sound = makeSound (recipe, start);
        const auto path = juce::String (recipe.folder) + "/" + recipe.name;
        write (sound, folder.getChildFile ("NORX/Presets4/" + path + ".norxstate"));
        write (makeAmpPreset (sound), folder.getChildFile ("AMP/Guitar/" + path + ".gamp"));
    }
}

}
