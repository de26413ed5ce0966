#pragma once

#include <string>

namespace norx
{

/** Counts what the audio thread must never do: while one lives, allocations, releases and mutex locks of its thread.

        AudioThreadGuard guard;
        processor.processBlock (audio, midi);
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();

    In a sanitizer's build it counts nothing. On Windows it counts new and delete only. */
class AudioThreadGuard
{
public:
    AudioThreadGuard();
    ~AudioThreadGuard();

    AudioThreadGuard (const AudioThreadGuard&) = delete;
    AudioThreadGuard& operator= (const AudioThreadGuard&) = delete;

    int getNumAllocations() const;   // malloc, new and their kin
    int getNumReleases() const;      // free, delete
    int getNumLocks() const;
    int getCount() const { return getNumAllocations() + getNumReleases() + getNumLocks(); }

    /** The counts, and the calls that led to the first one: addresses for "addr2line -Cfie PROGRAM". */
    std::string describe() const;

    /** False in a build that can't count. */
    static bool isActive();
};

}
