/*
 * Solves the tube's grid, cathode and plate voltages from three incoming waves and checks them
 * against the tube's laws. One known operating point fixes the numbers, a second test sends
 * unusable waves first, and a third draws random waves and recomputes the currents from the
 * voltages found.
 */
#include "amp/models/wdf/TubeSolver.h"

#include <cmath>
#include <random>

#include <gtest/gtest.h>

using namespace norx;

/** The plate-current law, written plainly. */
static double plateCurrent (double Vpk, double Vgk)
{
    const TubeParameters tube;
    if (Vpk <= 0.0)
        return 0.0;
    // Above 500 the logarithm of 1 + exp (exponent) equals the exponent to double precision, and
    // exp would overflow from about 710.
    const auto exponent = tube.kp * (1.0 / tube.mu + Vgk / std::sqrt (Vpk * Vpk + tube.kvb));
    const auto E1 = Vpk / tube.kp * (exponent > 500.0 ? exponent : std::log1p (std::exp (exponent)));
    return 2.0 * std::pow (E1, tube.ex) / tube.kg1;
}

TEST (TriodeSolver, FindsTheKnownOperatingPoint)
{
    EXPECT_NEAR (TubeParameters::gridThreshold(), 0.385624, 1e-6);

    TubeSolver solver (475000.0, 0.7504481, 59034.719);
    solver.rest (0.0043267538);
    solver.solve (0.0, 2.4932436, 337.2338736);
    // Minus the plate current: (337.2339 - 255.4287) / 59034.719 is 0.0013857.
    EXPECT_NEAR (solver.x, -0.00138571, 1e-8);
    EXPECT_NEAR (solver.Vk, 2.494283, 2e-6);
    EXPECT_NEAR (solver.Vp, 255.4287, 1e-4);
    EXPECT_EQ (solver.Vg, 0.0);
}

/** A broken plug-in ahead may send anything: the next good sample must be solved like any other. */
TEST (TriodeSolver, ComesBackFromWavesThatAreNoVoltages)
{
    // 1.0e300 is finite, but its square is not.
    for (const auto bad : { std::nan (""), HUGE_VAL, -HUGE_VAL, 1.0e300 })
        for (int port = 0; port < 3; ++port)
        {
            // One solver takes both samples, so anything the bad one leaves behind would show in
            // the good one.
            TubeSolver solver (475000.0, 0.7504481, 59034.719);
            double waves[] { 0.0, 2.4932436, 337.2338736 };
            waves[port] = bad;
            solver.solve (waves[0], waves[1], waves[2]);
            solver.solve (0.0, 2.4932436, 337.2338736);
            EXPECT_NEAR (solver.x, -0.00138571, 1e-8) << bad << " at port " << port;
        }
}

/** Whatever arrives, the voltages found obey the tube's laws: at the plate, and at the grid, which conducts only above
    its threshold. */
TEST (TriodeSolver, ObeysTheTubeEverywhere)
{
    const TubeParameters tube;
    const auto threshold = tube.gridThreshold();
    std::mt19937 random (1);
    const auto between = [&] (double low, double high) {
        return std::uniform_real_distribution<> (low, high) (random);
    };

    for (const auto Rg : { 1.0, 10.0, 10000.0, 475000.0 })
    {
        const auto Rk = 70.0, Rp = 60000.0;
        TubeSolver solver (Rg, Rk, Rp);
        int conducting = 0;
        for (int i = 0; i < 20000; ++i)
        {
            // The fourth power crowds the grid waves around zero: half of the factors are below
            // 0.0625, which keeps those waves within 31.25 V.
            const auto ag = between (-500.0, 500.0) * std::pow (between (0.0, 1.0), 4.0);
            const auto ak = between (-5.0, 15.0), ap = between (-100.0, 600.0);
            solver.solve (ag, ak, ap);

            const auto Ip = (ap - solver.Vp) / Rp, Ig = (ag - solver.Vg) / Rg;
            const auto Vgk = solver.Vg - solver.Vk;
            ASSERT_NEAR (Ip, plateCurrent (solver.Vp - solver.Vk, Vgk), 1e-9) << ag << " " << ak << " " << ap;
            // What enters at plate and grid must leave through the cathode.
            ASSERT_NEAR ((solver.Vk - ak) / Rk, Ip + Ig, 1e-9);
            ASSERT_NEAR (Ig, std::max (0.0, (Vgk - threshold) / tube.rgk), 1e-9);
            conducting += Ig > 0.0;
        }
        // Without enough conducting samples the grid law above would be tested only with zero
        // current.
        EXPECT_GT (conducting, 1000);
    }
}
