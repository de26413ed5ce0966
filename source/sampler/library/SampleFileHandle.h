#pragma once

#include <juce_core/juce_core.h>

#include <condition_variable>
#include <memory>
#include <mutex>
#include <vector>

namespace norx
{

/** A container file that stays open while a loaded library names it. Any thread but the audio thread, and any number
    of threads at once: a read that waits for the disk holds up nobody else. It can still be read when a newer
    edition of the library has deleted it; threads may then have to take turns. */
class SampleFileHandle
{
public:
    explicit SampleFileHandle (const juce::File& containerFile);
    virtual ~SampleFileHandle() = default;

    bool isOpen() const noexcept { return size > 0; }
    juce::int64 getSize() const noexcept { return size; }

    /** Returns how many bytes could be read. */
    virtual int read (juce::int64 position, void* destination, int numBytes) const;

private:
    std::unique_ptr<juce::FileInputStream> takeStream() const;

    juce::File file;
    juce::int64 size = 0;
    mutable std::mutex lock;
    mutable std::condition_variable returned;
    mutable std::vector<std::unique_ptr<juce::FileInputStream>> idle;    // one for each thread that reads at a time

    JUCE_DECLARE_NON_COPYABLE (SampleFileHandle)
};

}
