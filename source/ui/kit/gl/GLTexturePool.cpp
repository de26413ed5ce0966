/*
 * Keeps a background picture as pixels in memory, turns them into a texture and draws that texture
 * over a viewport. Pixels are loaded under a lock on one thread and uploaded under the same lock
 * on the render thread, so create() has to follow load() before there is anything to draw. Drawing
 * goes through one shader program for each context, which is built at the first draw and then
 * found again by name.
 */
#include "ui/kit/gl/GLTexturePool.h"

namespace norx
{

using namespace juce::gl;

namespace
{

// The position is taken as a share of the screen and the same share of textureBounds is looked up.
// On a screen of 200 x 100, the point (100, 25) is the share (0.5, 0.25); with bounds covering the
// whole texture that is also its place there. A smaller target therefore shows a smaller part of
// the picture and doesn't squeeze it.
constexpr const char* vertexShader = R"(
    attribute vec2 position;
    uniform vec2 screenSize;
    uniform vec2 textureSize;
    uniform float textureBounds[4];
    uniform vec2 vOffsetAndScale;
    varying vec2 texturePos;

    void main()
    {
        vec2 share = position / screenSize;
        vec2 start = vec2 (textureBounds[0], textureBounds[1]);
        vec2 extent = vec2 (textureBounds[2], textureBounds[3]);
        vec2 place = (start + share * extent) / textureSize;

        gl_Position = vec4 (2.0 * share.x - 1.0, 1.0 - 2.0 * share.y, 0.0, 1.0);
        texturePos = vec2 (place.x, vOffsetAndScale.x + vOffsetAndScale.y * place.y);
    })";

constexpr const char* fragmentShader =
    "uniform sampler2D imageTexture;varying  vec2 texturePos;"
    "void main(){gl_FragColor = texture2D (imageTexture, texturePos);}";

/** Built once for a context, which keeps it. */
struct OverlayShaderProgram final : juce::ReferenceCountedObject
{
    explicit OverlayShaderProgram (juce::OpenGLContext& context)
        : program (context),
          isLinked (program.addVertexShader (juce::OpenGLHelpers::translateVertexShaderToV3 (vertexShader))
                    && program.addFragmentShader (juce::OpenGLHelpers::translateFragmentShaderToV3 (fragmentShader))
                    && program.link()) {}

    // The context holds the object by reference count, so the returned reference is good for as
    // long as the context keeps its associated objects. A program that failed to link is kept too
    // and isn't tried again.
    static OverlayShaderProgram& of (juce::OpenGLContext& context)
    {
        constexpr const char* name = "qvGLOverlayShader";

        if (context.getAssociatedObject (name) == nullptr)
            context.setAssociatedObject (name, new OverlayShaderProgram (context));

        return *static_cast<OverlayShaderProgram*> (context.getAssociatedObject (name));
    }

    // Must stay declared before isLinked, whose initialiser compiles and links it: members are
    // initialised in the order of their declaration.
    juce::OpenGLShaderProgram program;
    const bool isLinked;
};

// The target must already hold width x height pixels. Rows are read from the last to the first, so
// a picture three rows high is stored as rows 2, 1, 0. Setting a PixelARGB from an RGB pixel makes
// it opaque; from a single-channel one, all four components take the alpha.
template <typename Pixel>
void copyBottomUp (const juce::Image::BitmapData& source, std::vector<juce::PixelARGB>& pixels)
{
    auto target = pixels.begin();

    for (int y = source.height; --y >= 0;)
        for (int x = 0; x < source.width; ++x)
            (target++)->set (*reinterpret_cast<const Pixel*> (source.getPixelPointer (x, y)));
}

void drawRectangle (GLuint positionAttribute, juce::Rectangle<int> area)
{
    const auto left = static_cast<GLshort> (area.getX()), right = static_cast<GLshort> (area.getRight());
    const auto top = static_cast<GLshort> (area.getY()), bottom = static_cast<GLshort> (area.getBottom());
    // Bottom left, bottom right, top left, top right: in this order a strip of two triangles
    // covers the rectangle.
    const GLshort vertices[] { left, bottom, right, bottom, left, top, right, top };
    GLuint buffer = 0;

    glGenBuffers (1, &buffer);
    glBindBuffer (GL_ARRAY_BUFFER, buffer);
    glBufferData (GL_ARRAY_BUFFER, sizeof (vertices), vertices, GL_STATIC_DRAW);
    glVertexAttribPointer (positionAttribute, 2, GL_SHORT, GL_FALSE, 2 * sizeof (GLshort), nullptr);
    glEnableVertexAttribArray (positionAttribute);

    glDrawArrays (GL_TRIANGLE_STRIP, 0, 4);

    glDisableVertexAttribArray (positionAttribute);
    glBindBuffer (GL_ARRAY_BUFFER, 0);
    glDeleteBuffers (1, &buffer);
}

}

// Changes only the pixels in memory; a texture already made keeps its old content until create()
// runs again. A null image empties the pixels, and create() then does nothing.
void GLImageTexture::load (const juce::Image& image)
{
    const juce::ScopedLock lock (pixelLock);
    sourceSize = image.getBounds().getBottomRight();
    pixels.resize (static_cast<size_t> (sourceSize.x * sourceSize.y));

    if (image.isNull())
        return;

    const juce::Image::BitmapData source (image, juce::Image::BitmapData::readOnly);

    if (image.isARGB())
        copyBottomUp<juce::PixelARGB> (source, pixels);
    else if (image.isRGB())
        copyBottomUp<juce::PixelRGB> (source, pixels);
    else
        copyBottomUp<juce::PixelAlpha> (source, pixels);
}

void GLImageTexture::create()
{
    const juce::ScopedLock lock (pixelLock);

    if (pixels.empty())
        return;

    owner = juce::OpenGLContext::getCurrentContext();
    // Taken over only at the upload, so that getSize() tells the size of the texture and not that
    // of a picture loaded since.
    textureSize = sourceSize;

    if (id == 0)
        glGenTextures (1, &id);

    glBindTexture (GL_TEXTURE_2D, id);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glPixelStorei (GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D (GL_TEXTURE_2D, 0, GL_RGBA, textureSize.x, textureSize.y, 0, GL_BGRA, GL_UNSIGNED_BYTE, pixels.data());
}

void GLImageTexture::release()
{
    // A texture name means something only in its own context. The destructor comes here too, and
    // where that context isn't current no OpenGL call is made.
    if (id == 0 || owner != juce::OpenGLContext::getCurrentContext())
        return;

    glDeleteTextures (1, &id);
    id = 0;
    textureSize = {};
}

//==============================================================================
GLTexturePool::GLTexturePool (juce::OpenGLContext& context, const juce::Image& background)
    : glContext (context), image (background)
{
    texture.load (image);
}

void GLTexturePool::drawTexture (juce::Point<int> size, bool blend)
{
    const auto textureSize = texture.getSize();

    if (texture.getId() == 0)
        return;

    glActiveTexture (GL_TEXTURE0);
    glBindTexture (GL_TEXTURE_2D, texture.getId());
    // Target and screen are the same size and the bounds are the whole texture, which is what
    // stretches the picture over the viewport.
    copyTexture (glContext, { size.x, size.y }, { textureSize.x, textureSize.y }, size, textureSize, blend);
    glBindTexture (GL_TEXTURE_2D, 0);
}

void GLTexturePool::copyTexture (juce::OpenGLContext& context, juce::Rectangle<int> target, juce::Rectangle<int> bounds,
                                 juce::Point<int> contextSize, juce::Point<int> textureSize, bool blend)
{
    if (contextSize.x < 1 || contextSize.y < 1 || ! context.areShadersAvailable())
        return;

    auto& overlay = OverlayShaderProgram::of (context);

    if (! overlay.isLinked)
        return;

    if (blend)
    {
        glEnable (GL_BLEND);
    }
    else
    {
        glDisable (GL_BLEND);
        glClearColor (0.0f, 0.0f, 0.0f, 1.0f);
    }

    const auto part = bounds.toFloat();
    const GLfloat textureBounds[] { part.getX(), part.getY(), part.getWidth(), part.getHeight() };

    auto& program = overlay.program;
    program.use();
    program.setUniform ("textureBounds", textureBounds, 4);
    program.setUniform ("imageTexture", 0);
    program.setUniform ("screenSize", contextSize.toFloat().x, contextSize.toFloat().y);
    program.setUniform ("textureSize", textureSize.toFloat().x, textureSize.toFloat().y);
    // Turns the texture coordinate over, because the pixels are stored bottom row first: a place a
    // quarter down the picture becomes 1 - 0.25 = 0.75.
    program.setUniform ("vOffsetAndScale", 1.0f, -1.0f);

    // A picture's colours are already multiplied by their alpha; those of the curves drawn afterwards are not.
    glBlendFunc (GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    drawRectangle (static_cast<GLuint> (glGetAttribLocation (program.getProgramID(), "position")), target);
    glBlendFunc (GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    glUseProgram (0);
}

void GLTexturePool::paintImage (juce::Graphics& g, juce::Rectangle<int> area) const
{
    g.drawImage (image, area.toFloat());
}

bool GLTexturePool::isPaintedOverTextures() const
{
    return juce::OpenGLContext::getCurrentContext() == &glContext && glContext.areShadersAvailable();
}

}
