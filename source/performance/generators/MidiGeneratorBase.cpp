#include "performance/generators/MidiGeneratorBase.h"

#include "base/Platform.h"

#include <algorithm>

namespace norx
{

MidiGeneratorBase::MidiGeneratorBase() : juce::Thread (platform::fitThreadName ("Riffer Midi Generator")) {}

bool MidiGeneratorBase::notifyChange (int kind, int trackId)
{
    if (kind != everything && changes[everything])
        return true;

    if (kind == track)
    {
        const int index = trackId - firstTrack;
        return index >= 0 && index < numTracks && trackChanges[index].exchange (true);
    }

    if (kind == everything)
    {
        for (size_t i = 1; i < changes.size(); ++i)
            changes[i] = false;
        for (auto& change : trackChanges)
            change = false;
    }
    return changes[kind].exchange (true);            // last: what another thread asks for meanwhile isn't lost
}

bool MidiGeneratorBase::renderNext()
{
    for (size_t kind = 0; kind < changes.size(); ++kind)
        if (changes[kind].exchange (false))
        {
            render ((int) kind, 0);
            return true;
        }

    for (int i = 0; i < numTracks; ++i)
    {
        const int index = (nextTrack + i) % numTracks;
        if (trackChanges[index].exchange (false))
        {
            nextTrack = index + 1;
            render (track, index + firstTrack);
            return true;
        }
    }
    return false;
}

bool MidiGeneratorBase::hasRequests() const
{
    const auto isSet = [] (const auto& request) { return request.load(); };
    return std::ranges::any_of (changes, isSet) || std::ranges::any_of (trackChanges, isSet);
}

void MidiGeneratorBase::finishRendering()
{
    if (! hasRequests() && ! busy)
        return;

    const std::lock_guard lock (rendering);
    busy = true;
    while (! threadShouldExit() && renderNext()) {}
    busy = false;
}

void MidiGeneratorBase::run()
{
    for (; ! threadShouldExit(); wait (100))
        finishRendering();
}

}
