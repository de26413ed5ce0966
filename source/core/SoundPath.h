#pragma once

#include "amp/fx/QvFxModuleV1.h"
#include "amp/section/QvGuitarAmpModule.h"
#include "core/NorxConfigurator.h"
#include "core/OutputVolume.h"
#include "core/StereoImage.h"
#include "dsp/FadingDelay.h"
#include "dsp/SleepTimer.h"
#include "sampler/voices/VoiceOutput.h"

namespace norx
{

/** The way of the sound from the voices to the output: process() lists what it passes. */
class SoundPath : public VoiceOutput
{
public:
    SoundPath (const ParameterAccess&, NorxConfigurator&, QvGuitarAmpModule&, QvFxModuleV1&);

    //==== while no audio runs
    void setSampleRate (double engineRate);      // before a reset
    void finishChanges();                        // what was set is in force, and nothing rings any more

    //==== audio thread
    void process (float* const* sides, int count) override;
    void reset();                                // nothing rings any more
    void setOffline (bool);

    /** Amplifier or effects were changed: they glide there before the next note, not with it. */
    void wakeAmplifier() { ampSleep.wake(); }
    void wakeEffects() { effectsSleep.wake(); }

private:
    void playAmplifier (float* const* sides, int count);
    void delayDoubledNotes (float* rightSide, int count);
    void playEffects (float* const* sides, int count);
    int getDoublingDelay() const;                // of the right side, in samples

    const ParameterAccess& parameters;
    NorxConfigurator& voices;
    QvGuitarAmpModule& ampSection;
    QvFxModuleV1& effectsRack;

    StereoImage stereoImage;
    FadingDelay doublingDelay { 24000 };         // 50 ms at any rate the engine runs at
    OutputVolume volume;
    double sampleRate = 44100.0;

    // Longer than the room rings and the slowest knob glides, at -120 dB. The engine and its clocks never sleep.
    SleepTimer ampSleep { 1.5f, 1.0e-6f }, effectsSleep { 1.5f, 1.0e-6f };
};

}
