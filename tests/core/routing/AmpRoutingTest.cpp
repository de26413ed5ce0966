/*
 * Checks that a changed parameter reaches the right amplifier, pedal, microphone or room, and that
 * the parameters which must follow it do so. All tests share one fixture: its set() stores a
 * value, lets AmpRouting note what is pending and then applies that at once, on the test's own
 * thread. Results are read back as parameter values, from getters of the audio objects, or from
 * the sound itself. Within a test the state carries over from one step to the next, so the rows of
 * a table depend on their order.
 */
#include "core/routing/AmpRouting.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <complex>

using namespace norx;

namespace
{
/** The routing as the instrument uses it: every change is stored, routed and taken up by the audio thread. */
struct Routing : testing::Test
{
    Routing() { live.prepared = true; }

    // The order matters: route() finds the new value already stored, and update() then applies
    // whatever is pending. A check right after set() therefore sees the finished state.
    void set (int index, float value)
    {
        parameters[index].setValue (value);
        routing.route (index);
        update();
    }

    // Also needed on its own after a call that leaves changes pending without going through set(),
    // such as updateCabinetChannelActivity().
    void update()
    {
        pending.take ([this] (int index) { routing.apply (index); });
    }
    float value (int index) const { return parameters.parameterValue (index); }

    /** Solo and mute of microphones, room and direct channel, and which of them play. */
    std::string channels() const
    {
        // Four letters, then four digits, both in the order microphone 1, microphone 2, room,
        // direct. The letters come from the parameters, with solo winning over mute, the digits
        // from the audio objects. The two can differ: in "mmsm1010" microphone 1 is shown as muted
        // and still runs.
        std::string text;
        for (int i = 0; i < 4; ++i)
            text += parameters.parameterOn (437 + i) ? 's' : parameters.parameterOn (442 + i) ? 'm' : '-';
        for (const auto isActive :
             { section.mic1.isActive(), section.mic2.isActive(), section.room.isActive(), section.direct.isActive() })
            text += isActive ? '1' : '0';
        return text;
    }

    /** How loud an amplifier plays eight octaves, in dB. They are so quiet that nothing distorts them. */
    static std::array<double, 8> listenTo (AmpProcessor& amp)
    {
        // At 44100 Hz, 4410 samples hold 6 periods of the lowest tone, 60 Hz, and 768 of the
        // highest, 7680 Hz. This keeps the tones out of each other's sums below. The 8820 samples
        // before them only let the amplifier settle.
        constexpr int length = 4410, settled = 2 * length;      // whole periods of every octave
        constexpr auto level = 1.0e-5;
        const auto turn = [] (int octave) { return 6.283185307179586 * 60 * (1 << octave) / 44100; };

        std::array<double, 8> response;
        std::vector<float> left (settled + length);
        for (int octave = 0; octave < 8; ++octave)
            for (int i = 0; i < settled + length; ++i)
                left[(size_t) i] += (float) (level * std::sin (turn (octave) * i + octave));

        auto right = left;
        amp.reset();
        for (int i = 0; i < settled + length; i += 441)
        {
            float* const block[] { left.data() + i, right.data() + i };
            amp.process ({ 441, block });
        }

        for (int octave = 0; octave < 8; ++octave)
        {
            std::complex<double> sum;
            // Correlates the output with one octave's frequency. A sine of amplitude A gives a sum
            // of size A * length / 2 whatever its phase, so the division below leaves the gain: an
            // output of 1.0e-4 for the level of 1.0e-5 is 20 dB.
            for (int i = settled; i < settled + length; ++i)
                sum += (double) left[(size_t) i] * std::polar (1.0, -turn (octave) * i);
            response[(size_t) octave] = 20.0 * std::log10 (std::abs (sum) / (0.5 * length * level));
        }
        return response;
    }

    /** What a knob does to each octave on its way from one end to the other. */
    std::array<double, 8> turnUp (AmpProcessor& amp, int index)
    {
        // The old value is put back at the end, so that the next knob is measured with this one
        // where it was. Both extremes go through set(), which makes a knob that is routed
        // elsewhere show up as a missing or wrong change.
        const auto before = value (index);
        set (index, parameterTable[index].minValue);
        const auto low = listenTo (amp);
        set (index, parameterTable[index].maxValue);
        auto change = listenTo (amp);
        set (index, before);

        // Maximum minus minimum: -30 dB at one end and -3 dB at the other give 27 dB.
        std::transform (change.begin(), change.end(), low.begin(), change.begin(), std::minus<>());
        return change;
    }

    MoxParameterList parameters;
    QvGuitarAmpModule section;
    PendingParameters pending;
    LiveState live;
    AmpRouting routing { section, parameters, pending, live };
};
}

TEST_F (Routing, GivesEveryAmplifierItsPedal)
{
    live.prepared = false;
    for (const auto& row : parameterTable)
        if (row.index >= 202 && row.index <= 474)
            set (row.index, row.defaultValue);
    live.prepared = true;

    set (213, 5.5f);                                            // waits for the Twin
    // 213 belongs to an amplifier that isn't selected yet, so this pedal's knob must not move.
    EXPECT_EQ (value ("Pedal-Champ-Drive"_param), 0.0f);

    using Values = std::vector<std::pair<int, float>>;
    // One step of a continuous session: the changes are sent in order, then the amplifier, the
    // pedal, its switch and the values in follows are compared. Knob values aren't simply copied:
    // the 1 sent to 214 is expected as 0 in 458, while the 10 sent to 222 is expected as 10 in
    // 457.
    struct Case
    {
        Values changes;
        // Expected even where isOn is false: a pedal that is switched off is still the selected
        // one.
        int pedal;
        bool isOn;
        Values follows;
    };
    // clang-format off
    const Case cases[]
    {
        { { { 203, 0 }, { 207, 1 } }, 0, true, { { 460, 5 }, { 461, 5 } } },
        { { { 203, 1 } }, 1, false, { { 457, 5 }, { 458, 5 } } },
        { { { 216, 1 }, { 214, 1 } }, 1, true, { { 457, 5 }, { 458, 0 } } },
        { { { 203, 2 }, { 222, 10 } }, 1, false, { { 457, 10 }, { 458, 5 } } },
        { { { 450, 1 }, { 203, 3 } }, 1, false, { { 450, 0 } } },
        { { { 203, 4 }, { 242, 1 } }, 2, true, { { 462, 5 }, { 463, 10 }, { 464, 7.5f } } },
        { { { 203, 5 } }, 3, true, { { 453, 1 }, { 454, 3 }, { 465, 10 }, { 466, 5 } } },   // channel 3, Mod
        { { { 262, 1 } }, 2, true, { { 453, 1 }, { 454, 2 }, { 464, 5 } } },                // Vin
        { { { 262, 2 } }, 2, false, { { 453, 0 } } },                                       // Raw
        { { { 243, 1 } }, 3, true, { { 454, 3 } } },
        { { { 243, 0 } }, 2, true, { { 454, 2 } } },                                        // Pushed
        { { { 264, 1 } }, 2, false, { { 453, 0 } } },                                       // Clean
        { { { 453, 1 }, { 454, 3 } }, 3, true, {} },                                        // the player's own choice
        { { { 203, 6 } }, 3, true, { { 455, 1 }, { 456, 3 } } },
        { { { 284, 1 } }, 2, true, { { 456, 2 } } },
        { { { 265, 0 }, { 286, 1 } }, 2, false, { { 455, 0 } } },
        { { { 262, 0 } }, 2, false, { { 455, 0 } } }                                        // another amplifier's mode
    };
    // clang-format on
    for (const auto& [changes, pedal, isOn, follows] : cases)
    {
        for (const auto& [index, newValue] : changes)
            set (index, newValue);

        const auto description = parameters[changes.back().first].name + " " + juce::String (changes.back().second);
        EXPECT_EQ (section.getCurrentAmp(), (int) value (203)) << description;
        EXPECT_EQ (section.pedals.getSelectedPedal(), pedal) << description;
        EXPECT_EQ (section.pedals.isEnabled(), isOn) << description;
        for (const auto& [index, expected] : follows)
            EXPECT_EQ (value (index), expected) << description << ": " << parameters[index].name;
    }
    // The rows compare parameters; these lines ask the pedals' own controls whether the values
    // arrived there too.
    EXPECT_EQ (section.pedals.ts808.drive.getValue(), 10.0f);
    EXPECT_EQ (section.pedals.ts808.level.getValue(), 5.0f);
    EXPECT_EQ (section.pedals.bossHm2.distortion.getValue(), 10.0f);
}

/** By ear, as a guitarist finds out which knob is which. */
TEST_F (Routing, TurnsEveryKnobOfEveryAmplifier)
{
    for (const auto& row : parameterTable)
        if (row.index >= "AMP-57D-Tone"_param && row.index <= "AMP-Double-Ch1-Mode"_param)
            set (row.index, row.defaultValue);

    using Names = std::vector<const char*>;
    // The names are appended to the prefix as they stand, so they carry the separators where these
    // vary: "AMP-65Delux" and "_Bass" look up "AMP-65Delux_Bass". A channel of 0 means that there
    // is none to select.
    struct Panel
    {
        AmpProcessor& amp;
        juce::String name;
        Names tones;                // from the lowest to the highest
        const char *gain, *master;
        double masterRange;         // dB
        Names switches;
        int channelIndex = -1, channel = 0;
    };
    const Names tones { "Bass", "Mid", "Treble" }, allTones { "Bass", "Mid", "Treble", "Presence" };
    // clang-format off
    std::vector<Panel> panels
    {
        { section.tweed57,  "AMP-57D-",     { "Tone" }, "Gain",   "Master", 27, {} },
        { section.twin,     "AMP-65T-",     tones,      "Volume", "Master", 27, { "Bright" } },
        { section.deluxe65, "AMP-65Delux",  { "_Bass", "-Mid", "-Treble" }, "-Volume", "-Intensity", 27,
                                            { "-Bright-Toggle" } },
        { section.jazz120,  "AMP-JC120-",   tones,      "Volume", "Master", 27, { "Bright", "Distortion", "Chorus" } },
        { section.lead800,  "AMP-Rock800-", allTones,   "Preamp", "Master", 27, {} }
    };
    // clang-format on
    for (const auto channel : { 1, 2, 3 })
    {
        const auto name = "Ch" + juce::String (channel) + "-";
        panels.push_back ({ section.triple,
                            "AMP-Triple-" + name,
                            allTones,
                            "Gain",
                            "Master",
                            27,
                            { "Mode" },
                            "AMP-Triple-ChannelIndex"_param,
                            channel });
        panels.push_back ({ section.rectifier,
                            "AMP-Double-" + name,
                            allTones,
                            "Gain",
                            "Master",
                            channel == 1 ? 40.5 : 27,
                            { "Mode" },
                            "AMP-Double-ChannelIndex"_param,
                            channel });
    }

    for (const auto& panel : panels)
    {
        // The parameter counts from 0, so channel 3 is sent as 2. It is set before any knob is
        // turned, so that the knobs are heard on their own channel.
        if (panel.channel > 0)
            set (panel.channelIndex, (float) (panel.channel - 1));

        const auto turn = [&] (const char* name) {
            return turnUp (panel.amp, parameters.findParameter (panel.name + name));
        };
        const auto isMaster = [&] (double change) { return std::abs (change - panel.masterRange) < 0.1; };

        auto lastCentre = -1.0;
        for (const auto* name : panel.tones)
        {
            // The centre is the mean octave number, weighted by the squared change, so boosts and
            // cuts count alike. 6 dB at octaves 0 and 1 give a power of 72 and a centre of 0.5.
            auto power = 0.0, centre = 0.0;
            const auto changes = turn (name);
            for (size_t octave = 0; octave < changes.size(); ++octave)
            {
                power += changes[octave] * changes[octave];
                centre += changes[octave] * changes[octave] * (double) octave;
            }
            // One octave changed by 5 dB gives just 25 and isn't enough. If nothing changes at
            // all, the centre becomes 0 / 0, and the next comparison fails as well.
            EXPECT_GT (power, 25.0) << panel.name << name;
            EXPECT_GT (centre / power, lastCentre + 0.25) << panel.name << name << " works above the knob before it";
            lastCentre = centre / power;
        }

        const auto gain = turn (panel.gain), master = turn (panel.master);
        // Gain must lift each octave by more than 15 dB, but not all of them by the master's fixed
        // amount. Together with the master's check this catches the two being swapped.
        EXPECT_GT (*std::min_element (gain.begin(), gain.end()), 15.0) << panel.name << panel.gain;
        EXPECT_FALSE (std::all_of (gain.begin(), gain.end(), isMaster)) << panel.name << panel.gain;
        EXPECT_TRUE (std::all_of (master.begin(), master.end(), isMaster)) << panel.name << panel.master;

        // A switch may boost or cut, and only in part of the range, so one octave is enough. Where
        // there are more than two modes, only the lowest and the highest are heard.
        for (const auto* name : panel.switches)
        {
            const auto changes = turn (name);
            EXPECT_TRUE (std::any_of (changes.begin(), changes.end(), [] (double x) { return std::abs (x) > 2.0; }))
                << panel.name << name;
        }
    }
}

TEST_F (Routing, SoloAndMuteFollowEachOther)
{
    live.prepared = false;
    for (const auto& [index, on] : { std::pair { 442, 0 }, { 443, 1 }, { 444, 0 }, { 445, 1 } })
        set (index, (float) on);
    EXPECT_EQ (channels(), "-m-m1000") << "nothing happens before the state reader asks for it";
    // Works out from the loaded mutes which channels play. The result is still pending until
    // update() applies it; then the room joins microphone 1.
    routing.updateCabinetChannelActivity();
    update();
    EXPECT_EQ (channels(), "-m-m1010");
    live.prepared = true;

    // clang-format off
    const std::tuple<int, int, const char*> steps[]
    {
        { 437, 1, "smmm1000" },     // solo of microphone 1
        { 439, 1, "smsm1010" },
        { 445, 0, "smss1011" },     // while one is soloed, mutes turn solos
        { 440, 0, "smsm1010" },
        { 439, 0, "smmm1000" },
        { 437, 0, "-m--1011" },     // everybody is as before, and the direct channel as it was told
        { 446, 1, "mmmm0000" },
        { 437, 1, "smmm1000" },
        { 446, 0, "----1111" },
        { 441, 1, "ssss1111" },
        { 441, 0, "----1111" }
    };
    // clang-format on
    for (const auto& [index, on, expected] : steps)
    {
        // 441 and 446 act on all four channels, and switching either off leaves none soloed or
        // muted: microphone 2's mute from the start of the test doesn't return.
        set (index, (float) on);
        EXPECT_EQ (channels(), expected) << parameters[index].name << " " << on;
    }
    EXPECT_FALSE (parameters.parameterOn (446));
}

TEST_F (Routing, TheRoomAloneHearsTheMicrophonesThatThePlayerHasNotMuted)
{
    const auto listen = [this] {
        // Each block of 441 samples holds one constant value per channel. Only the second half is
        // measured, which gives the section 4410 samples to settle.
        std::vector<float> left (8820), right (8820);
        for (int i = 0; i < (int) left.size(); i += 441)
        {
            std::fill_n (left.begin() + i, 441, 0.1f * std::sin (0.05f * (float) i));
            std::fill_n (right.begin() + i, 441, 0.1f);
            float* const block[] { left.data() + i, right.data() + i };
            section.process ({ 441, block });
        }
        return *std::max_element (left.begin() + 4410, left.end());
    };

    set ("AMP-Enabled"_param, 1.0f);
    for (const auto& [index, on] : { std::pair { 442, 0 }, { 443, 1 }, { 444, 0 }, { 445, 1 } })
        set (index, (float) on);
    section.finishChanges();
    const auto everything = listen();

    set (439, 1.0f);
    EXPECT_EQ (channels(), "mmsm1010") << "the first microphone plays for the room only";
    section.finishChanges();
    const auto roomAlone = listen();
    // The lower limit shows that the room still gets the microphone's signal, the upper one that
    // the microphone itself is no longer in the mix.
    EXPECT_GT (roomAlone, 1.0e-4f);
    EXPECT_LT (roomAlone, 0.7f * everything);

    // Taken while the solo is on, when the player's own mutes are hidden behind those that the
    // solo sets.
    const auto mutes = routing.getHiddenMutes();
    set (439, 0.0f);
    EXPECT_EQ (channels(), "-m-m1010");
    EXPECT_EQ (routing.getHiddenMutes(), "");

    set (442, 1.0f);
    set (439, 1.0f);
    EXPECT_EQ (channels(), "mmsm0010");
    section.finishChanges();
    EXPECT_LT (listen(), 1.0e-6f);

    // Texts of the wrong length or with an x in them must leave the remembered mutes alone:
    // microphone 1, muted by the player above, is still muted when the solo ends.
    for (const auto* damaged : { "", "0", "01010", "0x01" })
        routing.setHiddenMutes (damaged);
    set (439, 0.0f);
    EXPECT_EQ (channels(), "mm-m0010");

    set (439, 1.0f);
    // Has to come after the solo, since it replaces the mutes which that solo has just remembered.
    // Microphone 1 was muted a moment ago and comes back open, as it was when the text was taken.
    routing.setHiddenMutes (mutes);     // as a song does that was saved then
    set (439, 0.0f);
    EXPECT_EQ (channels(), "-m-m1010");
}

TEST_F (Routing, ReachesAmplifiersAndChannels)
{
    // clang-format off
    const std::tuple<int, float, std::function<float()>, float> cases[]
    {
        { 202, 1.0f, [this] { return (float) section.isEnabled(); }, 1.0f },
        { 233, 5.0f, [this] { return section.jazz120.chorus.getRate(); }, 0.1505f },
        { 234, 5.0f, [this] { return section.jazz120.chorus.getDepth(); }, 0.15f },
        { 287, 5.0f, [this] { return (float) section.mic1.getCabinet().getMic(); }, 5.0f },
        { 288, 6.0f, [this] { return (float) section.mic2.getCabinet().getMic(); }, 6.0f },
        { 289, 4.0f, [this] { return (float) section.mic2.getCabinet().getCabinet(); }, 4.0f },
        { 292, -40.0f, [this] { return section.room.getPan(); }, -40.0f },
        { 293, 5.0f, [this] { return (float) section.direct.getDelaySamples(); }, 220.0f },
        { 294, 30.0f, [this] { return section.getPan(); }, 30.0f },
        { 297, 0.5f, [this] { return section.room.getVolumeGain(); }, 0.5f },
        { 299, 1.5f, [this] { return section.getVolumeGain(); }, 1.5f },
        { 303, 1.0f, [this] { return (float) section.direct.isInverted(); }, 1.0f }
    };
    // clang-format on
    for (const auto& [index, newValue, read, expected] : cases)
    {
        // The expected values are in the unit of the object that is read: the 5 sent to 293
        // becomes 220 samples, as 5 * 44.1 = 220.5 is cut to a whole number.
        set (index, newValue);
        EXPECT_FLOAT_EQ (read(), expected) << parameters[index].name;
    }
    // Choosing a microphone for mic2 must not have moved the one of mic1, whereas the cabinet from
    // 289 is expected in both.
    EXPECT_EQ (section.mic1.getCabinet().getMic(), 5);
    EXPECT_EQ (section.mic1.getCabinet().getCabinet(), 4);
}
