#include "sampler/library/DiskStreamThread.h"

#include <algorithm>

namespace norx
{

struct DiskStreamThread::Reader : juce::Thread
{
    explicit Reader (DiskStreamThread& ownerToServe) : Thread ("Sample reader"), owner (ownerToServe)
    {
        startThread (Priority::highest);
    }

    void run() override { owner.serveUntilStopped(); }

    DiskStreamThread& owner;
};

DiskStreamThread::DiskStreamThread()
{
    constexpr int numReaders = 4;
    for (int i = 0; i < numReaders; ++i)
        readers.push_back (std::make_unique<Reader> (*this));
}

DiskStreamThread::~DiskStreamThread()
{
    stopRequested = true;
    calls.callAll();
    for (auto& reader : readers)
        reader->waitForThreadToExit (-1);
}

void DiskStreamThread::add (std::shared_ptr<StreamPool> pool)
{
    const std::lock_guard guard (lock);
    pools.push_back (std::move (pool));
}

void DiskStreamThread::remove (const StreamPool& pool)
{
    const std::lock_guard guard (lock);
    std::erase_if (pools, [&] (const auto& p) { return p.get() == &pool; });
}

void DiskStreamThread::wake() noexcept { calls.callOne(); }

void DiskStreamThread::serveUntilStopped()
{
    while (! stopRequested)
    {
        const auto seen = calls.getCount();
        for (size_t i = 0;; ++i)
        {
            std::shared_ptr<StreamPool> pool;
            {
                const std::lock_guard guard (lock);
                if (i >= pools.size())
                    break;
                pool = pools[i];
            }
            pool->serve();
        }
        if (! stopRequested)
            calls.sleepWhileCountIs (seen);
    }
}

}
