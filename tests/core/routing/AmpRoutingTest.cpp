#include "core/routing/AmpRouting.h"

#include <gtest/gtest.h>

using namespace norx;

namespace
{
/** The routing as the instrument uses it: every change is stored, routed and taken up by the audio thread. */
struct Routing : testing::Test
{
    void set (int index, float value)
    {
        parameters[index].setValue (value);
        routing.route (index);
        update();
    }

    void update()      { pending.take ([this] (int index) { routing.apply (index); }); }
    float value (int index) const { return parameters.parameterValue (index); }

    /** Solo and mute of microphones, room and direct channel, and which of them play. */
    std::string channels() const
    {
        std::string text;
        for (int i = 0; i < 4; ++i)
            text += parameters.parameterOn (437 + i) ? 's' : parameters.parameterOn (442 + i) ? 'm' : '-';
        for (const auto isActive : { section.mic1.isActive(), section.mic2.isActive(),
                                     section.room.isActive(), section.direct.isActive() })
            text += isActive ? '1' : '0';
        return text;
    }

    MoxParameterList parameters;
    QvGuitarAmpModule section;
    PendingParameters pending;
    bool isLive = true;
    AmpRouting routing { section, parameters, pending, [this] { return isLive; } };
};
}

TEST_F (Routing, GivesEveryAmplifierItsPedal)
{
    isLive = false;
    for (const auto& row : parameterTable)
        if (row.index >= 202 && row.index <= 474)
            set (row.index, row.defaultValue);
    isLive = true;

    set (213, 5.5f);                                            // waits for the Twin
    EXPECT_EQ (value ("Pedal-Champ-Drive"_param), 0.0f);

    using Values = std::vector<std::pair<int, float>>;
    struct Case { Values changes; int pedal; bool isOn; Values follows; };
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
    EXPECT_EQ (section.pedals.ts808.drive.getValue(), 10.0f);
    EXPECT_EQ (section.pedals.ts808.level.getValue(), 5.0f);
    EXPECT_EQ (section.pedals.bossHm2.distortion.getValue(), 10.0f);
}

TEST_F (Routing, SoloAndMuteFollowEachOther)
{
    isLive = false;
    for (const auto& [index, on] : { std::pair { 442, 0 }, { 443, 1 }, { 444, 0 }, { 445, 1 } })
        set (index, (float) on);
    EXPECT_EQ (channels(), "-m-m1000") << "nothing happens before the state reader asks for it";
    routing.updateCabinetChannelActivity();
    update();
    EXPECT_EQ (channels(), "-m-m1010");
    isLive = true;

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
    for (const auto& [index, on, expected] : steps)
    {
        set (index, (float) on);
        EXPECT_EQ (channels(), expected) << parameters[index].name << " " << on;
    }
    EXPECT_FALSE (parameters.parameterOn (446));
}

TEST_F (Routing, ReachesAmplifiersAndChannels)
{
    const std::tuple<int, float, std::function<float()>, float> cases[]
    {
        { 202, 1.0f, [this] { return (float) section.isEnabled(); }, 1.0f },
        { 205, 7.0f, [this] { return section.tweed57.gain.getValue(); }, 7.0f },
        { 209, 7.0f, [this] { return section.twin.treble.getValue(); }, 7.0f },
        { 211, 7.0f, [this] { return section.twin.bass.getValue(); }, 7.0f },
        { 215, 7.0f, [this] { return section.twin.master.getValue(); }, 7.0f },
        { 224, 7.0f, [this] { return section.deluxe65.master.getValue(); }, 7.0f },
        { 227, 7.0f, [this] { return section.jazz120.volume.getValue(); }, 7.0f },
        { 231, 7.0f, [this] { return section.jazz120.master.getValue(); }, 7.0f },
        { 236, 7.0f, [this] { return section.lead800.presence.getValue(); }, 7.0f },
        { 241, 7.0f, [this] { return section.lead800.preamp.getValue(); }, 7.0f },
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
    for (const auto& [index, newValue, read, expected] : cases)
    {
        set (index, newValue);
        EXPECT_EQ (read(), expected) << parameters[index].name;
    }
    EXPECT_EQ (section.mic1.getCabinet().getMic(), 5);
    EXPECT_EQ (section.mic1.getCabinet().getCabinet(), 4);
}
