#pragma once

#include "ui/effects/common/EffectEditorBase.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/gl/OpenGLComponent.h"

namespace norx
{

/** The four effect editors, one at a time, and the buttons that choose among them. An editor is built when it is
    first shown. Its OpenGL context draws the one that shows, and only when something has changed. */
class QvFXPanelV1 : public OpenGLComponent
{
public:
    explicit QvFXPanelV1 (const EffectsContext&);
    ~QvFXPanelV1() override;

    /** The one that was chosen last, also in an earlier window. */
    void showCurrentEditor();

    /** Stops every timer, and all measuring in the rack. */
    void hideAllEditors();

    void refreshEchoTempo();

private:
    using Choice = EditorState::EffectEditor;

    std::unique_ptr<EffectEditorBase> createEditor (Choice);

    const EffectsContext context;
    std::array<std::unique_ptr<EffectEditorBase>, 4> editors;
    ControlSet controls { *this };
    std::vector<FXRadioButton*> buttons;
};

}
