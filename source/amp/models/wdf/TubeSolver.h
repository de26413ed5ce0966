#pragma once

#include "amp/models/wdf/TubeParameters.h"

namespace norx
{

class TubeTableSet;

/** Finds the port voltages of a triode for the waves that arrive from its three networks: from a table where it has
    one that holds the point, else by solving the circuit's equation, which takes one or two steps a sample.
    Audio thread, one solver a stage. */
class TubeSolver
{
public:
    /** Port resistances of the networks at the tube's three ports, in ohms. */
    TubeSolver (double gridR, double cathodeR, double plateR) noexcept;

    /** The table to look into from now on, or null. Made for these port resistances, it must outlive its use.
        It is moved by less than its own error, so that the stage's point of rest, whose waves are given, stays put. */
    void setTable (const TubeTableSet*, double restGrid, double restCathode, double restPlate) noexcept;
    const TubeTableSet* getTable() const noexcept { return table; }

    void solve (double ag, double ak, double ap) noexcept;
    void solveExactly (double ag, double ak, double ap) noexcept;

    /** The next search starts as if this had long been x. */
    void rest (double current) noexcept;

    double x = 0.0;                          // minus the plate current, in amperes
    double Vg = 0.0, Vk = 0.0, Vp = 0.0;     // what the last solve found

private:
    struct Line
    {
        double atZero, slope;
    };   // a voltage as a function of x

    static double findCurrent (double guess, Line plateToCathode, Line gridToCathode) noexcept;
    void finish (double ag, double ak, double ap, bool gridConducts) noexcept;

    double past[4] {};                       // x of the last samples, the latest first
    bool gridConducted = false;
    double Rg, Rk, Rp, threshold, D;
    const TubeTableSet* table = nullptr;
    double tableOffset = 0.0;
};

}
