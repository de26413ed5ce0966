/*
 * Builds the networks around the channel's tubes as trees of resistors, capacitors and adaptors
 * for wave digital filters. A tube stage takes a grid source, a cathode network and a plate
 * network, while the gain pot and the output stage's load are plain networks that a source drives.
 * Every tree is made for one sample rate, because a capacitor's wave resistance depends on the
 * sample period. The shape of a tree is part of its return type, which the stages pick up with
 * decltype, and they find the parts they listen to by name, such as Cnext and cpNext.
 */
#pragma once

#include "amp/models/rectifier/RectifierToneStackNetwork.h"

/** The circuits of the rectifier amplifier's first channel, part by part. The names and the order of the children are
    those of the state documents. */
namespace norx::MesaDouble3CH
{

enum class Ch1Voicing { pushed, clean };

/** First triode, with the tone network at its plate. */
template <Ch1Voicing voicing>
struct Ch1V1aSchematic
{
    /* CircuitStates completes this with the rate, as in Ch1V1a.clean.48000.xml. The voicings need
       separate documents because their plates carry different tone networks. */
    static constexpr auto document = voicing == Ch1Voicing::clean ? "Ch1V1a.clean" : "Ch1V1a.pushed";
    static constexpr auto tube = "dualrectifier.v1a.ch1";
    static constexpr auto supply = 413.0;

    static WdfResistiveSource grid() { return { "Vsrc", 0.0, 1.0 }; }

    /* Rk alone carries the resting current, since Ck1 blocks it. For high notes Ck1 puts Rk1
       beside Rk, so 1800 ohms fall to about 95 and the stage gains more. */
    static auto cathode (float sampleRate)
    {
        const double T = 1.0f / sampleRate;
        const WdfResistor Rk ("Rk", 1800.0);
        const WdfResistor Rk1 ("Rk1", 100.0);
        const WdfCapacitor Ck1 ("Ck1", 1.0e-6, T);
        const WdfSeriesAdaptor SerieAtCathode ("SerieAtCathode", Rk1, Ck1);
        return WdfParallelAdaptor ("ParallelAtCathode", Rk, SerieAtCathode);
    }

    /* The supply feeds the plate through 200 k, and the tone stack and Cp load that same node in
       parallel. */
    static auto plate (float sampleRate)
    {
        const double T = 1.0f / sampleRate;
        const WdfResistiveSource Vdd ("Vdd", supply, 200000.0);
        const WdfCapacitor Cp ("Cp", 1.0e-9, T);
        const WdfParallelAdaptor ParallelOfTS ("ParallelOfTS", toneStack (1.0 / sampleRate), Cp);
        return WdfParallelAdaptor ("ParallelOfVdd", ParallelOfTS, Vdd);
    }

private:
    static auto toneStack (double T)
    {
        /* Has to be if constexpr: the two stacks may be of different types, and an auto function
           can return only one. */
        if constexpr (voicing == Ch1Voicing::clean)
            return makeToneStack<ToneStackKind::bright> ("ch1ts", channel1Clean, T);
        else
            return makeToneStack<ToneStackKind::plain> ("ch1ts", channel1Pushed, T);
    }
};

/** The gain pot and what it feeds. */
struct Ch1GainSchematic
{
    /* The output is the voltage across Cnext. With Rnext it forms a low-pass at about 16.8 kHz. */
    static auto network (float sampleRate)
    {
        const auto T = 1.0 / sampleRate;
        /* The pot stands still at 99 %, about 247.5 k below the wiper and 2.5 k above. The knob
           does not move it: Ch1Gain applies the knob as a level behind this circuit. */
        const auto pot = 250000.0, lowerLeg = pot * 0.99f;
        const WdfResistor Rnext ("Rnext", 475000.0);
        const WdfCapacitor Cnext ("Cnext", 2.0e-11, T);
        const WdfSeriesAdaptor SerialNext ("SerialNext", Rnext, Cnext);
        const WdfCapacitor c0 ("c0", 1.2e-10, T);
        const WdfResistor Rg1 ("Rg1", lowerLeg);
        const WdfResistor Rg0 ("Rg0", pot - lowerLeg);
        const WdfParallelAdaptor p ("p", SerialNext, Rg1);
        const WdfParallelAdaptor pg ("pg", c0, Rg0);
        return WdfSeriesAdaptor ("s", pg, p);
    }
};

/** Second triode and the divider behind it. */
template <Ch1Voicing voicing>
struct Ch1V2aSchematic
{
    static constexpr auto document = voicing == Ch1Voicing::clean ? "Ch1V2a.clean" : "Ch1V2a.pushed";
    static constexpr auto tube = "dualrectifier.v2a.ch1";
    static constexpr auto supply = 394.0;

    /* The source resistance equals Rnext of the gain network. */
    static WdfResistiveSource grid() { return { "Vsrc", 0.0, 475000.0 }; }

    /* At rest only rk conducts, so the bias comes from 1800 ohms. ck bypasses everything from low
       notes on, and rk0 with ck0 is a smaller bypass beside it. */
    static auto cathode (float sampleRate)
    {
        const double T = 1.0f / sampleRate;
        const WdfResistor rk ("rk", 1800.0);
        const WdfResistor rk0 ("rk0", 100.0);
        const WdfCapacitor ck0 ("ck0", 1.0e-6, T);
        const WdfCapacitor ck ("ck", 1.5e-5, T);
        const WdfSeriesAdaptor sk0 ("sk0", rk0, ck0);
        const WdfParallelAdaptor pk0 ("pk0", sk0, ck);
        return WdfParallelAdaptor ("pk", pk0, rk);
    }

    static auto plate (float sampleRate)
    {
        const double T = 1.0f / sampleRate;
        const WdfResistiveSource vdd ("vdd", supply, 100000.0);
        /* Keeps the plate's direct voltage away from the divider, so cpNext, where the output is
           taken, rests at 0 V. */
        const WdfCapacitor cp ("cp", 4.7e-8, T);
        const WdfResistor rpNext ("rpNext", 330000.0);
        const WdfCapacitor cpNext ("cpNext", 4.7e-11, T);
        const WdfParallelAdaptor ppNext ("ppNext", rpNext, cpNext);

        /* Low notes are divided by 3.3 M and 330 k, which leaves about 1/11. High ones go by the
           capacitors, 39 pF against 47 pF, which leaves about 0.45. The branch with rp0 hardly
           loads this, as 20 M is far above 330 k. */
        if constexpr (voicing == Ch1Voicing::clean)
        {
            const WdfCapacitor cp0 ("cp0", 2.0e-9, T);
            const WdfResistor rp0 ("rp0", 20000000.0);
            const WdfSeriesAdaptor sp0 ("sp0", cp0, rp0);
            const WdfParallelAdaptor pp0 ("pp0", sp0, ppNext);
            const WdfResistor rp1 ("rp1", 3300000.0);
            const WdfCapacitor cp1 ("cp1", 3.9e-11, T);
            const WdfParallelAdaptor pp1 ("pp1", rp1, cp1);
            const WdfSeriesAdaptor sp1 ("sp1", pp1, pp0);
            const WdfSeriesAdaptor sp ("sp", cp, sp1);
            return WdfParallelAdaptor ("pp", vdd, sp);
        }
        else
        {
            const WdfResistor rp2 ("rp2", 3300000.0);
            /* As much as the 39 pF and the 2 nF of the clean branch together. Against 47 pF it
               passes about 0.98 of the signal above a few hundred hertz, where the clean divider
               still takes most of it away. */
            const WdfCapacitor cp2 ("cp2", 2.039e-9, T);
            const WdfParallelAdaptor pp2 ("pp2", rp2, cp2);
            const WdfSeriesAdaptor sp2 ("sp2", pp2, ppNext);
            const WdfResistor rp3 ("rp3", 20000000.0);
            const WdfParallelAdaptor pp3 ("pp3", rp3, sp2);
            const WdfSeriesAdaptor sp ("sp", cp, pp3);
            return WdfParallelAdaptor ("pp", vdd, sp);
        }
    }
};

/** What the output stage drives. */
template <Ch1Voicing voicing>
struct Ch1V1bSchematic
{
    static auto network (float sampleRate)
    {
        const double T = 1.0f / sampleRate;
        const WdfCapacitor cpNext ("cpNext", 2.5e-10, T);
        const WdfResistor rpNext ("rpNext", 1000000.0);
        const WdfParallelAdaptor ppNext ("ppNext", cpNext, rpNext);
        const WdfCapacitor cp0 ("cp0", 2.0e-9, T);
        const WdfResistor rp0 ("rp0", 125000.0);
        const WdfSeriesAdaptor sp0 ("sp0", cp0, rp0);
        const WdfParallelAdaptor pp0 ("pp0", sp0, ppNext);
        /* Holds back the plate's resting voltage. Ch1V1b::reset charges it, and cpNext then starts
           at 0 V. */
        const WdfCapacitor cp1 ("cp1", 4.7e-8, T);
        const WdfResistor rp1 ("rp1", 220000.0);
        const WdfSeriesAdaptor sp1 ("sp1", cp1, rp1);
        const WdfSeriesAdaptor sp2 ("sp2", sp1, pp0);

        if constexpr (voicing == Ch1Voicing::clean)
        {
            return sp2;
        }
        else
        {
            /* One more series element, which lowers the level: for low notes 1 M of 2.72 M
               remains, about 0.37, instead of 1 M of 1.22 M, about 0.82. cp2 lets high notes past
               part of it. */
            const WdfCapacitor cp2 ("cp2", 4.7e-11, T);
            const WdfResistor rp2 ("rp2", 330000.0);
            const WdfSeriesAdaptor sp2p ("sp2p", cp2, rp2);
            const WdfResistor rp2p ("rp2p", 1500000.0);
            const WdfParallelAdaptor pp2 ("pp2", rp2p, sp2p);
            return WdfSeriesAdaptor ("sp3", pp2, sp2);
        }
    }
};

}
