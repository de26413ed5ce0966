/*
 * Doubles and halves the rate of random stereo sound and compares both results with the
 * oversampler of JUCE, set to the same transition width and stop band. Three blocks go through the
 * same filters, so the state that passes from one block to the next is compared too.
 */
#include "dsp/filters/HalfBandFilter.h"

#include <gtest/gtest.h>
#include <juce_dsp/juce_dsp.h>

namespace norx
{

TEST (HalfBandFilter, GivesWhatTheFrameworksOversamplerGives)
{
    constexpr int length = 100;
    for (const auto& [width, stopBandDb] : { std::pair { 0.05f, -90.0f }, { 0.06f, -75.0f }, { 0.12f, -65.0f } })
    {
        using Reference = juce::dsp::Oversampling<float>;
        Reference reference (2);
        // Leaves the stage added next as the sole one, which makes the factor two.
        reference.clearOversamplingStages();
        reference.addOversamplingStage (Reference::filterHalfBandPolyphaseIIR, width, stopBandDb, width, stopBandDb);
        reference.initProcessing (length);
        HalfBandFilter up (width, stopBandDb), down (width, stopBandDb);

        juce::Random random (1);
        juce::AudioBuffer<float> sound (2, length), doubled (2, 2 * length), halved (2, length);
        for (int block = 0; block < 3; ++block)
        {
            // Fills both sides in turn: i = 0 and 1 are the left and right of sample 0, and 199 is
            // the right of sample 99.
            for (int i = 0; i < 2 * length; ++i)
                sound.setSample (i % 2, i / 2, random.nextFloat() - 0.5f);
            // This has to come before the reference runs: the block below refers to the memory of
            // sound without copying it, and processSamplesDown writes its result there.
            up.doubleRate (length, sound.getArrayOfReadPointers(), doubled.getArrayOfWritePointers());
            down.halveRate (length, doubled.getArrayOfReadPointers(), halved.getArrayOfWritePointers());

            juce::dsp::AudioBlock<float> expected (sound);
            const auto expectedDoubled = reference.processSamplesUp (expected);
            reference.processSamplesDown (expected);
            for (int side = 0; side < 2; ++side)
                for (int i = 0; i < 2 * length; ++i)
                {
                    ASSERT_NEAR (doubled.getSample (side, i), expectedDoubled.getSample (side, i), 1.0e-6f);
                    ASSERT_NEAR (halved.getSample (side, i / 2), expected.getSample (side, i / 2), 1.0e-6f);
                }
        }
    }
}

}
