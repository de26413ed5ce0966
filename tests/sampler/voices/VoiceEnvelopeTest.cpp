#include "sampler/voices/VoiceEnvelope.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

namespace norx
{

TEST (VoiceEnvelope, LinearAttackCountsItsSamples)
{
    VoiceEnvelope envelope;
    EnvelopeSettings settings;
    settings.curveType = EnvelopeSettings::linear;
    settings.attack = 0.1f;
    envelope.start (settings, 1000.0);

    std::vector<float> values;
    for (int i = 0; i < 100; ++i)
        values.push_back (envelope.next());
    EXPECT_NEAR (values[0], 0.01f, 1e-6f);
    EXPECT_NEAR (values[49], 0.5f, 1e-6f);
    EXPECT_EQ (values[98], 1.0f);
    EXPECT_EQ (values[99], 1.0f);
}

/** Blocks of any length must sound like single samples, through attack, hold, decay and release. */
TEST (VoiceEnvelope, BlocksEqualSingleSamples)
{
    for (int curve = 0; curve <= 5; ++curve)
        for (const auto blockSize : { 1, 7, 64, 500 })
        {
            EnvelopeSettings settings;
            settings.curveType = (EnvelopeSettings::Curve) curve;
            settings.attack = 0.005f;
            settings.hold = 0.01f;
            settings.decay = 0.05f;
            settings.sustainDb = -12.0f;
            settings.release = 0.1f;
            settings.delay = 0.003f;

            VoiceEnvelope single, blocks;
            single.start (settings, 44100.0);
            blocks.start (settings, 44100.0);

            std::vector<float> buffer (500);
            for (int sample = 0, ended = 0; ! ended; sample += blockSize)
            {
                ASSERT_LT (sample, 44100) << "the release never ends";
                if (sample / blockSize == 6000 / blockSize)
                {
                    single.release();
                    blocks.release();
                }
                const auto count = blocks.process (buffer.data(), blockSize);
                for (int i = 0; i < count; ++i)
                    ASSERT_NEAR (buffer[(size_t) i], single.next(), 2e-5f)
                        << "curve " << curve << ", sample " << sample + i;
                ended = count < blockSize;
                if (ended)
                {
                    ASSERT_LE (single.next(), 2e-5f) << "curve " << curve;
                }
            }
        }
}

TEST (VoiceEnvelope, ReleaseTakesItsNewTimeFromWhereItIs)
{
    for (int curve = 0; curve <= 5; ++curve)
    {
        EnvelopeSettings settings;
        settings.curveType = (EnvelopeSettings::Curve) curve;
        settings.release = 0.1f;
        settings.longRelease = true;
        VoiceEnvelope envelope;
        envelope.start (settings, 1000.0);
        envelope.next();
        envelope.release();
        for (int i = 0; i < 1000; ++i)
            envelope.next();

        envelope.setLongRelease (false);      // the pedal goes up
        EXPECT_GT (envelope.next(), 0.9f) << curve;
        std::vector<float> rest (200);
        EXPECT_NEAR (envelope.process (rest.data(), 200), 100, 5) << curve;
    }
}

TEST (VoiceEnvelope, FastReleaseHurriesASlowOne)
{
    EnvelopeSettings settings;
    settings.release = 10.0f;
    settings.fastRelease = 0.05f;
    VoiceEnvelope envelope;
    envelope.start (settings, 1000.0);
    envelope.next();
    envelope.release();
    for (int i = 0; i < 100; ++i)
        EXPECT_GT (envelope.next(), 0.9f);

    envelope.releaseFast();
    std::vector<float> rest (200);
    EXPECT_NEAR (envelope.process (rest.data(), 200), 50, 3);
}

}
