#pragma once

#include <array>
#include <atomic>
#include <cstddef>

namespace norx
{

/** Carries small records from any number of threads to one that takes them in order. Nobody locks, waits or
    allocates; a full queue refuses. The capacity is a power of two. */
template <typename T, std::size_t capacity>
class BoundedQueue
{
    static_assert ((capacity & (capacity - 1)) == 0);

public:
    BoundedQueue() noexcept
    {
        for (std::size_t i = 0; i < capacity; ++i)
            slots[i].turn = i;
    }

    bool push (const T& item) noexcept
    {
        // A slot's turn is the number of the push that may fill it, and one more once it is filled.
        auto number = nextPush.load();
        for (;;)
        {
            auto& slot = slots[number % capacity];
            const auto turn = slot.turn.load (std::memory_order_acquire);
            if (turn == number)
            {
                if (nextPush.compare_exchange_weak (number, number + 1))
                {
                    slot.item = item;
                    slot.turn.store (number + 1, std::memory_order_release);
                    return true;
                }
            }
            else if (turn < number)
            {
                return false;
            }
            else
            {
                number = nextPush.load();
            }
        }
    }

    /** Only the one thread that takes. */
    bool pop (T& item) noexcept
    {
        auto& slot = slots[nextPop % capacity];
        if (slot.turn.load (std::memory_order_acquire) != nextPop + 1)
            return false;

        item = slot.item;
        slot.turn.store (nextPop + capacity, std::memory_order_release);
        ++nextPop;
        return true;
    }

private:
    struct Slot
    {
        std::atomic<std::size_t> turn;
        T item {};
    };

    std::array<Slot, capacity> slots;
    std::atomic<std::size_t> nextPush { 0 };
    std::size_t nextPop = 0;
};

}
