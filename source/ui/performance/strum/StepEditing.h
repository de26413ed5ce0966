#pragma once

#include "performance/generators/QvSEQPattern.h"

#include <optional>

namespace norx
{

/** The rules by which steps share the strum grid. A stroke has its columns to itself; the single strings may sound
    together. */
using StrumSteps = std::vector<StrumStep>;

/** The row of a strum-mode key, from the top. */
std::optional<int> findStrumLane (int note);

/** The place in the list of the step that covers a cell. */
std::optional<size_t> findStep (const StrumSteps&, int note, int column);

/** Appends a step of one column. What is in its way is cut short or, if it begins there, removed. */
void insertStep (StrumSteps&, int note, int column, int velocity);

/** Lets a step end in a column, unless that lies before its first or another step begins on the way. */
void setStepEnd (StrumSteps&, size_t index, int column);

}
