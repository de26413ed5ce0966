#pragma once

#include "ui/editor/amp/QvAmpCabPanel.h"
#include "ui/editor/amp/QvAmpHeadPanel.h"
#include "ui/kit/ShowingWatcher.h"
#include "ui/kit/buttons/PlainToggles.h"

namespace norx
{

/** The amp page, 1280 x 640: the head view or the cabinet view above a bar with the section's switch, its presets, the
    value label and the meters of its input and output. The section measures only the levels that are on the screen. */
class QvAmpPanel : public juce::Component, private juce::Timer
{
public:
    QvAmpPanel (const AmpPageContext&, std::unique_ptr<juce::Component> ampPresetBar);
    ~QvAmpPanel() override;

    void paint (juce::Graphics&) override;

private:
    void addBottomBar();
    void showView (EditorState::AmpView);
    void updateMetering();
    void setMetering (bool ofSection, bool ofChannels);
    std::array<AmpHistory*, 4> getChannelMeters() const;
    void timerCallback() override;

    const AmpPageContext context;
    const juce::Image background;
    ValueLabel valueLabel;
    PicturePreloader::Kept picturesOfCabinetView;
    std::optional<QvAmpCabPanel> cabinetView;           // built when it is first shown
    QvAmpHeadPanel headView;
    QvRadioGroup viewButtons;
    ControlSet controls;
    const std::unique_ptr<juce::Component> presetBar;
    FXMeter *inputMeter = nullptr, *outputMeter = nullptr;
    ShowingWatcher watcher { *this, [this] (bool) { updateMetering(); } };
};

}
