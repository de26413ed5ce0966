/*
 * Compiles a vertex and a fragment shader, translated for the GLSL version in use, and links them
 * into a program for the given context.
 */
#pragma once

#include <juce_opengl/juce_opengl.h>

namespace norx
{

/** Null where the system refuses a shader. Render thread. */
inline std::unique_ptr<juce::OpenGLShaderProgram> createShaderProgram (juce::OpenGLContext& context,
                                                                       const char* vertexShader,
                                                                       const char* fragmentShader)
{
    using Helpers = juce::OpenGLHelpers;
    auto program = std::make_unique<juce::OpenGLShaderProgram> (context);

    /* The first step that fails ends the chain, and the unfinished program is destroyed on return,
       so a caller need only test for null. */
    const auto isBuilt = program->addVertexShader (Helpers::translateVertexShaderToV3 (vertexShader))
                      && program->addFragmentShader (Helpers::translateFragmentShaderToV3 (fragmentShader))
                      && program->link();

    return isBuilt ? std::move (program) : nullptr;
}

}
