/*
 * Each frame reads the echo from the memory, writes the input plus the fed back echo into it, and
 * adds the filtered, panned echo to the output. The filters sit outside the feedback loop, so a
 * repeat is filtered once, however often it has gone round. Setters only move targets, which
 * process() approaches frame by frame. Length changes wait for followLength() at the start of a
 * block, which either crossfades between two read positions or fades down, clears the memory and
 * fades up.
 */
#include "amp/fx/DelayTap.h"

#include "dsp/Decibels.h"
#include "dsp/filters/RBJBiquad.h"

namespace norx
{

namespace
{
constexpr double presenceSeconds = 0.005;
constexpr int lengthFadeSamples = 2048;
constexpr int filterGlideSamples = 1024;
}

DelayTap::DelayTap() { setSampleRate (sampleRate); }

//==============================================================================
void DelayTap::setFeedback (float percent)
{
    // The limit of 95 % keeps the loop gain below one, so that the echoes die away.
    if (takeValue (feedbackPercent, percent, 0.0f, 95.0f))
        feedback.setTargetValue (feedbackPercent * 0.01f);
}

void DelayTap::setPan (float percent)
{
    if (takeValue (pan, percent, -100.0f, 100.0f))
        updateGains();
}

void DelayTap::setVolumeDb (float decibels)
{
    if (takeValue (volumeDb, decibels, -60.0f, 6.0f))
        updateGains();
}

void DelayTap::updateGains()
{
    const auto volume = gainFromDecibels (volumeDb);
    // A balance rather than a pan law: the centre leaves both sides at full volume, and turning to
    // one side only lowers the other. A pan of 50 gives 0.5 on the left and 1 on the right.
    gainLeft.setTargetValue (volume * std::min (1.0f, 1.0f - pan * 0.01f));
    gainRight.setTargetValue (volume * std::min (1.0f, 1.0f + pan * 0.01f));
}

void DelayTap::setLowCutFrequency (float hz)
{
    if (takeValue (lowCutHz, hz, 20.0f, 800.0f))
        updateFilters (filterGlideSamples);
}

void DelayTap::setHighCutFrequency (float hz)
{
    if (takeValue (highCutHz, hz, 1200.0f, 20000.0f))
        updateFilters (filterGlideSamples);
}

void DelayTap::setLowCutOn (bool on)
{
    lowCutOn = on;
    updateFilters (filterGlideSamples);
}

void DelayTap::setHighCutOn (bool on)
{
    highCutOn = on;
    updateFilters (filterGlideSamples);
}

void DelayTap::updateFilters (int glideSamples)
{
    const auto update = [this, glideSamples] (SmoothedBiquad& filter, RBJBiquad::Design type, float hz, bool on) {
        RBJBiquad section;
        // A Q of 0.7071 makes a second-order Butterworth, flat up to its corner without a peak.
        section.design (type, hz, sampleRate, 0.7071, 0.0, false);
        filter.setTargets ({ section.b0, section.b1, section.b2, section.a1, section.a2 }, glideSamples);
        // Switching blends between the dry and the filtered signal instead of bypassing the
        // filter, which would click.
        filter.setMix (on ? 1.0 : 0.0, glideSamples);
    };

    for (auto* side : { &left, &right })
    {
        update (side->lowCut, RBJBiquad::Design::highPass, lowCutHz, lowCutOn);
        update (side->highCut, RBJBiquad::Design::lowPass, highCutHz, highCutOn);
    }
}

//==============================================================================
void DelayTap::setLength (int frames, bool startAnew)
{
    wantedLength = frames;
    // Once asked for, a fresh start stays pending until followLength() has made it; a later plain
    // change of length doesn't cancel it.
    startsAnew = startsAnew || startAnew;
}

void DelayTap::followLength()
{
    memory.update();
    // A running crossfade has to end first, because only one old length is remembered. Until then,
    // or while the memory is too short, the tap plays on at its present length.
    const auto canFollow = wantedLength <= memory.getLongestDelay() && fadeRemaining == 0;

    // The memory may be cleared only when nobody hears it: at the bottom of the fade, or before a
    // first length was taken.
    if (canFollow && startsAnew && (isSilent() || length == 0))
    {
        memory.clear();
        length = wantedLength;
        startsAnew = false;
    }
    else if (canFollow && ! startsAnew && length != wantedLength)
    {
        if (! isSilent() && length != 0)
        {
            // The old length is read on beside the new one, to be faded out in readDelayed().
            fadingLength = length;
            fadeRemaining = lengthFadeSamples;
        }
        length = wantedLength;
    }

    // A pending fresh start pulls the presence down even while playing. Once a later block finds
    // it silent and clears the memory, the target is 1 again.
    const auto target = playing && ! (canFollow && startsAnew) ? 1.0f : 0.0f;
    if (presence.getTargetValue() != target)
        presence.setTargetValue (target);
}

EchoMemory::Frame DelayTap::readDelayed()
{
    const auto delayed = memory.read (length);
    if (fadeRemaining == 0)
        return delayed;

    const auto old = memory.read (fadingLength);
    // Counts down once per frame, so call this only once for each. It begins with the old echo
    // alone, at 2048 / 2048, and is halfway between both at 1024.
    const auto part = (float) (fadeRemaining--) / lengthFadeSamples;
    return { delayed.left + part * (old.left - delayed.left), delayed.right + part * (old.right - delayed.right) };
}

void DelayTap::process (int numSamples, const float* const* input, float* const* output)
{
    followLength();
    // Nothing is written from here on either, so the memory stands still and keeps its echoes.
    if (! isSounding())
        return;

    for (int i = 0; i < numSamples; ++i)
    {
        const auto level = smoothStep (presence.getNextValue());
        const auto delayed = readDelayed();
        const auto back = feedback.getNextValue();
        // Written after the read, as the delay counts back from this frame. The level fades the
        // input but not the feedback, so echoes under way keep their strength in the memory.
        memory.write ({ level * input[0][i] + back * delayed.left, level * input[1][i] + back * delayed.right });

        const auto filter = [] (Filters& side, float x) {
            return (float) side.highCut.processMixed (side.lowCut.processMixed (x));
        };
        output[0][i] += level * gainLeft.getNextValue() * filter (left, delayed.left);
        output[1][i] += level * gainRight.getNextValue() * filter (right, delayed.right);
    }
}

//==============================================================================
void DelayTap::setSampleRate (float rate)
{
    sampleRate = rate;
    presence.reset (rate, presenceSeconds);
    for (auto* value : { &feedback, &gainLeft, &gainRight })
        value->reset (rate, fxGlideSeconds);
    // The memory's frames and the filters' coefficients belong to the old rate.
    reset();
}

void DelayTap::reset()
{
    memory.clear();
    fadeRemaining = 0;
    // The next block then takes the wanted length without a crossfade, and the presence rises from
    // zero.
    startsAnew = true;
    presence.setCurrentAndTargetValue (0.0f);
    for (auto* value : { &feedback, &gainLeft, &gainRight })
        value->setCurrentAndTargetValue (value->getTargetValue());
    for (auto* side : { &left, &right })
    {
        side->lowCut.reset();
        side->highCut.reset();
    }
    updateFilters (0);
}

}
