#include "SongKeeper.h"

namespace norx
{

SongKeeper::SongKeeper (std::uint32_t seed, Tally& sharedTally)
    : juce::Thread ("Songs"), dice (seed), tally (sharedTally)
{
}

void SongKeeper::add (Track& track)
{
    const juce::ScopedLock sl (lock);
    tracks.push_back (&track);
}

void SongKeeper::remove (Track& track)
{
    const juce::ScopedLock sl (lock);
    std::erase (tracks, &track);
}

void SongKeeper::run()
{
    // A restore stops the players and may load a library: however slow the guitarist is, some steps lie between two.
    auto restoreAtStep = tally[Tally::mainSteps];

    while (! wait (dice.roll (1000)) && ! threadShouldExit())
    {
        const juce::ScopedLock sl (lock);
        auto& processor = tracks[(size_t) dice.roll ((int) tracks.size())]->processor;
        auto& song = songs[(size_t) dice.roll ((int) songs.size())];

        if (! song.isEmpty() && dice.oneIn (3) && tally[Tally::mainSteps] >= restoreAtStep)
        {
            restoreAtStep = tally[Tally::mainSteps] + dice.roll (30);
            processor.setStateInformation (song.getData(), (int) song.getSize());
            tally.count (Tally::songsRestored);
        }
        else
        {
            song.reset();
            processor.getStateInformation (song);
            tally.count (Tally::songsSaved);
        }
    }

    songs = {}; // with a long riff in them they would look like a leak
}

}
