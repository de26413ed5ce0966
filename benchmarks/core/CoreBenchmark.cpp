/*
 * Times whole plugin instances in a scratch installation. run first fills the preset folder, so
 * that every scan meets the 2000 files, then scans 22 times, lists the presets from two instances,
 * and finally saves and restores the state of one more. The last three figures belong together:
 * what is restored is the state just saved, and the wait for the library begins when restoring
 * returns.
 */
#include "ScratchInstallation.h"
#include "Stopwatch.h"
#include "core/Norx3AudioProcessor.h"

#include <algorithm>
#include <cstdio>
#include <vector>

/** What a host waits for: a scan builds an instance, asks it for its parameters and deletes it while its library is
    being loaded; a song restores its state. */
namespace norx
{

static void scan()
{
    Norx3AudioProcessor processor;
    for (auto* parameter : processor.getParameters())
        parameter->getName (128);
}

/** A collector's library, installed long ago. */
static void installPresets (int count)
{
    const auto folder = getAppInfo().getPresetFolder();
    for (int i = 0; i < count; ++i)
    {
        // Fifty sounds share a pack: number 123 becomes Pack 2/Sound 123.norxstate.
        const auto file = folder.getChildFile (juce::String::formatted ("Pack %d/Sound %d.norxstate", i / 50, i));
        file.getParentDirectory().createDirectory();
        folder.getChildFile ("Default.norxstate").copyFileTo (file);
        file.setLastModificationTime (juce::Time::getCurrentTime() - juce::RelativeTime::days (7));
    }
}

// The instance is built before the clock starts, so the figure holds the listing alone.
static double openBrowser()
{
    Norx3AudioProcessor processor;
    return elapsedMilliseconds ([&] { processor.getPresetLibraries().get (PresetKind::Global).getRecords(); });
}

static int run()
{
    installPresets (2000);

    const auto first = elapsedMilliseconds (scan);
    std::vector<double> others;
    for (int i = 0; i < 21; ++i)
        others.push_back (elapsedMilliseconds (scan));
    // Sorting puts the least time first and the greatest last. With 21 times, an odd number,
    // element 21 / 2 = 10 is the median, with ten on either side.
    std::sort (others.begin(), others.end());
    std::printf ("a host's scan with 2000 presets, at most 50 ms: the first %.1f, then %.1f to %.1f, mostly %.1f ms\n",
                 first, others.front(), others.back(), others[others.size() / 2]);
    std::printf ("listing them: %.1f ms\n", openBrowser());
    std::printf ("listing them in a second instance: %.1f ms\n", openBrowser());

    Norx3AudioProcessor processor;
    juce::MemoryBlock song;
    std::printf ("saving a song's state: %.1f ms\n",
                 elapsedMilliseconds ([&] { processor.getStateInformation (song); }));
    std::printf ("restoring it: %.1f ms\n",
                 elapsedMilliseconds ([&] { processor.setStateInformation (song.getData(), (int) song.getSize()); }));
    std::printf ("until its library is loaded: %.1f ms more\n",
                 elapsedMilliseconds ([&] { processor.getInstrument().libraries.waitUntilLoaded(); }));
    return 0;
}

}

int main() { return norx::runInScratchInstallation (norx::run); }
