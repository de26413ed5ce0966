#pragma once

#include "ui/editor/samples/QvSampleEditor.h"
#include "ui/kit/EditorUpdateListener.h"
#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/QvWindowWhite.h"

namespace norx
{

class QvSamplerEngine;

/** The window in which takes are tuned; playing a note selects the take that sounded. It asks before it closes on
    edits that weren't saved; they stay in the takes either way. */
class QvSampleEditorWindowV1 : public QvWindowWhite, public EditorUpdateListener
{
public:
    QvSampleEditorWindowV1 (const PresetContext&, QvSamplerEngine&);

    void editorUpdated (EditorUpdate) override;
    void closeButtonPressed() override;

private:
    const PresetContext context;
    const QvSamplerEngine& engine;
    QvSampleEditor editor;
    QvTooltipWindow tooltips;
};

}
