#include "ui/kit/gl/OpenGLComponent.h"

#include "ui/kit/Screen.h"

namespace norx
{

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
    createTexture();

    for (auto* child : glChildren)
        child->createGLResources();
}

void GLSubComponent::releaseGLResources()
{
    releaseTexture();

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
    createTexture();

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
    releaseTexture();

    for (auto* child : glChildren)
        child->releaseGLResources();
}

}
