#include "amp/fx/FxWorker.h"

namespace norx
{

void FxWorker::start()
{
    if (thread.joinable())
        return;

    stopRequested = false;
    thread = std::thread ([this] { run(); });
}

void FxWorker::stop()
{
    if (! thread.joinable())
        return;

    stopRequested = true;
    requests.callOne();
    thread.join();
}

void FxWorker::Client::requestBuild() noexcept
{
    isWaiting.store (true, std::memory_order_release);
    worker.requests.callOne();
}

void FxWorker::finish()
{
    const std::scoped_lock guard (building);
    for (auto* client : clients)
        if (client->isWaiting.exchange (false, std::memory_order_acquire))
        {
            client->build();
            hasBuilt = true;
        }
}

void FxWorker::run()
{
    // The count first: a call to stop that came between the two would be slept through.
    for (auto seen = requests.getCount(); ! stopRequested; seen = requests.getCount())
    {
        finish();
        requests.sleepWhileCountIs (seen);
    }
}

}
