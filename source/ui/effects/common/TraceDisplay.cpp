/*
 * Draws curves and filled areas that the message thread hands over and the render thread paints.
 * show copies new traces under a lock, raises a flag and asks for a frame; the next render takes
 * the flag and has upload turn the traces into one vertex buffer and a list of strips. Later
 * frames reuse both until the flag is raised again. createShaders must come before render can
 * draw, and release ends the use of the context.
 */
#include "ui/effects/common/TraceDisplay.h"

#include "ui/kit/gl/ShaderProgram.h"

#include <span>

namespace norx
{

using namespace juce::gl;

namespace
{

// Maps page pixels to clip space and turns y over: the page's top left corner becomes (-1, 1), its
// bottom right corner (1, -1).
constexpr const char* vertexShader = R"(
    attribute vec2 position;
    uniform vec2 pageSize;

    void main()
    {
        gl_Position = vec4 (2.0 * position.x / pageSize.x - 1.0, 1.0 - 2.0 * position.y / pageSize.y, 0.0, 1.0);
    })";

constexpr const char* fragmentShader = R"(
    uniform vec4 sourceColour;

    void main()
    {
        gl_FragColor = sourceColour;
    })";

juce::Colour white (float alpha) { return juce::Colours::white.withAlpha (alpha); }

}

Trace Trace::forInput() { return { white (0.06f), white (0.15f) }; }
Trace Trace::forOutput (float width) { return { white (0.03f), white (0.5f), width }; }

void Trace::layFlat (int numPoints, float left, float right, float y)
{
    curve.clear();

    // Needs two points or more, as it divides by numPoints - 1. Three points from 0 to 100 lie at
    // 0, 50 and 100.
    for (int i = 0; i < numPoints; ++i)
        curve.emplace_back (juce::jmap ((float) i / (float) (numPoints - 1), left, right), y);

    base = curve;
}

//==============================================================================
TraceDisplay::TraceDisplay (juce::OpenGLContext& contextOfPage, juce::Point<int> sizeOfPage)
    : context (contextOfPage), pageSize (sizeOfPage), lowestRow (sizeOfPage.y - 1)
{
}

void TraceDisplay::show (const std::vector<Trace>& newTraces)
{
    // Needs no lock: only the message thread writes the traces, and the render thread merely reads
    // them.
    if (newTraces == traces)
        return;

    {
        const std::scoped_lock guard (lock);
        traces = newTraces;
    }

    // Raised after the copy, so a frame that takes the flag finds the new traces.
    hasChanged = true;
    context.triggerRepaint();
}

void TraceDisplay::createShaders()
{
    program = createShaderProgram (context, vertexShader, fragmentShader);

    if (program == nullptr)
        return;

    glGenBuffers (1, &buffer);
    // The new buffer is empty, so traces from before must be uploaded again although they haven't
    // changed.
    hasChanged = true;
}

void TraceDisplay::release()
{
    // The buffer was generated only if the program could be built.
    if (program != nullptr)
        glDeleteBuffers (1, &buffer);

    program.reset();
}

void TraceDisplay::upload()
{
    vertices.clear();
    strips.clear();

    {
        const std::scoped_lock guard (lock);

        for (const auto& trace : traces)
        {
            const auto count = (GLsizei) trace.curve.size();

            if (! trace.areaColour.isTransparent())
            {
                // The strip alternates between curve and base, hence two vertices per point. A
                // trace of 100 points with area and line takes vertices 0 to 199 for the area and
                // 200 to 299 for the line.
                strips.push_back ({ GL_TRIANGLE_STRIP, (GLint) vertices.size(), 2 * count, trace.areaColour, 1.0f });

                for (size_t i = 0; i < trace.curve.size(); ++i)
                    vertices.insert (vertices.end(), { trace.curve[i], trace.base[i] });
            }

            if (! trace.lineColour.isTransparent())
            {
                strips.push_back ({ GL_LINE_STRIP, (GLint) vertices.size(), count, trace.lineColour, trace.lineWidth });
                vertices.insert (vertices.end(), trace.curve.begin(), trace.curve.end());
            }
        }
    }

    // Fills whichever buffer is bound, so render binds it before calling upload.
    glBufferData (GL_ARRAY_BUFFER, (GLsizeiptr) std::span (vertices).size_bytes(), vertices.data(), GL_DYNAMIC_DRAW);
}

void TraceDisplay::render (float scale)
{
    if (program == nullptr)
        return;

    glBindBuffer (GL_ARRAY_BUFFER, buffer);

    if (hasChanged.exchange (false))
        upload();

    const auto scaled = [scale] (int pixels) { return juce::roundToInt ((float) pixels * scale); };
    glEnable (GL_SCISSOR_TEST);
    // OpenGL counts rows from the bottom. On a page 310 high with lowest row 249, 60 rows are cut
    // off, which is 120 pixels at scale 2.
    glScissor (0, scaled (pageSize.y - 1 - lowestRow), scaled (pageSize.x), scaled (pageSize.y));
    glEnable (GL_MULTISAMPLE);
    glEnable (GL_BLEND);
    glBlendFuncSeparate (GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);    // stays opaque

    program->use();
    program->setUniform ("pageSize", (float) pageSize.x, (float) pageSize.y);

    const auto position = (GLuint) glGetAttribLocation (program->getProgramID(), "position");
    glVertexAttribPointer (position, 2, GL_FLOAT, GL_FALSE, sizeof (juce::Point<float>), nullptr);
    glEnableVertexAttribArray (position);

    for (const auto& [mode, first, count, colour, width] : strips)
    {
        program->setUniform ("sourceColour", colour.getFloatRed(), colour.getFloatGreen(), colour.getFloatBlue(),
                             colour.getFloatAlpha());
        glLineWidth (width * scale);
        glDrawArrays (mode, first, count);
    }

    glDisableVertexAttribArray (position);
    glBindBuffer (GL_ARRAY_BUFFER, 0);
    // Left on, it would also clip whatever is drawn next in this context.
    glDisable (GL_SCISSOR_TEST);
    glUseProgram (0);
}

}
