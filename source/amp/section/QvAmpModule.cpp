/*
 * Runs one block through the amp section: the dry signal goes to the direct channel, an amplified
 * copy goes to the two microphones, and their sum feeds the room. run() does the feeding and
 * amplifying, mixChannels() writes the result over the input, and applyMaster() puts volume and
 * balance on top. processBlock() stands around this with the mono case and the metering. The order
 * of the steps matters because the input and output share the same buffers.
 */
#include "amp/section/QvAmpModule.h"

namespace norx
{

static constexpr double micsFadeSeconds = 0.1;

QvAmpModule::QvAmpModule()
{
    setSwitchTime (0.4f);
    for (auto* channel : std::initializer_list<AmpProcessor*> { &direct, &mic1, &mic2, &room })
        addChild (*channel);
    mic1.setActive (true);
    micsLevel.reset (sampleRate, micsFadeSeconds);
}

void QvAmpModule::selectCabinet (int index)
{
    mic1.selectCabinet (index);
    mic2.selectCabinet (index);
}

void QvAmpModule::processBlock (const Block& block)
{
    if (block.numChannels == 1)
    {
        // The section is a stereo mixer: a single output hears both of its sides.
        auto* samples = block.channels[0];
        // Both sides start as the same signal and go through the stereo path below by one
        // recursive call; their average keeps the level, so sides of 0.6 and 0.2 give 0.4.
        std::copy_n (samples, block.numSamples, secondSide.data());
        float* const bothSides[] { samples, secondSide.data() };
        processBlock ({ block.numSamples, bothSides });
        for (int i = 0; i < block.numSamples; ++i)
            samples[i] = 0.5f * (samples[i] + secondSide[(std::size_t) i]);
        return;
    }

    if (isMetering())
        measureStereo (Set::input, block.numSamples, block.channels);

    // run() raises this flag, so the output is measured only for blocks in which the section
    // really ran.
    hasRun = false;
    SwitchableAmpProcessor::processBlock (block);

    if (isMetering() && hasRun)
        measureStereo (Set::output, block.numSamples, block.channels);
}

void QvAmpModule::run (const Block& block)
{
    hasRun = true;
    // The amplifier works in place, so it gets a copy and the block stays dry for the direct
    // channel.
    const auto amplified = block.copyTo (ampLeft.data(), ampRight.data());

    direct.feed (block.numSamples, block.channels);
    playAmplifier (amplified);
    mic1.feed (block.numSamples, amplified.channels);
    mic2.feed (block.numSamples, amplified.channels);
    // Overwrites the block, so every channel that reads it must have been fed by now.
    mixChannels (block.numSamples, block.channels);
}

void QvAmpModule::mixChannels (int numSamples, float* const* output)
{
    std::fill_n (output[0], numSamples, 0.0f);
    std::fill_n (output[1], numSamples, 0.0f);
    mic1.addToMix (numSamples, output);
    mic2.addToMix (numSamples, output);

    // The room is fed before the fade below, which is why it still hears microphones that are
    // taken out of the mix.
    room.feed (numSamples, output);
    // The loop can be left out only when the level rests at 1; a level resting at 0 must still
    // silence the microphones.
    if (micsLevel.isSmoothing() || micsLevel.getTargetValue() == 0.0f)
        for (int i = 0; i < numSamples; ++i)
        {
            const auto level = micsLevel.getNextValue();
            output[0][i] *= level;
            output[1][i] *= level;
        }
    room.addToMix (numSamples, output);
    direct.addToMix (numSamples, output);
    applyMaster (numSamples, output);
}

void QvAmpModule::applyMaster (int numSamples, float* const* output)
{
    // Sample by sample while any of the three gains glides; the vector code then takes the rest
    // from index i, which is the whole block when nothing moves.
    int i = 0;
    for (; i < numSamples && (volume.isSmoothing() || panLeft.isSmoothing() || panRight.isSmoothing()); ++i)
    {
        const auto master = volume.getNextValue();
        output[0][i] *= master * panLeft.getNextValue();
        output[1][i] *= master * panRight.getNextValue();
    }

    const auto master = volume.getTargetValue();
    juce::FloatVectorOperations::multiply (output[0] + i, master * panLeft.getTargetValue(), numSamples - i);
    juce::FloatVectorOperations::multiply (output[1] + i, master * panRight.getTargetValue(), numSamples - i);
}

void QvAmpModule::rateChanged()
{
    SwitchableAmpProcessor::rateChanged();
    Panning::setSampleRate (sampleRate);
    AmpHistory::setSampleRate (sampleRate);
    // reset() of a SmoothedValue also jumps to its target, so a change of rate ends a running
    // fade.
    micsLevel.reset (sampleRate, micsFadeSeconds);
    reset();
}

}
