/*
 * Turns the controls of amplifier and pedal models while a chord plays, and checks that this
 * causes no click, no burst and nothing that AudioThreadGuard counts. Player feeds the chord to a
 * model and records the left side, and measure reduces a stretch of the recording to its largest
 * value and its sharpest edge. expectSmoothPanel goes through the controls of an amplifier and
 * gives each turn to expectSmoothTurn, which compares the time of the change with the times before
 * and after it. Two more tests compare whole recordings for equality and check the delays of the
 * chorus against a formula.
 */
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
    // Counts on from block to block and call to call, so the chord has no seams that could look
    // like clicks.
    long position = 0;
    std::vector<float> output = {};

    void play (int numBlocks)
    {
        // Makes room for the whole call at once. When the caller has reserved enough beforehand,
        // this does nothing and no block has to allocate.
        output.reserve (output.size() + 512 * (std::size_t) numBlocks);
        for (int block = 0; block < numBlocks; ++block)
        {
            std::array<float, 512> left, right;
            for (auto& x : left)
            {
                const auto time = (double) (position++) / rate;
                auto sum = 0.0;
                // The three notes are multiples of 55 Hz, so the sum repeats after 1/55 of a
                // second. Twelve partials with weights of 1, 1/4, 1/9 and 1/16 add up to 4.27 at
                // the most, which keeps the input below 0.43.
                for (const auto frequency : { 110.0, 165.0, 275.0 })
                    for (int partial = 1; partial < 5; ++partial)
                        sum += std::sin (6.283185307 * frequency * partial * time + partial) / (partial * partial);
                x = 0.1f * (float) sum;
            }
            right = left;

            float* const channels[] { left.data(), right.data() };
            stage.process ({ 512, channels });
            output.insert (output.end(), left.begin(), left.end());
        }
    }
};

struct Range
{
    float largest = 0.0f, sharpest = 0.0f;
};

/** The fourth difference shows what lies above the partials: a click, or the edges of a distortion. */
Range measure (const std::vector<float>& x, std::size_t start, std::size_t end)
{
    Range range;
    for (auto i = start; i < end; ++i)
    {
        // A step of height h shows up as h, -3h, 3h, -h, while the slow waves of the chord nearly
        // cancel.
        const auto difference = x[i] - 4 * x[i - 1] + 6 * x[i - 2] - 4 * x[i - 3] + x[i - 4];
        range.largest = std::max (range.largest, std::abs (x[i]));
        range.sharpest = std::max (range.sharpest, std::abs (difference));
    }
    return range;
}

/** A knob or a switch. */
struct Control : std::function<void (float)>
{
    using function::function;
    // Converts without being asked, so a panel can list knobs and lambdas side by side. The knob
    // is held by reference and has to outlive the control.
    Control (SingleValueControl& knob) : function ([&knob] (float value) { knob.setValue (value); }) {}
};

using Panel = std::vector<Control>;

/** Turns a control in one jump: on the way nothing may stick out of what is heard before and after. */
void expectSmoothTurn (const char* name, int control, AmpProcessor& stage, const Control& turn, float from, float to)
{
    Player player { stage };
    // Room for 60 blocks, more than the 58 played here, so the recording does not allocate while
    // the guard is counting.
    player.output.reserve (60 * 512);
    turn (from);
    player.play (20);
    {
        // The guard's scope covers the turn itself and the sound after it, but not the setup
        // before.
        AudioThreadGuard guard;
        turn (to);
        player.play (38);
        EXPECT_EQ (guard.getCount(), 0) << name << ' ' << control << '\n' << guard.describe();
    }

    const auto& signal = player.output;
    // The first 10 of the 20 blocks before the turn are left out, as the model is still starting
    // up. The turn then has 28 blocks, or 325 ms, to fade, and the last 10 show the new state.
    const auto before = measure (signal, 10 * 512, 20 * 512);
    const auto during = measure (signal, 20 * 512, 48 * 512);
    const auto after = measure (signal, 48 * 512, signal.size());
    const auto largest = std::max (before.largest, after.largest);
    EXPECT_LT (during.largest, 1.6f * largest) << name << ' ' << control << " from " << from << " to " << to;
    // The share of the largest value keeps a nearly smooth sound from failing over tiny edges: at
    // a peak of 0.5, another 0.0005 is allowed.
    EXPECT_LT (during.sharpest, 2.5f * std::max (before.sharpest, after.sharpest) + 0.001f * largest)
        << name << ' ' << control << " from " << from << " to " << to;
}

/** Turns every control that the function finds on an amplifier, each on a new one. */
template <typename Amp>
void expectSmoothPanel (const char* name, float low, float high, Panel (*findControls) (Amp&))
{
    // Serves just to count the controls. The controls refer to the amplifier they were found on,
    // so the function is called again for each new one.
    Amp anyAmp;
    for (std::size_t control = 0; control < findControls (anyAmp).size(); ++control)
        for (const auto isUp : { true, false })
        {
            Amp amp;
            expectSmoothTurn (name, (int) control, amp, findControls (amp)[control], isUp ? low : high,
                              isUp ? high : low);
        }
}

/** One channel of an amplifier that has three. */
template <typename Amp>
Panel playChannel (Amp& amp, int number, int mode)
{
    // A reference into the amplifier, which the knobs and the lambda below go on using after the
    // return.
    auto& channel = amp.channel (number);
    amp.selectChannel (number);
    channel.setMode (mode);
    // The mode is turned over the same range as the knobs, so it also gets numbers beyond the
    // modes there are, such as 10.
    return { channel.gain,
             channel.bass,
             channel.middle,
             channel.treble,
             channel.presence,
             channel.master,
             [&channel] (float value) { channel.setMode ((int) value); } };
}
}

TEST (AmpModels, TurnTheirControlsWithoutClicksBurstsOrForbiddenWork)
{
    // The two numbers are the ends between which each control jumps, up and down. Switches take a
    // value above 5 as on, so these ends work for them too.
    expectSmoothPanel<QvGuitarAmp57D> ("57 Tweed", 1, 12, [] (auto& amp) -> Panel {
        return { amp.tone, amp.gain, amp.master };
    });
    expectSmoothPanel<QvGuitarAmpTwinReverb> ("65 Twang", 1, 10, [] (auto& amp) -> Panel {
        return { amp.volume, amp.bass,   amp.middle,
                 amp.treble, amp.master, [&] (float value) { amp.setBright (value > 5); } };
    });
    expectSmoothPanel<QvGuitarAmp65Delux> ("65 Delight", 1, 10, [] (auto& amp) -> Panel {
        return { amp.volume, amp.treble, amp.middle,
                 amp.bass,   amp.master, [&] (float value) { amp.setBright (value > 5); } };
    });
    expectSmoothPanel<QvGuitarAmpJC120> ("Jazz 120", 0, 10, [] (auto& amp) -> Panel {
        return { amp.volume,
                 amp.treble,
                 amp.middle,
                 amp.bass,
                 amp.master,
                 [&] (float value) { amp.setBright (value > 5); },
                 [&] (float value) { amp.setDistortion (value); },
                 [&] (float value) { amp.setChorusOn (value > 5); } };
    });
    expectSmoothPanel<QvGuitarAmpJC120> ("Jazz 120 with chorus", 0, 10, [] (auto& amp) -> Panel {
        // Done each time the panel is fetched, and so on every new amplifier: without the chorus,
        // its speed and depth would not be heard.
        amp.setChorusOn (true);
        return { [&] (float value) { amp.setChorusSpeed (value); }, [&] (float value) { amp.setChorusDepth (value); } };
    });
    expectSmoothPanel<QvGuitarAmpJCM800> ("Lead 800", 0, 10, [] (auto& amp) -> Panel {
        return { amp.presence, amp.bass, amp.middle, amp.treble, amp.master, amp.preamp };
    });

    expectSmoothPanel<QvGuitarAmpTriple> ("Metal Treble", 1, 3, [] (auto& amp) -> Panel {
        // The channel is chosen like a knob, from 1 to 3 and back, in one jump past channel 2.
        return { [&] (float value) { amp.selectChannel ((int) value); } };
    });
    expectSmoothPanel<QvGuitarAmpTriple> ("Metal Treble 1", 0, 10, [] (auto& a) { return playChannel (a, 1, 0); });
    expectSmoothPanel<QvGuitarAmpTriple> ("Metal Treble, Clean", 0, 10, [] (auto& a) { return playChannel (a, 1, 1); });
    expectSmoothPanel<QvGuitarAmpTriple> ("Metal Treble 3", 0, 10, [] (auto& a) { return playChannel (a, 3, 0); });

    expectSmoothPanel<QvGuitarAmpDouble> ("Mesa Double", 1, 3, [] (auto& amp) -> Panel {
        return { [&] (float value) { amp.selectChannel ((int) value); } };
    });
    expectSmoothPanel<QvGuitarAmpDouble> ("Mesa Double 1", 0, 10, [] (auto& a) { return playChannel (a, 1, 0); });
    expectSmoothPanel<QvGuitarAmpDouble> ("Mesa Double 2", 0, 10, [] (auto& a) { return playChannel (a, 2, 0); });
    expectSmoothPanel<QvGuitarAmpDouble> ("Mesa Double 3", 0, 10, [] (auto& a) { return playChannel (a, 3, 0); });

    for (const auto isUp : { true, false })
    {
        const auto from = isUp ? 1.0f : 10.0f, to = isUp ? 10.0f : 1.0f;

        // Unlike the amplifiers, one module serves all knobs of a direction. A drive that has been
        // turned up therefore stays up while the level of the same pedal is tested.
        QvGuitarPedalModule pedals;
        pedals.setEnabled (true);
        // clang-format off
        const std::pair<int, SingleValueControl*> knobs[]
        {
            { 0, &pedals.deluxe.drive }, { 0, &pedals.deluxe.level },
            { 1, &pedals.champ.drive }, { 1, &pedals.champ.level },
            { 2, &pedals.ts808.tone }, { 2, &pedals.ts808.drive }, { 2, &pedals.ts808.level },
            { 3, &pedals.bossHm2.distortion }, { 3, &pedals.bossHm2.level }
        };
        // clang-format on
        for (const auto& [pedal, knob] : knobs)
        {
            // The pedal is chosen and the module reset before the player starts, so that the
            // change of pedal is not mistaken for the turn of the knob.
            pedals.selectPedal (pedal);
            pedals.reset();
            expectSmoothTurn ("pedal", pedal, pedals, *knob, from, to);
        }
    }
}

template <typename Amp>
static std::vector<float> soundWith (void (*set) (Amp&))
{
    // The setting is made before the first sample, and each player starts its chord at position 0.
    // Two recordings of 16 blocks can therefore be compared sample by sample.
    Amp amp;
    set (amp);
    Player player { amp };
    player.play (16);
    return player.output;
}

TEST (AmpModels, SwitchAndIgnoreAsTheirPanelsSay)
{
    // Fixing the amplifier here lets the cases pass generic lambdas, which turn into plain
    // function pointers of the right type.
    constexpr auto tweed = soundWith<QvGuitarAmp57D>;
    constexpr auto twang = soundWith<QvGuitarAmpTwinReverb>;
    constexpr auto jazz = soundWith<QvGuitarAmpJC120>;
    constexpr auto triple = soundWith<QvGuitarAmpTriple>;
    constexpr auto asNew = [] (auto&) {};

    struct Case
    {
        // Both sounds are complete recordings, and isSame says whether they must match to the last
        // bit. Channels outside 1 to 3 are held at the nearest one, so 8 sounds like 3 and 0 like
        // 1, and on channel 1 mode 7 sounds like mode 1.
        const char* name;
        std::vector<float> first, second;
        bool isSame;
    };
    // clang-format off
    const Case cases[]
    {
        { "no number", tweed ([] (auto& amp) { amp.gain.setValue (std::numeric_limits<float>::quiet_NaN()); }),
          tweed (asNew), true },
        { "bright", twang ([] (auto& amp) { amp.setBright (true); }), twang (asNew), false },
        { "turned and turned back", twang ([] (auto& amp)
          {
              amp.setBright (true);
              // The middle goes away and back before any sound. The result can match just when 5.5
              // is where a new one stands and the detour leaves no trace.
              amp.middle.setValue (9);
              amp.middle.setValue (5.5f);
          }), twang ([] (auto& amp) { amp.setBright (true); }), true },
        { "distortion below 0.1", jazz ([] (auto& amp) { amp.setDistortion (0.05f); }), jazz (asNew), true },
        { "distortion from 0.1", jazz ([] (auto& amp) { amp.setDistortion (0.1f); }), jazz (asNew), false },
        { "chorus", jazz ([] (auto& amp) { amp.setChorusOn (true); }), jazz (asNew), false },
        { "a channel above the last", triple ([] (auto& amp) { amp.selectChannel (8); }),
          triple ([] (auto& amp) { amp.selectChannel (3); }), true },
        { "a channel below the first", triple ([] (auto& amp) { amp.selectChannel (0); }),
          triple ([] (auto& amp) { amp.selectChannel (1); }), true },
        { "a mode from a damaged preset", triple ([] (auto& amp) { playChannel (amp, 1, 7); }),
          triple ([] (auto& amp) { playChannel (amp, 1, 1); }), true },
        { "modes", triple ([] (auto& amp) { playChannel (amp, 3, 0); }),
          triple ([] (auto& amp) { playChannel (amp, 3, 1); }), false }
    };
    // clang-format on
    for (const auto& c : cases)
        EXPECT_EQ (c.first == c.second, c.isSame) << c.name;
}

TEST (QvChorus, AddsTwoSwayingCopiesOfTheLeftInput)
{
    QvChorus chorus;
    // Too high a rate and depth are held at 0.3, and the delays below are worked out with these
    // limits.
    chorus.setRate (9);
    EXPECT_FLOAT_EQ (chorus.getRate(), 0.3f);
    chorus.setDepth (9);
    EXPECT_FLOAT_EQ (chorus.getDepth(), 0.3f);
    chorus.setSampleRate (48000.0f);

    // An impulse every 8000 samples: the copies show where the delays are by then.
    constexpr int period = 8000, numImpulses = 30;
    // Five seconds at 48000 Hz. The left side sways once in 160000 samples and the right once in
    // 144000, so the impulses sample more than a full swing of both. The right input stays silent,
    // and what appears there comes from the left.
    std::vector<float> left (period * numImpulses), right (left.size());
    for (std::size_t i = 0; i < left.size(); i += period)
        left[i] = 1.0f;
    for (std::size_t i = 0; i < left.size(); i += 400)
    {
        float* const channels[] { left.data() + i, right.data() + i };
        chorus.process ({ 400, channels });
    }

    for (int impulse = 1; impulse < numImpulses; ++impulse)
    {
        const auto start = impulse * period;
        const auto findCopy = [&] (const std::vector<float>& side) {
            auto sum = 0.0, centre = 0.0;
            // Starts at 1 to leave out the dry impulse. A copy may be spread over several samples,
            // so its place is the centre of gravity, which can fall between two samples.
            for (int i = 1; i < period; ++i)
            {
                sum += side[(std::size_t) (start + i)];
                centre += (double) i * side[(std::size_t) (start + i)];
            }
            // The delay changes by up to 0.05 samples per sample, which stretches or squeezes the
            // copy and moves its sum by about 0.025. The tolerance allows for that.
            EXPECT_NEAR (sum, 0.5, 0.03);
            return centre / sum;
        };
        const auto expectDelay = [&] (double delay, double length, double sway, double frequency) {
            // The phase belongs to the moment when the copy comes out, not when the impulse goes
            // in.
            const auto phase = 6.283185307 * frequency * (start + delay) / 48000.0;
            EXPECT_NEAR (delay, length * (1 + sway * std::sin (phase)), 1.5);
        };
        // The left delay sways around 4242 samples, between about 2969 and 5515. The right one
        // sways around 3000, between 2100 and 3900, a little faster and starting the other way.
        // Both stay below the period of 8000, so each copy is found in the stretch of its own
        // impulse.
        expectDelay (findCopy (left), 0.707 * 6000, 0.3, 0.3);
        expectDelay (findCopy (right), 0.5 * 6000, -0.3, 0.3 * 1.1111);
    }
}
