/*
 * Compares what a tube table interpolates with points solved afresh, and checks that points
 * outside the grids get no answer. The same small table then goes to a temporary file and back,
 * and copies with one part spoiled must be refused on loading. The last test empties the
 * application's own cache folder and loads the shared tables twice: first with nothing usable
 * there, then with one file damaged, one missing and one whole.
 */
#include "amp/models/rectifier/TriodeTables.h"
#include "amp/models/wdf/TubeSolver.h"
#include "base/files/QvAppInfo.h"

#include <gtest/gtest.h>

using namespace norx;

class TriodeTable : public testing::Test
{
protected:
    // Takes its arguments in the order of lookup, while the solver wants the grid first. Each call
    // has a new solver, so no result depends on the one before.
    static double solve (double ak, double ap, double ag)
    {
        auto solver = makeSolver();
        solver.solve (ag, ak, ap);
        return solver.x;
    }

    static TubeSolver makeSolver() { return { 475000.0, 0.75, 59000.0 }; }

    // two blocks that meet at -1 V
    const TubeTableGrid grids[2] { { { 2.0f, 3.0f, 0.25f }, { 300.0f, 340.0f, 10.0f }, { -4.0f, -1.0f, 0.5f } },
                                   { { 2.0f, 3.0f, 0.25f }, { 300.0f, 340.0f, 10.0f }, { -1.0f, 1.0f, 0.125f } } };
    // Must stay ahead of file, which takes its path from it. JUCE deletes the temporary file when
    // this object goes.
    const juce::TemporaryFile place;
    const juce::File file = place.getFile();
};

TEST_F (TriodeTable, InterpolatesBetweenSolvedPoints)
{
    const auto table = TubeTableSet::compute (makeSolver(), grids);
    // A lookup without a value becomes 99, far from the results compared here, so it fails the
    // test instead of throwing.
    const auto lookup = [&] (double ak, double ap, double ag) { return table->lookup (ak, ap, ag).value_or (99.0); };

    EXPECT_NEAR (lookup (2.5, 320.0, 0.25), solve (2.5, 320.0, 0.25), 1e-9);
    EXPECT_NEAR (lookup (2.5, 320.0, -2.5), solve (2.5, 320.0, -2.5), 1e-9);
    // 325 lies halfway between the grid points 320 and 330, so the mean of the two solved
    // neighbours is expected, not the solver's own result at 325.
    EXPECT_NEAR (lookup (2.5, 325.0, 0.25), (solve (2.5, 320.0, 0.25) + solve (2.5, 330.0, 0.25)) / 2.0, 1e-9);
    EXPECT_NEAR (lookup (2.625, 320.0, 0.25), (solve (2.5, 320.0, 0.25) + solve (2.75, 320.0, 0.25)) / 2.0, 1e-9);

    // The limits themselves count as outside: 2.0, 3.0 and 300.0 get no value, nor does -1.0,
    // where the two blocks meet. NaN must be refused too.
    struct Point
    {
        double ak, ap, ag;
    };
    // clang-format off
    for (const auto& [ak, ap, ag] : { Point { 2.0, 320.0, 0.0 }, { 3.0, 320.0, 0.0 }, { 2.5, 300.0, 0.0 },
                                      { 2.5, 350.0, 0.0 }, { 2.5, 320.0, -1.0 }, { 2.5, 320.0, 1.0 },
                                      { 2.5, 320.0, -5.0 }, { 2.5, 320.0, std::nan ("") } })
    // clang-format on
        EXPECT_FALSE (table->lookup (ak, ap, ag).has_value()) << ak << " " << ap << " " << ag;
}

TEST_F (TriodeTable, ComesBackFromItsFileAndDamagedFilesDont)
{
    const auto table = TubeTableSet::compute (makeSolver(), grids);
    ASSERT_TRUE (table->writeToFile (file));
    // From 2 to 3 in steps of 0.25 are 5 points, and so are 300 to 340 in tens; the two grid axes
    // have 7 and 17. That makes 4 + 80 + 4 * 600 = 2484 bytes.
    EXPECT_EQ (file.getSize(), 4 + 2 * 40 + 4 * (5 * 5 * 7 + 5 * 5 * 17));

    const auto read = TubeTableSet::loadFromFile (file, grids);
    ASSERT_NE (read, nullptr);
    EXPECT_EQ (read->lookup (2.6, 333.0, 0.3), table->lookup (2.6, 333.0, 0.3));

    juce::MemoryBlock good;
    file.loadFileAsData (good);
    const auto isRefused = [&] (const juce::MemoryBlock& content) {
        file.replaceWithData (content.getData(), content.getSize());
        return TubeTableSet::loadFromFile (file, grids) == nullptr;
    };
    // The type of value decides how many bytes are overwritten: the int and float arguments below
    // change 4, a double would change 8.
    const auto changed = [&] (std::size_t offset, auto value) {
        auto bad = good;
        bad.copyFrom (&value, (int) offset, sizeof (value));
        return bad;
    };

    // The good content takes the same way through the file first, so that a refusal below comes
    // from the change and not from the rewriting.
    EXPECT_FALSE (isRefused (good));
    EXPECT_TRUE (isRefused ({ good.getData(), good.getSize() - 4 }));
    EXPECT_TRUE (isRefused (changed (4, 0)));                                    // marker
    EXPECT_TRUE (isRefused (changed (8, 0x7fffffff)));                           // count
    EXPECT_TRUE (isRefused (changed (20, 2.1f)));                                // limit
    EXPECT_TRUE (isRefused (changed (64, 1.0f)));                                // a point never solved
    EXPECT_TRUE (isRefused (changed (64, std::numeric_limits<float>::quiet_NaN())));
    file.deleteFile();
    EXPECT_EQ (TubeTableSet::loadFromFile (file, grids), nullptr);
}

/** The amplifier's own tables: computed once, then read; what is missing or damaged is made anew. */
TEST (TriodeTables, AreKeptInTheCacheFolder)
{
    const auto loadAll = [] {
        // The shared object lives only as long as some pointer to it, so a second call starts with
        // new tables unless another holder keeps the old ones.
        juce::SharedResourcePointer<TriodeTables> tables;
        tables->load();
        const auto isReady = [&] {
            const auto ready = tables->getReady();
            return std::none_of (ready.begin(), ready.end(), [] (const auto* table) { return table == nullptr; });
        };
        // The tables may become ready after load has returned; 6000 waits of 10 ms give them about
        // a minute.
        for (int i = 0; i < 6000 && ! isReady(); ++i)
            juce::Thread::sleep (10);
        EXPECT_TRUE (isReady());
    };

    const auto folder = getAppInfo().getAmpTableCacheFolder();
    folder.deleteRecursively();
    folder.getParentDirectory().createDirectory();
    folder.replaceWithText ("a file in the way");
    loadAll();

    const auto damaged = folder.getChildFile ("dualRectifier.ch1.v2a.cln.lktable.dat"),
               missing = folder.getChildFile ("dualRectifier.ch1.v1a.cln.lktable.dat"),
               whole = folder.getChildFile ("dualRectifier.ch3.v2a.lktable.dat");
    damaged.replaceWithText ("cut short");
    missing.deleteFile();
    const juce::Time longAgo (2001, 1, 1, 0, 0);
    whole.setLastModificationTime (longAgo);
    loadAll();
    // The old date survives only if the second load left this file alone.
    EXPECT_EQ (whole.getLastModificationTime(), longAgo);

    struct Expected
    {
        const char* name;
        juce::int64 size;
    };
    for (const auto& [name, size] : { Expected { "dualRectifier.ch1.v1a.cln.lktable.dat", 911468 },
                                      Expected { "dualRectifier.ch1.v1a.psh.lktable.dat", 18163208 },
                                      Expected { "dualRectifier.ch1.v2a.cln.lktable.dat", 1945988 },
                                      Expected { "dualRectifier.ch1.v2a.psh.lktable.dat", 25081140 },
                                      Expected { "dualRectifier.ch3.v1a.nonraw.lktable.dat", 4961528 },
                                      Expected { "dualRectifier.ch3.v2a.lktable.dat", 8063452 } })
        EXPECT_EQ (folder.getChildFile (name).getSize(), size) << name;
    // Counting folders and files alike also finds anything left behind beside the six tables.
    EXPECT_EQ (folder.getNumberOfChildFiles (juce::File::findFilesAndDirectories), 6);
}
