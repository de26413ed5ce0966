#include "amp/models/QvGuitarAmp57D.h"
#include "amp/models/QvGuitarAmp65Delux.h"
#include "amp/models/QvGuitarAmpJC120.h"
#include "amp/models/QvGuitarAmpJCM800.h"
#include "amp/models/QvGuitarAmpTriple.h"
#include "amp/models/QvGuitarAmpTwinReverb.h"
#include "amp/models/QvGuitarPedalModule.h"
#include "amp/models/rectifier/QvGuitarAmpDouble.h"
#include "support/AudioThreadGuard.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

using namespace norx;

namespace
{
constexpr double rate = 44100.0;

/** A chord that rings on from call to call, the same every 18 ms. */
struct Player
{
    AmpProcessor& stage;
    long position = 0;
    std::vector<float> output = {};

    void play (int numBlocks)
    {
        output.reserve (output.size() + 512 * static_cast<std::size_t> (numBlocks));
        for (int block = 0; block < numBlocks; ++block)
        {
            std::array<float, 512> left, right;
            for (auto& x : left)
            {
                const auto time = static_cast<double> (position++) / rate;
                auto sum = 0.0;
                for (const auto frequency : { 110.0, 165.0, 275.0 })
                    for (int partial = 1; partial < 5; ++partial)
                        sum += std::sin (6.283185307 * frequency * partial * time + partial) / (partial * partial);
                x = 0.1f * static_cast<float> (sum);
            }
            right = left;

            float* const channels[] { left.data(), right.data() };
            stage.processStereo (512, channels);
            output.insert (output.end(), left.begin(), left.end());
        }
    }
};

struct Range { float largest = 0.0f, sharpest = 0.0f; };

/** The fourth difference shows what lies above the partials: a click, or the edges of a distortion. */
Range measure (const std::vector<float>& x, std::size_t start, std::size_t end)
{
    Range range;
    for (auto i = start; i < end; ++i)
    {
        const auto difference = x[i] - 4 * x[i - 1] + 6 * x[i - 2] - 4 * x[i - 3] + x[i - 4];
        range.largest = std::max (range.largest, std::abs (x[i]));
        range.sharpest = std::max (range.sharpest, std::abs (difference));
    }
    return range;
}

using Turn = std::function<void (float)>;

/** Turns a control in one jump: on the way nothing may stick out of what is heard before and after. */
void expectSmoothTurn (const char* name, int control, AmpProcessor& stage, const Turn& turn, float from, float to)
{
    Player player { stage };
    player.output.reserve (60 * 512);
    turn (from);
    player.play (20);
    {
        AudioThreadGuard guard;
        turn (to);
        player.play (38);
        EXPECT_EQ (guard.getCount(), 0) << name << ' ' << control << '\n' << guard.describe();
    }

    const auto& signal = player.output;
    const auto before = measure (signal, 10 * 512, 20 * 512);
    const auto during = measure (signal, 20 * 512, 48 * 512);
    const auto after = measure (signal, 48 * 512, signal.size());
    const auto largest = std::max (before.largest, after.largest);
    EXPECT_LT (during.largest, 1.6f * largest) << name << ' ' << control << " from " << from << " to " << to;
    EXPECT_LT (during.sharpest, 2.5f * std::max (before.sharpest, after.sharpest) + 0.001f * largest)
        << name << ' ' << control << " from " << from << " to " << to;
}

template <typename Amp>
void expectSmoothParameters (const char* name, int firstParameter, int lastParameter, float low, float high,
                             std::initializer_list<std::pair<int, float>> settings = {})
{
    for (int parameter = firstParameter; parameter <= lastParameter; ++parameter)
        for (const auto isUp : { true, false })
        {
            Amp amp;
            for (const auto& [index, value] : settings)
                amp.setParameter (index, value);
            expectSmoothTurn (name, parameter, amp, [&] (float value) { amp.setParameter (parameter, value); },
                              isUp ? low : high, isUp ? high : low);
        }
}
} // namespace

TEST (AmpModels, TurnTheirControlsWithoutClicksBurstsOrForbiddenWork)
{
    expectSmoothParameters<QvGuitarAmp57D> ("57 Tweed", 0, 2, 1, 12);
    expectSmoothParameters<QvGuitarAmpTwinReverb> ("65 Twang", 0, 5, 0.4f, 10);
    expectSmoothParameters<QvGuitarAmpJC120> ("Jazz 120", 0, 9, 0, 10);
    expectSmoothParameters<QvGuitarAmpJC120> ("Jazz 120 with chorus", 7, 8, 0, 10, { { 9, 1 } });
    expectSmoothParameters<QvGuitarAmpJCM800> ("Lead 800", 0, 5, 0, 10);
    expectSmoothParameters<QvGuitarAmpTriple> ("Metal Treble", 0, 0, 0, 2);
    expectSmoothParameters<QvGuitarAmpTriple> ("Metal Treble, Pushed", 1, 7, 0, 10, { { 0, 0 }, { 1, 0 } });
    expectSmoothParameters<QvGuitarAmpTriple> ("Metal Treble, Clean", 2, 7, 0, 10, { { 0, 0 }, { 1, 1 } });
    expectSmoothParameters<QvGuitarAmpTriple> ("Metal Treble, Mod", 15, 21, 0, 10, { { 15, 0 } });
    expectSmoothParameters<QvGuitarAmpDouble> ("Mesa Double", 0, 7, 0, 10);
    expectSmoothParameters<QvGuitarAmpDouble> ("Mesa Double, channel 2", 8, 14, 0, 10, { { 0, 1 } });
    expectSmoothParameters<QvGuitarAmpDouble> ("Mesa Double, channel 1", 15, 21, 0, 10, { { 0, 0 } });

    for (const auto isUp : { true, false })
    {
        const auto from = isUp ? 1.0f : 10.0f, to = isUp ? 10.0f : 1.0f;

        QvGuitarAmp65Delux delight;
        const Turn delightControls[]
        {
            [&] (float value) { delight.setVolume (value); },
            [&] (float value) { delight.setTreble (value); },
            [&] (float value) { delight.setMiddle (value); },
            [&] (float value) { delight.setBass (value); },
            [&] (float value) { delight.setMaster (value); },
            [&] (float value) { delight.setBright (value > 5); }
        };
        for (const auto& turn : delightControls)
            expectSmoothTurn ("65 Delight", static_cast<int> (&turn - delightControls), delight, turn, from, to);

        QvGuitarPedalModule pedals;
        pedals.setEnabled (true);
        const std::pair<int, SingleValueControl*> knobs[]
        {
            { 0, &pedals.deluxe.drive }, { 0, &pedals.deluxe.level },
            { 1, &pedals.champ.drive }, { 1, &pedals.champ.level },
            { 2, &pedals.ts808.tone }, { 2, &pedals.ts808.drive }, { 2, &pedals.ts808.level },
            { 3, &pedals.bossHm2.distortion }, { 3, &pedals.bossHm2.level }
        };
        for (const auto& [pedal, knob] : knobs)
        {
            pedals.selectPedal (pedal);
            pedals.reset();
            const auto turn = [knob = knob] (float value) { knob->setValue (value); };
            expectSmoothTurn ("pedal", pedal, pedals, turn, from, to);
        }
    }
}

TEST (AmpModels, SwitchAndIgnoreAsTheirPanelsSay)
{
    using Setting = std::initializer_list<std::pair<int, float>>;
    const auto soundOf = [] (auto&& amp, const Setting& settings)
    {
        for (const auto& [index, value] : settings)
            amp.setParameter (index, value);
        Player player { amp };
        player.play (16);
        return player.output;
    };
    const auto sound = [&] (int amp, const Setting& settings)
    {
        switch (amp)
        {
            case 0:  return soundOf (QvGuitarAmp57D(), settings);
            case 1:  return soundOf (QvGuitarAmpTwinReverb(), settings);
            case 3:  return soundOf (QvGuitarAmpJC120(), settings);
            case 4:  return soundOf (QvGuitarAmpJCM800(), settings);
            default: return soundOf (QvGuitarAmpTriple(), settings);
        }
    };

    constexpr auto notANumber = std::numeric_limits<float>::quiet_NaN();
    struct Case { int amp; Setting first, second; bool isSame; };
    const Case cases[]
    {
        { 0, { { 3, 9 }, { -1, 9 }, { 1, notANumber } }, {},     true },
        { 1, { { 4, 0.5f } },   {},                              true },
        { 1, { { 4, 0.6f } },   {},                              false },
        { 1, { { 4, 1 }, { 2, 9 }, { 2, 5.5f } }, { { 4, 1 } },  true },    // whatever was turned in between
        { 1, { { 6, 9 } },      {},                              true },
        { 3, { { 5, 0.05f } },  {},                              true },
        { 3, { { 5, 0.1f } },   {},                              false },
        { 3, { { 9, 0.99f } },  {},                              true },
        { 3, { { 9, 1 } },      {},                              false },
        { 3, { { 9, notANumber }, { 10, 1 } }, {},               true },
        { 4, { { 6, 9 } },      {},                              true },
        { 5, { { 0, 2.9f } },   { { 0, 2 } },                    true },
        { 5, { { 0, 7 } },      { { 0, 2 } },                    true },
        { 5, { { 0, -1 } },     { { 0, 0 } },                    true },
        { 5, { { 0, 0 }, { 1, 7 } }, { { 0, 0 }, { 1, 1 } },     true },    // a mode from a damaged preset
        { 5, { { 15, 0 } },     { { 15, 1 } },                   false },
        { 5, { { 22, 1 }, { 15, notANumber } }, {},              true }
    };
    for (const auto& c : cases)
        EXPECT_EQ (sound (c.amp, c.first) == sound (c.amp, c.second), c.isSame)
            << "amplifier " << c.amp << ", parameter " << c.first.begin()->first << " at " << c.first.begin()->second;
}

TEST (QvChorus, AddsTwoSwayingCopiesOfTheLeftInput)
{
    QvChorus chorus;
    chorus.setRate (9);
    EXPECT_FLOAT_EQ (chorus.getRate(), 0.3f);
    chorus.setDepth (9);
    EXPECT_FLOAT_EQ (chorus.getDepth(), 0.3f);
    chorus.setSampleRate (48000.0f);

    // An impulse every 8000 samples: the copies show where the delays are by then.
    constexpr int period = 8000, numImpulses = 30;
    std::vector<float> left (period * numImpulses), right (left.size());
    for (std::size_t i = 0; i < left.size(); i += period)
        left[i] = 1.0f;
    for (std::size_t i = 0; i < left.size(); i += 400)
    {
        float* const channels[] { left.data() + i, right.data() + i };
        chorus.processStereo (400, channels);
    }

    for (int impulse = 1; impulse < numImpulses; ++impulse)
    {
        const auto start = impulse * period;
        const auto findCopy = [&] (const std::vector<float>& side)
        {
            auto sum = 0.0, centre = 0.0;
            for (int i = 1; i < period; ++i)
            {
                sum += side[static_cast<std::size_t> (start + i)];
                centre += static_cast<double> (i) * side[static_cast<std::size_t> (start + i)];
            }
            EXPECT_NEAR (sum, 0.5, 0.03);
            return centre / sum;
        };
        const auto expectDelay = [&] (double delay, double length, double sway, double frequency)
        {
            const auto phase = 6.283185307 * frequency * (start + delay) / 48000.0;
            EXPECT_NEAR (delay, length * (1 + sway * std::sin (phase)), 1.5);
        };
        expectDelay (findCopy (left), 0.707 * 6000, 0.3, 0.3);
        expectDelay (findCopy (right), 0.5 * 6000, -0.3, 0.3 * 1.1111);
    }
}
