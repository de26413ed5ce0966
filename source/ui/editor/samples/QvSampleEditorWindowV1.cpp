#include "ui/editor/samples/QvSampleEditorWindowV1.h"

#include "sampler/QvSamplerEngine.h"
#include "ui/presets/PresetActions.h"

namespace norx
{

QvSampleEditorWindowV1::QvSampleEditorWindowV1 (const PresetContext& contextToUse, QvSamplerEngine& sampler)
    : QvWindowWhite ("Edit"), context (contextToUse), engine (sampler), editor (context, sampler.getDatabase(), *this),
      tooltips (*this, context.parameters.settings)
{
    setContentNonOwned (&editor, true);
    setLeastSize (550, 300);
}

void QvSampleEditorWindowV1::editorUpdated (EditorUpdate update)
{
    if (update == EditorUpdate::SampleRowChanged)
        editor.selectTake (engine.getLastNotifiedZone());
}

void QvSampleEditorWindowV1::closeButtonPressed()
{
    showPresetUnsavedWarning (*this, context.libraries, PresetKind::SampleTuning, [this] {
        context.editorState.tuningSaved = true;
        QvWindowWhite::closeButtonPressed();
    });
}

}
