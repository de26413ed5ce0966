#pragma once
#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <vector>

namespace norx
{

/** Makes a number of things on all processors and hands them over on the calling thread, one by one and in order.
    take() returns false to stop early. */
template <typename Thing, typename Make, typename Take>
void makeInOrder (int count, Make make, Take take)
{
    std::vector<Thing> things ((size_t) count);
    std::vector<char> ready ((size_t) count);
    std::mutex mutex;
    std::condition_variable change;
    const auto workers = (int) std::max (1u, std::thread::hardware_concurrency());
    const auto mostAhead = workers * 8;      // what waits to be taken stays small
    int next = 0, taken = 0;

    const auto work = [&] {
        std::unique_lock lock (mutex);
        while (next < count)
        {
            const auto index = next++;
            change.wait (lock, [&] { return index < taken + mostAhead; });
            lock.unlock();
            auto thing = make (index);
            lock.lock();
            things[(size_t) index] = std::move (thing);
            ready[(size_t) index] = 1;
            change.notify_all();
        }
    };

    std::vector<std::thread> threads;
    for (int i = 0; i < workers; ++i)
        threads.emplace_back (work);

    for (int i = 0; i < count; ++i)
    {
        Thing thing;
        {
            std::unique_lock lock (mutex);
            change.wait (lock, [&] { return ready[(size_t) i] != 0; });
            thing = std::move (things[(size_t) i]);
            taken = i + 1;
        }
        change.notify_all();
        if (! take (i, std::move (thing)))
            break;
    }

    {
        const std::scoped_lock lock (mutex);
        next = taken = count;
    }
    change.notify_all();
    for (auto& thread : threads)
        thread.join();
}

}
