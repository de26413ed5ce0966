#pragma once

#include <juce_core/juce_core.h>

#include <atomic>
#include <memory>

/** Everything that differs between the systems we run on. */
namespace norx::platform
{

/** The file or folder that a stored path names. Paths from another system may hold either separator; a path that
    isn't absolute on this one gives an empty File. */
juce::File fileFromStoredPath (const juce::String& path);

/** The last name of a stored path, of whichever system it came from. */
juce::String nameFromStoredPath (const juce::String& path);

/** The one path of an existing file or folder in which nothing is a link. */
juce::String getRealPath (const juce::File&);

/** As much of a thread's name as the system shows. Linux refuses a longer one altogether. */
juce::String fitThreadName (const juce::String& name);

/** Lets the process hold many sample files open at once (8192 where the system allows it). */
void raiseOpenFileLimit();

/** Zeroed pages that come straight from the system and go straight back: for whatever takes megabytes, such as samples,
    pictures and spectra. The C library would keep such memory, in the heap of whichever thread asked, and the host
    would end up holding a dead library in each of its heaps. */
std::shared_ptr<void> allocatePages (std::size_t numBytes);

/** The same as an array of plain values. */
template <typename Value>
std::shared_ptr<Value[]> allocatePagesOf (std::size_t count)
{
    const auto pages = allocatePages (count * sizeof (Value));
    return { pages, static_cast<Value*> (pages.get()) };
}

/** Keeps other threads and other processes out of a folder's files while it exists. Gives up waiting after two
    seconds, so that a hanging program can't stop ours. */
class FolderLock
{
public:
    explicit FolderLock (const juce::File& folder);
    ~FolderLock();

private:
    struct Handle;
    std::unique_ptr<Handle> handle;
};

/** Counts calls for work; threads sleep until there is a new one. Calling neither locks nor waits: the audio thread
    may do it. (With Windows' C++ library a thread that waits for a std::atomic can miss its change and sleep on.) */
class WorkCalls
{
public:
    int getCount() const noexcept { return count.load (std::memory_order_acquire); }

    void callOne() noexcept;
    void callAll() noexcept;

    /** Returns when there were more calls than the caller has seen. */
    void sleepWhileCountIs (int countSeen) noexcept;

private:
    std::atomic<int> count { 0 };
};

}
