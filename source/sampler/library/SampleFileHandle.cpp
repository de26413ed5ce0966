#include "sampler/library/SampleFileHandle.h"

namespace norx
{

SampleFileHandle::SampleFileHandle (const juce::File& containerFile) : file (containerFile)
{
    // Only a real file has a size. Opening a pipe that somebody left there would never return.
    if (file.getSize() > 0)
        if (auto stream = takeStream())
        {
            size = file.getSize();
            idle.push_back (std::move (stream));
        }
}

std::unique_ptr<juce::FileInputStream> SampleFileHandle::takeStream() const
{
    {
        const std::lock_guard guard (lock);
        if (! idle.empty())
        {
            auto stream = std::move (idle.back());
            idle.pop_back();
            return stream;
        }
    }
    return file.createInputStream();
}

int SampleFileHandle::read (juce::int64 position, void* destination, int numBytes) const
{
    auto stream = takeStream();
    if (stream == nullptr || ! stream->setPosition (position))
        return 0;

    const auto numRead = stream->read (destination, numBytes);

    const std::lock_guard guard (lock);
    idle.push_back (std::move (stream));
    return juce::jmax (0, numRead);
}

}
