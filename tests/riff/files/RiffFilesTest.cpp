#include "base/files/UntrustedXml.h"
#include "riff/TestRiff.h"
#include "riff/files/RiffXmlReader.h"
#include "riff/files/RiffXmlWriter.h"
#include "riff/files/StepGridConversion.h"
#include "riff/player/RiffMidiRenderer.h"
#include "support/HarmfulXml.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{
struct ReadRiff : TestRiff
{
    explicit ReadRiff (const juce::String& text, const juce::String& extension = ".lumo")
    {
        if (const auto xml = parseUntrustedXml (text))
            readRiffXml (riff, *xml, extension);
    }

    const QvRiffToneNote& noteOn (int string, size_t index = 0) const
    {
        return *riff.getStringLane (string).getNotes().at (index)->asToneNote();
    }

    std::vector<std::pair<int, int>> pointsOf (int lane) const
    {
        std::vector<std::pair<int, int>> points;
        for (const auto& point : riff.getController (lane)->getPoints())
            points.emplace_back (point->tick, (int) point->value);
        return points;
    }
};

juce::String textOfEveryKind()
{
    TestRiff t;
    t.riff.tempo = 92.5f;
    t.riff.timeSignature = { 7, 8 };
    t.riff.setKey (16);
    t.riff.topSlot = 1;
    t.putNote (0, 3, 0, 480)->legato = RiffLegato::slide;
    t.putNote (0, 5, 400, 900, 70)->muted = true;
    t.putNote (0, 5, 400, 800, 71)->articulation = RiffArticulation::palmMute;
    const auto harmonic = t.putNote (0, 45, 1000, 1200);     // no string has it, but it isn't lost
    harmonic->articulation = RiffArticulation::naturalHarmonic;
    harmonic->fret = harmonic->pitchLane;
    t.riff.addNote (t.makeFXNote (90, 9, 100, 200));
    t.riff.addNote (t.makeLegatoNote (0, 90, 300, 420));
    t.putChord (1, 9, 0, 3360);
    t.putStrum (StrumType::up, 960, 1400)->setStringRange (1, 5);
    t.putStrum (StrumType::silentStroke, 1440, 1500)->muted = true;
    t.putPoint (ControllerLane::bend, 10, -37.3f)->curveTickProportion = 0.1f;
    t.putPoint (ControllerLane::bend, 10, 50.0f, ControlPoint::step);
    t.putPoint (ControllerLane::sustain, 700, 63.7f);
    return writeRiffXml (t.riff)->toString();
}

const char* const oldText = R"(<Riff Measures="2" Time-Signature="4/4" Quantize="1/8"><Measure>
    <String ID="6"><Note Velocity="80" Begin="1" End="1" Fret="3" Bend-Type="Bend">
            <P Position="0" Value="0"/><P Position="0.5" Value="4"/></Note>
        <Note Velocity="80" Begin="2" End="2" Fret="5" Legato="1/8 Slide Out" Vibrato-Percentage="100"/></String>
    <String ID="3"><Note Velocity="80" Begin="5" End="6" Fret="0" Legato="No Legato"/></String>
    <String ID="2"><Note Velocity="80" Begin="5" End="6" Fret="1" Legato="No Legato"/></String>
    <String ID="1"><Note Velocity="80" Begin="5" End="6" Fret="0" Legato="No Legato"/></String>
    <Note FX="2" Begin="1" End="1" Velocity="90"/> <Note Str="1" Begin="8" End="8" Velocity="90"/>
    <Note FX="2" Begin="5" End="8" Velocity="90" Direction="Down" Chord-Root="C" Chord-Type="Maj"/>
    <Note Sus="1" Begin="10" End="500"/></Measure></Riff>)";
}

TEST (RiffFiles, SavedLoadedAndSavedAgainIsTheSame)
{
    const auto text = textOfEveryKind();
    const ReadRiff read (text);
    EXPECT_TRUE (read.isConsistent());
    EXPECT_EQ (writeRiffXml (read.riff)->toString(), text);

    for (const auto* expected : { "Tempo=\"92.5\"", "Key=\"Em\"", "ccAtTop=\"1.Mod\"", "<cc-64.Hold>", "value=\"63\"",
                                  "Articulation=\"Pick Scrape\"", "StrumType=\"Mute2\"", "Ignored=\"True\"" })
        EXPECT_TRUE (text.contains (expected)) << expected;
    EXPECT_FALSE (text.contains ("ccName-2"));
    EXPECT_TRUE (ReadRiff (text.replace ("\"2.1\"", "\"2.0\"")).pointsOf (ControllerLane::bend).empty());
}

TEST (RiffFiles, NotesFindTheirPlaceOnThisGuitar)
{
    struct Case
    {
        const char *extension, *string, *note;
        int expectedString, pitch, articulation;
    };
    for (const auto& c : { Case { ".LUMO", "ID='6'", "Fret='25'", 0, 53, 0 },
                           Case { ".tavu", "ID='1'", "Fret='1' Velocity='127'", 4, 60, 1 },
                           Case { ".kesa", "ID='1'", "Articulation='Pop' Velocity='90'", 5, 64, 0 },
                           Case { ".other", "ID='4' note='45'", "Articulation='SIA'", 1, 45, 4 },
                           Case { ".lumo", "ID='6'", "Articulation='NH' Fret='5'", 0, 52, 2 },
                           Case { ".lumo", "ID='1'", "Articulation='NH' NoteID='52'", 1, 52, 2 } })
    {
        const ReadRiff read ("<Riff Ver='2.1' numStr='6' Inst='X'><String " + juce::String (c.string) + "><Note "
                                 + c.note + "/></String></Riff>",
                             c.extension);
        ASSERT_FALSE (read.riff.getStringLane (c.expectedString).isEmpty()) << c.note;
        EXPECT_EQ (read.noteOn (c.expectedString).getMidiNote(), c.pitch) << c.note;
        EXPECT_EQ (read.noteOn (c.expectedString).articulation, c.articulation) << c.note;
    }

    const ReadRiff tunedDown ("<Riff Ver='2.1' Inst='KOV'><Chord RootNote='D' BassNote='D' Begin='0' End='9'/></Riff>");
    EXPECT_EQ (tunedDown.riff.getChordBlocks().at (0)->chord.frets, (std::array { 0, 2, 2, 1, 0, 0 }));
}

TEST (RiffFiles, AnOldFileBecomesTicksLanesAndStrums)
{
    const ReadRiff read (oldText);
    EXPECT_EQ (read.riff.getMeasures(), 4);
    EXPECT_EQ (read.noteOn (0).legato, RiffLegato::slide);
    EXPECT_EQ (read.noteOn (0).end, 260);
    EXPECT_EQ (read.riff.getLane (RiffLane::legato).getNotes().at (0)->begin, 240 + 208);

    using Points = std::vector<std::pair<int, int>>;
    EXPECT_EQ (read.pointsOf (ControllerLane::sustain), (Points { { 10, 127 }, { 500, 0 } }));
    EXPECT_EQ (read.pointsOf (ControllerLane::modulation), (Points { { 240, 127 }, { 479, 0 } }));
    const auto bend = read.pointsOf (ControllerLane::bend);
    ASSERT_EQ (bend.size(), 13u);
    EXPECT_EQ ((Points { bend[11], bend[12] }), (Points { { 120, 100 }, { 239, 0 } }));

    const auto& strums = read.riff.getStrumBlocks();
    ASSERT_EQ (strums.size(), 2u) << "a mark over one note is no strum";
    EXPECT_EQ (strums[0]->getSpan(), (TickRange { 960, 1440 }));
    EXPECT_EQ (strums[0]->getNotes().size(), 3u);
    EXPECT_EQ (strums[1]->getStrumType(), StrumType::strokeNoise);
    EXPECT_TRUE (read.riff.isLaneEmpty (RiffLane::ofString (4)));
    EXPECT_EQ (read.riff.getChordBlocks().at (0)->chord.getName(), "C");

    const StepGridConversion triplets ("4/4Tri", "1/8", 1);
    EXPECT_EQ ((std::array { triplets.quantize, triplets.stepToTicks (1), triplets.stepCount }),
               (std::array { 10, 160, 12 }));
    EXPECT_EQ (StepGridConversion ("", "1/0", 1).stepToTicks (2), 240);
}

TEST (RiffFiles, HostileValuesEndInSoundOnes)
{
    const ReadRiff read ("<Riff Ver='2.1' Time-Signature='0/4' Measures='1000000000' Tempo='9999'>"
                         "<String ID='6'><Note Begin='-5' End='1e30' Velocity='900'/></String></Riff>");
    EXPECT_EQ (read.riff.timeSignature, TimeSignature());
    EXPECT_EQ (read.riff.getMeasures(), 256);
    EXPECT_EQ (read.riff.tempo, 300.0f);
    EXPECT_EQ (read.noteOn (0).getSpan(), (TickRange { 0, 1 << 30 }));

    const char* const values[] { "",    "-1",    "0",   "7",   "33", "2147483647", "-2147483648", "1e300", "nan",
                                 "4/0", "1/999", "1.0", "KOV", "NH", "User",       "True",        "curve" };
    juce::Random random (17);
    const juce::String originals[] { textOfEveryKind(), oldText };
    for (int i = 0; i < 1000; ++i)
    {
        auto pieces = juce::StringArray::fromTokens (originals[i % 2], "\"", "");
        for (int change = 0; change < 12; ++change)
            pieces.set (random.nextInt (pieces.size() - 1) | 1, values[random.nextInt ((int) std::size (values))]);

        const auto text = pieces.joinIntoString ("\"");
        const ReadRiff mutated (i % 10 == 0 ? text.dropLastCharacters (random.nextInt (text.length())) : text,
                                i % 3 == 0 ? ".tavu" : ".lumo");
        ASSERT_TRUE (mutated.isConsistent()) << text;
        for (const auto& event : RiffMidiRenderer (mutated.riff).renderNotes().events.events)
            ASSERT_GE (event.tick(), 0.0) << text;
        writeRiffXml (mutated.riff);
    }
}

TEST (RiffFiles, ManyElementsTakeNoLongerThanTheyMust)
{
    const auto numbered = [] (std::string kind, int steps) {
        return [=] (int i) {
            const auto begin = i * 7 % steps + 1;
            return "<" + kind + " Begin='" + std::to_string (begin) + "' End='" + std::to_string (begin + 1) + "'/>";
        };
    };
    const std::string oldStrum = "<Note FX='2' Begin='5' End='6'/>";
    // clang-format off
    const std::pair<std::string, std::function<std::string (int)>> riffs[]
    {
        { "<Riff Measures='256'>" + oldStrum, numbered ("Chord", 4000) },        // the strum brings its own chord
        { "<Riff Measures='256'>", numbered ("Note FX='2'", 4000) },
        { "<Riff Ver='2.1' Measures='256'>", numbered ("Chord", 900000) },
        { "<Riff Ver='2.1' Measures='256'>", numbered ("Strum", 900000) }
    };
    // clang-format on
    for (const auto& [head, piece] : riffs)
    {
        const auto text = fillXml (head, piece, "</Riff>", 8 << 20);
        EXPECT_LT (secondsOf ([&] { ReadRiff riff (text); }), bearableSeconds) << head;
    }
}

}
