// A VST2 host that closes the plug-in while its window is open, as some do when they quit. The framework's own hosting
// code closes the window first.
#include <pluginterfaces/vst2.x/aeffectx.h>

#include <X11/Xlib.h>
#include <dlfcn.h>

#include <chrono>
#include <cstdio>
#include <thread>

static t_fstPtrInt answer (AEffect*, int opcode, int, t_fstPtrInt, void*, float)
{
    return opcode == audioMasterVersion ? 2400 : 0;
}

int main (int, char** arguments)
{
    auto* module = dlopen (arguments[1], RTLD_NOW);
    auto* display = XOpenDisplay (nullptr);
    if (module == nullptr || display == nullptr)
    {
        std::puts (module == nullptr ? dlerror() : "There is no display");
        return 1;
    }

    using Entry = AEffect*(decltype (&answer));
    const auto createPlugin = reinterpret_cast<Entry*> (dlsym (module, "VSTPluginMain"));

    for (int round = 0; round < 6; ++round)
    {
        const auto window = XCreateSimpleWindow (display, DefaultRootWindow (display), 0, 0, 1280, 640, 0, 0, 0);
        XMapWindow (display, window);
        XSync (display, False);

        auto* plugin = createPlugin (answer);
        const auto call = [plugin] (int opcode, void* pointer = nullptr) {
            plugin->dispatcher (plugin, opcode, 0, 0, pointer, 0.0f);
        };
        call (effOpen);
        call (effEditOpen, reinterpret_cast<void*> (window));
        for (int i = 0; i < 20 * round; ++i)
        {
            call (effEditIdle);
            std::this_thread::sleep_for (std::chrono::milliseconds (10));
        }
        call (effClose);
        XDestroyWindow (display, window);
        XSync (display, False);
    }
    XCloseDisplay (display);
    return 0;
}
