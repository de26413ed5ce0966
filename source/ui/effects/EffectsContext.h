#pragma once

#include "core/FxDisplays.h"
#include "ui/kit/ParameterBinding.h"
#include "ui/presets/PresetContext.h"

namespace norx
{

/** What the effects page and its four editors may touch. They change the sound only through parameters.
    Message thread: what they draw on the OpenGL thread, they have copied here first. */
struct EffectsContext
{
    MoxParameterList& parameters;            // with the host's tempo
    ControlContext controls;
    FxDisplays displays;
    EditorState& editorState;                // which editor shows
    PresetContext presets;                   // each editor has a bar
};

}
