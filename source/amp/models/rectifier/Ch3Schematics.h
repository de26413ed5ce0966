/*
 * Builds the networks of two tube stages and of a fixed master pot as trees for wave digital
 * filters. Each tube stage has a grid source, a cathode and a plate network, and the plate network
 * already contains the load of whatever follows. The signal path reads single parts of these
 * trees: CpNext behind the first triode, Rp behind the second and Pm in the master. The values of
 * the parts therefore set level and tone, while the names connect the trees to the stages.
 */
#pragma once

#include "amp/models/wdf/WdfNodes.h"

/** The circuits that the rectifier amplifier's second and third channels have in common, part by part. The names and
    the order of the children are those of the state documents. */
namespace norx::MesaDouble3CH
{

/** First triode and the divider with the gain pot behind it. */
struct Ch3V1aSchematic
{
    static constexpr auto document = "Ch3V1a";
    static constexpr auto tube = "dualrectifier.v1a.ch3";
    static constexpr auto supply = 413.0;

    /* The three values are the name, the voltage and the resistance of the source, here 10 k in
       front of the grid. */
    static WdfResistiveSource grid() { return { "Vsrc", 0.0, 10000.0 }; }

    /* 1800 ohms set the resting current. For high notes Ck adds the 100 ohms in parallel, which
       leaves about 95 and raises the gain. */
    static auto cathode (float sampleRate)
    {
        const auto T = 1.0 / sampleRate;
        const WdfResistor Rk0 ("Rk0", 1800.0);
        const WdfResistor Rk1 ("Rk1", 100.0);
        const WdfCapacitor Ck ("Ck", 1.0e-6, T);
        const WdfSeriesAdaptor SerieAtCathode ("SerieAtCathode", Rk1, Ck);
        return WdfParallelAdaptor ("ParallelAtCathode", Rk0, SerieAtCathode);
    }

    /* From the plate the signal passes Cp0, then Rp1 with Cp1, then the pot. Low notes keep about
       0.29 of their level, 225 k of 769.4 k. From about 150 Hz on Cp1 bridges Rp1 and more comes
       through. */
    static auto plate (float sampleRate)
    {
        const auto T = 1.0 / sampleRate;
        /* The wiper is fixed at 90 %, so about 225 k lie below it and 25 k above. The gain knob
           acts later, in DualRectifierCh2Ch3Common. */
        const auto pot = 250000.0f, lowerLeg = pot * 0.9f;
        const WdfResistor RpNext ("RpNext", 475000.0);
        /* The stage's output is the voltage across this capacitor, found by the name CpNext. */
        const WdfCapacitor CpNext ("CpNext", 2.0e-11, T);
        const WdfSeriesAdaptor SerieForRpNextAndCpNext ("SerieForRpNextAndCpNext", RpNext, CpNext);
        const WdfResistor Ro ("Ro", lowerLeg);
        const WdfParallelAdaptor ParallelForSpNextAndRout ("ParallelForSpNextAndRout", SerieForRpNextAndCpNext, Ro);
        const WdfResistor Roc ("Roc", pot - lowerLeg);
        /* Bridges the upper leg of the pot, so high notes lose less in it. */
        const WdfCapacitor Cp2 ("Cp2", 1.0e-9, T);
        const WdfParallelAdaptor ParallelForRocAnd1nAtPlate ("ParallelForRocAnd1nAtPlate", Roc, Cp2);
        const WdfSeriesAdaptor SerieAtPlateOut ("SerieAtPlateOut", ParallelForRocAnd1nAtPlate,
                                                ParallelForSpNextAndRout);
        const WdfCapacitor Cp1 ("Cp1", 2.082e-9, T);
        const WdfResistor Rp1 ("Rp1", 519400.0);
        const WdfParallelAdaptor ParallelFor680kAnd2nAtPlate ("ParallelFor680kAnd2nAtPlate", Cp1, Rp1);
        const WdfSeriesAdaptor SerieForParallelAndSerieAtPlate ("SerieForParallelAndSerieAtPlate",
                                                                ParallelFor680kAnd2nAtPlate, SerieAtPlateOut);
        /* Lies across the whole divider and so loads the plate, but leaves the ratio of the
           divider as it is. */
        const WdfResistor Rp0 ("Rp0", 2200000.0);
        /* The name in quotes has a dot that a C++ identifier cannot have. The quoted one is the
           name of the node. */
        const WdfParallelAdaptor ParallelFor2M2AndSerieAtPlate ("ParallelFor2.2MAndSerieAtPlate", Rp0,
                                                                SerieForParallelAndSerieAtPlate);
        /* Blocks the direct voltage, so that everything behind it rests at 0 V. */
        const WdfCapacitor Cp0 ("Cp0", 2.0e-8, T);
        const WdfSeriesAdaptor SerieFor20nAndParallelAtPlate ("SerieFor20nAndParallelAtPlate",
                                                              ParallelFor2M2AndSerieAtPlate, Cp0);
        const WdfResistiveSource VddAtPlate ("VddAtPlate", supply, 220000.0);
        return WdfParallelAdaptor ("ParallelAtPlate", VddAtPlate, SerieFor20nAndParallelAtPlate);
    }
};

/** Second triode. */
struct Ch3V2aSchematic
{
    static constexpr auto document = "Ch3V2a";
    static constexpr auto tube = "dualrectifier.v2a.ch3";
    static constexpr auto supply = 394.0;

    static WdfResistiveSource grid() { return { "Vsrc", 0.0, 10.0 }; }

    static auto cathode (float sampleRate)
    {
        const WdfResistor rk1 ("rk1", 100.0);
        const WdfCapacitor ck ("ck", 1.0e-6, 1.0 / sampleRate);
        const WdfSeriesAdaptor SerieAtCathode ("SerieAtCathode", rk1, ck);
        const WdfResistor rk0 ("rk0", 1800.0);
        return WdfParallelAdaptor ("ParallelAtCathode", rk0, SerieAtCathode);
    }

    /* Rp stands for the whole load behind the coupling capacitor. Ch3V2a takes only 1000/1475 of
       its voltage, so a new value here needs a new ratio there. */
    static auto plate (float sampleRate)
    {
        const WdfResistor Rp ("Rp", 1475000.0);
        const WdfCapacitor Cp ("Cp", 2.0e-8, 1.0 / sampleRate);
        const WdfSeriesAdaptor SerieAtPlate ("SerieAtPlate", Rp, Cp);
        const WdfResistiveSource VddAtPlate ("VddAtPlate", supply, 100000.0);
        return WdfParallelAdaptor ("ParallelAtPlate", VddAtPlate, SerieAtPlate);
    }
};

/** The master pot of channel 2, half way up, and the load beside it. */
struct Ch3MasterModernSchematic
{
    /* Unlike the plates above, this has no capacitor in series with the pot, so a direct voltage
       at the input reaches the output. DualRectifierCh2Core subtracts it. */
    static auto network (float sampleRate)
    {
        const double T = 1.0f / sampleRate;
        /* Both legs are 495 k, so about half of the input voltage lies across Pm, where the output
           is taken. */
        const auto pot = 990000.0f, position = 0.5f;
        const WdfResistor Rp ("Rp", 72000.0);
        const WdfCapacitor Cp ("Cp", 3.0e-9, T);
        const WdfSeriesAdaptor Sp ("Sp", Rp, Cp);
        const WdfResistor Rm ("Rm", pot * position);
        const WdfResistor Rmc ("Rmc", pot * (1.0f - position));
        const WdfCapacitor Cm ("Cm", 1.0e-11, T);
        const WdfParallelAdaptor Pm ("Pm", Cm, Rm);
        const WdfSeriesAdaptor Sm ("Sm", Pm, Rmc);
        return WdfParallelAdaptor ("P", Sp, Sm);
    }
};

}
