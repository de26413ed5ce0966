#pragma once

#include "amp/models/wdf/WdfNodes.h"

namespace norx
{

/** The parts of one tone network: ohms and farads. The knobs stand still in it; the amplifier's tone knobs are filters
    of their own. */
struct ToneStackValues
{
    double pot, Ca, Cb;     // the delta of a pot and two capacitors
    double Rm, R2, C1;
    double R1, C2;          // only in networks with the bright branch
};

constexpr double toneStackTreblePot = 250000.0;

constexpr ToneStackValues
    //                    pot       Ca      Cb       Rm       R2        C1       R1          C2
    channel3Modern { 511875.0, 2.0e-8, 2.0e-8, 11875.0, 47000.0, 6.8e-10, 0.0, 0.0 },
    channel3NonModern { 511875.0, 2.0e-8, 2.0e-8, 11875.0, 47000.0, 1.8e-10, 10000000.0, 5.0e-10 },
    channel1Clean { 125000.0, 1.0e-7, 4.7e-8, 12500.0, 150000.0, 2.0e-9, 10000000.0, 2.5e-10 },
    channel1Pushed { 125000.0, 1.0e-7, 4.7e-8, 12500.0, 150000.0, 2.25e-9, 0.0, 0.0 };

enum class ToneStackKind { plain, bright };

/** Builds the network. The delta of pot and capacitors stands in it as the star za, zb, zc, which takes a negative
    capacitor and a negative resistor. */
template <ToneStackKind kind>
auto makeToneStack (const char* name, const ToneStackValues& v, double samplePeriod)
{
    const auto T = samplePeriod;
    const auto C = v.Ca + v.Cb;

    const WdfCapacitor minusCap ("MinusCap", -C, T);
    const WdfResistor minusRes ("MinusRes", -v.pot * v.Ca * v.Cb / (C * C));
    const WdfParallelAdaptor minus ("Parallel_of_Negative_Res_and_Cap", minusCap, minusRes);
    const WdfSeriesAdaptor za ("za", WdfCapacitor ("Cap", C, T), minus);
    const WdfParallelAdaptor zb ("zb", WdfCapacitor ("Cap", v.Ca, T), WdfResistor ("Res", v.pot * v.Cb / C));
    const WdfParallelAdaptor zc ("zc", WdfCapacitor ("Cap", v.Cb, T), WdfResistor ("Res", v.pot * v.Ca / C));

    const WdfSeriesAdaptor sc ("sc", zc, WdfResistor ("Rm", v.Rm));
    const WdfSeriesAdaptor sa ("sa", WdfResistor ("R2", v.R2), za);
    const WdfSeriesAdaptor sb ("sb", WdfResistor ("Rt", toneStackTreblePot), zb);
    const WdfCapacitor C1 ("C1", v.C1, T);

    const auto finish = [&] (const auto& treble) {
        const WdfSeriesAdaptor s1t ("s1t", treble, sb);
        const WdfParallelAdaptor P2 ("P2", sa, s1t);
        return WdfSeriesAdaptor (name, P2, sc);
    };

    if constexpr (kind == ToneStackKind::bright)
    {
        const WdfSeriesAdaptor Serie1 ("Serie1", WdfResistor ("R1", v.R1), C1);
        return finish (WdfParallelAdaptor ("P1", Serie1, WdfCapacitor ("C2", v.C2, T)));
    }
    else
    {
        return finish (C1);
    }
}

}
