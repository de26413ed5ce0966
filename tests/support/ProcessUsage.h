#pragma once

#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <string>

namespace norx
{

/** What this process holds at the moment it is made. Linux only. */
struct ProcessUsage
{
    /** What the system has given it. That includes freed memory which the C library keeps for later. */
    double residentMegabytes = readStatus ("VmRSS:") / 1024.0;
    /** What was taken from the C library and not yet freed, which leaves out samples; 0 in a sanitizer's build. */
    double allocatedMegabytes = getAllocatedBytes() / 1048576.0;
    int numThreads = (int) readStatus ("Threads:");
    int numFiles = (int) std::distance (std::filesystem::directory_iterator ("/proc/self/fd"), {});

private:
    static double readStatus (std::string_view key)
    {
        std::ifstream status ("/proc/self/status");
        for (std::string line; std::getline (status, line);)
            if (line.starts_with (key))
                return std::stod (line.substr (key.size()));
        return 0.0;
    }

    static double getAllocatedBytes()
    {
        const auto heap = mallinfo2();
        return (double) (heap.uordblks + heap.hblkhd);
    }
};

}
