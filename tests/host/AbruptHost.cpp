// A VST2 host that closes the plug-in while its window is open, as some do when they quit, and the window while a dialog
// is. The framework's own hosting code closes the window first, and runs the plug-in's messages afterwards.
#include <pluginterfaces/vst2.x/aeffectx.h>

#include <X11/Xlib.h>
#include <dlfcn.h>

#include <chrono>
#include <cstdio>
#include <thread>
#include <utility>
#include <vector>

// The host's side of the conversation: it gives its version as 2400 and answers everything else
// with 0.
static t_fstPtrInt answer (AEffect*, int opcode, int, t_fstPtrInt, void*, float)
{
    return opcode == audioMasterVersion ? 2400 : 0;
}

// Returns the direct children of a window that are on the screen. XQueryTree also writes to
// parent, which is harmless because it is a copy.
static std::vector<Window> findWindowsIn (Display* display, Window parent)
{
    Window root = 0, *found = nullptr;
    unsigned int number = 0;
    XGrabServer (display); // so that none goes meanwhile
    XQueryTree (display, parent, &root, &parent, &found, &number);
    std::vector<Window> visible;
    for (unsigned int i = 0; i < number; ++i)
        if (XWindowAttributes window;
            XGetWindowAttributes (display, found[i], &window) && window.map_state == IsViewable)
            visible.push_back (found[i]);
    XUngrabServer (display);
    // The ungrab may wait in Xlib's buffer. Without this, other programs could stay locked out of
    // the server until the next request goes out.
    XSync (display, False);
    if (found != nullptr)
        XFree (found);
    return visible;
}

// Sends a press and a release at a fixed point straight to the window, so the real pointer stays
// where it is. The events may wait in the buffer until a later call, such as XQueryTree, needs an
// answer from the server.
static void clickOnSave (Display* display, Window window)
{
    XEvent event {};
    event.xbutton = { .display = display,
                      .window = window,
                      .root = DefaultRootWindow (display),
                      .x = 783,
                      .y = 24,
                      .x_root = 783,
                      .y_root = 24,
                      .button = Button1,
                      .same_screen = True };
    for (const auto& [type, mask] : { std::pair (ButtonPress, ButtonPressMask), { ButtonRelease, ButtonReleaseMask } })
    {
        event.type = type;
        XSendEvent (display, window, False, mask, &event);
    }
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

    bool isWell = true;
    // Tries for at least 20 seconds, 2000 times with pauses of 10 ms. A failure is noted for the
    // exit code but does not stop the run, so the closing steps still follow.
    const auto waitUntil = [&isWell] (const char* what, const auto& condition) {
        for (int i = 0; i < 2000; ++i, std::this_thread::sleep_for (std::chrono::milliseconds (10)))
            if (condition())
                return;
        std::printf ("%s: that never happened\n", what);
        isWell = false;
    };

    // The plug-in is closed at a different age of its window in each round: at once in round 0,
    // without any idle call, then after about 200 ms more each time, up to a second in round 5.
    for (int round = 0; round < 6; ++round)
    {
        const auto window = XCreateSimpleWindow (display, DefaultRootWindow (display), 0, 0, 1280, 640, 0, 0, 0);
        XMapWindow (display, window);
        // The window has to exist on the server before its number is handed to the plug-in, which
        // may use a connection of its own.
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
        if (round == 5)
        {
            // The dialog is recognised by the number of visible top-level windows, so the count is
            // taken before the first click.
            const auto windows = findWindowsIn (display, DefaultRootWindow (display)).size();
            const auto hasOpened = [&] {
                return findWindowsIn (display, DefaultRootWindow (display)).size() > windows;
            };
            // The click is repeated at each try, since the editor may not be ready for the first
            // one. The idle call comes before it to let the plug-in work.
            waitUntil ("The save dialog opens", [&] {
                call (effEditIdle);
                for (const auto editor : findWindowsIn (display, window))
                    clickOnSave (display, editor);
                return hasOpened();
            });
            call (effEditClose);
            // No idle call is made here: the dialog has to go without further help from the host.
            waitUntil ("It goes with the window that it was opened from", [&] { return ! hasOpened(); });
            call (effEditOpen, reinterpret_cast<void*> (window));
            waitUntil ("The window opens again", [&] { return ! findWindowsIn (display, window).empty(); });
        }
        // The editor is still open at this point, also in round 5, where it was opened again. The
        // parent window is destroyed after the plug-in has gone.
        call (effClose);
        XDestroyWindow (display, window);
        XSync (display, False);
    }
    XCloseDisplay (display);
    return isWell ? 0 : 1;
}
