#include "Track.h"
#include "base/files/QvAppInfo.h"
#include "support/ProcessUsage.h"

#include <cstdio>

/** A studio's week in minutes: instances come and go while others play random notes, and libraries, amplifiers,
    effects, sample rates and whole states change under their hands.

        soak SECONDS SEED

    Plays the libraries of this user; tests/soak/run gives it a home of its own. */
namespace norx
{

namespace
{

class Studio
{
public:
    explicit Studio (std::uint32_t seed) : dice (seed)
    {
        addTrack();
        tracks[0]->processor.getStateInformation (firstSong);
        songs.fill (firstSong);
        growToFullSize (*tracks[0]);
    }

    void work (double seconds)
    {
        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * seconds;
        while (juce::Time::getMillisecondCounterHiRes() < end)
        {
            const auto numTracks = (int) tracks.size();
            if (numTracks < 3 && dice.oneIn (20))
                addTrack();
            else if (numTracks > 1 && dice.oneIn (60))
                tracks.erase (tracks.begin() + 1 + dice.roll (numTracks - 1));
            else
                disturb (*tracks[(size_t) dice.roll (numTracks)]);
            juce::MessageManager::getInstance()->runDispatchLoopUntil (10);
        }
    }

    /** With the first instance alone and set as at first, so that two results can be compared. */
    ProcessUsage takeStock()
    {
        tracks.resize (1);
        auto& track = *tracks[0];
        track.showEditor (false);
        restore (track, firstSong);
        track.processor.getInstrument().libraries.waitUntilLoaded();
        juce::MessageManager::getInstance()->runDispatchLoopUntil (500);      // the old library goes
        return {};
    }

    Track::Tally tally;
    int numInstances = 0, numSelections = 0, numRestores = 0;

private:
    void addTrack()
    {
        tracks.push_back (std::make_unique<Track> (dice.makeSeed(), tally));
        ++numInstances;
    }

    /** What an instance keeps once it has needed it would later look like a leak: the triode tables, and a minute of
        echo for every tap. */
    void growToFullSize (Track& track)
    {
        track.stop();
        auto& instrument = track.processor.getInstrument();
        const auto set = [&] (int index, float value) { instrument.parameters.setParameterValue (index, value, false); };
        set ("FX-Delay-Toggle"_param, 1.0f);
        set ("FX-Delay-BPMSync"_param, 0.0f);
        set ("FX-Delay-BPM"_param, 1.0f);
        set ("FX-Delay-Grid"_param, 0.0f);
        for (int tap = 0; tap < 6; ++tap)
        {
            set ("FX-Delay-Activated1"_param + tap, 1.0f);
            set ("FX-Delay-Enabled1"_param + tap, 1.0f);
        }
        instrument.finishChanges();
        instrument.ampSection.rectifier.loadTables();
        track.start();
    }

    void restore (Track& track, const juce::MemoryBlock& song)
    {
        track.processor.setStateInformation (song.getData(), (int) song.getSize());
        ++numRestores;
    }

    void disturb (Track& track)
    {
        auto& instrument = track.processor.getInstrument();
        auto& song = songs[(size_t) dice.roll ((int) songs.size())];
        switch (dice.roll (30))
        {
            case 0:   track.stop(); track.start(); break;
            case 1:   instrument.libraries.select (getAppInfo().getLibraryName (dice.roll (4))); ++numSelections; break;
            case 2:   song.reset(); track.processor.getStateInformation (song); break;
            case 3:   restore (track, dice.oneIn (3) ? firstSong : song); break;
            case 4:   track.showEditor (dice.oneIn (2)); break;
            default:
            {
                const auto index = dice.roll (numParameters);
                const auto value = instrument.parameters.fromNormalised (index, dice.position());
                instrument.parameters.setParameterValue (index, value, true);
            }
        }
    }

    Dice dice;
    juce::MemoryBlock firstSong;
    std::array<juce::MemoryBlock, 8> songs;              // saved by any instance, restored by any other
    std::vector<std::unique_ptr<Track>> tracks;          // the first one stays to the end
};

/** Compares the first and the last third of the stocks by their medians: now and then an old library is still there. */
template <typename Value>
bool hasGrown (std::span<const ProcessUsage> stocks, Value ProcessUsage::* member, Value allowance)
{
    const auto medianOf = [member] (std::span<const ProcessUsage> some)
    {
        std::vector sorted (some.begin(), some.end());
        std::ranges::sort (sorted, {}, member);
        return sorted[sorted.size() / 2].*member;
    };
    const auto third = stocks.size() / 3;
    return medianOf (stocks.last (third)) > medianOf (stocks.first (third)) + allowance;
}

bool soak (double seconds, std::uint32_t seed)
{
    constexpr int numStocks = 15;
    std::vector<ProcessUsage> stocks;
    Studio studio (seed);

    std::printf ("%8s %10s %10s %8s %6s\n", "seconds", "allocated", "resident", "threads", "files");
    for (int i = 1; i <= numStocks; ++i)
    {
        studio.work (seconds / numStocks);
        const auto& stock = stocks.emplace_back (studio.takeStock());
        std::printf ("%8.0f %7.1f MB %7.1f MB %8d %6d\n", seconds * i / numStocks, stock.allocatedMegabytes,
                     stock.residentMegabytes, stock.numThreads, stock.numFiles);
    }

    const auto& tally = studio.tally;
    std::printf ("%d instances, %d libraries chosen, %d states restored, %lld blocks, %lld of them with sound\n",
                 studio.numInstances, studio.numSelections, studio.numRestores, tally.blocks.load(),
                 tally.soundingBlocks.load());

    const auto isSanitized = stocks[0].allocatedMegabytes == 0.0;        // then most of the memory is the sanitizer's
    const std::pair<bool, const char*> faults[]
    {
        { tally.faults > 0,                                                            "A track has complained" },
        { tally.soundingBlocks < tally.blocks / 10,                                    "Hardly anything was heard" },
        { hasGrown (stocks, &ProcessUsage::allocatedMegabytes, 2.0),                   "Memory leaks" },
        { ! isSanitized && hasGrown (stocks, &ProcessUsage::residentMegabytes, 20.0),  "Freed memory piles up" },
        { hasGrown (stocks, &ProcessUsage::numThreads, 0),                             "Threads stay behind" },
        { hasGrown (stocks, &ProcessUsage::numFiles, 8),                               "Files stay open" }
    };
    for (const auto& [found, text] : faults)
        if (found)
            std::printf ("%s\n", text);
    return std::ranges::none_of (faults, [] (auto& fault) { return fault.first; });
}

}

}

int main (int argc, char** argv)
{
    std::setvbuf (stdout, nullptr, _IOLBF, 0);
    const juce::ScopedJuceInitialiser_GUI framework;
    return norx::soak (argc > 1 ? std::atof (argv[1]) : 60.0, argc > 2 ? (std::uint32_t) std::atoi (argv[2]) : 1) ? 0 : 1;
}
