#pragma once

#include "ui/editor/settings/SettingsPage.h"

namespace norx
{

/** Windows, animations, OpenGL and tooltips; language, keyboard skin and scale. OpenGL and scale take effect when the
    plug-in's window is next opened. */
class DisplayPage : public SettingsPage
{
public:
    DisplayPage (juce::Component& window, const SettingsContext&);

private:
    void addSwitches();
    void addLists();
};

}
