#pragma once

#include "base/files/UserSettings.h"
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
        return settings.tooltipsDisabled || ! isNearestTo (component) ? juce::String()
                                                                      : TooltipWindow::getTipFor (component);
    }

    /** Of every component in the process. The framework looks only at those of its own window: a tip would stay when
        the pointer has gone to another one at once. */
    void mouseEnter (const juce::MouseEvent& e) override
    {
        if (e.eventComponent == this || e.eventComponent->getPeer() != getPeer())
            hideTip();
    }

private:
    /** A page may have tooltips of its own. */
    bool isNearestTo (const juce::Component& component) const
    {
        for (auto* holder = &component; holder != nullptr; holder = holder->getParentComponent())
            for (auto* child : holder->getChildren())
                if (dynamic_cast<QvTooltipWindow*> (child) != nullptr)
                    return child == this;

        return true;
    }

    const UserSettings& settings;
};

}
