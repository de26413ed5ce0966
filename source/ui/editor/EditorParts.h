#pragma once

#include "ui/editor/PageContexts.h"
#include "ui/performance/PageNavigator.h"
#include "ui/riff/RiffPageContext.h"

namespace norx
{

class Norx3AudioProcessor;
struct Instrument;

/** All that the parts of the window may ask of it. */
class EditorShell : public AssignmentWindowOpener, public PageNavigator, public RiffPageAccess, public RiffPageWindow
{
};

/** The one place where the window's parts are made, each with the share of the instrument that it may touch.

    The window places, shows and deletes them as plain components. It hands every update to those that are
    EditorUpdateListeners, and looks for the roles of PageRoles.h. Message thread. */
class EditorParts
{
public:
    using Part = std::unique_ptr<juce::Component>;

    EditorParts (Norx3AudioProcessor&, EditorShell&);

    /** The riff page is also a RiffPageAccess: the window shows it where that is asked for, and passes the call on. */
    Part createPage (EditorState::Page) const;

    Part createPresetBar() const;
    Part createSettingsWindow() const; // see SideWindow for these two
    Part createSampleMapWindow() const;

    ControlContext getControlContext() const;
    GuitarViewContext getGuitarContext() const;
    PresetContext getPresetContext() const;

private:
    Part createAmpPage() const;

    Norx3AudioProcessor& processor;
    Instrument& instrument;
    EditorShell& shell;
};

}
