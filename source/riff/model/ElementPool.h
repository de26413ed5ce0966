#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>

namespace norx
{

/** Room for riff elements of one type, taken from the heap 64 at a time and never given back while the pool lives.

    Every element keeps its pool alive, so a selection or a clipboard may let go of it after the riffer has gone.
    Any thread but the audio thread. */
template <typename Element>
class ElementPool
{
public:
    static constexpr int slotsPerBlock = 64;

    template <typename... Arguments>
    std::shared_ptr<Element> make (Arguments&&... arguments)
    {
        const auto slot = store->take();
        Element* element = nullptr;

        try
        {
            element = new (slot.block->bytes[slot.index]) Element (std::forward<Arguments> (arguments)...);
        }
        catch (...)
        {
            store->giveBack (slot);
            throw;
        }

        return { element, [slot, home = store] (Element* finished) {
                    finished->~Element();
                    home->giveBack (slot);
                } };
    }

private:
    struct Block
    {
        alignas (Element) std::byte bytes[slotsPerBlock][sizeof (Element)];
        std::uint64_t occupied = 0;

        bool isFull() const { return ~occupied == 0; }
    };

    struct Slot
    {
        Block* block;
        int index;
    };

    struct Store
    {
        Slot take()
        {
            const std::scoped_lock guard (lock);
            if (withRoom.empty())
                withRoom.push_back (&blocks.emplace_back());

            auto* block = withRoom.front();
            const int index = std::countr_one (block->occupied);
            block->occupied |= std::uint64_t { 1 } << index;

            if (block->isFull())
                withRoom.pop_front();
            return { block, index };
        }

        void giveBack (Slot slot)
        {
            const std::scoped_lock guard (lock);
            if (slot.block->isFull())
                withRoom.push_front (slot.block);
            slot.block->occupied &= ~(std::uint64_t { 1 } << slot.index);
        }

        std::mutex lock;
        std::deque<Block> blocks;
        std::deque<Block*> withRoom;
    };

    std::shared_ptr<Store> store = std::make_shared<Store>();
};

}
