#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

namespace norx
{

/** Carries objects from the thread that builds them to the audio thread (a filter set, a gain table, a response).
    The audio thread swaps its old object for the newest one; the old one is freed by the next publish(). */
template <typename Object>
class Handover
{
public:
    explicit Handover (std::unique_ptr<Object> first = {}) : current (first.release()) {}

    ~Handover()
    {
        delete current;
        release (mailbox.load());
    }

    Handover (const Handover&) = delete;
    Handover& operator= (const Handover&) = delete;

    /** Any thread but the audio thread. An object that was never taken up is replaced. */
    void publish (std::unique_ptr<Object> next)
    {
        const auto address = reinterpret_cast<std::uintptr_t> (next.release());
        release (mailbox.exchange (address | fresh, std::memory_order_acq_rel));
    }

    /** Audio thread: takes up the newest object. True when there was one. */
    bool update()
    {
        if ((mailbox.load (std::memory_order_relaxed) & fresh) == 0)
            return false;

        const auto old = reinterpret_cast<std::uintptr_t> (current);
        current = reinterpret_cast<Object*> (mailbox.exchange (old, std::memory_order_acq_rel) & ~fresh);
        return true;
    }

    /** Audio thread: the object taken up last, or null. */
    Object* get() const { return current; }

private:
    static_assert (alignof (Object) > 1, "the lowest address bit tells a fresh object from a used one");
    static constexpr std::uintptr_t fresh = 1;

    static void release (std::uintptr_t address) { delete reinterpret_cast<Object*> (address & ~fresh); }

    Object* current;
    std::atomic<std::uintptr_t> mailbox { 0 };
};

}
