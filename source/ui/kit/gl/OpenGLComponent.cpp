#include "ui/kit/gl/OpenGLComponent.h"

#include "ui/kit/Screen.h"

#if JUCE_WINDOWS
 #include <windows.h>
#endif

namespace norx
{

namespace
{

#if JUCE_LINUX
/** The framework crashes where the display offers no OpenGL, so it is asked first, over a connection of our own. */
bool displayOffersOpenGL()
{
    juce::DynamicLibrary x11 ("libX11.so.6");
    const auto open = reinterpret_cast<void* (*) (const char*)> (x11.getFunction ("XOpenDisplay"));
    const auto close = reinterpret_cast<int (*) (void*)> (x11.getFunction ("XCloseDisplay"));
    const auto freeList = reinterpret_cast<int (*) (void*)> (x11.getFunction ("XFree"));
    const auto listFormats = reinterpret_cast<void* (*) (void*, int, int*)> (
        juce::OpenGLHelpers::getExtensionFunction ("glXGetFBConfigs"));

    auto* display = open != nullptr && listFormats != nullptr ? open (nullptr) : nullptr;
    int numFormats = 0;

    if (display != nullptr)
    {
        if (auto* formats = listFormats (display, 0, &numFormats))
            freeList (formats);

        close (display);
    }

    return numFormats > 0;
}
#elif JUCE_WINDOWS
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
bool displayOffersOpenGL()      { return true; }
#endif

bool canUseOpenGL()
{
    static const bool isOffered = hasDisplay() && displayOffersOpenGL();
    return isOffered;
}

}

GLSubComponent::GLSubComponent (juce::OpenGLContext& context, const juce::Image& background)
    : GLTexturePool (context, background) {}

void GLSubComponent::addGLChild (GLSubComponent& child)     { glChildren.addIfNotAlreadyThere (&child); }

void GLSubComponent::enableRenderingRecursive()
{
    renderingEnabled = true;

    for (auto* child : glChildren)
        child->enableRenderingRecursive();
}

void GLSubComponent::disableRenderingRecursive()
{
    renderingEnabled = false;

    for (auto* child : glChildren)
        child->disableRenderingRecursive();
}

void GLSubComponent::paint (juce::Graphics& g)
{
    if (! (renderingEnabled && isPaintedOverTextures()))
        paintImage (g, getLocalBounds());
}

void GLSubComponent::createGLResources()
{
    createFirstTexture();
    createSecondTexture();

    for (auto* child : glChildren)
        child->createGLResources();
}

void GLSubComponent::releaseGLResources()
{
    releaseTextures();

    for (auto* child : glChildren)
        child->releaseGLResources();
}

void GLSubComponent::drawTexture (juce::Point<int> size, bool blend)
{
    GLTexturePool::drawTexture (size, blend);

    for (auto* child : glChildren)
        child->drawTexture (size, true);
}

//==============================================================================
OpenGLComponent::OpenGLComponent (const juce::Image& background) : GLTexturePool (ownContext, background)
{
    juce::OpenGLPixelFormat format (8, 8, 0, 0);
    format.multisamplingLevel = 4;

    ownContext.setPixelFormat (format);
    ownContext.setMultisamplingEnabled (true);
    ownContext.setRenderer (this);
    ownContext.setContinuousRepainting (true);
}

OpenGLComponent::~OpenGLComponent()
{
    ownContext.detach();
}

void OpenGLComponent::addGLChild (GLSubComponent& child)
{
    jassert (! openGLActive);
    glChildren.addIfNotAlreadyThere (&child);
}

void OpenGLComponent::removeGLChild (GLSubComponent& child)
{
    jassert (! openGLActive);
    glChildren.removeFirstMatchingValue (&child);
}

void OpenGLComponent::startOpenGL()
{
    if (openGLActive || ! canUseOpenGL())
        return;

    openGLActive = true;

    for (auto* child : glChildren)
        child->enableRenderingRecursive();

    ownContext.attachTo (*this);

    if (getCachedComponentImage() != nullptr && ! ownContext.isAttached())      // the system refused a context
        OpenGLComponent::stopOpenGL();
}

void OpenGLComponent::stopOpenGL()
{
    ownContext.detach();
    openGLActive = false;

    for (auto* child : glChildren)
        child->disableRenderingRecursive();

    repaint();
}

void OpenGLComponent::paint (juce::Graphics& g)
{
    if (! isPaintedOverTextures())
        paintImage (g, getLocalBounds());
}

//==============================================================================
void OpenGLComponent::newOpenGLContextCreated()
{
    createFirstTexture();
    createSecondTexture();

    for (auto* child : glChildren)
        child->createGLResources();
}

void OpenGLComponent::readViewport()
{
    GLint viewport[4] {};
    juce::gl::glGetIntegerv (juce::gl::GL_VIEWPORT, viewport);

    viewportSize = { viewport[2], viewport[3] };
    renderScale = ownContext.getRenderingScale();       // the component's width is the message thread's
}

void OpenGLComponent::renderOpenGL()
{
    readViewport();
    drawTexture (viewportSize, false);

    for (auto* child : glChildren)
        child->drawTexture (viewportSize, true);

    juce::gl::glViewport (0, 0, viewportSize.x, viewportSize.y);

    for (auto* child : glChildren)
        child->render (static_cast<float> (renderScale));
}

void OpenGLComponent::openGLContextClosing()
{
    releaseTextures();

    for (auto* child : glChildren)
        child->releaseGLResources();
}

}
