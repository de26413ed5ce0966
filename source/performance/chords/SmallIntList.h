#pragma once

#include <array>
#include <cstddef>
#include <span>

namespace norx
{

/** Up to twelve ints without the heap: the notes of a chord or the strings it sounds, also on the audio thread.
    What is added to a full list is dropped. */
class SmallIntList
{
public:
    void add (int value) noexcept
    {
        if (count < static_cast<int> (values.size()))
            values[static_cast<std::size_t> (count++)] = value;
    }

    void clear() noexcept                               { count = 0; }
    int size() const noexcept                           { return count; }
    bool empty() const noexcept                         { return count == 0; }
    int operator[] (int index) const noexcept           { return values[static_cast<std::size_t> (index)]; }
    const int* begin() const noexcept                   { return values.data(); }
    const int* end() const noexcept                     { return values.data() + count; }
    operator std::span<const int>() const noexcept      { return { begin(), end() }; }

private:
    std::array<int, 12> values {};
    int count = 0;
};

}
