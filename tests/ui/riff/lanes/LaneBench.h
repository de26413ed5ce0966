#pragma once

#include "../RiffBench.h"

namespace norx
{

/** A gesture, the step that it must leave in the history (or none), and what the lane then holds. */
template <typename Bench>
struct GestureCase
{
    const char* what;
    std::function<void (Bench&)> perform;
    std::string step, result;
};

/** Each on a bench of its own, whose describe() marks what is selected with a star. */
template <typename Bench>
void checkGestures (const std::vector<GestureCase<Bench>>& cases)
{
    for (const auto& row : cases)
    {
        SCOPED_TRACE (row.what);
        Bench bench;
        const auto before = bench.describe().removeCharacters ("*");

        row.perform (bench);
        EXPECT_EQ (bench.describe().trim().toStdString(), row.result);
        EXPECT_EQ (bench.getHistory(), row.step.empty() ? std::vector<std::string>() : std::vector { row.step });

        bench.commands.undo();
        EXPECT_EQ (bench.describe().removeCharacters ("*"), before);
    }
}

}
