/*
 * Hosts a preset browser, itself a member of the window, and readies it for each showing.
 */
#include "ui/presets/browser/QvPresetLoadingWindow.h"

namespace norx
{

QvPresetLoadingWindow::QvPresetLoadingWindow (PresetLibraries& libraries, PresetKind kind, const UserSettings& settings,
                                              std::function<void()> whenLoaded)
    : QvWindowWhite ("presetWindow"), content (*this, libraries, kind, std::move (whenLoaded)),
      tooltips (*this, settings)
{
    setContentNonOwned (&content, true);
}

// The content is destroyed before the base class, so the window must let go of it here.
QvPresetLoadingWindow::~QvPresetLoadingWindow() { clearContentComponent(); }

void QvPresetLoadingWindow::rescan()
{
    setLeastSize (content.description.minimumWidth, 400);
    content.prepareToOpen();
}

}
