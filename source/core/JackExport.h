#pragma once

#include <atomic>

namespace norx
{

/** While one of these exists, JACK tells when the host exports, before the first block of it. Some hosts don't say so, and
    their pace shows it only later. Shared through a juce::SharedResourcePointer. */
class JackExport
{
public:
    JackExport();
    ~JackExport();

    /** On any thread. */
    static bool isRunning() noexcept { return running; }

private:
    static inline std::atomic<bool> running { false };

    void* library = nullptr;
    void* client = nullptr;
};

}
