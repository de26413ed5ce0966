#pragma once

#include "amp/fx/QvFxModuleV1.h"

namespace norx
{

/** The side of the effects rack that the message thread may touch; the units themselves are the audio thread's.
    Curves are drawn from the parameters (see FxRouting). Histories are switched on while their editor shows, and are
    drained, never reset. */
class FxDisplays
{
public:
    explicit FxDisplays (QvFxModuleV1& effectsRack) : rack (effectsRack) {}

    CompressorHistories& getCompressorHistories() const { return rack.compressor; }
    bool popCompressorPoint (QvCompressorV1::HistoryPoint& point) const
    {
        return rack.compressor.popHistoryPoint (point);
    }

    QvEQHistory& getEqualiserHistory() const { return rack.equaliser; }
    juce::ChangeBroadcaster& getSampleRateChanges() const { return rack.equaliser; }
    void soloBand (int bandIndex) const { rack.equaliser.soloBand (bandIndex); }    // -1: none
    int getSoloBand() const { return rack.equaliser.getSoloBand(); }

    EchoHistories& getEchoHistories() const { return rack.echo; }
    std::atomic<bool>& getEchoSendLock() const { return rack.echo.sendLock; }

    ReverbHistories& getReverbHistories() const { return rack.reverb; }
    std::atomic<bool>& getReverbSendLock() const { return rack.reverb.sendLock; }
    juce::String getUserImpulsePath() const { return rack.reverb.getUserImpulsePath(); }
    std::unique_ptr<ImpulseResponse> getImpulseView (const ReverbSettings& settings) const
    {
        return rack.reverb.getImpulseView (settings);
    }

private:
    QvFxModuleV1& rack;
};

}
