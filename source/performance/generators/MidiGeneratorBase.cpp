#include "performance/generators/MidiGeneratorBase.h"

namespace norx
{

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
            render (static_cast<int> (kind), 0);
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

void MidiGeneratorBase::run()
{
    while (! threadShouldExit())
        if (! renderNext())
            wait (100);
}

}
