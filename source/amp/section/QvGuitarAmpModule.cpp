/*
 * Puts the pedal and the selected amplifier in front of the mixer of the base class. It also
 * brings all settings to rest by rendering silence, and lets time pass for the chorus when no
 * block is rendered.
 */
#include "amp/section/QvGuitarAmpModule.h"

namespace norx
{

QvGuitarAmpModule::QvGuitarAmpModule()
{
    addChild (pedals);
    addChild (amps);
    selectAmp (tweed57Index);
}

void QvGuitarAmpModule::selectAmp (int index) { amps.select (std::clamp (index, 0, (int) rectifierIndex)); }

void QvGuitarAmpModule::playAmplifier (const Block& block)
{
    pedals.process (block);
    amps.process (block);
}

void QvGuitarAmpModule::skip (int numSamples)
{
    // Only the chorus is moved on here, and only if it would be heard.
    if (isEnabled() && getCurrentAmp() == jazz120Index && jazz120.isChorusOn())
        jazz120.chorus.skip (numSamples);
}

void QvGuitarAmpModule::finishChanges()
{
    // Both switches are turned on so that the silence passes through pedal and amplifier too;
    // their states return afterwards.
    const auto isOn = isEnabled(), isPedalOn = pedals.isEnabled();
    setEnabled (true);
    pedals.setEnabled (true);
    reset();

    // Every knob, fade and filter glides to where it was set; the longest of them take 0.1 s.
    std::array<float, maxBlockSize> left, right;
    float* const silence[] { left.data(), right.data() };
    // Whole blocks are rendered, so the run lasts at least 0.15 s, longer than the longest glide.
    for (auto remaining = (int) (0.15f * sampleRate); remaining > 0; remaining -= maxBlockSize)
    {
        left.fill (0.0f);
        right.fill (0.0f);
        process ({ maxBlockSize, silence });
    }

    setEnabled (isOn);
    pedals.setEnabled (isPedalOn);
    // Clears what the silent run left behind, after the switches are back.
    reset();
}

}
