/*
 * Paints tab tracks into images and checks the sheet by its pixels. Tracks are built in memory,
 * laid out and drawn, and two pictures are compared to get the box around what changed, which
 * tells where a sign stands or that nothing moved. Other tests ask the geometry functions directly
 * for tie starts, scroll positions and bars in sight. The last two paint whole songs once in one
 * piece and once in strips, where a difference means a seam.
 */
#include "support/GivenTabs.h"
#include "support/OwnTabs.h"
#include "tab/player/QvTabPlayer.h"
#include "tab/readers/TabFile.h"
#include "tab/song/TabLayout.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/performance/tab/SheetDrawing.h"
#include "ui/performance/tab/SheetGeometry.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{
// The cursor is put left of the picture, so that it can't show up in a comparison.
constexpr int sheetHeight = 147, noCursor = -100;

/** Bars of equal beats, each the fifth fret of the third string. */
QvTabTrack makeTrack (int numBars, const std::function<void (QvTabTrack&)>& edit = {}, int value = 4)
{
    QvTabTrack track;
    track.measures.resize ((size_t) numBars);

    for (auto& measure : track.measures)
    {
        measure.header.timeSignature.denominator.value = 4;
        measure.beats.resize ((size_t) value);

        // Ticks start anew in each bar. With a value of 4 the beats lie a quarter of
        // tabTicksPerWhole apart, the first at tabFirstTick.
        auto start = tabFirstTick;
        for (auto& beat : measure.beats)
        {
            beat.start = std::exchange (start, start + tabTicksPerWhole / value);
            beat.voices[0].duration.value = value;
            auto& note = beat.voices[0].notes.emplace_back();
            note.string = 3;
            note.fret = 5;
        }
        measure.endFirstVoice (false);
    }

    // The edit has to come before the summaries and the layout, because both are worked out from
    // the notes as they stand then. An empty function counts as null and is skipped.
    if (edit != nullptr)
        edit (track);

    for (auto& measure : track.measures)
        for (auto& beat : measure.beats)
            for (const auto& note : beat.notes())
                beat.addNoteSummary (note);

    layOutTrack (track);
    return track;
}

QvTabBeat& beatOf (QvTabTrack& t, size_t beat, size_t bar = 0) { return t.measures[bar].beats[beat]; }
// Takes the first note without a check, so the beat must still have one.
QvTabNote& noteOf (QvTabTrack& t, size_t beat, size_t bar = 0) { return beatOf (t, beat, bar).voices[0].notes[0]; }

/** Paints a stretch of the sheet in strips, as the cursor's repaints do. */
juce::Image paintSheet (const QvTabTrack& track, int left, int width, int stripWidth = 10000)
{
    // The image isn't cleared when it is made; the white ground comes from the strips, which
    // together cover its width. The software type keeps the platform's own renderer out of the
    // comparison.
    juce::Image image (juce::Image::RGB, width, sheetHeight, false, juce::SoftwareImageType());

    for (int x = 0; x < width; x += stripWidth)
    {
        juce::Graphics g (image);
        // The clip is set before the origin moves, so strips are counted in image pixels: at a
        // width of 150 and strips of 61 they begin at 0, 61 and 122.
        g.reduceClipRegion (x, 0, stripWidth, sheetHeight);
        g.fillAll (juce::Colours::white);
        g.setOrigin (-left, 0);
        drawSheet (g, track, noCursor);
    }
    return image;
}

juce::Image paintSheet (const QvTabTrack& track) { return paintSheet (track, 0, 600); }

/** The box around the pixels that visibly differ. */
juce::Rectangle<int> findDifference (const juce::Image& a, const juce::Image& b,
                                     juce::Rectangle<int> area = { 10000, sheetHeight })
{
    const juce::Image::BitmapData first (a, juce::Image::BitmapData::readOnly),
        second (b, juce::Image::BitmapData::readOnly);
    // The area is cut to the first image alone, so the second must be at least as large.
    area = area.getIntersection (a.getBounds());
    // Stays empty if nothing differs. A union with an empty rectangle gives the other one, so the
    // box doesn't stretch to the image's corner.
    juce::Rectangle<int> box;

    // One channel is enough for this: byte 1 is green in JUCE's RGB pixels. A step of 24 or less
    // is taken as equal, which lets faint differences in smoothed edges pass.
    for (int y = area.getY(); y < area.getBottom(); ++y)
        for (int x = area.getX(); x < area.getRight(); ++x)
            if (std::abs (first.getPixelPointer (x, y)[1] - second.getPixelPointer (x, y)[1]) > 24)
                box = box.getUnion ({ x, y, 1, 1 });
    return box;
}

bool isBlack (const juce::Image& image, int x, int y) { return image.getPixelAt (x, y) == juce::Colours::black; }
}

TEST (Sheet, EverySignStandsAtItsBeatAndString)
{
    using Track = QvTabTrack&;
    const auto plain = makeTrack (1);
    const auto x = plain.measures[0].beats[3].layoutX, before = plain.measures[0].beats[2].layoutX;

    // On the last beat, which moves no other when it grows; the bar's end lies outside of what is compared.
    // clang-format off
    const struct { const char* name; std::function<void (Track)> edit; juce::Rectangle<int> within; } cases[] =
    {
        { "fret",       [] (Track t) { noteOf (t, 3).fret = 12; },                       { x - 7, 61, 15, 12 } },
        { "soft",       [] (Track t) { noteOf (t, 3).velocity = 20; },                   { x - 4, 61, 8, 12 } },
        { "dead",       [] (Track t) { noteOf (t, 3).effect.deadNote = true; },          { x - 4, 61, 8, 12 } },
        { "ghost",      [] (Track t) { noteOf (t, 3).effect.ghostNote = true; },         { x - 8, 61, 16, 13 } },
        { "grace",      [] (Track t) { noteOf (t, 3).effect.hasGrace = true; },          { x - 13, 61, 8, 12 } },
        { "let ring",   [] (Track t) { noteOf (t, 3).effect.letRing = true; },           { x + 4, 69, 5, 2 } },
        { "staccato",   [] (Track t) { noteOf (t, 3).effect.staccato = true; },          { x - 1, 36, 2, 2 } },
        { "palm mute",  [] (Track t) { noteOf (t, 3).effect.palmMute = true; },          { x - 12, 22, 24, 12 } },
        { "vibrato",    [] (Track t) { noteOf (t, 3).effect.vibrato = true; },           { x - 4, 12, 18, 7 } },
        { "stroke",     [] (Track t) { beatOf (t, 3).stroke.direction = QvTabStroke::up; }, { x + 5, 45, 7, 49 } },
        { "chord name", [] (Track t) { beatOf (t, 3).chord.name = L"tC\u00b0"; },        { x - 10, 7, 20, 12 } },
        { "tremolo",    [] (Track t) { noteOf (t, 3).effect.hasTremoloPicking = true;
                                       noteOf (t, 3).effect.tremoloPicking.duration.value = 16; },
                                                                                         { x - 5, 72, 10, 13 } },
        { "bend",       [] (Track t) { noteOf (t, 3).effect.hasBend = true;
                                       noteOf (t, 3).effect.bend = { 1, 150, {} }; },    { x + 4, 45, 17, 22 } },
        { "tie",        [] (Track t) { noteOf (t, 3).tied = true;
                                       // The origin named here is no bar of this one-bar track,
                                       // yet the arc must start at the beat before, which has a
                                       // note on the same string.
                                       noteOf (t, 3).tieOriginMeasure = 9999; },         { before - 1, 61, 27, 17 } },
        { "hammer-on",  [] (Track t) { noteOf (t, 2).effect.hammer = true;
                                       // The effect belongs to the third note and the new fret to
                                       // the fourth, so the box spans both beats.
                                       noteOf (t, 3).fret = 7; },                        { before - 1, 22, 26, 51 } }
    };
    // clang-format on

    for (const auto& c : cases)
    {
        // The compared area starts at the sheet's left edge, so a sign that also changes something
        // at an earlier beat fails.
        const auto changed = findDifference (paintSheet (plain), paintSheet (makeTrack (1, c.edit)), { x + 18, 147 });
        // An edit that paints nothing fails too, as an empty box would otherwise say nothing about
        // its place.
        EXPECT_TRUE (! changed.isEmpty() && c.within.contains (changed))
            << c.name << ": " << changed.toString() << " isn't in " << c.within.toString();
    }
}

TEST (Sheet, ItsTypefaceMayBeTheFirstToBeMade)
{
    // The test above has already drawn text, so this makes the process's first font only when the
    // test runs by itself.
    EXPECT_GT (tabFontSpec.createFont().getStringWidth ("4"), 0);
    EXPECT_GT (titleFontSpecEnglish.createFont().getStringWidth ("4"), 0);
}

TEST (Sheet, BeamsShowEachNotesValue)
{
    // A dotted sixteenth and a thirty-second; an eighth; an eighth before a rest.
    const auto track = makeTrack (
        1,
        [] (QvTabTrack& t) {
            // The new lengths need new starts. A dotted sixteenth and a thirty-second, 3/32 +
            // 1/32, fill one eighth, so the third beat starts where the second stood before.
            auto start = tabFirstTick;
            for (auto& beat : t.measures[0].beats)
            {
                const auto index = &beat - &beatOf (t, 0);
                beat.voices[0].duration = { index == 0 ? 16 : index == 1 ? 32 : 8, index == 0 };
                beat.start = std::exchange (start, start + tabBeatTicks (beat));
            }
            beatOf (t, 4).voices[0].notes.clear();
        },
        8);

    const auto image = paintSheet (track);
    // Counts the beams over one x by walking up from y = 131 in steps of 3 until a pixel isn't
    // fully black. Three beams are black at 131, 128 and 125, and the walk ends at 122.
    const auto levelsAt = [&] (size_t beat, int offset) {
        int count = 0;
        while (isBlack (image, track.measures[0].beats[beat].layoutX + offset, 131 - 3 * count))
            ++count;
        return count;
    };

    EXPECT_EQ (levelsAt (0, 2), 2);
    EXPECT_EQ (levelsAt (1, -2), 3);
    // The third beam is a stub on the thirty-second's left: present 2 pixels from the stem, gone
    // at 7, where the two beams shared with the sixteenth go on.
    EXPECT_EQ (levelsAt (1, -7), 2);
    EXPECT_EQ (levelsAt (1, 2), 1);
    // The first three beats fill a quarter, 3/32 + 1/32 + 4/32, and their beam ends there.
    EXPECT_EQ (levelsAt (2, 2), 0);
    EXPECT_EQ (levelsAt (3, 2), 1);
    // With a rest after it this eighth has no partner, so its mark is short and is gone 8 pixels
    // on.
    EXPECT_EQ (levelsAt (3, 8), 0);
    EXPECT_TRUE (isBlack (image, track.measures[0].beats[0].layoutX + 4, 125)) << "the dot";
}

TEST (Sheet, ReadsTheSameWhicheverFormatWroteIt)
{
    // The two tracks differ in one field, 3 against 1, while the 3 and 2 behind it agree; the
    // picture may not depend on that field.
    const auto triplets = [] (int named) {
        return makeTrack (1, [=] (QvTabTrack& t) {
            for (auto& beat : t.measures[0].beats)
                beat.voices[0].duration = { 4, false, false, named, 3, 2 };
        });
    };
    EXPECT_TRUE (findDifference (paintSheet (triplets (3)), paintSheet (triplets (1))).isEmpty());

    // Both bends have the same points, up to 4 and back to 0, but a different type and amount, so
    // the drawing has to follow the points.
    const auto bent = [] (int type, int amount) {
        return makeTrack (1, [=] (QvTabTrack& t) {
            noteOf (t, 0).effect.hasBend = true;
            noteOf (t, 0).effect.bend = { type, amount, { { 0, 0 }, { 600, 4 }, { 1200, 0 } } };
        });
    };
    EXPECT_TRUE (findDifference (paintSheet (bent (2, 100)), paintSheet (bent (0, 0))).isEmpty());
}

TEST (Sheet, TextsKeepClearOfEachOther)
{
    const auto withTexts = [] (juce::String marker, juce::String text, juce::String nextMarker) {
        return paintSheet (makeTrack (3, [&] (QvTabTrack& t) {
            t.measures[0].header.markerTitle = marker;
            beatOf (t, 0).text = text;
            t.measures[1].header.markerTitle = nextMarker;
        }));
    };

    // Each pair of pictures differs in one text, so the box found is that text's own.
    const auto marker = findDifference (withTexts ("tFirst chorus", "", "tSolo"), withTexts ("", "", "tSolo"));
    const auto text = findDifference (withTexts ("tFirst chorus", "", "tSolo"),
                                      withTexts ("tFirst chorus", "tneck pickup, tone rolled right off", "tSolo"));
    EXPECT_GE (text.getX(), marker.getRight());
    // The text must also end before the second bar, where the next marker stands.
    EXPECT_LT (text.getRight(), makeTrack (3).measures[1].layoutX);

    EXPECT_TRUE (findDifference (withTexts ("", L"tl\u00e9ger", ""), withTexts ("", "", "")).isEmpty());
}

TEST (Sheet, AnEndingsBracketTouchesNoWords)
{
    const auto paintBar = [] (int endings, const juce::String& text, const juce::String& chord) {
        return paintSheet (makeTrack (2, [&] (QvTabTrack& t) {
            t.measures[1].header.repeatAlternative = endings;
            beatOf (t, 0, 1).text = text;
            beatOf (t, 2, 1).chord.name = chord;
        }));
    };

    const auto plain = paintBar (0, "", "");
    const auto bracket = findDifference (plain, paintBar (2, "", ""));
    const auto text = findDifference (paintBar (2, "", ""), paintBar (2, "tHigh, jumpy", ""));
    // The bottom is one past the last row, so at least one clear row lies between the words and
    // the bracket.
    EXPECT_LT (text.getBottom(), bracket.getY());

    const auto chord = findDifference (plain, paintBar (0, "", "tAm7"));
    // Without this overlap the next check would prove nothing: the chord name must stand where a
    // bracket would be drawn.
    ASSERT_TRUE (chord.intersects (bracket));
    // Adding the ending may change no pixel of the chord name or right around it, so the bracket
    // has to give way there.
    EXPECT_TRUE (findDifference (paintBar (0, "", "tAm7"), paintBar (2, "", "tAm7"), chord.expanded (1)).isEmpty());
}

TEST (Sheet, ATieBeginsAtTheLastNoteOfItsString)
{
    const auto track = makeTrack (3, [] (QvTabTrack& t) { noteOf (t, 3, 1).string = 1; });

    // The beat just before was moved to string 1, so the search for string 3 goes one beat further
    // back. String 1 is found across the bar line, and string 6, which has no note, falls back to
    // the start of the tie's own bar.
    EXPECT_EQ (findTieStartX (track, { 2, 0 }, 3), track.measures[1].beats[2].layoutX);
    EXPECT_EQ (findTieStartX (track, { 2, 2 }, 1), track.measures[1].beats[3].layoutX);
    EXPECT_EQ (findTieStartX (track, { 2, 2 }, 6), track.measures[2].layoutX);
}

// The view is 1000 wide in a sheet of 5000. A cursor 40 pixels or more from both sides moves
// nothing; one pixel nearer centres it, 1961 - 500 = 1461. Near the ends centring gives way: 539 -
// 500 = 39 becomes 0, and 4461, which would give 3961, puts the cursor 40 pixels from the left
// side at 4421.
TEST (Sheet, TheViewJumpsOnlyNearItsSides)
{
    // clang-format off
    constexpr struct { int cursor, viewX, expected; } cases[] =
    {
        { 1500, 1000, 1000 }, { 1960, 1000, 1000 }, { 1961, 1000, 1461 }, { 1040, 1000, 1000 }, { 1039, 1000, 539 },
        { 539, 1000, 0 }, { 4461, 1000, 4421 }, { 4460, 1000, 3960 }
    };
    // clang-format on

    for (const auto& c : cases)
        EXPECT_EQ (getViewXFollowing (c.cursor, { c.viewX, c.viewX + 1000 }, 5000), c.expected) << c.cursor;

    const auto track = makeTrack (200);
    // A stretch of 15 pixels may bring in six of the 200 bars at most, so a small repaint doesn't
    // go through the whole song.
    EXPECT_LE (findMeasuresInSight (track, { 10000, 10015 }).getLength(), 6);
}

static void expectNoSeams (const QvTabSong& song)
{
    for (const auto& track : song.tracks)
    {
        if (! QvTabPlayer::isTrackPlayable (track))
            continue;

        const auto width = track.layoutWidth;
        // The first picture is a single strip. In the second the edges fall at 61, 122, 183 and so
        // on, and a sign left out of a strip it reaches into shows up. The area is given because
        // the default ends at 10000 pixels, which a long song can exceed.
        const auto seams = findDifference (paintSheet (track, 0, width, width), paintSheet (track, 0, width, 61),
                                           { width, sheetHeight });
        EXPECT_TRUE (seams.isEmpty()) << seams.toString();
    }
}

TEST (Sheet, LooksTheSameInStripsAsInOnePiece)
{
    for (const auto& [name, bytes] : makeOwnTabs())
    {
        SCOPED_TRACE (name);
        const auto song = readTabSong ({ static_cast<const std::uint8_t*> (bytes.getData()), bytes.getSize() });
        ASSERT_NE (song, nullptr);
        expectNoSeams (*song);
    }
}

TEST (Sheet, RealTabsLookTheSameInStripsAsInOnePiece)
{
    const auto folder = getGivenTabs();
    if (! folder.isDirectory())
        GTEST_SKIP() << "No tabs were given";

    for (const auto& file : folder.findChildFiles (juce::File::findFiles, true, "*.gp*"))
    {
        SCOPED_TRACE (file.getFileName());
        const auto song = readTabFile (file);
        // A file that can't be read ends the whole test, so the files after it aren't looked at;
        // the trace tells which one it was.
        ASSERT_NE (song, nullptr);
        expectNoSeams (*song);
    }
}

}
