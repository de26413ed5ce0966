#pragma once

#include <atomic>

namespace norx
{

/** At the end of every step. g++ 12 would move the last wave behind the loop, past whoever reads a node's voltage: 6 dB
    were missing. */
inline void finishWaves() noexcept { std::atomic_signal_fence (std::memory_order_seq_cst); }

/** One port of a wave-digital circuit. A circuit is a tree of the elements and adaptors below, each holding its
    children by value, so that one gather (waves up) and one scatter (waves down) a sample compile to straight code.
    Port resistances are fixed when the tree is built: a new sample rate takes a new tree.

    Signs: both children of a parallel adaptor have the adaptor's own voltage; the voltages of the two children of a
    series adaptor add up to minus the adaptor's own. */
struct WdfNode
{
    const char* name;
    double R;          // port resistance, ohms
    double a = 0.0;    // incident wave, volts
    double b = 0.0;    // reflected wave, volts

    double voltage() const noexcept { return 0.5 * (a + b); }
    double current() const noexcept { return 0.5 * (a - b) / R; }
};

struct WdfResistor : WdfNode
{
    WdfResistor (const char* label, double resistance) : WdfNode { label, resistance } {}

    void gather() noexcept {}
    void scatter (double incident) noexcept { a = incident; }
};

/** Its incident wave is its memory. The capacitance may be negative: star equivalents need that. */
struct WdfCapacitor : WdfNode
{
    WdfCapacitor (const char* label, double capacitance, double samplePeriod)
        : WdfNode { label, samplePeriod / (2.0 * capacitance) }
    {
    }

    void gather() noexcept { b = a; }
    void scatter (double incident) noexcept { a = incident; }
};

/** A voltage source behind its internal resistance: a supply, or the signal at a stage's grid. */
struct WdfResistiveSource : WdfNode
{
    WdfResistiveSource (const char* label, double sourceVoltage, double resistance)
        : WdfNode { label, resistance }, Vs (sourceVoltage)
    {
    }

    void gather() noexcept { b = Vs; }
    void scatter (double incident) noexcept { a = incident; }

    double Vs;
};

template <class First, class Second>
struct WdfSeriesAdaptor : WdfNode
{
    WdfSeriesAdaptor (const char* label, const First& first, const Second& second)
        : WdfNode { label, first.R + second.R }, gamma (first.R / R), child1 (first), child2 (second)
    {
    }

    void gather() noexcept
    {
        child1.gather();
        child2.gather();
        b = -(child1.b + child2.b);
    }

    void scatter (double incident) noexcept
    {
        a = incident;
        const auto a1 = child1.b - gamma * (a + child1.b + child2.b);
        child1.scatter (a1);
        child2.scatter (-(a + a1));
    }

    double gamma;
    First child1;
    Second child2;
};

template <class First, class Second>
struct WdfParallelAdaptor : WdfNode
{
    WdfParallelAdaptor (const char* label, const First& first, const Second& second)
        : WdfNode { label, first.R * second.R / (first.R + second.R) }, gamma (first.R / (first.R + second.R)),
          child1 (first), child2 (second)
    {
    }

    void gather() noexcept
    {
        child1.gather();
        child2.gather();
        b = child1.b + gamma * (child2.b - child1.b);
    }

    void scatter (double incident) noexcept
    {
        a = incident;
        const auto difference = child2.b - child1.b;
        const auto a1 = a + gamma * difference;
        child1.scatter (a1);
        child2.scatter (a1 - difference);
    }

    double gamma;
    First child1;
    Second child2;
};

}
