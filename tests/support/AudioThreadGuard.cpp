/*
 * Counts what a thread allocates, releases and locks while a guard lives on it. The replaced
 * functions or operators, chosen at compile time, report to count, which adds to a thread-local
 * record only while that is active; the guard's constructor clears and opens the record, its
 * destructor closes it. With the GNU C library the first call's stack is kept too, and describe
 * turns it into text. Under a sanitizer nothing is replaced and the numbers stay 0.
 */
#include "AudioThreadGuard.h"

#include <algorithm>
#include <cerrno>
#include <cstddef>
#include <cstdlib>
#include <new>

#ifndef __has_feature
// For compilers without it, which couldn't parse the condition below.
#define __has_feature(feature) 0
#endif

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__) || __has_feature(address_sanitizer) \
    || __has_feature(thread_sanitizer)
#define NORX_COUNT_NOTHING 1
#elif defined(__GLIBC__)
#define NORX_COUNT_C_LIBRARY 1
#include <dlfcn.h>
#include <execinfo.h>
#include <pthread.h>
#endif

namespace
{
struct Counts
{
    bool active = false;
    int allocations = 0, releases = 0, locks = 0;
    void* firstCalls[24] = {};
    int numFirstCalls = 0;
};
// Constant initialisation matters: malloc reads this record, perhaps before any constructor has
// run.
thread_local constinit Counts counts;

[[maybe_unused]] void count (int Counts::*kind)
{
    if (! counts.active)
        return;

    counts.*kind += 1;

#if NORX_COUNT_C_LIBRARY
    // Only the first call of any kind leaves its stack, up to 24 frames. Were counting still on,
    // an allocation inside backtrace would come back here, find the number still 0 and look again.
    if (counts.numFirstCalls == 0)
    {
        counts.active = false;   // looking at the stack may allocate
        counts.numFirstCalls = backtrace (counts.firstCalls, 24);
        counts.active = true;
    }
#endif
}
}

#if NORX_COUNT_C_LIBRARY
// The program's own versions of these functions come before the C library's, also for the libraries it uses.
extern "C"
{
    // These names lead straight to the C library's allocator, past the replacements below, so it
    // needn't be looked up at run time.
    void* __libc_malloc (size_t);
    void* __libc_calloc (size_t, size_t);
    void* __libc_realloc (void*, size_t);
    void* __libc_memalign (size_t, size_t);
    void __libc_free (void*);

#define NORX_EXPORT __attribute__ ((visibility ("default")))

    NORX_EXPORT void* malloc (size_t size)
    {
        count (&Counts::allocations);
        return __libc_malloc (size);
    }

    NORX_EXPORT void* calloc (size_t number, size_t size)
    {
        count (&Counts::allocations);
        return __libc_calloc (number, size);
    }

    NORX_EXPORT void* realloc (void* memory, size_t size)
    {
        count (&Counts::allocations);
        return __libc_realloc (memory, size);
    }

    NORX_EXPORT void* memalign (size_t alignment, size_t size)
    {
        count (&Counts::allocations);
        return __libc_memalign (alignment, size);
    }

    NORX_EXPORT void* aligned_alloc (size_t alignment, size_t size)
    {
        count (&Counts::allocations);
        return __libc_memalign (alignment, size);
    }

    NORX_EXPORT int posix_memalign (void** memory, size_t alignment, size_t size)
    {
        count (&Counts::allocations);
        *memory = __libc_memalign (alignment, size);
        // This function reports failure by its result, not by a null pointer alone.
        return *memory != nullptr ? 0 : ENOMEM;
    }

    NORX_EXPORT void free (void* memory)
    {
        if (memory != nullptr)
            count (&Counts::releases);
        __libc_free (memory);
    }

    NORX_EXPORT int pthread_mutex_lock (pthread_mutex_t* mutex)
    {
        using Lock = int (*) (pthread_mutex_t*);
        // The mutex has no such direct name here, so the next definition in the search order is
        // looked up once and kept.
        static constinit Lock original = nullptr;

        // Asking twice at the same time gives the same answer twice.
        if (__atomic_load_n (&original, __ATOMIC_RELAXED) == nullptr)
            __atomic_store_n (&original, reinterpret_cast<Lock> (dlsym (RTLD_NEXT, "pthread_mutex_lock")),
                              __ATOMIC_RELAXED);

        count (&Counts::locks);
        return __atomic_load_n (&original, __ATOMIC_RELAXED) (mutex);
    }
}
#elif ! NORX_COUNT_NOTHING
// In this branch only new and delete are seen, and the number of locks stays 0.
void* operator new (std::size_t size)
{
    count (&Counts::allocations);

    // malloc may answer a size of 0 with null, which would look like a failure.
    if (auto* memory = std::malloc (std::max<std::size_t> (size, 1)))
        return memory;
    throw std::bad_alloc();
}

void* operator new[] (std::size_t size) { return operator new (size); }

void operator delete (void* memory) noexcept
{
    if (memory != nullptr)
        count (&Counts::releases);
    std::free (memory);
}

void operator delete (void* memory, std::size_t) noexcept { operator delete (memory); }
void operator delete[] (void* memory) noexcept { operator delete (memory); }
void operator delete[] (void* memory, std::size_t) noexcept { operator delete (memory); }
#endif

namespace norx
{

// One guard at a time on each thread: a second would wipe the first one's counts, and its end
// would stop the counting for both.
AudioThreadGuard::AudioThreadGuard()
{
    counts = {};
    counts.active = true;
}

AudioThreadGuard::~AudioThreadGuard() { counts.active = false; }

// These read the calling thread's record, so ask on the thread that made the guard.
int AudioThreadGuard::getNumAllocations() const { return counts.allocations; }
int AudioThreadGuard::getNumReleases() const { return counts.releases; }
int AudioThreadGuard::getNumLocks() const { return counts.locks; }

std::string AudioThreadGuard::describe() const
{
    // Building the text allocates, so it works from a copy with counting off; putting the copy
    // back restores both the counts and the switch.
    const auto seen = counts;
    counts.active = false;

    auto text = std::to_string (seen.allocations) + " allocations, " + std::to_string (seen.releases) + " releases, "
              + std::to_string (seen.locks) + " locks";

#if NORX_COUNT_C_LIBRARY
    if (auto** names = backtrace_symbols (seen.firstCalls, seen.numFirstCalls))
    {
        text += "; the first:";

        for (int i = 0; i < seen.numFirstCalls; ++i)
            text += std::string ("\n  ") + names[i];

        // backtrace_symbols returns one block for all the names, so they aren't freed one by one.
        std::free (names);
    }
#endif

    counts = seen;
    return text;
}

// Tells whether this build counts at all, not whether a guard is alive.
bool AudioThreadGuard::isActive()
{
#if NORX_COUNT_NOTHING
    return false;
#else
    return true;
#endif
}

}
