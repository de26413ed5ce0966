/*
 * Checks that a guard counts what its own thread allocates and releases, while another thread does
 * the same a thousand times.
 */
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>

#include <memory>
#include <mutex>
#include <thread>

TEST (AudioThreadGuard, CountsItsOwnThreadOnly)
{
    if (! norx::AudioThreadGuard::isActive())
        GTEST_SKIP() << "this build counts nothing";

    std::mutex mutex;
    std::thread other ([] {
        for (int i = 0; i < 1000; ++i)
            std::make_unique<int> (i);
    });
    norx::AudioThreadGuard guard;
    EXPECT_EQ (guard.getCount(), 0);

    // The pointer is volatile so that the compiler cannot drop the pair of new and delete.
    std::unique_ptr<int>* volatile memory = new std::unique_ptr<int>;
    delete memory;
    const std::scoped_lock lock (mutex);
    // Both counts are taken before the join and the checks, whose own allocations would otherwise
    // be counted.
    const auto allocations = guard.getNumAllocations(), releases = guard.getNumReleases();

    other.join();
    EXPECT_EQ (allocations, 1);
    EXPECT_EQ (releases, 1);
}
