#pragma once

#include "base/parameters/ParameterTable.h"

#include <array>
#include <cstdint>
#include <iterator>
#include <utility>

namespace norx
{

/** The parameters that a row of a routing table is for: one, or several in a row. */
struct IndexRange
{
    constexpr IndexRange (int index) : first (index), last (index) {}
    constexpr IndexRange (int from, int to) : first (from), last (to) {}
    int first, last;
};

/** The row that says what a parameter does, or null. Rows have a `range` and stand in any order.

    Two rows for the same parameter don't compile, nor does an empty range: no row is ever out of reach. */
template <const auto& rows>
auto* findRoute (int index) noexcept
{
    static constexpr auto places = [] {
        std::array<std::uint8_t, numParameters> rowOf {};           // counted from 1
        static_assert (std::size (rows) < 256);
        for (std::size_t row = 0; row < std::size (rows); ++row)
        {
            if (rows[row].range.first > rows[row].range.last)
                throw "this row is for no parameter";
            for (int i = rows[row].range.first; i <= rows[row].range.last; ++i)
                if (std::exchange (rowOf[(std::size_t) i], (std::uint8_t) (row + 1)) != 0)
                    throw "another row is for this parameter already";
        }
        return rowOf;
    }();

    const auto place = places[(std::size_t) index];
    return place > 0 ? &rows[place - 1] : nullptr;
}

}
