#include "amp/models/wdf/TubeSolver.h"

#include "amp/models/wdf/TubeTableSet.h"

#include <algorithm>
#include <cmath>

namespace norx
{

double TubeParameters::gridThreshold() const noexcept
{
    return 0.025 * std::log (10.0 / (rgk * isat) + 1.0);
}

TubeSolver::TubeSolver (const TubeParameters& parameters, double gridR, double cathodeR, double plateR) noexcept
    : tube (parameters), Rg (gridR), Rk (cathodeR), Rp (plateR),
      threshold (parameters.gridThreshold()), D (1.0 / (parameters.rgk + Rg + Rk))
{
}

void TubeSolver::setTable (const TubeTableSet* newTable, double restGrid, double restCathode, double restPlate) noexcept
{
    table = newTable;
    tableOffset = 0.0;

    if (table != nullptr)
        if (const auto atRest = table->lookup (restCathode, restPlate, restGrid))
        {
            auto exact = *this;
            exact.solveExactly (restGrid, restCathode, restPlate);
            tableOffset = exact.x - *atRest;
        }
}

void TubeSolver::solve (double ag, double ak, double ap) noexcept
{
    if (table != nullptr)
        if (const auto found = table->lookup (ak, ap, ag))
        {
            x = *found + tableOffset;
            setVoltages (ag, ak, ap, ag - ak + Rk * x > threshold);
            return;
        }

    solveExactly (ag, ak, ap);
}

void TubeSolver::solveExactly (double ag, double ak, double ap) noexcept
{
    x = findCurrent ({ ap - ak, Rp + Rk }, { ag - ak, Rk });
    const auto gridConducts = ag - ak + Rk * x > threshold;

    if (gridConducts)
    {
        // the grid current at x is D * (excess + Rk * x)
        const auto excess = ag - ak - threshold;
        x = findCurrent ({ ap - ak - Rk * D * excess, Rp + Rk * (1.0 - D * Rk) },
                         { threshold + tube.rgk * D * excess, tube.rgk * D * Rk });
    }

    setVoltages (ag, ak, ap, gridConducts);
}

void TubeSolver::setVoltages (double ag, double ak, double ap, bool gridConducts) noexcept
{
    const auto gridCurrent = gridConducts ? D * (ag - ak - threshold + Rk * x) : 0.0;
    Vg = ag - Rg * gridCurrent;
    Vk = ak + Rk * (gridCurrent - x);
    Vp = ap + Rp * x;
}

/*  The root of F (x) = x + plate current, which rises with x. It lies between the current that would leave no voltage
    across the tube and none at all. Newton's steps are kept inside the closing bracket, so a search can't fail. */
double TubeSolver::findCurrent (Line plate, Line grid) const noexcept
{
    if (! (plate.atZero > 0.0))
        return 0.0;

    auto low = -plate.atZero / plate.slope, high = 0.0;
    auto guess = x > low && x < high ? x : 0.5 * low;

    for (int i = 0; i < 60; ++i)
    {
        const auto Vpk = plate.atZero + plate.slope * guess;
        const auto Vgk = grid.atZero + grid.slope * guess;
        const auto s = 1.0 / std::sqrt (Vpk * Vpk + tube.kvb);
        const auto exponent = tube.kp * (1.0 / tube.mu + Vgk * s);
        const auto v = std::exp (-std::abs (exponent));
        const auto w = std::log (1.0 + v) + std::max (exponent, 0.0);    // ln (1 + e^exponent) without overflow
        const auto rise = (exponent > 0.0 ? 1.0 : v) / (1.0 + v);        // dw / dexponent
        const auto E1 = Vpk * w / tube.kp;

        auto F = guess, slope = 1.0;
        if (E1 > 1.0e-30)
        {
            const auto t = 2.0 / tube.kg1 * std::pow (E1, tube.ex - 1.0);
            F += E1 * t;
            slope += tube.ex * t * ((grid.slope - plate.slope * Vgk * Vpk * s * s) * rise * Vpk * s
                                    + plate.slope / tube.kp * w);
        }

        (F > 0.0 ? high : low) = guess;
        auto next = guess - F / slope;
        const auto isNewtonStep = next >= low && next <= high;
        if (! isNewtonStep)
            next = 0.5 * (low + high);

        const auto change = std::abs (next - guess);
        guess = next;
        const auto wasClose = isNewtonStep && std::abs (F) <= 1.0e-4 * std::abs (next);     // a step squares the error
        if (wasClose || change <= 1.0e-6 * std::abs (next) + 1.0e-13)
            break;
    }

    return guess;
}

}
