#include "Stopwatch.h"
#include "tab/readers/TabFile.h"

#include <cstdio>

/** tab_benchmark FOLDER: the processor time that reading takes, for the ten tabs in it that take longest. */
int main (int argc, char** argv)
{
    if (argc != 2)
    {
        std::puts ("tab_benchmark FOLDER");
        return 2;
    }

    constexpr int runs = 10;
    const auto folder = juce::File::getCurrentWorkingDirectory().getChildFile (juce::CharPointer_UTF8 (argv[1]));
    std::vector<std::pair<double, juce::String>> times;

    for (const auto& file : folder.findChildFiles (juce::File::findFiles, true, "*.gp*"))
    {
        double time = 0.0;
        for (int run = 0; run < runs; ++run)
            time += norx::processorMilliseconds ([&] { norx::readTabFile (file); });
        times.emplace_back (time / runs, file.getFileName());
    }

    std::sort (times.rbegin(), times.rend());
    for (size_t i = 0; i < std::min (times.size(), size_t { 10 }); ++i)
        std::printf ("%8.2f ms  %s\n", times[i].first, times[i].second.toRawUTF8());
}
