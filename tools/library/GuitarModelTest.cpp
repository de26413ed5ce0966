#include "GuitarPlayer.h"
#include "LibraryMaker.h"
#include "LibraryPlan.h"
#include "SampleLibraryWriter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <complex>
#include <map>
#include <numeric>
#include <set>

using namespace norx;

namespace
{
constexpr auto fullTurn = 2.0 * std::numbers::pi;

/** Cents between a recording's fundamental and a frequency, over half a second from a time on: how far the phase of
    the second half runs ahead of the first. */
double centsOff (const std::vector<float>& audio, double frequency, double from)
{
    const auto quarter = recordingRate / 4, start = (int) (from * recordingRate);
    const auto phaseAt = [&] (int first)
    {
        std::complex<double> sum;
        for (int i = 0; i < quarter; ++i)
            sum += audio.at ((size_t) (first + i)) * (1.0 - std::cos (fullTurn * i / quarter))
                 * std::polar (1.0, -fullTurn * frequency * (first + i) / recordingRate);
        return sum;
    };
    const auto turn = std::arg (phaseAt (start + quarter) * std::conj (phaseAt (start)));
    return 1200.0 * std::log2 (1.0 + turn / (fullTurn * 0.25) / frequency);
}

double meanOf (const std::vector<float>& audio)
{
    return std::accumulate (audio.begin(), audio.end(), 0.0) / (double) audio.size();
}

struct Folder
{
    Folder()     { folder.createDirectory(); }
    ~Folder()    { folder.deleteRecursively(); }
    juce::File folder = juce::File::createTempFile ("library");
};
}

TEST (GuitarPlayer, notesAreInTuneAndCleanlyCut)
{
    struct Case { Articulation articulation; int string, note; double arrives, seconds, soundsAbove; };
    const Case cases[] =
    {
        { Articulation::sustain,         0, 40, 0.05,  8.0, 0 },
        { Articulation::sustain,         0, 47, 0.05,  7.5, 0 },
        { Articulation::sustain,         3, 55, 0.05,  6.0, 0 },
        { Articulation::sustain,         5, 64, 0.05,  4.5, 0 },
        { Articulation::sustain,         5, 86, 0.05,  4.0, 0 },
        { Articulation::pinchHarmonic,   1, 52, 0.05,  2.0, 24 },
        { Articulation::naturalHarmonic, 0, 56, 0.05,  3.5, 12 },
        { Articulation::naturalHarmonic, 5, 83, 0.05,  3.5, 12 },
        { Articulation::pop,             2, 50, 0.05,  2.6, 0 },
        { Articulation::hammerOn,        1, 47, 0.04,  2.3, 0 },
        { Articulation::pullOff,         0, 41, 0.04,  2.3, 0 },
        { Articulation::slideUp,         4, 65, 0.115, 2.3, 0 },
        { Articulation::slideDown,       0, 43, 0.115, 2.3, 0 },
        { Articulation::slideIn,         2, 57, 0.17,  2.6, 0 },
        { Articulation::slideGuitar,     3, 62, 0.21,  4.0, 0 }
    };
    using Hand = GuitarPlayer::Hand;
    const GuitarPlayer guitars[] { { neckPickup, Hand::pick, 1 }, { bothPickups, Hand::pick, 2 },
                                   { bridgePickup, Hand::pick, 3 }, { neckPickup, Hand::fingers, 4 } };

    for (size_t guitar = 0; guitar < std::size (guitars); ++guitar)
        for (const auto& c : cases)
        {
            SCOPED_TRACE (testing::Message() << "guitar " << guitar << " articulation " << (int) c.articulation
                                             << " note " << c.note);
            const auto audio = guitars[guitar].play (c.articulation, c.string, c.note, 0, 0).audio;
            EXPECT_GE ((double) audio.size(), c.seconds * recordingRate);
            EXPECT_NEAR (centsOff (audio, frequencyOf (c.note + c.soundsAbove), c.arrives + 0.1), 0.0, 1.0);
            EXPECT_NEAR (meanOf (audio), 0.0, 0.0001);
            EXPECT_NEAR (audio.front(), 0.0, 0.0002);
            EXPECT_NEAR (audio.back(), 0.0, 0.0002);
            const auto [lowest, highest] = std::ranges::minmax (audio);
            EXPECT_GT (highest - lowest, 0.3f);
            EXPECT_LT (std::max (highest, -lowest), 0.96f);
        }
}

TEST (GuitarPlayer, notesAreEquallyStrongAlongTheNeck)
{
    for (const auto& pickup : { neckPickup, bridgePickup })
    {
        const GuitarPlayer guitar (pickup, GuitarPlayer::Hand::pick, 1);
        const auto levelOf = [&] (int string, int note)
        {
            const auto audio = guitar.play (Articulation::sustain, string, note, 1, 0).audio;
            const auto start = audio.begin() + recordingRate / 20, end = start + recordingRate / 2;
            return 10.0 * std::log10 (std::inner_product (start, end, start, 0.0) / (recordingRate / 2));
        };
        const auto lowest = levelOf (0, 40);
        using Place = std::pair<int, int>;
        for (const auto& [string, note] : { Place (1, 57), Place (3, 55), Place (5, 64), Place (5, 86) })
            EXPECT_NEAR (levelOf (string, note), lowest, 1.0) << note;
    }
}

TEST (LibraryPlan, hasEveryNoteInUnbrokenLayersAndTakes)
{
    std::map<int, std::set<int>> notes;                              // by group
    std::map<std::tuple<int, int, int>, std::vector<int>> takes;     // by group, note and layer
    const LibraryPlan plan (guitar::libraryGroups());
    for (const auto& sample : plan.samples)
    {
        notes[sample.groupId].insert (sample.note);
        auto& numbers = takes[{ sample.groupId, sample.note, sample.layer }];
        EXPECT_EQ (sample.take, (int) numbers.size());
        EXPECT_TRUE (sample.layer == 0 || takes.count ({ sample.groupId, sample.note, sample.layer - 1 }) == 1);
        numbers.push_back ((int) sample.recording);
    }

    for (int string = 0; string < guitar::strings; ++string)
        for (int fret = 0; fret <= guitar::frets; ++fret)
        {
            const auto note = guitar::openNotes[string] + fret;
            for (const auto playedOnAllFrets : { 91, 30, 24, 42 })   // sustain, palm mute, pinch harmonic, pop
                EXPECT_TRUE (notes[playedOnAllFrets - string].count (note));
            for (const auto reachedFromBelow : { 12, 85, 50 })       // hammer-on, slide up, release
                EXPECT_EQ (notes[reachedFromBelow - string].count (note), fret > 0);
            for (const auto reachedFromAbove : { 36, 59 })           // pull-off, slide down
                EXPECT_EQ (notes[reachedFromAbove - string].count (note), fret < guitar::frets);
            EXPECT_EQ (notes[74 - string].count (note), fret > 1);   // slide out
            EXPECT_EQ (string >= 2, notes.count (67 - string) == 1); // slide in
            EXPECT_TRUE (notes[6].count (note));
        }
    for (const auto noise : { 43, 44, 51, 52, 53, 60, 61, 68, 75, 76, 77, 78, 79, 92, 93 })
        EXPECT_EQ (notes[noise], std::set<int> { 0 });

    // The same note on two strings at once is never the same recording twice.
    const auto openB = takes[{ 87, 59, 0 }], fourthFretOfG = takes[{ 88, 59, 0 }];
    EXPECT_NE (openB.front(), fourthFretOfG.front());
}

TEST (LibraryMaker, makesTheSameBytesFromTheSameSeed)
{
    const Folder first, second, other;
    const LibraryMaker maker (first.folder, 5);
    EXPECT_FALSE (maker.isComplete ("NORXCm"));
    double done = 0;
    ASSERT_TRUE (maker.make ("NORXCm", [&done] (double d) { done = d; }));
    EXPECT_DOUBLE_EQ (done, 1.0);
    EXPECT_TRUE (maker.isComplete ("NORXCm"));
    EXPECT_FALSE (LibraryMaker (first.folder, 6).isComplete ("NORXCm"));

    ASSERT_TRUE (LibraryMaker (second.folder, 5).make ("NORXCm", [] (double) {}));
    ASSERT_TRUE (LibraryMaker (other.folder, 6).make ("NORXCm", [] (double) {}));
    const auto files = first.folder.findChildFiles (juce::File::findFiles, false);
    EXPECT_EQ (files.size(), 3);
    for (const auto& file : files)
    {
        const auto name = file.getFileName();
        EXPECT_TRUE (file.hasIdenticalContentTo (second.folder.getChildFile (name))) << name;
    }
    const auto container = first.folder.getChildFile ("NORXCm.dat");
    EXPECT_FALSE (container.hasIdenticalContentTo (other.folder.getChildFile ("NORXCm.dat")));

    container.deleteFile();
    EXPECT_FALSE (maker.isComplete ("NORXCm"));
}

TEST (LibraryMaker, leavesNoHalfLibraryBehind)
{
    const Folder target;
    const auto older = SampleLibraryWriter::getLibraryFile (target.folder, "NORXCm");
    older.replaceWithText ("an older library");
    const auto failsWith = [&] (const juce::String& fileInTheWay)
    {
        const auto folderInTheWay = target.folder.getChildFile (fileInTheWay);
        folderInTheWay.getChildFile ("something").create();
        const auto result = LibraryMaker (target.folder).make ("NORXCm", [] (double) {});
        folderInTheWay.deleteRecursively();
        return result.getErrorMessage();
    };

    // What can't be replaced stays as it was; what can't be written is gone.
    EXPECT_TRUE (failsWith ("NORXCm.dat").contains ("Can't replace"));
    EXPECT_TRUE (older.existsAsFile());
    EXPECT_TRUE (failsWith ("NORXCm.dat.part").contains ("Can't write"));
    EXPECT_EQ (target.folder.getNumberOfChildFiles (juce::File::findFiles), 0);
}
