#include "Recipe.h"

#include "base/SharedTables.h"
#include "performance/chords/ChordBankFile.h"
#include "performance/generators/QvSEQPattern.h"

#include <string_view>

namespace norx::content
{

namespace
{
/** One chord a key, from C1 to B2. A style is a folder; the bank without one is that of a new instance. */
struct Bank
{
    const char *style, *name, *category, *key, *chords;
};

// clang-format off
constexpr Bank banks[]
{
    // The lower octave follows the keys: what songs in C, G, D and their minors need. The upper one has what they
    // borrow, next to the white key that it leads to.
    { "", "Default", "Pop", "C",
      "C:Maj C#:min D:min D#:Maj E:min F:Maj F#:min G:Maj G#:min A:min A#:Maj B:min "
      "C:add9 C:7 D:Maj D:7 E:Maj F:M7 F:min G:7 E:7 A:Maj A:7 B:7" },

    // In these every key is its chord's root.
    { "Pop", "Open Colours", "Pop", "G",
      "C:add9 C#:m7 D:Maj D#:M7 E:m7 F:M7 F#:m7 G:Maj G#:m7 A:m7 A#:sus2 B:m7 "
      "C:M7 C#:dim D:sus4 D#:Maj E:sus4 F:sus2 F#:min G:6 G#:M7 A:sus2 A#:M7 B:7sus4" },
    { "Rock", "Power Chords", "Rock", "E",
      "C:5 C#:5 D:5 D#:5 E:5 F:5 F#:5 G:5 G#:5 A:5 A#:5 B:5 "
      "C:5:2 C#:5:2 D:5:2 D#:5:2 E:5:2 F:5:2 F#:5:2 G:5:2 G#:5:2 A:5:2 A#:5:2 B:5:2" },
    { "Blues", "Sevenths and Ninths", "Blues", "A",
      "C:7 C#:7 D:7 D#:7 E:7 F:7 F#:7 G:7 G#:7 A:7 A#:7 B:7 "
      "C:9 C#:9 D:9 D#:dim7 E:7#9:2 F:9 F#:9 G:9 G#:9 A:9:2 A#:9 B:9" },
    { "Jazz", "Two Five One", "Jazz", "C",
      "C:M7:2 C#:dim7 D:m7:2 D#:dim7 E:m7:2 F:M7:2 F#:m7b5 G:13 G#:dim7 A:m7:2 A#:9 B:m7b5 "
      "C:6/9 C#:9 D:m9 D#:M7 E:7b9 F:m6 F#:7b5 G:aug7 G#:M7 A:7b9 A#:M7 B:7#9" },
    { "Funk", "Up the Neck", "Funk", "E",
      "C:9:2 C#:m7:2 D:9:2 D#:9:2 E:9:3 F:9:2 F#:m7:3 G:9:3 G#:m7:2 A:9:2 A#:9:2 B:m7:2 "
      "C:m7:2 C#:7#9:2 D:m7:2 D#:m7:2 E:m7:3 F:m7:3 F#:7#9:3 G:m7:3 G#:9:2 A:m7:2 A#:m7:2 B:7#9:2" },
};
// clang-format on

struct Rhythm
{
    const char *style, *name, *category, *timeSignature, *quantize;
    int tempo;
    const char* strokes;       // a character a step: see below
    const char* accents;       // of every stroke, 1 to 9
};

/** D down, d down on the treble strings, U up, X a muted stroke down, x one up, 1 to 6 a single string that rings
    on. "-" lets a stroke ring on, "." silences it. The first eight are those of a new instance. */
// clang-format off
constexpr Rhythm rhythms[]
{
    { "", "Default1", "Pop",     "4/4", "1/16", 100, "D---D-U---U-D-U-", "8   7 5   6 7 5 " },   // fits any song
    { "", "Default2", "Rock",    "4/4", "1/16", 140, "D-D-D-D-D-D-D-D-", "9 7 8 7 9 7 8 7 " },   // driving eighths
    { "", "Default3", "Folk",    "4/4", "1/16",  84, "4-3-2-3-1-3-2-3-", "7 5 6 5 7 5 6 5 " },   // picked
    { "", "Default4", "Country", "4/4", "1/16", 112, "D---d-U-4---d-U-", "6   6 5 7   6 5 " },   // bass and chord
    { "", "Default5", "Funk",    "4/4", "1/16",  96, "D.XUXxD.XxXUX.Dx", "9 58748 54577 84" },   // between mutes
    { "", "Default6", "Reggae",  "4/4", "1/16",  76, "..d...d...d...dU", "  8   7   8   74" },   // off the beat
    { "", "Default7", "Folk",    "6/8", "1/16",  66, "D-d-U-D-d-U-",     "9 6 5 8 6 5 " },       // in six
    { "", "Default8", "Blues", "4/4Tri", "1/8", 108, "D-UD-UD-UD-U",     "8 59 58 59 5" },       // shuffle

    { "Pop",   "Slow Sixteenths", "Pop",     "4/4",    "1/16",  74, "D---d-dUD-dU-UdU", "8   6 648 64 565" },
    { "Pop",   "Rolling Picks",   "Pop",     "4/4",    "1/16",  96, "4-3-1-4-3-1-2-3-", "7 5 7 6 5 7 6 5 " },
    { "Pop",   "Waltz",           "Country", "3/4",    "1/16", 120, "D---d-U-d-U-",     "8   6 4 6 4 " },
    { "Rock",  "Pushed Eighths",  "Rock",    "4/4",    "1/16", 132, "D-D-D-D---D-D-D-", "9 7 7 9   7 8 7 " },
    { "Rock",  "Stop Time",       "Rock",    "4/4",    "1/16", 116, "D-..D-..X.D---Xx", "9   9   6 9   65" },
    { "Rock",  "Gallop",          "Metal",   "4/4",    "1/16", 144, "D-XxD-XxD-XxD-D-", "9 768 769 768 8 " },
    { "Blues", "Backbeat Stabs",  "Blues",   "4/4Tri", "1/8",  118, "X.xD..X.xD.U",     "5 49  5 49 6" },
    { "Blues", "Slow Twelve",     "Blues",   "4/4Tri", "1/8",   58, "D-dD..D-dDdU",     "7 59  7 5965" },
    { "Blues", "Upbeat Shuffle",  "Blues",   "4/4Tri", "1/8",  126, "X.UX.UX.UX.U",     "5 76 75 76 7" },
    { "Jazz",  "Four to the Bar", "Jazz",    "4/4Tri", "1/8",  138, "D-.D..D-.D.x",     "7  8  7  8 4" },
    { "Jazz",  "Charleston",      "Jazz",    "4/4Tri", "1/8",  126, "D--..U---X..",     "7    7   4  " },
    { "Jazz",  "Bossa",           "Jazz",    "4/4",    "1/16",  70, "D-d-4d-.D-.d4-d-", "7 6 66  7  66 5 " },
    { "Funk",  "Chicken Scratch", "Funk",    "4/4",    "1/16", 104, "XxXxd.XUXxXUd.Xx", "64549 5764579 54" },
    { "Funk",  "Mirror Ball",     "Funk",    "4/4",    "1/16", 118, "d.XxdUXxd.XUXUd.", "8 5497548 57578 " },
    { "Funk",  "Double Skank",    "Reggae",  "4/4",    "1/16",  72, "..dU..dU..dU..dx", "  85  85  85  84" },
};
// clang-format on

int keyOf (char stroke)
{
    switch (stroke)
    {
        case 'D': return 72;
        case 'd': return 74;
        case 'U': return 76;
        case 'X': return 79;
        case 'x': return 83;
        default: break;
    }
    static constexpr int strings[] { 71, 69, 67, 65, 64, 62 };     // string 1 is the high one
    return stroke >= '1' && stroke <= '6' ? strings[stroke - '1'] : -1;
}

std::vector<StrumStep> makeSteps (const Rhythm& rhythm)
{
    // Up to 4 a stroke reaches three strings, from 7 on all six.
    static constexpr int velocities[] { 0, 16, 30, 44, 56, 70, 84, 98, 108, 118 };

    const std::string_view strokes (rhythm.strokes), accents (rhythm.accents);
    std::vector<StrumStep> steps;
    for (size_t place = 0; place < strokes.size(); ++place)
        if (const int key = keyOf (strokes[place]); key >= 0)
        {
            require (accents.at (place) != ' ', juce::String (rhythm.name) + ": a stroke without its accent");
            const bool isSingle = strokes[place] >= '1' && strokes[place] <= '6';
            const auto next =
                isSingle ? strokes.find (strokes[place], place + 1) : strokes.find_first_not_of ('-', place + 1);
            steps.push_back (
                { key, velocities[accents[place] - '0'], (int) place, (int) std::min (next, strokes.size()) - 1 });
        }
    return steps;
}

QvSEQPattern makePattern (const Rhythm& rhythm)
{
    QvSEQPattern pattern;
    pattern.author = author;
    pattern.category = findRow (genres, rhythm.category);
    pattern.timeSignature = findRow (timeSignatures, rhythm.timeSignature);
    pattern.quantize = findRow (noteValues, rhythm.quantize);
    pattern.tempo = rhythm.tempo;
    pattern.steps = makeSteps (rhythm);
    return pattern;
}

std::vector<ChordShape> makeChords (const Bank& bank)
{
    std::vector<ChordShape> chords;
    for (const auto& text : juce::StringArray::fromTokens (bank.chords, false))
        chords.push_back (parseChord (text));
    require (chords.size() == 24, juce::String (bank.name) + ": not 24 chords");
    return chords;
}

std::unique_ptr<Xml> makeBank (const Bank& bank)
{
    return createChordBankXml (
        { {}, bank.name, author, findRow (genres, bank.category), findRow (noteNameTable, bank.key) },
        makeChords (bank));
}

void replace (Xml& sound, Xml* old, std::unique_ptr<Xml> element, const char* name)
{
    element->setAttribute ("Path", "");
    element->setAttribute ("Name", name);
    sound.replaceChildElement (old, element.release());
}
}

void writeStrumming (const juce::File& folder)
{
    for (const auto& bank : banks)
        write (*makeBank (bank), folder.getChildFile ("Chord Banks")
                                     .getChildFile (bank.style)
                                     .getChildFile (bank.name + juce::String (".chords")));

    for (const auto& rhythm : rhythms)
        write (*makePattern (rhythm).createXml(), folder.getChildFile ("Strum Patterns")
                                                      .getChildFile (rhythm.style)
                                                      .getChildFile (rhythm.name + juce::String (".strumseq")));
}

void setStrumming (Xml& sound, const juce::String& style)
{
    const auto& bank = banks[findRow (banks, style, &Bank::style)];
    replace (sound, sound.getChildByName ("Chords"), makeBank (bank), bank.name);

    int number = 0;
    for (const auto& chord : makeChords (bank))
    {
        const juce::String slot (++number);
        setParameter (sound, "S-Chord Root " + slot, chord.root);
        setParameter (sound, "S-Chord Type " + slot, chord.type);
        setParameter (sound, "S-Chord Pos " + slot, chord.position);
    }

    // The style's rhythms come first; those of a new instance fill the other slots.
    std::vector<const Rhythm*> chosen;
    for (const auto& wanted : { style, juce::String() })
        for (const auto& rhythm : rhythms)
            if (wanted == rhythm.style)
                chosen.push_back (&rhythm);

    auto* old = sound.getChildByName ("Pattern");
    for (size_t slot = 0; old != nullptr; ++slot)
    {
        auto element = makePattern (*chosen[slot]).createXml();
        element->setAttribute ("ID", (int) slot + 1);
        replace (sound, std::exchange (old, old->getNextElementWithTagName ("Pattern")), std::move (element),
                 chosen[slot]->name);
    }

    const auto first = makePattern (*chosen.front());
    setParameter (sound, "S-SEQ Time Sig", first.timeSignature);
    setParameter (sound, "S-SEQ Quantize", first.quantize);
}

}
