#pragma once

#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/QvWindowWhite.h"
#include "ui/presets/browser/PresetContent.h"

namespace norx
{

/** The window around a preset browser of any kind. Closing it only hides it. */
class QvPresetLoadingWindow : public QvWindowWhite
{
public:
    QvPresetLoadingWindow (PresetLibraries&, PresetKind, const UserSettings&, std::function<void()> whenLoaded);
    ~QvPresetLoadingWindow() override;

    /** Before each showing: reads the disk again, and fits the window to the display. */
    void rescan();

private:
    PresetContent content;
    QvTooltipWindow tooltips;
};

}
