#pragma once

#include "ui/effects/common/EffectEditorBase.h"
#include "ui/effects/compressor/CPointPanel.h"
#include "ui/effects/compressor/WaveUIGL.h"
#include "ui/kit/displays/Meters.h"

namespace norx
{

/** The compressor's editor: its curve, what it did to the level in the last seconds, and three meters. */
class QvCompUIV1 final : public EffectEditorBase
{
public:
    QvCompUIV1 (const EffectsContext&, juce::OpenGLContext&);
    ~QvCompUIV1() override;

    void timerCallback() override;

private:
    void refresh() override;
    void setLive (bool) override;
    void showOnMeters (const QvCompressorV1::HistoryPoint&);

    static constexpr float floorDb = CompressorHistories::floorDb;
    static constexpr QvCompressorV1::HistoryPoint silence { { floorDb, floorDb }, { floorDb, floorDb }, 0.0f };

    CPointPanel curvePanel { values };
    WaveUIGL history { display };
    FXMeter &inputMeter, &reductionMeter, &outputMeter;

    QvCompressorV1::HistoryPoint levels = silence;      // a tick that finds no new ones repeats them
    int ticks = 0;
};

}
