#pragma once

#include "base/Platform.h"

#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

namespace norx
{

/** Builds in the background what the effects can't build on the audio thread: gain tables, echo memory, responses.
    One thread a rack, which sleeps until something is asked of it. */
class FxWorker
{
public:
    /** A unit that has something built. It outlives the worker's thread. */
    class Client
    {
    protected:
        explicit Client (FxWorker& fxWorker) : worker (fxWorker) { worker.clients.push_back (this); }
        virtual ~Client() = default;

        /** Any thread, neither locks nor waits: build() will be called. Requests that come meanwhile are one. */
        void requestBuild() noexcept;

        /** Never on the audio thread, and never twice at the same time. */
        virtual void build() = 0;

    private:
        friend class FxWorker;
        FxWorker& worker;
        std::atomic<bool> isWaiting { false };
    };

    FxWorker() = default;
    ~FxWorker() { stop(); }

    void start();
    void stop();

    /** Returns when everything that was asked for is built; not for real-time threads. */
    void finish();

    /** Audio thread: whether something was built since acknowledge(), for a unit to take up. */
    bool hasNews() const noexcept { return hasBuilt; }
    void acknowledge() noexcept { hasBuilt = false; }

private:
    void run();

    std::vector<Client*> clients;
    std::mutex building;
    platform::WorkCalls requests;
    std::atomic<bool> stopRequested { false }, hasBuilt { false };
    std::thread thread;
};

}
