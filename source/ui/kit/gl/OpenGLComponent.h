#pragma once

#include "ui/kit/gl/GLSubComponent.h"

namespace norx
{

/** A page of which one part at a time is drawn with OpenGL, under the ordinary children. Where it is stopped, or no
    context can be had, the parts paint their pictures. A new frame comes when something is repainted, or after
    getContext().triggerRepaint().

    A subclass stops it first thing in its destructor: the render thread uses its members. */
class OpenGLComponent : public juce::Component, private juce::OpenGLRenderer
{
public:
    OpenGLComponent();
    ~OpenGLComponent() override;

    void startOpenGL();
    void stopOpenGL();                  // returns when the render thread has let go of everything
    bool isOpenGLActive() const noexcept { return openGLActive; }

protected:
    juce::OpenGLContext& getContext() noexcept { return context; }

    /** Draws this part from now on, in place of the one before. It isn't owned, and may go only after a stop. */
    void setDrawnPart (GLSubComponent&);

    //==== render thread
    void newOpenGLContextCreated() override;
    void renderOpenGL() override;
    void openGLContextClosing() override;

private:
    juce::OpenGLContext context;
    std::atomic<GLSubComponent*> drawnPart { nullptr };
    juce::Array<GLSubComponent*> preparedParts;     // the render thread's: they have resources in its context
    bool openGLActive = false;
};

}
