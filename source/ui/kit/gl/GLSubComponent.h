#pragma once

#include <juce_opengl/juce_opengl.h>

namespace norx
{

/** A part of an OpenGLComponent: its background is drawn by the render thread, which a subclass may let draw more, or
    painted while there is none. */
class GLSubComponent : public juce::Component
{
public:
    GLSubComponent (juce::OpenGLContext&, const juce::Image& background);

    void paint (juce::Graphics&) override;

    //==== render thread
    virtual void createGLResources();
    virtual void releaseGLResources();

    /** The part fills the viewport. */
    virtual void render (juce::Point<int> viewportSize);

private:
    juce::OpenGLContext& context;
    const juce::Image background;

    std::unique_ptr<juce::OpenGLShaderProgram> program;     // null: it couldn't be built, and nothing is drawn
    GLuint texture = 0, corners = 0;
};

}
