#include "ui/editor/samples/QvSampleEditorWindowV1.h"

#include "sampler/QvSamplerEngine.h"
#include "ui/kit/Screen.h"
#include "ui/presets/PresetActions.h"

namespace norx
{

QvSampleEditorWindowV1::QvSampleEditorWindowV1 (const PresetContext& contextToUse, QvSamplerEngine& sampler)
    : QvWindowWhite ("Edit"), context (contextToUse), engine (sampler), editor (context, sampler.getDatabase(), *this),
      tooltips (*this, context.parameters.settings)
{
    constexpr int leastWidth = 550, leastHeight = 300;
    const auto display = getMainDisplayArea();

    setContentNonOwned (&editor, true);
    setResizeLimits (leastWidth, leastHeight, std::max (leastWidth, display.getWidth()),
                     std::max (leastHeight, display.getHeight()));
}

void QvSampleEditorWindowV1::editorUpdated (EditorUpdate update)
{
    if (update == EditorUpdate::SampleRowChanged)
        editor.selectTake (engine.getLastNotifiedZone());
}

void QvSampleEditorWindowV1::closeButtonPressed()
{
    showPresetUnsavedWarning (*this, context.libraries, PresetKind::SampleTuning, [this]
    {
        context.editorState.tuningSaved = true;
        QvWindowWhite::closeButtonPressed();
    });
}

}
