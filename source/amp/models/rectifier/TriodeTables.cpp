/*
 * Gets the triode tables ready on worker threads and hands them to the audio thread without a
 * lock. The first load() starts the workers, which draw stage numbers from a shared counter until
 * none is left; each table is read from its file or computed, then published through an atomic
 * pointer. A published table is never replaced, so the pointers from getReady() hold as long as
 * this object lives.
 */
#include "amp/models/rectifier/TriodeTables.h"

#include "amp/models/rectifier/Ch1Schematics.h"
#include "amp/models/rectifier/Ch3Schematics.h"
#include "amp/models/wdf/WdfTriodeCircuit.h"
#include "base/files/QvAppInfo.h"

namespace norx
{

namespace
{
using namespace MesaDouble3CH;

// What it takes to read the table of one stage or to compute it.
struct Definition
{
    const char* fileName;
    // A function, so that the networks are built only when a table has to be computed.
    TubeSolver (*makeSolver)();
    // Several grids split the grid axis where the curve needs different steps: ch3.v2a takes 40
    // steps of 0.5, 400 of 0.01 and 54 of 0.05, instead of 2670 fine ones.
    std::vector<TubeTableGrid> grids;
};

template <class Schematic>
TubeSolver makeSolver()
{
    // The resistances go in as grid, cathode, plate; the axes of a table run cathode, plate, grid.
    const typename WdfTriodeCircuit<Schematic>::Networks networks (TriodeTables::sampleRate);
    return { networks.grid.R, networks.cathode.R, networks.plate.R };
}

/** In the order of TriodeStage. Axes: low, high and step of the waves at cathode, plate and grid. */
const std::array<Definition, numTriodeStages>& getDefinitions()
{
    // clang-format off
    static const std::array<Definition, numTriodeStages> definitions
    { {
        { "dualRectifier.ch1.v1a.cln.lktable.dat", makeSolver<Ch1V1aSchematic<Ch1Voicing::clean>>,
          { { { 1.6f, 2.2f, 0.04f }, { 160.0f, 230.0f, 0.5f }, { -1.0f, 1.0f, 0.02f } } } },

        { "dualRectifier.ch1.v1a.psh.lktable.dat", makeSolver<Ch1V1aSchematic<Ch1Voicing::pushed>>,
          { { { 1.7f, 2.1f, 0.01f }, { 170.0f, 225.0f, 0.1f }, { -1.0f, 1.0f, 0.01f } } } },

        { "dualRectifier.ch1.v2a.cln.lktable.dat", makeSolver<Ch1V2aSchematic<Ch1Voicing::clean>>,
          { { { 2.4f, 2.6f, 0.01f }, { 330.0f, 395.0f, 1.0f }, { -4.5f, 2.5f, 0.02f } } } },

        { "dualRectifier.ch1.v2a.psh.lktable.dat", makeSolver<Ch1V2aSchematic<Ch1Voicing::pushed>>,
          { { { 2.4f, 2.78f, 0.005f }, { 270.0f, 385.0f, 1.0f }, { -10.0f, -4.0f, 0.1f } },
            { { 2.4f, 2.78f, 0.005f }, { 270.0f, 385.0f, 1.0f }, { -4.0f, 2.4f, 0.01f } } } },

        { "dualRectifier.ch3.v1a.nonraw.lktable.dat", makeSolver<Ch3V1aSchematic>,
          { { { 1.3f, 2.3f, 0.02f }, { 255.0f, 315.0f, 0.5f }, { -1.0f, 1.0f, 0.01f } } } },

        { "dualRectifier.ch3.v2a.lktable.dat", makeSolver<Ch3V2aSchematic>,
          { { { 1.1f, 4.2f, 0.02f }, { 382.0f, 387.0f, 0.2f }, { -22.0f, -2.0f, 0.5f } },
            { { 1.1f, 4.2f, 0.02f }, { 382.0f, 387.0f, 0.2f }, { -2.0f, 2.0f, 0.01f } },
            { { 1.1f, 4.2f, 0.02f }, { 382.0f, 387.0f, 0.2f }, { 2.0f, 4.7f, 0.05f } } } }
    } };
    // clang-format on
    return definitions;
}
}

TriodeTables::TriodeTables() = default;

TriodeTables::~TriodeTables()
{
    // All are asked before any is joined. A jthread's destructor asks and joins its own thread
    // only, so the others would work on while the first is awaited.
    for (auto& worker : workers)
        worker.request_stop();
}

void TriodeTables::load()
{
    const juce::ScopedLock lock (starting);
    // The workers stay in the list when they are done, so a second call finds it filled and does
    // nothing.
    if (! workers.empty())
        return;

    const auto folder = getAppInfo().getAmpTableCacheFolder();
    if (! folder.isDirectory())
    {
        folder.deleteFile();     // a plain file of that name is in the way
        folder.createDirectory();
    }

    // Half the processors, but 1 to 6 threads: 8 processors give 4, 16 give 6.
    for (int i = juce::jlimit (1, numTriodeStages, juce::SystemStats::getNumCpus() / 2); --i >= 0;)
        workers.emplace_back ([this] (std::stop_token stop) {
            // The atomic increment gives each stage to one worker, so no two write the same entry.
            for (int stage; ! stop.stop_requested() && (stage = nextStage++) < numTriodeStages;)
                load (stage, stop);
        });
}

void TriodeTables::load (int stage, std::stop_token stop)
{
    const auto& definition = getDefinitions()[stage];
    const auto file = getAppInfo().getAmpTableCacheFolder().getChildFile (definition.fileName);

    std::unique_ptr<const TubeTableSet> table = TubeTableSet::loadFromFile (file, definition.grids);
    const auto isNew = table == nullptr;
    if (isNew)
        table = TubeTableSet::compute (definition.makeSolver(), definition.grids, stop);

    // Nothing is published: the pointer stays null and the stage goes on solving every sample.
    if (table == nullptr)
        return;

    tables[stage] = std::move (table);
    // Last, after the table is complete and owned: the release pairs with the acquire in
    // getReady(), so whoever sees the pointer sees the whole table.
    ready[stage].store (tables[stage].get(), std::memory_order_release);

    if (isNew)
        tables[stage]->writeToFile (file);      // without a file the next session computes it again
}

TriodeTablesInUse TriodeTables::getReady() const noexcept
{
    // Each stage is read by itself, so some entries can be null while others are ready.
    TriodeTablesInUse result;
    for (int stage = 0; stage < numTriodeStages; ++stage)
        result[stage] = ready[stage].load (std::memory_order_acquire);
    return result;
}

}
