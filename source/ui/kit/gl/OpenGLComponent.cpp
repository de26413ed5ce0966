#include "ui/kit/gl/OpenGLComponent.h"

#include "ui/kit/Screen.h"

namespace norx
{

OpenGLComponent::OpenGLComponent()
{
    juce::OpenGLPixelFormat format (8, 8, 0, 0);
    format.multisamplingLevel = 4;

    context.setPixelFormat (format);
    context.setMultisamplingEnabled (true);
    context.setRenderer (this);
}

OpenGLComponent::~OpenGLComponent() { context.detach(); }

void OpenGLComponent::startOpenGL()
{
    if (openGLActive || ! canUseOpenGL())
        return;

    openGLActive = true;
    context.attachTo (*this);

    if (getCachedComponentImage() != nullptr && ! context.isAttached())     // the system refused a context
        stopOpenGL();
}

void OpenGLComponent::stopOpenGL()
{
    context.detach();
    openGLActive = false;
    repaint();
}

void OpenGLComponent::setDrawnPart (GLSubComponent& part)
{
    drawnPart = &part;
    context.triggerRepaint();
}

//==============================================================================
void OpenGLComponent::newOpenGLContextCreated()
{
    // The framework makes it current again for every frame. Left so until the first, it would stay behind with all its
    // memory when the page goes before that.
    juce::OpenGLContext::deactivateCurrentContext();
}

void OpenGLComponent::renderOpenGL()
{
    auto* part = drawnPart.load();

    if (part == nullptr)
        return;

    if (preparedParts.addIfNotAlreadyThere (part))
        part->createGLResources();

    // The context's own scale is the display's, without the zoom of the window.
    GLint viewport[4] {};
    juce::gl::glGetIntegerv (juce::gl::GL_VIEWPORT, viewport);
    part->render ({ viewport[2], viewport[3] });
}

void OpenGLComponent::openGLContextClosing()
{
    for (auto* part : std::exchange (preparedParts, {}))
        part->releaseGLResources();
}

}
