#include "amp/models/wdf/TubeSolver.h"

#include "amp/models/wdf/TubeCurves.h"
#include "amp/models/wdf/TubeTableSet.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace norx
{

using Tube = TubeParameters;

TubeSolver::TubeSolver (double gridR, double cathodeR, double plateR) noexcept
    : Rg (gridR), Rk (cathodeR), Rp (plateR), threshold (Tube::gridThreshold()), D (1.0 / (Tube::rgk + Rg + Rk))
{
}

void TubeSolver::rest (double current) noexcept
{
    x = current;
    std::fill (std::begin (past), std::end (past), current);
    gridConducted = false;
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
            finish (ag, ak, ap, ag - ak + Rk * x > threshold);
            return;
        }

    solveExactly (ag, ak, ap);
}

void TubeSolver::solveExactly (double ag, double ak, double ap) noexcept
{
    const auto guess = 4.0 * (past[0] + past[2]) - 6.0 * past[1] - past[3];      // the last four lie on a cubic
    const auto excess = ag - ak - threshold;

    // The grid mostly goes on as it was, and either search tells whether it does.
    auto gridConducts = gridConducted;
    for (int search = 0; search < 2; ++search)
    {
        // The grid current at x is D * (excess + Rk * x).
        x = gridConducts ? findCurrent (guess, { ap - ak - Rk * D * excess, Rp + Rk * (1.0 - D * Rk) },
                                        { threshold + Tube::rgk * D * excess, Tube::rgk * D * Rk })
                         : findCurrent (guess, { ap - ak, Rp + Rk }, { ag - ak, Rk });
        if (gridConducts == (excess + Rk * x > 0.0))
            break;
        gridConducts = ! gridConducts;
    }

    finish (ag, ak, ap, gridConducts);
}

void TubeSolver::finish (double ag, double ak, double ap, bool gridConducts) noexcept
{
    const auto gridCurrent = gridConducts ? D * (ag - ak - threshold + Rk * x) : 0.0;
    Vg = ag - Rg * gridCurrent;
    Vk = ak + Rk * (gridCurrent - x);
    Vp = ap + Rp * x;

    std::copy_backward (past, past + 3, past + 4);
    past[0] = x;
    gridConducted = gridConducts;
}

/*  The root of F (x) = x + plate current, which rises with x. It lies between the current that would leave no voltage
    across the tube and none at all. Newton's steps are kept inside the closing bracket, so a search can't fail. */
double TubeSolver::findCurrent (double guess, Line plate, Line grid) noexcept
{
    if (! (plate.atZero > 0.0))
        return 0.0;

    static constexpr auto scale = 2.0 / Tube::kg1 * std::pow (1.0 / Tube::kp, Tube::ex);
    auto low = -plate.atZero / plate.slope, high = 0.0;
    if (! (guess > low && guess < high))
        guess = 0.5 * low;

    for (int i = 0; i < 60; ++i)
    {
        // 2 / kg1 * (Vpk / kp * ln (1 + e^exponent))^ex
        const auto Vpk = plate.atZero + plate.slope * guess;
        const auto Vgk = grid.atZero + grid.slope * guess;
        const auto s = 1.0 / std::sqrt (Vpk * Vpk + Tube::kvb);
        const auto opening = tubeCurves::opening (Tube::kp * (1.0 / Tube::mu + Vgk * s));
        const auto [power, powerSlope] = tubeCurves::power (Vpk);

        const auto F = guess + scale * power * opening.value;
        const auto slope =
            1.0
            + scale
                  * (powerSlope * plate.slope * opening.value
                     + power * opening.slope * Tube::kp * s * (grid.slope - plate.slope * Vgk * Vpk * s * s));

        (F > 0.0 ? high : low) = guess;
        auto next = guess - F / slope;
        const auto isNewtonStep = next >= low && next <= high;
        if (! isNewtonStep)
            next = 0.5 * (low + high);

        const auto change = std::abs (next - guess);
        guess = next;
        const auto wasClose = isNewtonStep && std::abs (F) <= 3.0e-4 * std::abs (next); // a step squares the error
        if (wasClose || change <= 1.0e-6 * std::abs (next) + 1.0e-13)
            break;
    }

    return guess;
}

}
