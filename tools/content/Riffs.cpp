#include "Recipe.h"
#include "RiffNotation.h"
#include "base/SharedTables.h"
#include "riff/files/RiffXmlWriter.h"

namespace norx::content
{

namespace
{
struct Riff
{
    const char *folder, *name, *category, *type, *key, *timeSignature, *grid;
    int tempo;
    Feel feel;
    const char* text;          // see RiffNotation
};

// clang-format off
constexpr Riff riffs[]
{
    { "Picked", "Porch Light", "Folk", "ARP", "G", "4/4", "1/16", 96, { "86758676", 5, 2 },
      "[G:Maj] /8 v102 6:3r v84 4:0r 3:0r v94 2:3r v100 1:3r v82 2:3r 3:0r 4:0r | "
      "[C:add9] v102 5:3r v84 4:2r 3:0r v94 2:3r v100 1:0r v82 2:3r 3:0r 4:2r | "
      "[E:m7] v102 6:0r v92 4:0h 4:2r v84 3:0r v100 1:3r v82 2:3r 3:0r 4:2r | "
      "[D:sus4] v102 4:0r v84 3:2r 2:3r v102 1:3h [D:Maj] /4 1:2r /8 v86 2:3r 3:2r |" },
    { "Picked", "Frost on Glass", "Alternative", "ARP", "Em", "6/8", "1/8", 84, { "854764", 4, 0 },
      "[E:min] /8 v98 6:0r v84 4:9r 3:11r v96 2:0r 1:0r v82 3:11r | v110 4:12nr 3:12nr 2:12nr /4. 1:12n | "
      "[C:M7] /8 v98 6:8r v84 4:10r 3:9r v96 2:0r 1:0r v82 3:9r | [D:6] v110 5:7nr 4:7nr 3:7nr /4. 2:7n |" },
    { "Picked", "Neon Rain", "Pop", "ARP", "Am", "4/4", "1/16", 112, { "85768576", 3, 0 },
      "[A:min] /8 v90 5:0r 4:2r 3:2r 2:0r 1:0r 2:0r 3:2r 2:1r | [F:M7] 4:3r 3:2r 2:1r 1:0r 2:1r 3:2r 1:0r 2:1r | "
      "[C:Maj] 5:3r 4:2r 3:0r 2:1r 1:0r 2:1r 3:0r 4:2r | [G:6] 6:3r 4:0r 3:0r 2:0r 1:0r 2:0r /4 4:0+3:0+2:0+1:0 |" },
    { "Picked", "Long Exposure", "Alternative", "ARP", "D", "4/4", "1/16", 108, { "85668576", 0, -3 },
      "[D:Maj] /8 v94 3:7 2:7 1:5 2:7 3:7 2:7 1:5 1:9 | [A:Maj] 3:6 2:5 1:5 2:5 3:6 2:5 1:5 1:7 | "
      "[B:min] 3:7 2:7 1:7 2:7 3:7 2:7 1:7 1:9 | [G:Maj] 3:7 2:8 1:7 2:8 3:7 2:8 1:10 1:7 |" },
    { "Picked", "Hot Gravy", "Country", "Fill", "A", "4/4", "1/16", 108, { "8575757585757576", 0, -4 },
      "[A:7] /16 v96 5:0m 5:0m 5:3h 5:4 4:2 @M 3:2! . 4:5 4:4h 4:2 5:4m /8 5:0 @Sla | "
      "/4 v104 3:4b /16 v94 2:5 1:5! @M 2:8h 2:7 2:5 3:5h 3:6 /8 1:5 @Scr | "
      "[E:7] /16 6:0m 6:0m 6:3h 6:4 5:2 4:0h 4:2 @M /8 3:4i+1:4i 3:2+1:2 3:1+1:0 4:2m | "
      "[A:Maj] /16 5:3h 5:4 4:2 4:4 /2 v104 3:2+2:2+1:5 /4 . |" },

    { "Strummed", "Open Road", "Pop", "Strum", "D", "4/4", "1/16", 112, { "84668476", 6, 0 },
      "[D:Maj] v96 /4 D /8 v84 D u - u v92 D u | [A:sus2] v96 /4 D /8 v84 D u - u v92 d u | "
      "[B:m7] v96 /4 D /8 v84 X u - u v92 D u | [G:Maj] v98 /4. D /8 v88 U [A:7sus4] v94 D u v100 D U |" },
    { "Strummed", "Kitchen Table", "Pop", "Strum", "G", "4/4", "1/16", 104, { "84658476", 5, 2 },
      "[G:Maj] /4 v98 D /8 v84 d u v94 D u /16 v90 4:0h 4:2 3:0r . | "
      "[D:Maj] /4 v98 D /8 v84 d u v94 D u /16 v90 3:2h 3:4 2:3r . | "
      "[E:min] /4 v98 D /8 v84 d u v94 D u /16 v90 5:0h 5:2 4:2r . | "
      "[C:add9] /4 v98 D /8 v84 d u /16 v94 2:3 . 2:1h 2:0 3:0 . 4:0 4:2 |" },
    { "Strummed", "Pocket Change", "Funk", "Strum", "E", "4/4", "1/16", 100, { "8475948584759475", 0, 3 },
      "[E:9:3] /16 v100 D . v80 X v104 u v84 X x v100 d . v80 X x X v104 u . v80 x v100 d v80 x | "
      "v100 d . v80 X v104 u v84 X x . v96 5:5h 5:7 @M 4:5 @SS 3:7! . 4:5h 4:7 | "
      "[A:9:2] v100 D . v80 X v104 u v84 X x v100 d . v80 X x X v104 u . v80 x v100 d v80 x | "
      "[B:7#9:2] v104 d u v84 @DN1 @UN1 v104 d . v84 @DN2 v104 u . v96 3:9! 3:7 4:9 /8 4:7c 4:5 |" },
    { "Strummed", "Harbour Skank", "Reggae", "Strum", "Am", "4/4", "1/16", 76, { "5585558655855586", 8, 6 },
      "[A:min:2] /16 v98 . . d . . . d u . . d . . . d v70 @UN2 | "
      "[D:m7:2] v98 . . d . . . d u . . d . . v70 @UN1 v98 d u | "
      "[F:M7:2] . . d . . . d u [E:m7:2] . . d . . . d v70 @UN2 | "
      "[A:min:2] v100 6:5m . d 6:5m 5:3m 5:5m d u 5:7m . d 5:5m 5:3m 6:5m d . |" },

    { "Blues and Jazz", "Last Tram Home", "Jazz", "Riff", "C", "4/4", "1/8Tri", 112, { "745746845746", 0, 7 },
      "[D:m7:2] /8t v86 D - - - - v94 3:5 2:5 - 2:6 1:5 - 2:8 | "
      "[G:13] v84 D - - - - v94 2:5 3:8 - 3:7 3:4h 3:5 3:4 | "
      "[C:M7:2] v84 D - - - - v94 3:4s 3:5 - 2:5 2:8 - 1:7 | "
      "[A:7b9] v98 1:6 - 1:5 2:8 - 2:5 v82 D - - - - - |" },
    { "Blues and Jazz", "Low Embers", "Blues", "Riff", "Am", "4/4", "1/8Tri", 62, { "846745856747", 10, 8 },
      "[A:m7] /8t v90 . 4:7 3:5 v114 3:7b - - v98 1:5 2:8h 2:5 v106 3:5c - 4:7 | "
      "v104 4:7~ - - - - - . v76 @Rak v114 1:8 2:8b - - | "
      "[D:m7] v102 2:10i 1:8 2:10 v110 2:10~ - - v94 2:8h 2:6 3:7 3:5h 3:7 2:5 | "
      "[E:7#9:2] v106 3:8s 3:7 3:5 4:7 4:5 4:6 [A:m7] 4:7~o - - - - . |" },
    { "Blues and Jazz", "Boxcar Shuffle", "Blues", "Riff", "E", "4/4", "1/8Tri", 116, { "845956845956", 3, 5 },
      "[E:7] /8t v100 6:0+5:2 - 6:0m+5:2m 6:0+5:4 - 6:0m+5:4m 6:0+5:5 - 6:0m+5:4m 6:3h 6:4 4:2 | "
      "6:0+5:2 - 6:0m+5:2m 6:0+5:4 - 6:0m+5:4m v106 3:4i+2:3i - 3:2 3:0h 3:1 4:2 | "
      "[A:7] v100 5:0+4:2 - 5:0m+4:2m 5:0+4:4 - 5:0m+4:4m 5:0+4:5 - 5:0m+4:4m 5:3h 5:4 3:2 | "
      "[B:7] v96 D - - X - u v102 5:2 5:1 5:0 6:3c - - |" },
    { "Blues and Jazz", "Muddy Boots", "Blues", "Riff", "G", "3/4", "1/8", 84, { "856574", 9, 6 },
      "[G:Maj] /4 v96 4:0+3:0 /8 3:3g 3:5g /4 3:7g | /8 2:8g 2:6g /2 3:7g~ | "
      "[C:Maj] /4 4:5g+3:5g /8 2:5g 2:8g 2:6g 3:5g | [G:Maj] 3:3g 4:5g /2 4:12g+3:12g+2:12g~ |" },

    { "Rock and Metal", "Loose Gravel", "Rock", "Riff", "A", "4/4", "1/16", 126, { "95749574", 5, -3 },
      "[A:5] /8 v108 D - v96 M M v108 [C:5] D - [D:5:2] D - | "
      "[A:5] v96 M M v108 6:3c - v100 5:0m 4:5h 4:7 3:5 | "
      "v108 D - v96 M M v108 [G:5] D - [D:5] D X | "
      "[F:5] 6:1s+5:3s [G:5] 6:3+5:5 - v96 6:3m v110 [E:5:2] 5:7o+4:9 - - v90 @FX1 |" },
    { "Rock and Metal", "Iron Filings", "Metal", "Riff", "Em", "4/4", "1/16", 144, { "9566856695668566", 0, -3 },
      "[E:5] /16 v112 6:0+5:2 - v100 6:0m 6:0m 6:0m - v112 6:3+5:5 - v100 6:0m 6:0m v112 6:1+5:3 - "
      "v100 6:0m 6:0m 6:0m - | 6:0m 6:0m v112 5:7+4:9 - v100 6:0m 6:0m v112 5:6+4:8 - v100 6:0m - "
      "v116 4:5p~ - - - - - | "
      "v112 6:0+5:2 - v100 6:0m 6:0m 6:0m - v112 6:3+5:5 - v100 6:0m 6:0m v108 5:5h 5:7 5:6 5:5 6:6 6:3 | "
      "v114 /4. [F:5] D /8 [E:5] D /2 v100 @ScrP |" },
    { "Rock and Metal", "High Wire", "Rock", "Riff", "Bm", "4/4", "1/16", 88, { "8575857585758576", 6, 4 },
      "[B:min] /8 v104 3:11i 2:10 2:12 1:10 /2 v114 1:12b~ | "
      "[G:Maj] /16 v102 1:12h 1:10h 1:9 2:12h 2:10 3:11 2:10h 2:12 /8 1:10 2:12s /4 2:15~ | "
      "[A:Maj] /16t 3:9h 3:11h 3:12 2:10h 2:12h 2:14 1:10h 1:12h 1:14 1:15h 1:14h 1:12 /4 v114 1:17b "
      "/8 1:17 1:14 | "
      "[B:min] v116 3:14p 3:11 /2 v108 2:12~ /4 v84 @FX2 |" },
};
// clang-format on

struct Timing : RiffContext
{
    explicit Timing (const Riff& riff) : recipe (riff) {}

    float getTempo() const override { return (float) recipe.tempo; }
    TimeSignature getTimeSignature() const override { return parseTimeSignatureText (recipe.timeSignature); }
    GridValue getGridValue() const override { return parseQuantize (findRow (gridValues, recipe.grid)); }
    std::array<int, numRiffStrings> getOpenStringPitches() const override { return { 40, 45, 50, 55, 59, 64 }; }
    void requestRegeneration (RiffRegenerationFlag, int) override {}

    const Riff& recipe;
};
}

static std::unique_ptr<Xml> makeRiff (const juce::String& name)
{
    const auto& recipe = riffs[findRow (riffs, name, &Riff::name)];
    Timing timing (recipe);
    QvRiff riff (timing);
    riff.name = name;
    riff.author = author;
    riff.category = findRow (genres, recipe.category);
    riff.type = findRow (riffTypeNames, recipe.type);
    riff.tempo = timing.getTempo();
    riff.timeSignature = timing.getTimeSignature();
    riff.quantize = findRow (gridValues, recipe.grid);
    riff.setKey (findRow (chordRoots, recipe.key));
    RiffNotation::read (riff, recipe.text, recipe.feel);
    return writeRiffXml (riff);
}

void setRiff (Xml& sound, const juce::String& name)
{
    auto riff = makeRiff (name);
    riff->setAttribute ("Path", "");
    riff->setAttribute ("Name", name);
    riff->setAttribute ("Ext", riffFileExtension);
    sound.replaceChildElement (sound.getChildByName ("Riff"), riff.release());
}

void writeRiffs (const juce::File& folder)
{
    for (const auto& riff : riffs)
        write (*makeRiff (riff.name), folder.getChildFile ("Riff4/Guitar4")
                                          .getChildFile (riff.folder)
                                          .getChildFile (riff.name + juce::String (riffFileExtension)));
}

}
