/*
 * Measures the quiet-signal frequency response of several amplifier and pedal models and compares
 * it with tables of expected gains. Small builder functions turn a row of knob settings into a
 * ready stage, which its case owns. The test then sets the sample rate, runs silence through the
 * stage, sends in one tiny impulse and reads the gains at seven frequencies from the answer. The
 * knobs are turned before the rate is set, so a row passes only if its settings survive
 * setSampleRate. Each row has a stage of its own, so no state passes from one row to the next.
 */
#include "amp/models/QvGuitarAmp57D.h"
#include "amp/models/QvGuitarAmp65Delux.h"
#include "amp/models/QvGuitarAmpJC120.h"
#include "amp/models/QvGuitarAmpJCM800.h"
#include "amp/models/QvGuitarAmpTriple.h"
#include "amp/models/QvGuitarAmpTwinReverb.h"
#include "amp/models/QvGuitarPedalModule.h"

#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <optional>

using namespace norx;

namespace
{
using Stage = std::unique_ptr<AmpProcessor>;

/** A knob that isn't named stays where a new amplifier has it. */
using Position = std::optional<float>;

void turn (SingleValueControl& knob, Position position)
{
    // Tests whether a value was given, not what it is: jazz ({ .volume = 0 }) does turn the volume
    // to 0.
    if (position)
        knob.setValue (*position);
}

// Designated initializers must follow the order of these members, and a row may leave some out: {
// .tone = 9, .gain = 8 } keeps the amplifier's own master.
struct Tweed
{
    Position tone {}, gain {}, master {};
};

Stage tweed (const Tweed& knobs)
{
    auto amp = std::make_unique<QvGuitarAmp57D>();
    turn (amp->tone, knobs.tone);
    turn (amp->gain, knobs.gain);
    turn (amp->master, knobs.master);
    return amp;
}

struct Twang
{
    Position volume {}, bass {}, middle {}, treble {}, master {};
    // Not a Position: a row that says nothing about the switch asks for it to be off, whatever a
    // new amplifier has.
    bool bright = false;
};

Stage twang (const Twang& knobs)
{
    auto amp = std::make_unique<QvGuitarAmpTwinReverb>();
    turn (amp->volume, knobs.volume);
    turn (amp->bass, knobs.bass);
    turn (amp->middle, knobs.middle);
    turn (amp->treble, knobs.treble);
    turn (amp->master, knobs.master);
    amp->setBright (knobs.bright);
    return amp;
}

struct Jazz
{
    Position volume {}, bass {}, middle {}, treble {}, master {};
    // Unlike the knobs, distortion is set for every row, so jazz ({}) is measured at 0 and not at
    // the amplifier's starting value.
    float distortion = 0;
    bool bright = false;
};

Stage jazz (const Jazz& knobs)
{
    auto amp = std::make_unique<QvGuitarAmpJC120>();
    turn (amp->volume, knobs.volume);
    turn (amp->bass, knobs.bass);
    turn (amp->middle, knobs.middle);
    turn (amp->treble, knobs.treble);
    turn (amp->master, knobs.master);
    amp->setDistortion (knobs.distortion);
    amp->setBright (knobs.bright);
    return amp;
}

struct Lead
{
    Position preamp {}, bass {}, middle {}, treble {}, presence {}, master {};
    bool hasPedal = true;
};

Stage lead (const Lead& knobs)
{
    auto amp = std::make_unique<QvGuitarAmpJCM800>();
    turn (amp->preamp, knobs.preamp);
    turn (amp->bass, knobs.bass);
    turn (amp->middle, knobs.middle);
    turn (amp->treble, knobs.treble);
    turn (amp->presence, knobs.presence);
    turn (amp->master, knobs.master);
    // The post EQ is on exactly when there is no pedal. One row sets hasPedal to false; the others
    // measure the amplifier with the post EQ off.
    amp->setPostEqEnabled (! knobs.hasPedal);
    return amp;
}

/** Presence, master, gain, bass, middle and treble of one mode; the other channels play something else. */
Stage triple (int number, int mode, const std::array<float, 6>& positions)
{
    auto amp = std::make_unique<QvGuitarAmpTriple>();
    amp->selectChannel (number);
    // The channels that aren't under test get mode 1 and every knob at 1, so that a setting taken
    // from the wrong channel shows in the measured gains.
    for (const auto other : { 1, 2, 3 })
    {
        auto& channel = amp->channel (other);
        channel.setMode (other == number ? mode : 1);

        // Starts again for each channel but moves on only for the chosen one, so its six steps end
        // exactly at positions.end().
        auto position = positions.begin();
        // This order must match the array: { 0, 5, 10, 10, 0, 10 } gives presence 0, master 5,
        // gain 10, bass 10, middle 0 and treble 10. The cast is needed because a braced list in a
        // range-for must have one element type, and the pointer to master has another type than
        // the rest.
        for (SingleValueControl* knob : { &channel.presence, static_cast<SingleValueControl*> (&channel.master),
                                          &channel.gain, &channel.bass, &channel.middle, &channel.treble })
            knob->setValue (other == number ? *position++ : 1.0f);
    }
    return amp;
}

/** Volume, treble, middle, bass and master. */
Stage delight (const std::array<float, 5>& knobs, bool isBright)
{
    auto amp = std::make_unique<QvGuitarAmp65Delux>();
    // Treble comes before bass here, the reverse of the named structs above: { 10, 1, 10, 1, 5.5 }
    // means volume 10, treble 1, middle 10, bass 1 and master 5.5.
    amp->volume.setValue (knobs[0]);
    amp->treble.setValue (knobs[1]);
    amp->middle.setValue (knobs[2]);
    amp->bass.setValue (knobs[3]);
    amp->master.setValue (knobs[4]);
    amp->setBright (isBright);
    return amp;
}

// Drive and level are expected to act as plain gains on a quiet signal: at 700 Hz the table has
// 14.1 dB for (5, 5), 20.1 for (10, 5) and 14.1 again for (0, 10).
Stage deluxe (float drive, float level)
{
    auto pedal = std::make_unique<PedalDeluxe5E3>();
    pedal->drive.setValue (drive);
    pedal->level.setValue (level);
    return pedal;
}

// Here the drive also shapes the tone: at drive 0 the table expects a flat 11.9 dB, at drive 10 a
// hump around 700 Hz.
Stage champ (float drive, float level)
{
    auto pedal = std::make_unique<PedalChamp>();
    pedal->drive.setValue (drive);
    pedal->level.setValue (level);
    return pedal;
}

// Takes the tone first, unlike the other pedals; as all three are floats, swapped arguments would
// still compile.
Stage ts808 (float tone, float drive, float level)
{
    auto pedal = std::make_unique<PedalTS808>();
    pedal->tone.setValue (tone);
    pedal->drive.setValue (drive);
    pedal->level.setValue (level);
    return pedal;
}

// Five steps of either knob are worth 9 dB in the table: 13.9 dB at 700 Hz for (5, 5), 22.9 for
// (10, 5), and 13.9 for (0, 10), where the level makes up for the distortion.
Stage bossHm2 (float distortion, float level)
{
    auto pedal = std::make_unique<PedalBossHM2>();
    pedal->distortion.setValue (distortion);
    pedal->level.setValue (level);
    return pedal;
}

// These are the columns of every gain table below, in this order. A frequency added here leaves a
// zero at the end of each row until the row gets a value for it, because missing initializers
// become zero. Each must stay below 22050 Hz, half of the lowest rate in use.
constexpr std::array frequencies { 60.0, 100.0, 250.0, 700.0, 1500.0, 3000.0, 6000.0 };

// Runs the stage in place over the whole signal with the same input on both sides, which must come
// out exactly equal. The length has to be a multiple of 512, as 10240 and 20480 are, or the last
// block would reach past the end.
void play (AmpProcessor& stage, std::vector<float>& left)
{
    auto right = left;
    for (std::size_t i = 0; i < left.size(); i += 512)
    {
        float* const channels[] { left.data() + i, right.data() + i };
        stage.process ({ 512, channels });
    }
    EXPECT_EQ (left, right);
}

/** The gains in dB for a signal so quiet that nothing distorts it. */
std::array<float, frequencies.size()> measureResponse (AmpProcessor& stage, float rate)
{
    constexpr float level = 1.0e-6f;
    // Thanks to this silent run the impulse meets a stage that has already played 10240 samples,
    // 0.23 s at 44100 Hz, with its settings.
    std::vector<float> signal (10240);
    play (stage, signal);
    EXPECT_EQ (signal, std::vector<float> (signal.size())) << "silence is silent from the first sample on";

    // 20480 samples hold 0.46 s of the answer at 44100 Hz; whatever rings on after that is missing
    // from the gains.
    signal.assign (20480, 0.0f);
    signal[0] = level;
    play (stage, signal);

    std::array<float, frequencies.size()> response;
    for (std::size_t k = 0; k < frequencies.size(); ++k)
    {
        // A Fourier sum at exactly this frequency. The signal is an impulse response, so it needs
        // no window and the frequency needn't fall on the bin of an FFT.
        std::complex<double> sum;
        for (std::size_t i = 0; i < signal.size(); ++i)
            sum += (double) signal[i] * std::polar (1.0, -6.283185307179586 * frequencies[k] / rate * (double) i);
        // An impulse of height level has the magnitude level at every frequency, so the division
        // makes an untouched signal 0 dB; one of twice the height would give 6.02.
        response[k] = (float) (20.0 * std::log10 (std::abs (sum) / level));
    }
    return response;
}
}

/** The expected gains were computed in double precision from the filters, levels and knob laws of each circuit,
    without any code of the amplifiers. */
TEST (AmpModels, RespondToQuietSignalsAsTheirCircuitsDo)
{
    // The stage makes a case movable but not copyable. A plain array can build such rows in place,
    // while a vector filled from an initializer list would have to copy them.
    struct Case
    {
        Stage stage;
        float rate;
        std::array<float, frequencies.size()> gains;
    };
    // clang-format off
    Case cases[]
    {
        { tweed ({}), 44100, { 2.6, 2.1, -0.7, -2.6, -2.9, -3.0, -3.3 } },
        { tweed ({ .tone = 1, .gain = 12, .master = 1 }), 44100, { 1.9, 2.2, 0.8, -4.0, -9.7, -16.2, -23.7 } },
        { tweed ({ .tone = 12, .gain = 1, .master = 12 }), 44100, { 3.6, 4.4, 5.9, 9.1, 11.1, 11.7, 11.7 } },
        { tweed ({ .tone = 9, .gain = 8 }), 48000, { 12.1, 12.6, 12.7, 13.5, 14.2, 14.4, 14.2 } },
        { twang ({}), 44100, { -8.6, -5.9, -9.0, -7.8, -0.6, 4.4, 6.5 } },
        { twang ({ .volume = 10, .bass = 1, .middle = 10, .treble = 1 }), 44100,
          { -4.5, -4.0, 0.7, 10.5, 16.8, 19.2, 13.1 } },
        { twang ({ .volume = 1, .bass = 10, .middle = 1, .treble = 10, .master = 10, .bright = true }), 44100,
          { 3.9, 4.7, -5.9, -15.1, -6.4, 2.6, 8.7 } },
        { twang ({ .bass = 1, .bright = true }), 48000, { -23.5, -22.9, -18.5, -11.6, -3.3, 4.6, 9.2 } },
        { jazz ({}), 44100, { -9.8, -7.2, -5.4, -7.1, -3.5, 1.0, 1.6 } },
        { jazz ({ .volume = 10, .bass = 10, .middle = 0, .treble = 10, .master = 0 }), 44100,
          { -22.0, -19.3, -15.5, -22.5, -14.2, -6.1, -5.4 } },
        { jazz ({ .volume = 0, .bass = 0, .middle = 10, .treble = 0, .distortion = 10, .bright = true }), 44100,
          { -0.8, -0.3, 2.9, 3.6, 2.4, 1.8, -5.3 } },
        { jazz ({ .volume = 7, .distortion = 4, .bright = true }), 48000, { 7.9, 7.2, 5.6, 5.0, 10.5, 16.7, 18.4 } },
        { lead ({}), 44100, { 10.3, 12.6, 9.7, -2.6, 2.6, 1.4, -0.7 } },
        { lead ({ .preamp = 10, .bass = 10, .middle = 10, .treble = 0, .presence = 0 }), 44100,
          { 76.5, 78.8, 75.9, 37.7, 39.7, 15.8, -2.4 } },
        { lead ({ .preamp = 0, .bass = 0, .middle = 0, .treble = 10, .presence = 10, .master = 10 }), 44100,
          { -9.6, -7.1, -8.6, -5.1, 5.0, 7.4, 7.6 } },
        { lead ({ .preamp = 6 }), 48000, { 38.3, 40.7, 37.7, 20.4, 22.4, 13.0, 8.7 } },
        { lead ({ .preamp = 5, .hasPedal = false }), 44100, { 30.3, 32.6, 29.7, 15.1, 19.8, 10.7, 6.2 } },
        { triple (1, 0, { 5, 5, 0, 5, 5, 5 }), 44100, { -26.5, -20.7, -10.9, -4.5, -1.1, -4.9, -23.1 } },
        { triple (1, 0, { 0, 5, 10, 10, 0, 10 }), 44100, { 38.5, 40.2, 39.9, 41.5, 42.8, 41.2, 17.9 } },
        { triple (1, 0, { 10, 0, 6, 0, 10, 0 }), 48000, { -27.4, -17.0, -1.3, 3.9, 2.6, -9.2, -25.9 } },
        { triple (1, 1, { 5, 5, 0, 5, 5, 5 }), 44100, { -24.5, -23.7, -23.6, -22.9, -18.4, -16.6, -22.5 } },
        { triple (1, 1, { 0, 5, 10, 10, 0, 10 }), 44100, { 32.4, 35.1, 31.2, 23.7, 22.0, 17.4, 20.1 } },
        { triple (1, 1, { 10, 0, 6, 0, 10, 0 }), 48000, { -17.3, -14.9, -11.4, -8.2, -1.4, -1.8, -22.4 } },
        { triple (2, 0, { 5, 5, 0, 5, 5, 5 }), 44100, { -1.1, 5.0, 4.7, 4.9, 10.3, 4.5, -18.0 } },
        { triple (2, 0, { 0, 5, 10, 10, 0, 10 }), 44100, { 26.8, 30.9, 37.0, 49.2, 54.6, 42.6, 12.8 } },
        { triple (2, 0, { 10, 0, 6, 0, 10, 0 }), 48000, { -20.4, -15.3, 2.6, 6.6, 8.0, 1.7, -16.7 } },
        { triple (2, 1, { 5, 5, 0, 5, 5, 5 }), 44100, { -1.2, 5.1, 4.0, -0.1, 7.2, 2.1, -16.6 } },
        { triple (2, 1, { 0, 5, 10, 10, 0, 10 }), 44100, { 27.5, 32.5, 41.4, 47.3, 54.6, 43.4, 19.5 } },
        { triple (2, 1, { 10, 0, 6, 0, 10, 0 }), 48000, { -20.5, -14.6, 7.6, 3.5, 6.8, 1.6, -13.4 } },
        { triple (2, 2, { 5, 5, 0, 5, 5, 5 }), 44100, { -25.5, -19.9, -5.4, 2.8, 8.3, 2.3, -21.3 } },
        { triple (2, 2, { 0, 5, 10, 10, 0, 10 }), 44100, { 30.5, 35.6, 40.6, 53.2, 58.6, 46.6, 15.9 } },
        { triple (2, 2, { 10, 0, 6, 0, 10, 0 }), 48000, { -25.3, -21.5, 3.9, 8.2, 9.6, 3.1, -16.3 } },
        { triple (3, 0, { 5, 5, 0, 5, 5, 5 }), 44100, { -1.3, 4.5, 6.2, 7.4, 9.0, -6.7, -19.6 } },
        { triple (3, 0, { 0, 5, 10, 10, 0, 10 }), 44100, { 22.7, 23.9, 41.2, 50.7, 49.7, 26.7, 6.3 } },
        { triple (3, 0, { 10, 0, 6, 0, 10, 0 }), 48000, { -24.4, -13.2, 1.8, 7.2, 6.2, -5.9, -17.5 } },
        { triple (3, 1, { 5, 5, 0, 5, 5, 5 }), 44100, { -1.4, 3.7, 8.3, 4.9, 6.9, -5.6, -17.7 } },
        { triple (3, 1, { 0, 5, 10, 10, 0, 10 }), 44100, { 28.9, 33.7, 46.3, 50.8, 50.5, 29.7, 9.6 } },
        { triple (3, 1, { 10, 0, 6, 0, 10, 0 }), 48000, { -17.9, -3.1, 11.5, 7.3, 6.3, -3.0, -14.6 } },
        { triple (3, 2, { 5, 5, 0, 5, 5, 5 }), 44100, { -14.9, -5.7, 1.5, 6.2, 6.3, -9.9, -22.7 } },
        { triple (3, 2, { 0, 5, 10, 10, 0, 10 }), 44100, { 49.3, 52.4, 51.2, 59.3, 55.3, 31.2, 10.4 } },
        { triple (3, 2, { 10, 0, 6, 0, 10, 0 }), 48000, { -16.6, 3.9, 16.5, 12.2, 8.6, -4.1, -16.0 } },
        { delight ({ 3.5, 5.5, 5.5, 5.5, 5.5 }, false), 44100, { -11.5, -11.0, -15.0, -13.2, -6.9, -3.3, -1.7 } },
        { delight ({ 10, 1, 10, 1, 5.5 }, false), 44100, { -5.2, -0.5, 5.0, 7.3, 6.7, 3.8, 1.8 } },
        { delight ({ 1, 10, 1, 10, 10 }, true), 48000, { -6.5, -8.9, -19.7, -18.0, -6.8, 2.0, 7.9 } },
        { deluxe (5, 5), 44100, { -3.3, 5.1, 13.0, 14.1, 12.0, 7.8, 2.3 } },
        { deluxe (10, 5), 44100, { 2.7, 11.1, 19.0, 20.1, 18.0, 13.8, 8.3 } },
        { deluxe (0, 10), 44100, { -3.3, 5.1, 13.0, 14.1, 12.0, 7.8, 2.3 } },
        { champ (0, 5), 44100, { 11.9, 11.9, 11.9, 11.9, 11.9, 11.9, 11.9 } },
        { champ (10, 10), 44100, { 12.6, 16.9, 25.1, 31.4, 31.0, 27.2, 21.8 } },
        { champ (3, 0), 44100, { 4.1, 5.6, 8.1, 10.4, 10.1, 8.8, 7.1 } },
        { bossHm2 (5, 5), 44100, { -5.0, 1.5, 3.1, 13.9, 11.2, -7.2, -15.6 } },
        { bossHm2 (10, 5), 44100, { 4.0, 10.5, 12.1, 22.9, 20.2, 1.8, -6.6 } },
        { bossHm2 (0, 10), 44100, { -5.0, 1.5, 3.1, 13.9, 11.2, -7.2, -15.6 } },
        { ts808 (5, 5, 5), 44100, { -3.6, 0.1, 5.6, 7.0, 1.1, -3.5, -9.8 } },
        { ts808 (0, 10, 10), 44100, { 14.3, 17.7, 21.8, 19.6, 11.9, 6.7, 0.3 } },
        { ts808 (7.5, 0, 0), 48000, { -23.8, -20.2, -14.3, -10.1, -13.2, -16.3, -21.9 } }
    };
    // clang-format on

    for (auto& [stage, rate, gains] : cases)
    {
        // Both calls need the same rate: a stage running at 44100 but measured at 48000 would be
        // read at 55.1 Hz instead of 60.
        stage->setSampleRate (rate);
        const auto response = measureResponse (*stage, rate);
        // The rows have no names, so a failure prints the frequency and the whole row to find it
        // by. The table's rounding to 0.1 dB uses up at most 0.05 of the 0.3 allowed.
        for (std::size_t k = 0; k < gains.size(); ++k)
            EXPECT_NEAR (response[k], gains[k], 0.3f) << frequencies[k] << " Hz of " << testing::PrintToString (gains);
    }
}
