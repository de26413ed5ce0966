#pragma once

#include "ui/effects/common/EffectEditorBase.h"
#include "ui/effects/echo/DelayGLCore.h"
#include "ui/effects/echo/PointsPanel.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/displays/Meters.h"

namespace norx
{

/** The echo's editor: its taps between the two level rings, and below them one row of controls, which shows the tap
    that is selected there. */
class QvDelayUIV1 final : public EffectEditorBase
{
public:
    QvDelayUIV1 (const EffectsContext&, juce::OpenGLContext&);
    ~QvDelayUIV1() override;

    /** The host's tempo while the echo follows it, else the user's own. */
    void refreshTempoDisplay();

    void timerCallback() override;

private:
    void refresh() override;
    void setLive (bool) override;
    void addGridBox();
    void updateTapControls();

    PointsPanel tapPanel { values };
    DelayGLCore rings { display };

    FXMeter &inputMeter, &reverbSendMeter, &sendMeter;
    QvTextSlider& tempoField;
    FXLabel& tapName;
    FXClickButton& removeButton;
    std::vector<FXStateButton*> tapSwitches;
    std::vector<QvTextSlider*> tapFields;
};

}
