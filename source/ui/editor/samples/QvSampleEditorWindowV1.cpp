#include "ui/editor/samples/QvSampleEditorWindowV1.h"

#include "ui/kit/Screen.h"
#include "ui/presets/PresetActions.h"

namespace norx
{

QvSampleEditorWindowV1::QvSampleEditorWindowV1 (const PresetContext& contextToUse)
    : QvWindowWhite ("Edit"), context (contextToUse), editor (context, *this),
      tooltips (*this, context.parameters.settings)
{
    constexpr int leastWidth = 550, leastHeight = 300;
    const auto display = getMainDisplayArea();

    setContentNonOwned (&editor, true);
    setResizeLimits (leastWidth, leastHeight, std::max (leastWidth, display.getWidth()),
                     std::max (leastHeight, display.getHeight()));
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
