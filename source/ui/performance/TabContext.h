#pragma once

#include "base/parameters/MoxParameterList.h"
#include "core/strumming/StrumAccess.h"
#include "core/TwLocalPluginController.h"
#include "core/state/DocumentValues.h"
#include "tab/player/QvTabPlayer.h"
#include "ui/kit/ParameterBinding.h"
#include "ui/performance/PageNavigator.h"
#include "ui/presets/RiffPageAccess.h"

namespace norx
{

/** What the tab page may touch. Message thread. */
struct TabContext
{
    MoxParameterList& parameters;
    ControlContext controls;
    TwLocalPluginController& controller;     // every seek goes this way
    QvTabPlayer& player;                     // loading, the song, the position, exports; never its clock
    DocumentValues& document;                // which file is open

    // A bar becomes a strum pattern, or the track a riff, and is then shown there.
    StrumAccess& strum;
    PageNavigator& pages;
    RiffPageAccess& riffPage;
};

}
