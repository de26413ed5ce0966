#pragma once

#include "ui/effects/common/EffectEditorBase.h"
#include "ui/effects/reverb/IRSpectrumUI.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/displays/Meters.h"

namespace norx
{

/** The reverb's editor: the choice of a room, what shapes its response, a picture of that, and two meters. */
class QvReverbUIV1 final : public EffectEditorBase
{
public:
    QvReverbUIV1 (const EffectsContext&, juce::OpenGLContext&);
    ~QvReverbUIV1() override;

    void timerCallback() override;

private:
    void refresh() override;
    void setLive (bool) override;
    void addShapingControls();
    void showResponse();

    IRSpectrumUI spectrum;
    FXMeter &inputMeter, &outputMeter;
    FXLabel& roomName;
    std::vector<FXRadioButton*> roomButtons;

    /** What the picture shows: the settings without their pre-delay, and the user's file. */
    std::optional<std::pair<ReverbSettings, juce::String>> analysed;
};

}
