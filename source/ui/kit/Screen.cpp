#include "ui/kit/Screen.h"

#include "base/files/QvAppInfo.h"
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

juce::Rectangle<int> getDisplaySize (const juce::Component& component)
{
    const auto isAnywhere =
        component.getPeer() != nullptr && ! juce::Desktop::getInstance().getDisplays().displays.isEmpty();
    return isAnywhere ? component.getParentMonitorArea().withZeroOrigin() : getLargestDisplaySize();
}

/** Only to windows on the taskbar do X11's window managers give the keys back when a menu closes. */
void showOnDesktop (juce::Component& window)
{
    auto style = juce::ComponentPeer::windowAppearsOnTaskbar | juce::ComponentPeer::windowHasCloseButton;
    bool fillsScreen = false;

    // Window managers forget that a window stays above the others when it is hidden. A new one tells them again.
    if (const auto* peer = window.getPeer(); peer != nullptr && ! window.isVisible())
    {
        style = peer->getStyleFlags();
        fillsScreen = peer->isFullScreen();
        window.removeFromDesktop();
    }

    if (hasDisplay() && ! window.isOnDesktop())
        window.addToDesktop (style);
    if (auto* peer = window.getPeer())
    {
        peer->setTitle (getAppInfo().getProductName()); // its own name isn't for people
        if (fillsScreen)
            peer->setFullScreen (true);
    }

    window.setVisible (true);
    if (const auto* peer = window.getPeer())
        X11Connection::insistOnPlace (*peer);
    window.toFront (true);
}

}
