#pragma once

#include "ui/editor/settings/SettingsPage.h"
#include "ui/kit/EditorUpdateListener.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/windows/ClickFocusKeeper.h"
#include "ui/kit/windows/QvTooltipWindow.h"

namespace norx
{

/** The settings window, 620 x 605, with its five pages. Closing it, also with Escape, only hides it: its owner puts it
    on the desktop and deletes it. */
class QvSettingsPanelV1 : public WhiteComponent, public EditorUpdateListener
{
public:
    explicit QvSettingsPanelV1 (const SettingsContext&);

    void editorUpdated (EditorUpdate) override;
    void paint (juce::Graphics&) override;
    bool keyPressed (const juce::KeyPress&) override;
    void userTriedToCloseWindow() override { setVisible (false); }

private:
    void buildPages();
    void showPage (int index);

    const SettingsContext context;
    const juce::Image icon;
    std::array<std::unique_ptr<SettingsPage>, 5> pages;
    QvRadioGroup tabs;
    ControlSet controls { *this };
    QvTooltipWindow tooltips;
    ClickFocusKeeper focusKeeper { *this };
};

}
