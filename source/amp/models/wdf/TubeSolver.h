#pragma once

namespace norx
{

class TubeTableSet;

/** The plate-current law of a triode, and its grid as a diode with a threshold and a resistance. */
struct TubeParameters
{
    double mu   = 108.93;
    double ex   = 0.988;
    double kg1  = 389.8;
    double kp   = 677.7;
    double kvb  = 10751.0;
    double rgk  = 2000.0;    // ohms between grid and cathode while the grid conducts
    double isat = 1.0e-9;    // amperes

    double gridThreshold() const noexcept;
};

/** Finds the port voltages of a triode for the waves that arrive from its three networks: from a table where it has
    one that holds the point, else by solving the circuit's equation, which takes some three iterations a sample.
    Audio thread, one solver a stage. */
class TubeSolver
{
public:
    /** Port resistances of the networks at the tube's three ports, in ohms. */
    TubeSolver (const TubeParameters&, double gridR, double cathodeR, double plateR) noexcept;

    /** The table to look into from now on, or null. Made for these port resistances, it must outlive its use.
        It is moved by less than its own error, so that the stage's point of rest, whose waves are given, stays put. */
    void setTable (const TubeTableSet*, double restGrid, double restCathode, double restPlate) noexcept;
    const TubeTableSet* getTable() const noexcept  { return table; }

    void solve (double ag, double ak, double ap) noexcept;
    void solveExactly (double ag, double ak, double ap) noexcept;

    double x = 0.0;                          // minus the plate current, in amperes: the next search starts from it
    double Vg = 0.0, Vk = 0.0, Vp = 0.0;     // what the last solve found

private:
    struct Line { double atZero, slope; };   // a voltage as a function of x

    double findCurrent (Line plateToCathode, Line gridToCathode) const noexcept;
    void setVoltages (double ag, double ak, double ap, bool gridConducts) noexcept;

    TubeParameters tube;
    double Rg, Rk, Rp, threshold, D;
    const TubeTableSet* table = nullptr;
    double tableOffset = 0.0;
};

}
