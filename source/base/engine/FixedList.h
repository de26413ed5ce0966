#pragma once

#include <array>
#include <cstddef>
#include <utility>

namespace norx
{

/** A list that lives where it is declared and never allocates: for the audio thread. Keeps its order. */
template <typename T, std::size_t capacity>
class FixedList
{
public:
    bool empty() const noexcept { return count == 0; }
    bool full() const noexcept { return count == capacity; }
    std::size_t size() const noexcept { return count; }
    void clear() noexcept { count = 0; }

    T* begin() noexcept { return items.data(); }
    T* end() noexcept { return items.data() + count; }
    const T* begin() const noexcept { return items.data(); }
    const T* end() const noexcept { return items.data() + count; }
    T& operator[] (std::size_t i) noexcept { return items[i]; }
    const T& operator[] (std::size_t i) const noexcept { return items[i]; }
    T& back() noexcept { return items[count - 1]; }
    const T& back() const noexcept { return items[count - 1]; }

    /** A full list loses its oldest entry. */
    void push (const T& item) noexcept
    {
        const T copy = item;    // the item may be one of ours
        if (full())
            remove (0);
        items[count++] = copy;
    }

    void insert (std::size_t position, const T& item) noexcept
    {
        push (item);
        for (auto i = count - 1; i > position; --i)
            std::swap (items[i], items[i - 1]);
    }

    void remove (std::size_t position) noexcept
    {
        for (auto i = position + 1; i < count; ++i)
            items[i - 1] = items[i];
        --count;
    }

    /** Removes one of the entries and returns it. */
    T take (const T* item) noexcept
    {
        const T taken = *item;
        remove ((std::size_t) (item - begin()));
        return taken;
    }

    template <typename Test>
    T* find (Test&& test) noexcept
    {
        for (auto& item : *this)
            if (test (item))
                return &item;
        return nullptr;
    }

    template <typename Test>
    void removeIf (Test&& test) noexcept
    {
        std::size_t kept = 0;
        for (std::size_t i = 0; i < count; ++i)
            if (! test (items[i]))
                items[kept++] = items[i];
        count = kept;
    }

private:
    std::array<T, capacity> items {};
    std::size_t count = 0;
};

}
