#pragma once

#include "ui/editor/samples/QvSampleEditor.h"
#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/QvWindowWhite.h"

namespace norx
{

/** The window in which takes are tuned. It asks before it closes on edits that weren't saved; they stay in the takes
    either way. */
class QvSampleEditorWindowV1 : public QvWindowWhite
{
public:
    explicit QvSampleEditorWindowV1 (const PresetContext&);

    void closeButtonPressed() override;

private:
    const PresetContext context;
    QvSampleEditor editor;
    QvTooltipWindow tooltips;
};

}
