/*
 * Runs sines and noise through whole amplifier sections and checks the mix, the switching and the
 * repeatability of the sound. PlainSection leaves the amplifier out, so that the mixer can be
 * compared with the input by simple arithmetic, while QvGuitarAmpModule brings in the real
 * amplifiers and pedals. play() works on its own copy of the sound and returns it processed, but
 * the section keeps its state between calls. Many tests therefore play the same sine twice: the
 * first pass lets fades and filters settle and the second is measured.
 */
#include "amp/section/QvGuitarAmpModule.h"
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>

#include <cfenv>
#include <cmath>

using namespace norx;
using Set = AmpHistory::Set;

namespace
{
/** The mixer around an amplifier that changes nothing. */
class PlainSection final : public QvAmpModule
{
    // Leaves the block as it is, so what reaches the mixer is the guitar itself.
    void playAmplifier (const Block&) override {}
};

struct Stereo
{
    std::vector<float> left, right;

    float loudest (std::size_t start = 0) const
    {
        auto result = 0.0f;
        for (auto i = start; i < left.size(); ++i)
            result = std::max ({ result, std::abs (left[i]), std::abs (right[i]) });
        return result;
    }
};

Stereo makeSine (int count, float frequency = 220.0f, float level = 0.3f)
{
    Stereo sound;
    for (int i = 0; i < count; ++i)
    {
        sound.left.push_back (level * std::sin (6.2831853f * frequency / 44100.0f * (float) i));
        // The right side is half as loud as the left, so swapped or merged channels would be
        // noticed.
        sound.right.push_back (0.5f * sound.left.back());
    }
    return sound;
}

Stereo play (AmpProcessor& section, Stereo sound, int blockSize = 64)
{
    // The last block may be shorter: 22050 samples make 344 blocks of 64 and one of 34.
    for (int i = 0; i < (int) sound.left.size(); i += blockSize)
    {
        float* const channels[] { sound.left.data() + i, sound.right.data() + i };
        section.process ({ std::min (blockSize, (int) sound.left.size() - i), channels });
    }
    return sound;
}

/** The largest step between neighbouring samples: a click stands out. */
float largestStep (const Stereo& sound)
{
    auto result = 0.0f;
    for (std::size_t i = 1; i < sound.left.size(); ++i)
        result = std::max (result, std::abs (sound.left[i] - sound.left[i - 1]));
    return result;
}
}

TEST (AmpSection, PassesTheGuitarWhileItIsOff)
{
    PlainSection section;
    section.reset();
    section.setMetering (true);
    const auto guitar = makeSine (22050);
    EXPECT_EQ (play (section, guitar).left, guitar.left);
    // The peak of 0.3 is 20 * log10 (0.3) = -10.46 dB. The input is metered even while the section
    // is off, the output stays at its lowest reading.
    EXPECT_NEAR (section.getLevel (Set::input, 0), -10.5f, 0.1f);
    EXPECT_EQ (section.getLevel (Set::output, 0), -70.0f);

    // 0.4 s from the dry to the miked sound, and back.
    section.mic1.setActive (false);
    // Lets the microphone fade out. With silence on the miked side, the change from dry to miked
    // is a plain fade-out of the guitar.
    play (section, makeSine (5000));
    section.setEnabled (true);
    auto output = play (section, guitar);
    EXPECT_NEAR (output.left[1], guitar.left[1], 1.0e-5f);
    // The dry sound falls in a straight line over 0.4 * 44100 = 17640 samples, so at 8850 about
    // half of it is left.
    EXPECT_NEAR (output.left[8850], guitar.left[8850] * (1.0f - 8850.0f / 17640.0f), 0.02f);
    EXPECT_GT (std::abs (output.left[17600]), 0.0f);
    EXPECT_EQ (output.left[17640], 0.0f);

    section.setEnabled (false);
    output = play (section, guitar);
    EXPECT_EQ (output.left[17700], guitar.left[17700]);

    // A block with a single channel has to pass unchanged too.
    std::vector<float> mono = guitar.left;
    float* const channel[] { mono.data() };
    section.process ({ (int) mono.size(), channel, 1 });
    EXPECT_EQ (mono, guitar.left);
}

TEST (AmpSection, MixesItsChannels)
{
    PlainSection section;
    section.setEnabled (true);
    section.reset();
    section.mic1.setActive (false);
    section.room.setActive (true);
    section.direct.setActive (true);
    section.direct.setVolume (0.5f);
    const auto guitar = makeSine (22050);
    // This pass lets the fades of the channels end; its output is not used.
    play (section, guitar);

    auto output = play (section, guitar);
    EXPECT_NEAR (output.left[10000], 0.5f * guitar.left[10000], 1.0e-5f) << "the room hears silent microphones";
    EXPECT_NEAR (output.right[10000], 0.5f * guitar.right[10000], 1.0e-5f);

    // The volume of 2 makes up for the direct channel's 0.5, so the right side returns at the
    // guitar's level, while a pan of 100 removes the left side.
    section.setVolume (2.0f);
    section.setPan (100.0f);
    play (section, guitar);
    output = play (section, guitar);
    EXPECT_EQ (output.left[10000], 0.0f);
    EXPECT_NEAR (output.right[10000], guitar.right[10000], 1.0e-5f);

    section.setPan (0.0f);
    section.direct.setActive (false);
    section.mic2.setActive (true);
    play (section, guitar);
    // The room takes its sound from the microphones, so with mic2 on it has to change the peak by
    // more than one percent. The first 10000 samples are skipped in both measurements.
    const auto withRoom = play (section, guitar).loudest (10000);
    section.room.setActive (false);
    play (section, guitar);
    const auto withoutRoom = play (section, guitar).loudest (10000);
    EXPECT_GT (withoutRoom, 0.05f);
    EXPECT_GT (std::abs (withRoom / withoutRoom - 1.0f), 0.01f) << "and now it hears something";
}

TEST (AmpSection, SwitchesWithoutClicks)
{
    QvGuitarAmpModule section;
    section.setEnabled (true);
    section.finishChanges();
    // 110 Hz make 55 whole periods in 22050 samples, so one pass joins the next without a step of
    // its own.
    const auto guitar = makeSine (22050, 110.0f, 0.1f);

    // clang-format off
    const std::pair<const char*, std::function<void()>> switches[]
    {
        { "other amplifier", [&] { section.selectAmp (1); } },
        { "two changes at once", [&] { section.selectAmp (4); section.selectAmp (2); } },
        { "cabinet", [&] { section.mic1.selectCabinet (6); } },
        { "microphone", [&] { section.mic1.selectMic (6); } },
        { "second microphone", [&] { section.mic2.setActive (true); } },
        { "room", [&] { section.room.setActive (true); } },
        { "polarity", [&] { section.mic2.setInverted (true); } },
        { "direct", [&] { section.direct.setActive (true); } },
        { "pedal", [&] { section.pedals.setEnabled (true); } },
        { "other pedal", [&] { section.pedals.selectPedal (1); } },
        { "off", [&] { section.setEnabled (false); } },
        { "on", [&] { section.setEnabled (true); } }
    };
    // clang-format on
    auto steady = largestStep (play (section, guitar));
    // The order matters, since the changes add up: the polarity is turned on the microphone
    // switched on before it, and the other pedal is chosen while the pedals are on.
    for (const auto& [name, change] : switches)
    {
        // The copy is made before the guard starts, because it allocates memory.
        Stereo output = guitar;
        {
            AudioThreadGuard guard;
            change();
            // 22050 is 441 blocks of 50, so the loop reaches the end of the sound without a
            // shorter block.
            for (int i = 0; i + 50 <= 22050; i += 50)
            {
                float* const channels[] { output.left.data() + i, output.right.data() + i };
                section.process ({ 50, channels });
            }
            EXPECT_EQ (guard.getCount(), 0) << name << guard.describe();
        }
        // A change may make the tone itself steeper or flatter. The step during the change is
        // therefore held against the larger of the settled sounds before and after it, with 30
        // percent to spare.
        const auto settled = largestStep (play (section, guitar));
        EXPECT_LT (largestStep (output), 1.3f * std::max (steady, settled)) << name;
        steady = settled;
    }
}

TEST (AmpSection, ChannelsComeBackWithoutOldSound)
{
    PlainSection section;
    section.setEnabled (true);
    section.reset();
    for (auto* channel : std::initializer_list<MixableChannel*> { &section.mic2, &section.room })
    {
        channel->setActive (true);
        play (section, makeSine (22050));
        channel->setActive (false);
        play (section, makeSine (22050));
        // 0.2 s of silence let the parts that kept running ring out, so that sound after the next
        // switch could only have been stored in the channel itself.
        play (section, makeSine (8820, 220.0f, 0.0f));
        channel->setActive (true);
        EXPECT_LT (play (section, makeSine (22050, 220.0f, 0.0f)).loudest(), 1.0e-6f);
    }
}

/** An export must not depend on what was played before it, whatever is switched on from the start or on the way. */
TEST (AmpSection, RendersTheSameTwice)
{
    QvGuitarAmpModule section;
    section.setOffline (true);
    section.reset();
    section.room.setActive (true);
    const auto guitar = makeSine (6000);
    for (int amp = 0; amp < 7; ++amp)
    {
        // Renders the start with the amplifier and pedals on or off depending on the number, then
        // switches both on during the sound. Amplifier 3, for example, starts with the section off
        // and its pedals on. finishChanges() comes after the settings and before the first sample,
        // so the render does not begin in the middle of a change.
        const auto render = [&] {
            section.selectAmp (amp);
            section.pedals.selectPedal (amp % 4);
            section.pedals.setEnabled (amp % 3 == 0);
            section.setEnabled (amp % 2 == 0);
            section.finishChanges();
            auto sound = play (section, guitar);
            // With an odd number the section is off and the guitar must come through bit for bit;
            // with an even one it must differ.
            EXPECT_EQ (sound.left != guitar.left, amp % 2 == 0) << amp;

            section.pedals.setEnabled (true);
            section.setEnabled (true);
            const auto rest = play (section, guitar);
            EXPECT_GT (rest.loudest(), 0.001f) << amp;
            // Both sides of the second part are appended, so one comparison covers them along with
            // the left side of the first part.
            sound.left.insert (sound.left.end(), rest.left.begin(), rest.left.end());
            sound.left.insert (sound.left.end(), rest.right.begin(), rest.right.end());
            return sound.left;
        };
        const auto first = render();
        // Another amplifier and another tone leave different contents in the filters and the room.
        // The second render has to match the first exactly in spite of them.
        section.selectAmp ((amp + 1) % 7);
        play (section, makeSine (3000, 700.0f));
        EXPECT_EQ (first, render()) << amp;
    }
}

TEST (AmpSection, StaysInRangeAtEveryRate)
{
#if JUCE_LINUX      // as in programs written in Delphi, which a division by zero ends
    feenableexcept (FE_DIVBYZERO | FE_INVALID | FE_OVERFLOW);
#endif
    for (const auto rate : { 8000.0f, 11025.0f, 16000.0f, 22050.0f, 44100.0f, 192000.0f })
    {
        QvGuitarAmpModule section;
        section.setSampleRate (rate);
        section.setEnabled (true);
        for (int amp = 0; amp < 7; ++amp)
            for (int pedal = -1; pedal < 4; ++pedal)
            {
                // The pedal -1 stands for a run with the pedals off; it is still passed to
                // selectPedal(), which has to cope with it.
                section.selectAmp (amp);
                section.pedals.setEnabled (pedal >= 0);
                section.pedals.selectPedal (pedal);
                section.finishChanges();

                Stereo noise;
                // The fixed seed gives the same noise in each run, so a failure can be repeated.
                juce::Random random (1);
                for (int i = 0; i < (int) rate / 4; ++i)
                    noise.left.push_back (0.5f * random.nextFloat() - 0.25f);
                noise.right = noise.left;
                // The first half of the quarter second is left out, so that a burst at the start
                // does not count. The lower limit catches a combination that falls silent, the
                // upper one a combination that runs away.
                const auto level = play (section, noise).loudest (noise.left.size() / 2);
                EXPECT_TRUE (level > 0.001f && level < 10.0f)
                    << amp << " with pedal " << pedal << " at " << rate << ": " << level;
            }
    }
#if JUCE_LINUX
    // The traps belong to the thread and not to this test; left on, they would end later tests
    // that divide by zero.
    fedisableexcept (FE_ALL_EXCEPT);
#endif
}

TEST (AmpSection, ClampsTheAmplifier)
{
    QvGuitarAmpModule section;
    EXPECT_EQ (section.getCurrentAmp(), 0);
    section.selectAmp (9);
    // The valid numbers are 0 to 6, the range that the loops over the amplifiers above run
    // through.
    EXPECT_EQ (section.getCurrentAmp(), 6);
    section.selectAmp (-1);
    EXPECT_EQ (section.getCurrentAmp(), 0);
}
