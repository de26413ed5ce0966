#include "base/Handover.h"

#include <gtest/gtest.h>

#include <thread>

using namespace norx;

namespace
{
struct Counted
{
    explicit Counted (int n) : number (n), copy (n) { ++alive; }
    ~Counted()
    {
        number = -1;
        --alive;
    }

    int number, copy;
    static inline std::atomic<int> alive { 0 };
};
}

TEST (Handover, TheAudioThreadSeesWholeObjectsAndTheNewestInTheEnd)
{
    constexpr int last = 20000;
    {
        Handover<Counted> handover (std::make_unique<Counted> (0));
        std::thread builder ([&] {
            for (int i = 1; i <= last; ++i)
                handover.publish (std::make_unique<Counted> (i));
        });

        int seen = 0;
        while (seen < last)
        {
            handover.update();
            const auto& object = *handover.get();
            ASSERT_EQ (object.number, object.copy);
            ASSERT_GE (object.number, seen);
            seen = object.number;
        }
        builder.join();

        EXPECT_FALSE (handover.update());
        handover.publish (std::make_unique<Counted> (1));
        EXPECT_LE (Counted::alive, 2);
    }
    EXPECT_EQ (Counted::alive, 0);
}
