#pragma once

#include <juce_opengl/juce_opengl.h>

#include <mutex>

namespace norx
{

/** A curve and the area between it and its base, in pixels of the page. What is transparent isn't drawn. */
struct Trace
{
    using Points = std::vector<juce::Point<float>>;

    juce::Colour areaColour, lineColour;
    float lineWidth = 1.0f;
    Points curve {}, base {};           // a base has a point for each of the curve's

    /** How a unit's input and output look: white, the output's line the brighter one. */
    static Trace forInput();
    static Trace forOutput (float width);

    /** Spreads the points evenly from left to right, with curve and base at the same height. */
    void layFlat (int numPoints, float left, float right, float y);

    bool operator== (const Trace&) const = default;
};

/** Draws an editor's histories or spectra with OpenGL: one program and one buffer, which last as long as the context.
    It asks for a frame only when there is something new to see. */
class TraceDisplay
{
public:
    TraceDisplay (juce::OpenGLContext&, juce::Point<int> sizeOfPage);

    //==== message thread
    /** Nothing is drawn below this row of the page. */
    void setLowestRow (int row) noexcept { lowestRow = row; }

    void show (const std::vector<Trace>&);
    void clear() { show ({}); }
    const std::vector<Trace>& getTraces() const noexcept { return traces; }

    //==== render thread
    void createShaders();
    void render (float scale);
    void release();

private:
    struct Strip
    {
        GLenum mode;
        GLint first;
        GLsizei count;
        juce::Colour colour;
        float width;
    };

    void upload();

    juce::OpenGLContext& context;
    const juce::Point<int> pageSize;
    std::atomic<int> lowestRow;

    std::mutex lock;                    // held while the traces are copied, in or out
    std::vector<Trace> traces;
    std::atomic<bool> hasChanged { false };

    std::unique_ptr<juce::OpenGLShaderProgram> program;     // null: it couldn't be built, and nothing is drawn
    GLuint buffer = 0;
    Trace::Points vertices;
    std::vector<Strip> strips;
};

}
