/*
 * Shows one of four effect editors in a shared OpenGL context and lets a column of buttons choose
 * among them. The choice lives in the editor state, outside the panel; a button writes it there
 * and showCurrentEditor then brings buttons and editors into line with it. Editors stay in their
 * array once built, so switching back only changes visibility, which in turn starts and stops
 * their displays.
 */
#include "ui/effects/QvFXPanelV1.h"

#include "ui/effects/compressor/QvCompUIV1.h"
#include "ui/effects/echo/QvDelayUIV1.h"
#include "ui/effects/equaliser/QvEQUIV1.h"
#include "ui/effects/reverb/QvReverbUIV1.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"

namespace norx
{

using namespace BinaryData;

namespace
{

// In the order of EditorState::EffectEditor.
// clang-format off
constexpr ControlSpec buttonRows[] =
{
    { FXMenuComp_png,   { 13, 52, 35, 35 },  "Compressor" },
    { FXMenuEQ_png,     { 13, 107, 35, 35 }, "EQ" },
    { FXMenuDelay_png,  { 13, 162, 35, 35 }, "Echo" },
    { FXMenuReverb_png, { 13, 218, 35, 35 }, "Reverb" }
};
// clang-format on

}

QvFXPanelV1::QvFXPanelV1 (const EffectsContext& effects)
    : context (effects), buttons (controls.addAll<FXRadioButton> (buttonRows))
{
    setBounds (EffectEditorBase::page);
    setLookAndFeel (&getLookAndFeelV1());
    context.displays.getEchoSendLock() = false;         // unlike the reverb's, it lasts for one window

    for (size_t i = 0; i < buttons.size(); ++i)
    {
        buttons[i]->onClick = [this, i] {
            context.editorState.effectEditor = (Choice) i;
            showCurrentEditor();
        };
    }
}

// Members are destroyed after this body, so OpenGL is stopped while the editors still exist.
QvFXPanelV1::~QvFXPanelV1() { stopOpenGL(); }

std::unique_ptr<EffectEditorBase> QvFXPanelV1::createEditor (Choice choice)
{
    switch (choice)
    {
        case Choice::compressor: return std::make_unique<QvCompUIV1> (context, getContext());
        case Choice::equaliser: return std::make_unique<QvEQUIV1> (context, getContext());
        case Choice::echo: return std::make_unique<QvDelayUIV1> (context, getContext());
        // Leaves the switch for the final return, which gives every path a result.
        case Choice::reverb: break;
    }

    return std::make_unique<QvReverbUIV1> (context, getContext());
}

void QvFXPanelV1::showCurrentEditor()
{
    const auto current = (size_t) context.editorState.effectEditor;

    if (auto& editor = editors[current]; editor == nullptr)
    {
        editor = createEditor ((Choice) current);
        // Added hidden, so that setVisible below is a real change and reaches the editor's
        // visibilityChanged. Position 0 puts it at the back, behind the buttons.
        addChildComponent (*editor, 0);
    }

    setDrawnPart (*editors[current]);

    for (size_t i = 0; i < editors.size(); ++i)
    {
        buttons[i]->setToggleState (i == current, juce::dontSendNotification);

        if (editors[i] != nullptr)
            editors[i]->setVisible (i == current);
    }
}

void QvFXPanelV1::hideAllEditors()
{
    for (auto& editor : editors)
        if (editor != nullptr)
            editor->setVisible (false);
}

void QvFXPanelV1::refreshEchoTempo()
{
    // An echo editor that hasn't been built is a null pointer, for which the cast gives null too.
    if (auto* echo = dynamic_cast<QvDelayUIV1*> (editors[(size_t) Choice::echo].get()))
        echo->refreshTempoDisplay();
}

}
