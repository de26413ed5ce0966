#pragma once

#include "ui/kit/gl/GLTexturePool.h"

namespace norx
{

/** A part of an OpenGLComponent, drawn by its render thread. While that doesn't run, it paints its picture. */
class GLSubComponent : public juce::Component,
                       public GLTexturePool
{
public:
    GLSubComponent (juce::OpenGLContext&, const juce::Image& background);

    /** Only while OpenGL is stopped. The child isn't owned. */
    void addGLChild (GLSubComponent&);

    void enableRenderingRecursive();
    void disableRenderingRecursive();
    bool isRenderingEnabled() const noexcept    { return renderingEnabled; }

    void paint (juce::Graphics&) override;

    //==== render thread
    virtual void render (float scale) = 0;
    virtual void createGLResources();
    virtual void releaseGLResources();
    void drawTexture (juce::Point<int> size, bool blend) override;

private:
    juce::Array<GLSubComponent*> glChildren;
    std::atomic<bool> renderingEnabled { false };
};

/** A base of its own, because the textures' base class needs the context from its first moment to its last. */
struct GLContextHolder
{
    juce::OpenGLContext ownContext;
};

/** A page that is drawn with OpenGL under its ordinary children. Stopped, or where no context can be had, it and its
    sub-components paint their pictures. A subclass stops it first thing in its destructor: the render thread uses its
    members. */
class OpenGLComponent : public juce::Component,
                        public juce::OpenGLRenderer,
                        private GLContextHolder,
                        public GLTexturePool
{
public:
    explicit OpenGLComponent (const juce::Image& background);
    ~OpenGLComponent() override;

    /** Only while OpenGL is stopped. Children are drawn in this order and aren't owned. */
    void addGLChild (GLSubComponent&);

    virtual void startOpenGL();
    virtual void stopOpenGL();          // returns when the render thread has let go of everything
    bool isOpenGLActive() const noexcept    { return openGLActive; }

    void paint (juce::Graphics&) override;

    //==== render thread
    void newOpenGLContextCreated() override;
    void renderOpenGL() override;
    void openGLContextClosing() override;
    void readViewport();

private:
    juce::Array<GLSubComponent*> glChildren;
    juce::Point<int> viewportSize;
    double renderScale = 0.0;
    bool openGLActive = false;
};

}
