/*
 * Passes the window's page events on to the effects panel, and keeps a tooltip window for the
 * panel between the start and the stop of OpenGL.
 */
#include "ui/effects/FXPanelWrapped.h"

namespace norx
{

FXPanelWrapped::FXPanelWrapped (const EffectsContext& context) : settings (context.parameters.settings), panel (context)
{
    setSize (panel.getWidth(), panel.getHeight());
    addAndMakeVisible (panel);
}

void FXPanelWrapped::startOpenGL()
{
    panel.startOpenGL();

    if (panel.isOpenGLActive())
        tooltips.emplace (panel, settings);
}

void FXPanelWrapped::stopOpenGL()
{
    // The tooltips are attached to the panel, so they go before its context stops.
    tooltips.reset();
    panel.stopOpenGL();
}

void FXPanelWrapped::editorUpdated (EditorUpdate update)
{
    if (update == EditorUpdate::TempoChanged)
        panel.refreshEchoTempo();
}

void FXPanelWrapped::visibilityChanged()
{
    if (isVisible())
        panel.showCurrentEditor();
    else
        panel.hideAllEditors();
}

}
