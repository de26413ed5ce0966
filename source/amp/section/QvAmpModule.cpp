#include "amp/section/QvAmpModule.h"

namespace norx
{

QvAmpModule::QvAmpModule()
{
    setSwitchTime (0.4f);
    for (auto* channel : std::initializer_list<AmpProcessor*> { &direct, &mic1, &mic2, &room })
        addChild (*channel);
    mic1.setActive (true);
}

void QvAmpModule::selectCabinet (int index)
{
    mic1.selectCabinet (index);
    mic2.selectCabinet (index);
}

void QvAmpModule::processStereoBlock (int numSamples, float* const* channels)
{
    if (isMetering())
        measureStereo (Set::input, numSamples, channels);

    hasRun = false;
    SwitchableAmpProcessor::processStereoBlock (numSamples, channels);

    if (isMetering() && hasRun)
        measureStereo (Set::output, numSamples, channels);
}

void QvAmpModule::processMonoBlock (int numSamples, float* samples)
{
    // The section is a stereo mixer: a single output hears both of its sides.
    std::copy_n (samples, numSamples, secondSide.data());
    float* const channels[] { samples, secondSide.data() };
    processStereoBlock (numSamples, channels);
    for (int i = 0; i < numSamples; ++i)
        samples[i] = 0.5f * (samples[i] + secondSide[static_cast<std::size_t> (i)]);
}

void QvAmpModule::runStereo (int numSamples, float* const* channels)
{
    hasRun = true;
    float* const amplified[] { ampLeft.data(), ampRight.data() };
    std::copy_n (channels[0], numSamples, amplified[0]);
    std::copy_n (channels[1], numSamples, amplified[1]);

    direct.feed (numSamples, channels);
    playAmplifier (numSamples, amplified);
    mic1.feed (numSamples, amplified);
    mic2.feed (numSamples, amplified);
    mixChannels (numSamples, channels);
}

void QvAmpModule::mixChannels (int numSamples, float* const* output)
{
    std::fill_n (output[0], numSamples, 0.0f);
    std::fill_n (output[1], numSamples, 0.0f);
    mic1.addToMix (numSamples, output);
    mic2.addToMix (numSamples, output);

    room.feed (numSamples, output);
    room.addToMix (numSamples, output);
    direct.addToMix (numSamples, output);
    applyMaster (numSamples, output);
}

void QvAmpModule::applyMaster (int numSamples, float* const* output)
{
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

void QvAmpModule::setSampleRate (float rate)
{
    if (rate == sampleRate)
        return;

    SwitchableAmpProcessor::setSampleRate (rate);
    Panning::setSampleRate (rate);
    AmpHistory::setSampleRate (rate);
    reset();
}

} // namespace norx
