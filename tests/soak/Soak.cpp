#include "Guitarist.h"
#include "SongKeeper.h"
#include "base/Language.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "support/ProcessUsage.h"
#include "support/XErrors.h"
#include "ui/kit/looks/Typefaces.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <execinfo.h>
#include <sys/mman.h>
#include <unistd.h>

/** A studio's week in minutes: instances come and go while others play random notes, and libraries, amplifiers,
    effects, sample rates and whole states change under their hands. Meanwhile somebody uses their windows.

        soak SECONDS SEED       with an even seed, without OpenGL

    Plays the libraries of this user; tests/soak/run gives it a home and a display of its own. */
namespace norx
{

namespace
{

class Studio
{
public:
    Studio (std::uint32_t seed, bool withOpenGL) : hasOpenGL (withOpenGL), dice (seed)
    {
        addTrack();
        tracks[0]->processor.getStateInformation (firstSong);
        growToFullSize (*tracks[0]);
        songs.add (*tracks[0]);
    }

    void work (double seconds)
    {
        songs.start();
        const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * seconds;
        while (juce::Time::getMillisecondCounterHiRes() < end)
        {
            const auto numTracks = (int) tracks.size();
            if (numTracks < 3 && dice.oneIn (20))
                songs.add (addTrack());
            else if (numTracks > 1 && dice.oneIn (30))
                removeTrack (1 + dice.roll (numTracks - 1));
            else
                disturb (*tracks[(size_t) dice.roll (numTracks)]);
            juce::MessageManager::getInstance()->runDispatchLoopUntil (10);
        }
    }

    /** With the first instance alone and set as at first, so that two results can be compared. */
    ProcessUsage takeStock()
    {
        songs.stop();
        while (tracks.size() > 1)
            removeTrack (1);

        auto& track = *tracks[0];
        track.showEditor (false);
        guitarist.tidyUp();
        // What the audio thread has given back goes when another one comes: a tab, a library's list of samples, and a
        // reverb, which keeps two for its fades and takes the same one anew only at another rate.
        for (const auto rate : { 48000.0, 44100.0, 48000.0, 44100.0 })
        {
            auto& libraries = track.processor.getInstrument().libraries;
            track.stop();
            track.processor.setNonRealtime (false); // offline, an old library stays until the next one comes
            track.start (rate, 512);
            track.processor.setStateInformation (firstSong.getData(), (int) firstSong.getSize());
            libraries.reload();
            libraries.waitUntilLoaded();
            juce::MessageManager::getInstance()->runDispatchLoopUntil (500); // the old library goes
        }
        juce::Typeface::clearTypefaceCache(); // the framework keeps ever more glyphs, until most are found there
        return {};
    }

    Tally tally;

private:
    Track& addTrack()
    {
        tally.count (Tally::instances);
        return *tracks.emplace_back (std::make_unique<Track> (dice.makeSeed(), tally));
    }

    void removeTrack (int index)
    {
        songs.remove (*tracks[(size_t) index]);
        tracks.erase (tracks.begin() + index);
    }

    /** What an instance keeps once it has needed it would later look like a leak: the triode tables, a minute of
        echo for every tap, the past of the longest reverb, samples read ahead for the longest blocks, the Chinese
        typeface with the outlines of its letters (5 MB), and the threads of OpenGL. */
    void growToFullSize (Track& track)
    {
        track.stop();
        auto& instrument = track.processor.getInstrument();
        const auto set = [&] (int index, float value) {
            instrument.parameters.setParameterValue (index, value, false);
        };
        set ("FX-Delay-Toggle"_param, 1.0f);
        set ("FX-Delay-BPMSync"_param, 0.0f);
        set ("FX-Delay-BPM"_param, 1.0f);
        set ("FX-Delay-Grid"_param, 0.0f);
        for (int tap = 0; tap < 6; ++tap)
        {
            set ("FX-Delay-Activated1"_param + tap, 1.0f);
            set ("FX-Delay-Enabled1"_param + tap, 1.0f);
        }
        set ("FX-Reverb-IRType"_param, 3.0f);
        set ("FX-Reverb-Size"_param, 150.0f);
        set ("FX-Reverb-PreDelay"_param, 500.0f);
        instrument.finishChanges();
        instrument.ampSection.rectifier.loadTables();
        track.processor.setNonRealtime (false); // offline, nothing is read ahead
        track.start (32000.0, 8192);            // as a track's longest blocks ask for with notes bent two octaves up
        track.stop();
        track.start (192000.0, 512);

        const auto chinese = getAppInfo().getLocalisationFolder().getChildFile (languages[Language::chinese].file);
        juce::GlyphArrangement().addLineOfText (bodyFontSpecChinese.createFont(), chinese.loadFileAsString(), 0, 0);
        instrument.editorState.page = EditorState::Page::fx;
        openWindow (track);
        juce::MessageManager::getInstance()->runDispatchLoopUntil (2000);
    }

    /** The guitarist may have been at the switch. */
    void openWindow (Track& track)
    {
        setConfigValue ("info", getAppInfo().getProductCode(), "GLEnabled", hasOpenGL ? "true" : "false");
        track.showEditor (true);
    }

    void disturb (Track& track)
    {
        auto& instrument = track.processor.getInstrument();
        if (dice.oneIn (30))
        {
            track.stop();
            track.start();
            tally.count (Tally::rates);
        }
        else if (dice.oneIn (30))
        {
            instrument.libraries.select (getAppInfo().getLibraryName (dice.roll (4)));
            tally.count (Tally::libraries);
        }

        for (int i = dice.roll (10); --i >= 0;)
        {
            const auto index = dice.roll (numParameters);
            const auto value = instrument.parameters.fromNormalised (index, dice.position());
            instrument.parameters.setParameterValue (index, value, true);
        }

        if (track.getEditor() != nullptr)
            guitarist.takeTurn (track);
        else if (dice.oneIn (2))
            openWindow (track);
    }

    const bool hasOpenGL;
    Dice dice;
    Guitarist guitarist { dice.makeSeed(), tally };
    juce::MemoryBlock firstSong;
    std::vector<std::unique_ptr<Track>> tracks; // the first one stays to the end
    SongKeeper songs { dice.makeSeed(), tally };
};

/** What led to a failed assertion of the framework: addresses for "addr2line -Cfie PROGRAM". */
struct TracingLogger : juce::Logger
{
    TracingLogger() { setCurrentLogger (this); }
    ~TracingLogger() override { setCurrentLogger (nullptr); }

    void logMessage (const juce::String& message) override
    {
        std::printf ("%s\n%s", message.toRawUTF8(), juce::SystemStats::getStackBacktrace().toRawUTF8());
    }
};

/** A crash leaves its way there, from its latest call to the first. It has a stack of its own: the other may be full.
    Sanitizers do that themselves. */
void traceCrashes()
{
    static std::array<char, 1 << 18> stack;
    static std::array<void*, 1 << 18> calls;
    const stack_t own { .ss_sp = stack.data(), .ss_flags = 0, .ss_size = stack.size() };
    sigaltstack (&own, nullptr);
    backtrace (calls.data(), 1); // loads what it needs

    struct sigaction trace = {}, present = {};
    trace.sa_flags = SA_SIGINFO | SA_ONSTACK | (int) SA_RESETHAND; // then the crash goes on
    trace.sa_sigaction = [] (int, siginfo_t*, void* context) {
#ifdef REG_RIP
        // From a call of address 0 there is no way back but the one on top of the stack.
        if (const auto& registers = static_cast<ucontext_t*> (context)->uc_mcontext.gregs; registers[REG_RIP] == 0)
            backtrace_symbols_fd (reinterpret_cast<void**> (registers[REG_RSP]), 1, STDOUT_FILENO);
#endif
        constexpr int atEachEnd = 60;
        const auto depth = backtrace (calls.data(), (int) calls.size());
        const auto first = std::min (depth, atEachEnd), last = std::min (depth - first, atEachEnd);
        backtrace_symbols_fd (calls.data(), first, STDOUT_FILENO);
        backtrace_symbols_fd (calls.data() + depth - last, last, STDOUT_FILENO);
    };

    for (const int signal : { SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT })
        if (sigaction (signal, nullptr, &present) == 0 && present.sa_handler == SIG_DFL)
            sigaction (signal, &trace, nullptr);
}

/** Compares the first and the last third of the stocks by their medians. */
template <typename Value>
bool hasGrown (std::span<const ProcessUsage> stocks, Value ProcessUsage::*member, Value allowance)
{
    const auto medianOf = [member] (std::span<const ProcessUsage> some) {
        std::vector sorted (some.begin(), some.end());
        std::ranges::sort (sorted, {}, member);
        return sorted[sorted.size() / 2].*member;
    };
    const auto third = stocks.size() / 3;
    return medianOf (stocks.last (third)) > medianOf (stocks.first (third)) + allowance;
}

bool soak (double seconds, std::uint32_t seed)
{
    const auto hasOpenGL = seed % 2 != 0;
    const IgnoredXErrors xErrors;
    TracingLogger logger;
    const juce::ScopedJuceInitialiser_GUI framework;

    const auto numStocks = std::clamp ((int) seconds / 100, 3, 15);
    std::vector<ProcessUsage> stocks;
    Studio studio (seed, hasOpenGL);

    std::printf ("%8s %10s %10s %8s %6s\n", "seconds", "allocated", "resident", "threads", "files");
    for (int i = 1; i <= numStocks; ++i)
    {
        studio.work (seconds / numStocks);
        const auto& stock = stocks.emplace_back (studio.takeStock());
        std::printf ("%8.0f %7.1f MB %7.1f MB %8d %6d\n", seconds * i / numStocks, stock.allocatedMegabytes,
                     stock.residentMegabytes, stock.numThreads, stock.numFiles);
    }

    const auto& tally = studio.tally;
    // Otherwise most of the resident memory is a sanitizer's, or the display's software OpenGL's.
    const auto isOurs = stocks[0].allocatedMegabytes > 0.0 && ! hasOpenGL;
    // clang-format off
    const std::pair<bool, const char*> faults[]
    {
        { tally.hasComplaints(),                                                       "A track has complained" },
        { testing::UnitTest::GetInstance()->Failed(),                                  "The guitarist got stuck" },
        { tally[Tally::soundingBlocks] < tally[Tally::blocks] / 10,                    "Hardly anything was heard" },
        { hasGrown (stocks, &ProcessUsage::allocatedMegabytes, 2.0),                   "Memory leaks" },
        { isOurs && hasGrown (stocks, &ProcessUsage::residentMegabytes, 10.0),         "More and more memory is held" },
        { hasGrown (stocks, &ProcessUsage::numThreads, 0),                             "Threads stay behind" },
        { hasGrown (stocks, &ProcessUsage::numFiles, 8),                               "Files stay open" }
    };
    // clang-format on
    for (const auto& [found, text] : faults)
        if (found)
            std::printf ("%s\n", text);
    std::printf ("%s\n", tally.describe().c_str());
    return std::ranges::none_of (faults, [] (auto& fault) { return fault.first; });
}

}

}

// Memory that only comes into use later would look like a leak. So what the instrument takes in pages is there at once,
// and the program itself, too.
extern "C" void* mmap (void* address, size_t size, int protection, int flags, int file, off_t offset) noexcept
{
    return mmap64 (address, size, protection, flags | MAP_POPULATE, file, offset);
}
extern "C" char __executable_start, end; // the linker's

int main (int argc, char** argv)
{
    // The C library has a heap for every thread and, the larger the blocks that it has seen, the more freed memory it
    // keeps in each. In the end that is 200 MB, behind which lost samples or pictures would go unnoticed. One heap that
    // gives back what it can shows what is held.
    mallopt (M_ARENA_MAX, 1);
    mallopt (M_MMAP_THRESHOLD, 128 * 1024);
    madvise (&__executable_start, (size_t) (&end - &__executable_start), MADV_POPULATE_READ);

    std::setvbuf (stdout, nullptr, _IOLBF, 0);
    norx::traceCrashes();
    return norx::soak (argc > 1 ? std::atof (argv[1]) : 60.0, argc > 2 ? (std::uint32_t) std::atoi (argv[2]) : 1) ? 0
                                                                                                                  : 1;
}
