// What the guitar asks of JACK. An export begins as soon as somebody listens.

#include <atomic>

extern "C"
{
    std::atomic<int> numClients { 0 };
    void (*tell) (int isFreewheeling, void*) = nullptr;

    void* jack_client_open (const char*, int, int*, ...)
    {
        ++numClients;
        return &numClients;
    }

    int jack_set_freewheel_callback (void*, void (*callback) (int, void*), void*)
    {
        tell = callback;
        return 0;
    }

    void jack_on_shutdown (void*, void (*) (void*), void*) {}

    int jack_activate (void*)
    {
        tell (1, nullptr);
        return 0;
    }

    int jack_client_close (void*) { return --numClients; }
}
