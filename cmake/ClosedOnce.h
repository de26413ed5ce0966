#pragma once

#include <cstdio>
#include <fcntl.h>

namespace juce
{

/** Stands before the system's function where the framework reads from a program that it has started. It closes both the
    file and the descriptor that the file was made of; were they the same, the second time would hit whatever another
    thread has opened meanwhile. */
inline FILE* fdopen (int descriptor, const char* mode)
{
    return ::fdopen (::fcntl (descriptor, F_DUPFD_CLOEXEC, 0), mode);
}

}
