#include "base/Platform.h"

#if JUCE_WINDOWS
#include <cstdio>
#include <vector>
#include <windows.h>
#else
#include <cstdlib>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <unistd.h>
#endif

namespace norx::platform
{

static juce::String withNativeSeparators (const juce::String& path)
{
    return path.replaceCharacters ("\\/", juce::String::repeatedString (juce::File::getSeparatorString(), 2));
}

static bool isCompletePath (const juce::String& nativePath)
{
#if JUCE_WINDOWS
    return nativePath[1] == ':' || nativePath.startsWith ("\\\\");      // "\\home" came from another system
#else
    return nativePath.startsWithChar ('/');
#endif
}

juce::File fileFromStoredPath (const juce::String& path)
{
    const auto native = withNativeSeparators (path.trim());
    return isCompletePath (native) ? juce::File (native) : juce::File();
}

juce::String nameFromStoredPath (const juce::String& path)
{
    return withNativeSeparators (path).fromLastOccurrenceOf (juce::File::getSeparatorString(), false, false);
}

juce::String fitThreadName (const juce::String& name)
{
#if JUCE_WINDOWS
    return name;
#else
    return name.substring (0, 15);
#endif
}

static constexpr int patienceMs = 2000;

#if JUCE_WINDOWS

juce::String getRealPath (const juce::File& file)
{
    constexpr DWORD longestPath = 32768, shareAll = FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE;
    const auto handle = CreateFileW (file.getFullPathName().toWideCharPointer(), 0, shareAll, nullptr, OPEN_EXISTING,
                                     FILE_FLAG_BACKUP_SEMANTICS, nullptr);
    std::vector<wchar_t> path (longestPath);
    const auto length = GetFinalPathNameByHandleW (handle, path.data(), longestPath, FILE_NAME_NORMALIZED);
    CloseHandle (handle);
    return length > 0 && length < longestPath ? juce::String (path.data()) : file.getFullPathName();
}

void raiseOpenFileLimit() { _setmaxstdio (8192); }

std::shared_ptr<void> allocatePages (std::size_t numBytes)
{
    auto* pages = VirtualAlloc (nullptr, numBytes, MEM_RESERVE | MEM_COMMIT, PAGE_READWRITE);
    if (pages == nullptr)
        throw std::bad_alloc();
    return { pages, [] (void* address) { VirtualFree (address, 0, MEM_RELEASE); } };
}

struct FolderLock::Handle
{
    explicit Handle (const juce::File& folder)
        : lock ("norx" + juce::String::toHexString (folder.getFullPathName().toLowerCase().hashCode64()))
    {
        lock.enter (patienceMs);
    }

    juce::InterProcessLock lock;
};

void WorkCalls::callOne() noexcept
{
    ++count;
    WakeByAddressSingle (&count);
}

void WorkCalls::callAll() noexcept
{
    ++count;
    WakeByAddressAll (&count);
}

void WorkCalls::sleepWhileCountIs (int countSeen) noexcept
{
    while (count == countSeen)
        WaitOnAddress (&count, &countSeen, sizeof (countSeen), INFINITE);
}

#else

juce::String getRealPath (const juce::File& file)
{
    const std::unique_ptr<char, decltype (&std::free)> path (realpath (file.getFullPathName().toRawUTF8(), nullptr),
                                                             std::free);
    return path != nullptr ? juce::String::fromUTF8 (path.get()) : file.getFullPathName();
}

void raiseOpenFileLimit()
{
    rlimit limit {};

    if (getrlimit (RLIMIT_NOFILE, &limit) == 0 && limit.rlim_cur < 8192)
    {
        limit.rlim_cur = juce::jmin ((rlim_t) 8192, limit.rlim_max);
        setrlimit (RLIMIT_NOFILE, &limit);
    }
}

std::shared_ptr<void> allocatePages (std::size_t numBytes)
{
    auto* pages = mmap (nullptr, numBytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (pages == MAP_FAILED)
        throw std::bad_alloc();
    return { pages, [numBytes] (void* address) { munmap (address, numBytes); } };
}

/** A lock on the folder itself: nothing is left behind, and it holds between threads as well as processes. */
struct FolderLock::Handle
{
    explicit Handle (const juce::File& folder)
        : descriptor (open (folder.getFullPathName().toRawUTF8(), O_RDONLY | O_CLOEXEC))
    {
        if (descriptor >= 0)
            for (int waited = 0; flock (descriptor, LOCK_EX | LOCK_NB) != 0 && waited < patienceMs; waited += 5)
                juce::Thread::sleep (5);
    }

    ~Handle()
    {
        if (descriptor >= 0)
            close (descriptor);
    }

    int descriptor;
};

void WorkCalls::callOne() noexcept
{
    ++count;
    count.notify_one();
}

void WorkCalls::callAll() noexcept
{
    ++count;
    count.notify_all();
}

void WorkCalls::sleepWhileCountIs (int countSeen) noexcept { count.wait (countSeen); }

#endif

FolderLock::FolderLock (const juce::File& folder) : handle (std::make_unique<Handle> (folder)) {}
FolderLock::~FolderLock() = default;

}
