#include "amp/fx/FxWorker.h"

#include <gtest/gtest.h>

#include <future>

namespace norx
{

using namespace std::chrono_literals;

/** A host deletes an instance at any moment, also just when its worker has built something and turns round. */
TEST (FxWorker, StopsWhateverItIsDoing)
{
    struct Unit : FxWorker::Client
    {
        explicit Unit (FxWorker& fxWorker) : Client (fxWorker) {}
        using Client::requestBuild;

        void build() override
        {
            if (++builds % 2 == 1)
                requestBuild();      // the worker goes round once more without sleeping
        }

        std::atomic<int> builds { 0 };
    };

    FxWorker worker;
    Unit unit (worker);
    auto rounds = std::async (std::launch::async, [&] {
        const auto end = std::chrono::steady_clock::now() + 2s;
        for (int i = 0; std::chrono::steady_clock::now() < end; ++i)
        {
            unit.builds = 0;
            unit.requestBuild();
            worker.start();
            while (unit.builds == 0) {}
            for (int k = i % 100; --k >= 0 && unit.builds > 0;) {}      // a little later each time
            worker.stop();
        }
    });

    const auto hasEnded = rounds.wait_for (30s) == std::future_status::ready;
    unit.requestBuild();             // wakes a worker that sleeps through its end
    EXPECT_TRUE (hasEnded);
}

}
