#include "ui/presets/browser/QvPresetLoadingWindow.h"

#include "ui/kit/Screen.h"

namespace norx
{

QvPresetLoadingWindow::QvPresetLoadingWindow (PresetLibraries& libraries, PresetKind kind, const UserSettings& settings,
                                              std::function<void()> whenLoaded)
    : QvWindowWhite ("presetWindow"), content (*this, libraries, kind, std::move (whenLoaded)),
      tooltips (*this, settings)
{
    setContentNonOwned (&content, true);
}

QvPresetLoadingWindow::~QvPresetLoadingWindow()
{
    clearContentComponent();
}

void QvPresetLoadingWindow::rescan()
{
    const auto display = getMainDisplayArea();
    setResizeLimits (std::min (content.description.minimumWidth, display.getWidth()),
                     std::min (400, display.getHeight()), display.getWidth(), display.getHeight());

    content.rescan (false);
}

}
