#include "sampler/library/SampleFileHandle.h"

namespace norx
{

SampleFileHandle::SampleFileHandle (const juce::File& containerFile) : file (containerFile)
{
    // Only a real file has a size. Opening a pipe that somebody left there would never return.
    if (file.getSize() > 0)
        if (auto stream = file.createInputStream())
        {
            size = file.getSize();
            idle.push_back (std::move (stream));
        }
}

std::unique_ptr<juce::FileInputStream> SampleFileHandle::takeStream() const
{
    std::unique_lock guard (lock);
    if (idle.empty())
    {
        guard.unlock();
        if (auto stream = file.createInputStream())
            return stream;

        // The name leads nowhere any more, but the streams that are open still reach the recordings.
        guard.lock();
        returned.wait (guard, [this] { return ! idle.empty(); });
    }
    auto stream = std::move (idle.back());
    idle.pop_back();
    return stream;
}

int SampleFileHandle::read (juce::int64 position, void* destination, int numBytes) const
{
    if (! isOpen())
        return 0;

    auto stream = takeStream();
    const auto numRead = stream->setPosition (position) ? stream->read (destination, numBytes) : 0;

    const std::lock_guard guard (lock);
    idle.push_back (std::move (stream));
    returned.notify_one();
    return juce::jmax (0, numRead);
}

}
