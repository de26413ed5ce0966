/*
 * Plays one second of a synthetic chord through amplifier models and pedals and prints the time
 * taken as a share of that second. measureAll goes through them in order. measureAmp and
 * measureChannel build a new model for each row, whereas the Jazz 120 and the pedals are single
 * objects that are changed between rows. print and measure see just an AmpProcessor, so a stage
 * has to be set up completely before it is passed to them.
 */
#include "amp/models/QvGuitarAmp57D.h"
#include "amp/models/QvGuitarAmp65Delux.h"
#include "amp/models/QvGuitarAmpJC120.h"
#include "amp/models/QvGuitarAmpJCM800.h"
#include "amp/models/QvGuitarAmpTriple.h"
#include "amp/models/QvGuitarAmpTwinReverb.h"
#include "amp/models/QvGuitarPedalModule.h"
#include "amp/models/rectifier/QvGuitarAmpDouble.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <string>

/** What every amplifier and pedal costs while a chord rings: its share of one core in real time, beside a single
    filter. */
namespace norx
{

namespace
{
constexpr int blockSize = 256, rate = 44100;

using Signal = std::array<std::vector<float>, 2>;

Signal makeChord()
{
    Signal chord { std::vector<float> (rate), std::vector<float> (rate) };
    for (int i = 0; i < rate; ++i)
        for (int string = 0; string < 6; ++string)
            for (int partial = 1; partial < 9; ++partial)
            {
                // Neighbouring strings are about a fourth apart: 82.4, 110.0, 146.9 Hz and so on
                // up to 349. The highest partial, 8 * 349, stays near 2800 Hz, far below half the
                // rate.
                const auto frequency = 82.4 * std::pow (1.335, string) * partial;
                const auto x = std::sin (6.2831853 * frequency * i / rate) / partial;
                // Even strings are louder on the left and odd ones on the right, 0.1 against 0.05,
                // so the two channels carry different signals.
                chord[string % 2][i] += 0.1f * (float) x;
                chord[1 - string % 2][i] += 0.05f * (float) x;
            }
    return chord;
}

/** The least of some measurements in percent: whatever else the machine does only adds to them. */
double measure (AmpProcessor& stage)
{
    static const auto chord = makeChord();
    auto least = 1.0e9;
    for (int run = 0; run < 5; ++run)
    {
        // The stage overwrites its input, so each run starts from a copy, made before the clock
        // starts. The stage itself is not reset and carries its state from run to run.
        auto signal = chord;
        const auto start = std::chrono::steady_clock::now();
        for (int i = 0; i + blockSize <= rate; i += blockSize)
        {
            float* const channels[] { signal[0].data() + i, signal[1].data() + i };
            stage.process ({ blockSize, channels });
        }
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
        // The chord lasts one second, so seconds times 100 are percent: 0.02 s are 2 %. The loop
        // plays 172 whole blocks, 44032 of the 44100 samples.
        least = std::min (least, passed.count() * 100.0);
    }
    return least;
}

void print (const char* name, AmpProcessor& stage) { std::printf ("%-32s %6.2f %%\n", name, measure (stage)); }

template <typename Model>
void measureAmp (const char* name)
{
    Model model;
    print (name, model);
}

/** A mode of an amplifier with three channels. */
template <typename Model>
void measureChannel (const char* name, int channel, int mode)
{
    Model model;
    model.selectChannel (channel);
    // The mode is set on the very channel that was selected above. The callers count channels from
    // 1 and modes from 0.
    model.channel (channel).setMode (mode);
    print (name, model);
}
}

static void measureAll()
{
    QvAmpFilter filter;
    filter.setup (FilterType::peak, rate, 1000, 1, 3, 2);
    // A yardstick to read the other rows against; none of them is divided by it.
    print ("one peak filter", filter);

    measureAmp<QvGuitarAmp57D> ("57 Tweed");
    measureAmp<QvGuitarAmpTwinReverb> ("65 Twang");
    measureAmp<QvGuitarAmp65Delux> ("65 Delight");

    QvGuitarAmpJC120 jazz;
    print ("Jazz 120", jazz);
    jazz.setDistortion (5);
    jazz.setChorusOn (true);
    print ("Jazz 120, distortion and chorus", jazz);

    measureAmp<QvGuitarAmpJCM800> ("Lead 800");

    measureChannel<QvGuitarAmpTriple> ("Metal Treble 1, Pushed", 1, 0);
    measureChannel<QvGuitarAmpTriple> ("Metal Treble 1, Clean", 1, 1);
    measureChannel<QvGuitarAmpTriple> ("Metal Treble 2, Mod", 2, 0);
    measureChannel<QvGuitarAmpTriple> ("Metal Treble 2, Vin", 2, 1);
    measureChannel<QvGuitarAmpTriple> ("Metal Treble 2, Raw", 2, 2);
    measureChannel<QvGuitarAmpTriple> ("Metal Treble 3, Mod", 3, 0);
    measureChannel<QvGuitarAmpTriple> ("Metal Treble 3, Vin", 3, 1);
    measureChannel<QvGuitarAmpTriple> ("Metal Treble 3, Raw", 3, 2);

    // Without its triode tables, as it plays until they are loaded and at other rates.
    measureChannel<QvGuitarAmpDouble> ("Mesa Double 1, Push", 1, 0);
    measureChannel<QvGuitarAmpDouble> ("Mesa Double 1, Clean", 1, 1);
    measureChannel<QvGuitarAmpDouble> ("Mesa Double 2, Modern", 2, 0);
    measureChannel<QvGuitarAmpDouble> ("Mesa Double 3, Modern", 3, 0);

    QvGuitarPedalModule pedals;
    pedals.setEnabled (true);
    for (int i = 0; i < 4; ++i)
    {
        pedals.selectPedal (i);
        // The rows share one module, so it is reset after each selection, before the timing
        // starts.
        pedals.reset();
        print (("pedal " + std::to_string (i + 1)).c_str(), pedals);
    }
}

}

int main() { norx::measureAll(); }
