/*
 * Checks that parts of the sound path may stop working in silence without anyone hearing it. The
 * first test feeds the same tone, pause and tone to two chains, one of which is woken before every
 * block, and compares their outputs sample by sample. The second plays notes through the whole
 * instrument, waits until everything rests, and then wakes it under a guard on the audio thread.
 */
#include "core/FxDisplays.h"
#include "support/AudioThreadGuard.h"
#include "support/InstalledInstrument.h"

namespace norx
{

namespace
{
constexpr int blockSize = 441;
constexpr int blocksPerSecond = 100;
using Settings = std::vector<std::pair<int, float>>;

/** What follows the voices, fed by the test: as the instrument plays it, or always kept awake. */
struct Chain
{
    Chain (bool shouldSleep, const Settings& settings) : maySleep (shouldSleep)
    {
        // Finishing the changes here means that the first block already runs with these settings.
        set (settings);
        instrument.finishChanges();
    }

    void set (const Settings& settings)
    {
        for (const auto& [index, value] : settings)
            installed.parameters().setParameterValue (index, value, false);
    }

    void play (double seconds, float level)
    {
        const juce::ScopedNoDenormals noDenormals;
        instrument.soundPath.setOffline (true);
        // Time is counted in whole blocks: 0.3 seconds are 30 blocks, or 13230 samples. The sine
        // starts again from phase zero with each call, equally in both chains, so it can't cause a
        // difference between them.
        for (int block = 0; block < (int) (seconds * blocksPerSecond); ++block)
        {
            float left[blockSize], right[blockSize];
            float* const channels[] { left, right };
            for (int i = 0; i < blockSize; ++i)
                left[i] = right[i] = level * std::sin (0.05f * (float) (block * blockSize + i));

            instrument.applyPendingChanges();
            // Waking has to come before each block, since a part that went to sleep in the last
            // one would otherwise skip this one.
            if (! maySleep)
            {
                instrument.soundPath.wakeAmplifier();
                instrument.soundPath.wakeEffects();
            }
            instrument.soundPath.process (channels, blockSize);
            sound.insert (sound.end(), right, right + blockSize);
        }
    }

    const bool maySleep;
    // Members are initialized in the order of their declaration, so this must stay above the
    // reference that is taken from it.
    InstalledInstrument installed;
    Instrument& instrument { installed.processor->getInstrument() };
    std::vector<float> sound;
};
}

TEST (Sleep, IsNotHeard)
{
    struct Case
    {
        const char* name;
        double pause;
        Settings settings, changedInThePause;
    };
    // clang-format off
    const Case cases[]
    {
        { "the chorus sways on", 3.0, { { "AMP-JC120-Chorus"_param, 1.0f }, { "FX-Reverb-Toggle"_param, -1.0f } }, {} },
        { "the reverb rings out", 9.0, { { "AMP-Enabled"_param, -1.0f } }, {} },
        { "an echo comes after four silent seconds", 5.0,
          { { "FX-Reverb-Toggle"_param, -1.0f }, { "FX-Comp-Toggle"_param, -1.0f }, { "FX-Delay-Toggle"_param, 1.0f },
            { "FX-Delay-Grid"_param, 0.0f }, { "FX-Delay-Time1"_param, 2.0f } }, {} },
        { "the compressor recovers", 8.0,
          { { "FX-Reverb-Toggle"_param, -1.0f }, { "FX-Comp-AutoGain"_param, 1.0f } }, {} },
        { "changes are in force", 4.0, { { "FX-Reverb-Toggle"_param, -1.0f }, { "FX-Comp-Toggle"_param, -1.0f } },
          { { "AMP-Type-Index"_param, 4.0f }, { "FX-Comp-Toggle"_param, 1.0f } } }
    };
    // clang-format on

    for (const auto& [name, pause, settings, changes] : cases)
    {
        Chain sleeping (true, settings), awake (false, settings);
        for (auto* chain : { &sleeping, &awake })
        {
            chain->play (0.3, 0.3f);
            chain->play (pause, 0.0f);
            chain->set (changes);
            // Changes are made in the silence and get half a second more of it, so a sleeping
            // chain has to take them up before the next tone arrives.
            chain->play (0.5, 0.0f);
            chain->play (0.3, 0.3f);
        }

        float peak = 0.0f, difference = 0.0f;
        for (size_t i = 0; i < awake.sound.size(); ++i)
        {
            peak = std::max (peak, std::abs (awake.sound[i]));
            difference = std::max (difference, std::abs (awake.sound[i] - sleeping.sound[i]));
        }
        // Two silent chains would agree perfectly, so the awake one must have sounded at all. The
        // limit for the difference is relative to its peak: 0.0001 of it, or 80 dB below.
        EXPECT_GT (peak, 0.01f) << name;
        EXPECT_LT (difference, 1.0e-4f * peak) << name;
    }
}

TEST (Sleep, ComesWithEveryAmplifierAndLeavesTheMetersAtRest)
{
    InstalledInstrument installed;
    auto& instrument = installed.processor->getInstrument();
    instrument.ampSection.setMetering (true);

    for (int amp = 0; amp < 7; ++amp)
    {
        installed.parameters().setParameterValue ("AMP-Type-Index"_param, (float) amp, false);
        installed.render (4410, InstalledInstrument::noteOn (52));
        EXPECT_GT (instrument.engine.getLevel (0), 0.0f);
        instrument.engine.resetVoices();
        // Nine seconds let the effects ring out. After that the output must be exactly zero, not
        // merely quiet, as it is compared with a vector of zeros.
        installed.render (9 * 44100);

        EXPECT_TRUE (instrument.effectsRack.isAtRest()) << amp;
        EXPECT_EQ (installed.render (512), std::vector<float> (512)) << amp;
        EXPECT_EQ (instrument.engine.getLevel (0), 0.0f) << amp;
        EXPECT_NEAR (instrument.ampSection.getLevel (AmpHistory::Set::output, 0), AmpHistory::restingDb, 0.01f);
    }

    // A display that opens now gets its points, and waking costs the audio thread nothing that it mustn't do.
    const FxDisplays displays (instrument.effectsRack);
    displays.getCompressorHistories().historiesOn = true;
    // The loop has left everything asleep, so the one block below is the one that wakes it. The
    // buffers are made before the guard, which keeps their own allocations out of its count.
    installed.processor->setNonRealtime (false);
    juce::AudioBuffer<float> audio (2, 4410);
    juce::MidiBuffer nothing;
    {
        AudioThreadGuard guard;
        installed.processor->processBlock (audio, nothing);
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();
    }
    QvCompressorV1::HistoryPoint point;
    EXPECT_TRUE (displays.popCompressorPoint (point));
}

}
