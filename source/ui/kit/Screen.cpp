#include "ui/kit/Screen.h"

#include "ui/kit/windows/X11Connection.h"

#if JUCE_WINDOWS
#include <windows.h>
#endif

namespace norx
{

namespace
{

#if JUCE_WINDOWS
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
bool displayOffersOpenGL() { return X11Connection::offersOpenGL(); }
#endif

}

bool canUseOpenGL()
{
    static const bool isOffered = hasDisplay() && displayOffersOpenGL();
    return isOffered;
}

bool showsTransparencyAsBlack()
{
    static const bool isBlack = hasDisplay() && ! X11Connection::hasCompositor();
    return isBlack;
}

}
