#pragma once

#include <chrono>
#include <ctime>

namespace norx
{

/** How long somebody waits for the work. */
template <typename Work>
double elapsedMilliseconds (Work&& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli> (std::chrono::steady_clock::now() - start).count();
}

/** What it costs all threads of this process: the figure to trust on a busy machine. */
template <typename Work>
double processorMilliseconds (Work&& work)
{
    const auto start = std::clock();
    work();
    return 1000.0 * (double) (std::clock() - start) / CLOCKS_PER_SEC;
}

}
