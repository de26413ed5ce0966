#pragma once

#include "base/Platform.h"
#include "sampler/library/StreamPool.h"

namespace norx
{

/** The process's disk threads. Each serves one voice at a time, so that a slow answer costs that voice alone. */
class DiskStreamThread
{
public:
    DiskStreamThread();
    ~DiskStreamThread();      // waits for the reads that are under way

    /** Any thread but the audio thread. A pool may be removed, and let go, while it is being served. */
    void add (std::shared_ptr<StreamPool> pool);
    void remove (const StreamPool& pool);

    /** Some voice waits. Audio thread: neither locks nor waits. */
    void wake() noexcept;

private:
    struct Reader;

    void serveUntilStopped();

    mutable std::mutex lock;
    std::vector<std::shared_ptr<StreamPool>> pools;
    platform::WorkCalls calls;
    std::atomic<bool> stopRequested { false };
    std::vector<std::unique_ptr<Reader>> readers;
};

}
