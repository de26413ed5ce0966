/*
 * Draws one picture over the whole viewport, with OpenGL where shaders are available and in the
 * ordinary paint call elsewhere. On the render thread createGLResources() builds the program, a
 * unit square and the texture, render() uses them for a frame, and releaseGLResources() gives them
 * back. The program pointer tells the latter two whether there is anything to work with.
 */
#include "ui/kit/gl/GLSubComponent.h"

#include "ui/kit/gl/ShaderProgram.h"

namespace norx
{

using namespace juce::gl;

namespace
{

constexpr const char* vertexShader = R"(
    attribute vec2 position;
    varying vec2 texturePos;

    void main()
    {
        gl_Position = vec4 (2.0 * position.x - 1.0, 1.0 - 2.0 * position.y, 0.0, 1.0);
        texturePos = position;
    })";

constexpr const char* fragmentShader = R"(
    uniform sampler2D imageTexture;
    varying vec2 texturePos;

    void main()
    {
        gl_FragColor = texture2D (imageTexture, texturePos);
    })";

}

GLSubComponent::GLSubComponent (juce::OpenGLContext& contextOfPage, const juce::Image& picture)
    : context (contextOfPage), background (picture)
{
}

void GLSubComponent::paint (juce::Graphics& g)
{
    // The render thread paints components over what it has drawn.
    if (juce::OpenGLContext::getCurrentContext() != &context || ! context.areShadersAvailable())
        g.drawImage (background, getLocalBounds().toFloat());
}

//==============================================================================
void GLSubComponent::createGLResources()
{
    program = createShaderProgram (context, vertexShader, fragmentShader);

    if (program == nullptr)
        return;

    // Corners in strip order, with the origin at the top left. The vertex shader sends (0, 0) to
    // (-1, 1) and (1, 1) to (1, -1). The first row uploaded lies at texture coordinate 0, so the
    // picture stands upright without a flip.
    constexpr GLfloat square[] { 0, 0, 1, 0, 0, 1, 1, 1 };
    glGenBuffers (1, &corners);
    glBindBuffer (GL_ARRAY_BUFFER, corners);
    glBufferData (GL_ARRAY_BUFFER, sizeof (square), square, GL_STATIC_DRAW);
    glBindBuffer (GL_ARRAY_BUFFER, 0);

    // The upload below reads four bytes a pixel, so a picture in another format has to be
    // converted first.
    const auto picture = background.convertedToFormat (juce::Image::ARGB);
    const juce::Image::BitmapData pixels (picture, juce::Image::BitmapData::readOnly);
    glGenTextures (1, &texture);
    glBindTexture (GL_TEXTURE_2D, texture);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri (GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glPixelStorei (GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D (GL_TEXTURE_2D, 0, GL_RGBA, pixels.width, pixels.height, 0, GL_BGRA, GL_UNSIGNED_BYTE, pixels.data);
    glBindTexture (GL_TEXTURE_2D, 0);
}

void GLSubComponent::releaseGLResources()
{
    // Without a program createGLResources() stopped before it made a texture or a buffer, so there
    // are no names to delete.
    if (program != nullptr)
    {
        glDeleteTextures (1, &texture);
        glDeleteBuffers (1, &corners);
    }

    program.reset();
}

void GLSubComponent::render (juce::Point<int>)
{
    if (program == nullptr)
        return;

    glDisable (GL_BLEND);
    glActiveTexture (GL_TEXTURE0);
    glBindTexture (GL_TEXTURE_2D, texture);
    glBindBuffer (GL_ARRAY_BUFFER, corners);

    program->use();
    program->setUniform ("imageTexture", 0);

    const auto position = (GLuint) glGetAttribLocation (program->getProgramID(), "position");
    // The null pointer means offset 0 in the buffer bound to GL_ARRAY_BUFFER, so the corners must
    // be bound before this call.
    glVertexAttribPointer (position, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
    glEnableVertexAttribArray (position);
    glDrawArrays (GL_TRIANGLE_STRIP, 0, 4);
    glDisableVertexAttribArray (position);

    glUseProgram (0);
    glBindBuffer (GL_ARRAY_BUFFER, 0);
    glBindTexture (GL_TEXTURE_2D, 0);
}

}
