/*
 * Listens to JACK's freewheel mode on Linux and keeps it in a flag shared by all instances;
 * elsewhere it does nothing.
 */
#include "core/JackExport.h"

#include <juce_core/juce_core.h>

#if JUCE_LINUX
 #include <dlfcn.h>
#endif

namespace norx
{

#if JUCE_LINUX

JackExport::JackExport()
{
    // RTLD_NOLOAD loads nothing, but a handle it returns still counts as a reference, which the
    // destructor gives back.
    library = dlopen ("libjack.so.0", RTLD_LAZY | RTLD_NOLOAD);         // the host's own, or else none
    if (library == nullptr)
        return;

    const auto open = (void* (*) (const char*, int, int*, ...)) dlsym (library, "jack_client_open");
    const auto listen = (int (*) (void*, void (*) (int, void*), void*)) dlsym (library, "jack_set_freewheel_callback");
    const auto hearOfEnd = (void (*) (void*, void (*) (void*), void*)) dlsym (library, "jack_on_shutdown");
    const auto activate = (int (*) (void*)) dlsym (library, "jack_activate");
    if (open == nullptr || listen == nullptr || hearOfEnd == nullptr || activate == nullptr)
        return;

    constexpr auto startNoServer = 1;
    client = open ("Norx Guitar", startNoServer, nullptr);
    if (client == nullptr)
        return;

    constexpr auto hear = [] (int isFreewheeling, void*) { running = isFreewheeling != 0; };
    // Both callbacks are registered before the client is activated, as JACK requires.
    listen (client, hear, nullptr);
    hearOfEnd (client, [] (void*) { running = false; }, nullptr);
    activate (client);
}

JackExport::~JackExport()
{
    // The client is closed first, because the function that does it lives in the library.
    if (client != nullptr)
        ((int (*) (void*)) dlsym (library, "jack_client_close")) (client);
    if (library != nullptr)
        dlclose (library);
    running = false;
}

#else

JackExport::JackExport() = default;
JackExport::~JackExport() = default;

#endif

}
