#pragma once

#include "amp/nodes/SwitchableAmpProcessor.h"
#include "amp/section/QvDI.h"
#include "amp/section/QvMicCab.h"
#include "amp/section/QvRoomEffect.h"

namespace norx
{

/** The mixer around an amplifier: it turns the dry guitar into the sound of a miked amp. Two microphones hear the
    cabinet, the room channel hears the microphones, the direct channel carries the dry guitar beside them.

    setEnabled() switches the section with a fade of 0.4 s, setVolume() and setPan() are its master level and balance.
    Set on the audio thread, between blocks; metering and the levels are the message thread's. */
class QvAmpModule : public SwitchableAmpProcessor, public MixableChannelGain, public Panning, public AmpHistory
{
public:
    using AmpProcessor::setSampleRate;

    QvMicCab mic1 { 1, 0 }, mic2 { 1, 0 };
    QvRoomEffect room;
    QvDI direct;

    /** Both microphones stand in front of the same cabinet. */
    void selectCabinet (int index);

    /** Whether the microphones are in the mix. The room hears them in any case. */
    void setMicsHeard (bool areHeard) { micsLevel.setTargetValue (areHeard ? 1.0f : 0.0f); }

protected:
    QvAmpModule();

    /** Pedal and amplifier, in place. */
    virtual void playAmplifier (const Block&) = 0;

private:
    void rateChanged() override;
    void processBlock (const Block&) override;
    void run (const Block&) override;
    void mixChannels (int numSamples, float* const* output);
    void applyMaster (int numSamples, float* const* output);

    juce::SmoothedValue<float> micsLevel { 1.0f };
    std::array<float, maxBlockSize> ampLeft, ampRight, secondSide;
    bool hasRun = false;        // in the present block
};

}
