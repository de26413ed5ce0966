#pragma once

#include "ui/effects/QvFXPanelV1.h"
#include "ui/kit/EditorUpdateListener.h"
#include "ui/kit/PageRoles.h"
#include "ui/kit/windows/QvTooltipWindow.h"

namespace norx
{

/** The effects page as the window sees it. Hidden, it has no timer running and the rack measures nothing. */
class FXPanelWrapped : public juce::Component, public EditorUpdateListener, public OpenGLPage
{
public:
    explicit FXPanelWrapped (const EffectsContext&);

    void startOpenGL() override;
    void stopOpenGL() override;
    void editorUpdated (EditorUpdate) override;
    void visibilityChanged() override;

private:
    const UserSettings& settings;
    QvFXPanelV1 panel;
    std::optional<QvTooltipWindow> tooltips;        // the window's own would lie behind what OpenGL draws
};

}
