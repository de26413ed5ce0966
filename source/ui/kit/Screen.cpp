#include "ui/kit/Screen.h"

#include <juce_opengl/juce_opengl.h>

#if JUCE_WINDOWS
 #include <windows.h>
#endif

namespace norx
{

namespace
{

#if JUCE_LINUX
/** A connection of our own, for what the framework doesn't ask the display. */
class XConnection
{
public:
    ~XConnection()
    {
        if (display != nullptr)
            call<int> ("XCloseDisplay", display);
    }

    template <typename Result, typename... Arguments>
    Result call (const char* name, Arguments... arguments)
    {
        const auto function = reinterpret_cast<Result (*) (Arguments...)> (library.getFunction (name));
        return function != nullptr ? function (arguments...) : Result();
    }

    juce::DynamicLibrary library { "libX11.so.6" };
    void* const display = call<void*> ("XOpenDisplay", static_cast<const char*> (nullptr));
};

/** A compositing manager owns this selection. The framework knows of none unless it is built with XRender. */
bool displayHasCompositor()
{
    XConnection x;

    if (x.display == nullptr)
        return false;

    const auto name = "_NET_WM_CM_S" + juce::String (x.call<int> ("XDefaultScreen", x.display));
    const auto selection = x.call<unsigned long> ("XInternAtom", x.display, name.toRawUTF8(), 0);
    return x.call<unsigned long> ("XGetSelectionOwner", x.display, selection) != 0;
}

/** The framework crashes where the display offers no OpenGL, so it is asked first. */
bool displayOffersOpenGL()
{
    XConnection x;
    const auto listFormats = reinterpret_cast<void* (*) (void*, int, int*)> (
        juce::OpenGLHelpers::getExtensionFunction ("glXGetFBConfigs"));
    int numFormats = 0;

    if (x.display != nullptr && listFormats != nullptr)
        if (auto* formats = listFormats (x.display, 0, &numFormats))
            x.call<int> ("XFree", formats);

    return numFormats > 0;
}
#elif JUCE_WINDOWS
bool displayHasCompositor()     { return true; }

/** The framework crashes where it gets no context, and draws nothing in one without shaders and frame buffers, as
    remote desktops and virtual machines have. So one is tried first, in a window that is never shown. */
bool displayOffersOpenGL()
{
    const auto window = CreateWindowExW (0, L"STATIC", L"", WS_POPUP, 0, 0, 1, 1, nullptr, nullptr, nullptr, nullptr);

    if (window == nullptr)
        return false;

    PIXELFORMATDESCRIPTOR format {};
    format.nSize = sizeof (format);
    format.nVersion = 1;
    format.dwFlags = PFD_DRAW_TO_WINDOW | PFD_SUPPORT_OPENGL | PFD_DOUBLEBUFFER;
    format.cColorBits = 24;

    const auto surface = GetDC (window);
    const auto number = ChoosePixelFormat (surface, &format);
    const auto hasFormat = number != 0 && SetPixelFormat (surface, number, &format);
    auto isUsable = false;

    if (const auto trial = hasFormat ? wglCreateContext (surface) : nullptr)
    {
        const auto surfaceOfHost = wglGetCurrentDC();
        const auto contextOfHost = wglGetCurrentContext();

        isUsable = wglMakeCurrent (surface, trial) && wglGetProcAddress ("glCreateShader") != nullptr
                && wglGetProcAddress ("glGenFramebuffers") != nullptr;

        wglMakeCurrent (surfaceOfHost, contextOfHost);
        wglDeleteContext (trial);
    }

    ReleaseDC (window, surface);
    DestroyWindow (window);
    return isUsable;
}
#else
bool displayHasCompositor()     { return true; }
bool displayOffersOpenGL()      { return true; }
#endif

}

bool canUseOpenGL()
{
    static const bool isOffered = hasDisplay() && displayOffersOpenGL();
    return isOffered;
}

bool showsTransparencyAsBlack()
{
    static const bool isBlack = hasDisplay() && ! displayHasCompositor();
    return isBlack;
}

}
