/*
 * Passes each block of the voices' sound, in place, through stereo image, amplifier, doubling
 * delay, effects and output volume. Amplifier and effects sit behind sleep timers; when a timer
 * doesn't run its section, the section is told how many frames it missed. Resets and finished
 * changes wake both timers.
 */
#include "core/SoundPath.h"

#include "base/parameters/ParameterTable.h"

namespace norx
{

void SoundPath::process (float* const* sides, int count)
{
    stereoImage.process (sides, count);
    playAmplifier (sides, count);
    delayDoubledNotes (sides[1], count);
    playEffects (sides, count);
    // takeNewNote() clears its flag, so it may be asked only once a block; a second caller would
    // miss the note.
    volume.process (sides, count, voices.takeNewNote());
}

//==============================================================================
SoundPath::SoundPath (const ParameterAccess& p, NorxConfigurator& v, QvGuitarAmpModule& a, QvFxModuleV1& e)
    : parameters (p), voices (v), ampSection (a), effectsRack (e), stereoImage (p), volume (p)
{
}

void SoundPath::playAmplifier (float* const* sides, int count)
{
    const auto play = [&] { ampSection.process ({ count, sides }); };
    // The amplifier always counts as at rest here, whereas the effects are asked with isAtRest().
    if (! ampSleep.run (count, 2, sides, true, play))
        ampSection.skip (count);
}

/** The second guitar comes a little later than the first. */
void SoundPath::delayDoubledNotes (float* rightSide, int count)
{
    doublingDelay.setDelay (getDoublingDelay());
    doublingDelay.process (count, rightSide);
}

int SoundPath::getDoublingDelay() const
{
    // A width of 25 ms at 48000 Hz gives 1200 samples. With doubling off the delay is zero.
    return parameters.parameterOn ("M-Doubling Tog"_param)
             ? (int) (parameters.parameterValue ("M-Doubling Wid"_param) / 1000.0f * (float) sampleRate)
             : 0;
}

void SoundPath::playEffects (float* const* sides, int count)
{
    const auto play = [&] { effectsRack.process ({ count, sides }); };
    if (! effectsSleep.run (count, 2, sides, effectsRack.isAtRest(), play))
        effectsRack.skip (count);
}

//==============================================================================
void SoundPath::setSampleRate (double engineRate)
{
    sampleRate = engineRate;
    stereoImage.setSampleRate (engineRate);
    ampSection.setSampleRate ((float) engineRate);
    effectsRack.prepare (engineRate);
    volume.setSampleRate (engineRate);
    for (auto* sleep : { &ampSleep, &effectsSleep })
        sleep->setSampleRate ((float) engineRate);
}

void SoundPath::reset()
{
    stereoImage.reset();
    ampSection.reset();
    // The delay is set before it is cleared, so that it starts out with the current width.
    doublingDelay.setDelay (getDoublingDelay());
    doublingDelay.reset();
    effectsRack.reset();
    wakeAmplifier();
    wakeEffects();
}

void SoundPath::finishChanges()
{
    ampSection.finishChanges();
    doublingDelay.setDelay (getDoublingDelay());
    doublingDelay.reset();
    effectsRack.finishChanges();
    wakeAmplifier();
    wakeEffects();
}

void SoundPath::setOffline (bool isOffline)
{
    ampSection.setOffline (isOffline);
    effectsRack.setOffline (isOffline);
}

}
