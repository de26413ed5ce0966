#include "base/SharedValues.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

using namespace norx;

TEST (SharedValues, AreBuiltOnceForEachKeyAndGoWithTheirLastHolder)
{
    SharedValues<int, int> values;
    std::atomic<int> numBuilt { 0 };
    const auto get = [&] (int key) {
        return values.get (key, [&] (int wanted) {
            ++numBuilt;
            std::this_thread::sleep_for (std::chrono::milliseconds (10));
            return std::make_unique<int> (10 * wanted);
        });
    };

    std::array<std::shared_ptr<const int>, 8> held;
    {
        std::vector<std::jthread> threads;
        for (std::size_t i = 0; i < held.size(); ++i)
            threads.emplace_back ([&, i] { held[i] = get ((int) (i % 2)); });
    }
    EXPECT_EQ (numBuilt, 2);
    for (std::size_t i = 0; i < held.size(); ++i)
        EXPECT_EQ (*held[i], 10 * (int) (i % 2));
    EXPECT_EQ (held[0], held[2]);

    held = {};
    get (0);
    EXPECT_EQ (numBuilt, 3);
}

TEST (SharedValues, AreTriedAgainAfterAFailure)
{
    SharedValues<int, int> values;
    const auto failed = values.get (0, [] (int) { return std::unique_ptr<int>(); });
    EXPECT_EQ (failed, nullptr);
    EXPECT_EQ (*values.get (0, [] (int) { return std::make_unique<int> (1); }), 1);
}
