#pragma once

#include "Track.h"

namespace norx
{

/** The thread on which a host saves its tracks' states, and now and then gives one of them to any track. */
class SongKeeper : private juce::Thread
{
public:
    SongKeeper (std::uint32_t seed, Tally&);
    ~SongKeeper() override { stop(); }

    void start() { startThread(); }
    void stop() { stopThread (-1); }

    void add (Track&);
    void remove (Track&);

private:
    void run() override;

    Dice dice;
    Tally& tally;
    std::array<juce::MemoryBlock, 8> songs;
    juce::CriticalSection lock;                 // held while a track is in use
    std::vector<Track*> tracks;
};

}
