#pragma once

#include "base/UserSettings.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"

namespace norx
{

/** The tooltips of one window. It follows the user's setting by itself. */
class QvTooltipWindow : public juce::TooltipWindow
{
public:
    QvTooltipWindow (juce::Component& window, const UserSettings& userSettings, int delayMs = 700)
        : TooltipWindow (&window, delayMs), settings (userSettings)
    {
        setOpaque (false);
        setLookAndFeel (&getLookAndFeelWhite());
    }

    juce::String getTipFor (juce::Component& component) override
    {
        return settings.tooltipsDisabled ? juce::String() : TooltipWindow::getTipFor (component);
    }

private:
    const UserSettings& settings;
};

}
