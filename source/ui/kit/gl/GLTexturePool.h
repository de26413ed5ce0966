#pragma once

#include <juce_opengl/juce_opengl.h>

namespace norx
{

/** A picture's pixels and the texture made of them. The pixels stay, so the texture can be made again. */
class GLImageTexture
{
public:
    ~GLImageTexture()                   { release(); }

    void load (const juce::Image&);     // message thread

    void create();                      // render thread
    void release();                     // only where the context that created it is current

    GLuint getId() const noexcept                       { return id; }      // 0: there is no texture
    juce::Point<int> getSize() const noexcept           { return textureSize; }

private:
    juce::CriticalSection pixelLock;
    std::vector<juce::PixelARGB> pixels;                // bottom row first
    juce::Point<int> sourceSize, textureSize;
    GLuint id = 0;
    juce::OpenGLContext* owner = nullptr;
};

/** The background of a component, as a texture for OpenGL and as a picture for where there is none. */
class GLTexturePool
{
public:
    GLTexturePool (juce::OpenGLContext&, const juce::Image& background);
    virtual ~GLTexturePool() = default;

    //==== render thread
    void createTexture()                { texture.create(); }
    void releaseTexture()               { texture.release(); }

    /** Stretches the background over a viewport of this size. */
    virtual void drawTexture (juce::Point<int> size, bool blend);

    /** Draws the part `bounds` of the texture that is bound; the target only clips. */
    static void copyTexture (juce::OpenGLContext&, juce::Rectangle<int> target, juce::Rectangle<int> bounds,
                             juce::Point<int> contextSize, juce::Point<int> textureSize, bool blend);

    juce::OpenGLContext& getContext() const noexcept    { return glContext; }

protected:
    /** The background, without OpenGL. */
    void paintImage (juce::Graphics&, juce::Rectangle<int> area) const;

    /** In paint(): whether it was called by the render thread, which has then drawn the textures. */
    bool isPaintedOverTextures() const;

private:
    juce::OpenGLContext& glContext;
    const juce::Image image;
    GLImageTexture texture;
};

}
