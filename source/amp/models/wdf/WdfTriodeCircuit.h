#pragma once

#include "amp/models/wdf/TubeSolver.h"
#include "amp/models/wdf/WdfTree.h"

#include <algorithm>
#include <iterator>

namespace norx
{

/** The root of a tube stage: a triode between the networks at its grid, cathode and plate, in this order. */
struct WdfTriodeRoot
{
    WdfTriodeRoot (double gridR, double cathodeR, double plateR)
        : R { gridR, cathodeR, plateR }, solver (gridR, cathodeR, plateR)
    {
    }

    void reflect() noexcept
    {
        solver.solve (a[0], a[1], a[2]);
        b[0] = 2.0 * solver.Vg - a[0];
        b[1] = 2.0 * solver.Vk - a[1];
        b[2] = 2.0 * solver.Vp - a[2];
    }

    /** Reads the waves "ag", "ak", "ap", "bg", "bk", "bp" and starts the solver from them. */
    void readState (const juce::XmlElement& element)
    {
        static constexpr const char* incident[] { "ag", "ak", "ap" };
        static constexpr const char* reflected[] { "bg", "bk", "bp" };
        for (int port = 0; port < 3; ++port)
        {
            a[port] = element.getDoubleAttribute (incident[port], a[port]);
            b[port] = element.getDoubleAttribute (reflected[port], b[port]);
        }
        solver.rest ((a[2] + b[2]) / 2.0 / R[2]);
    }

    double R[3], a[3] {}, b[3] {};
    TubeSolver solver;
};

/** A tube stage: one triode and its three networks, as a Schematic describes them:

        static constexpr const char *document, *tube;       // the state document without its rate, the triode in it
        static constexpr double supply;                     // volts
        static WdfResistiveSource grid();                   // the signal
        static auto cathode (float sampleRate);
        static auto plate (float sampleRate);

    Audio thread, except for building it and reading its state. */
template <class Schematic>
class WdfTriodeCircuit
{
public:
    struct Networks
    {
        explicit Networks (float sampleRate)
            : grid (Schematic::grid()), cathode (Schematic::cathode (sampleRate)), plate (Schematic::plate (sampleRate))
        {
        }

        WdfResistiveSource grid;
        decltype (Schematic::cathode (1.0f)) cathode;
        decltype (Schematic::plate (1.0f)) plate;
    };

    explicit WdfTriodeCircuit (float sampleRate)
        : networks (sampleRate), rest (networks), root (networks.grid.R, networks.cathode.R, networks.plate.R)
    {
    }

    WdfTriodeCircuit (const WdfTriodeCircuit&) = delete;
    WdfTriodeCircuit& operator= (const WdfTriodeCircuit&) = delete;

    /** One sample with this voltage at the input. */
    void step (double volts) noexcept
    {
        networks.grid.Vs = volts;
        networks.grid.gather();
        networks.cathode.gather();
        networks.plate.gather();
        root.a[0] = networks.grid.b;
        root.a[1] = networks.cathode.b;
        root.a[2] = networks.plate.b;
        root.reflect();
        networks.grid.scatter (root.b[0]);
        networks.cathode.scatter (root.b[1]);
        networks.plate.scatter (root.b[2]);
        finishWaves();
    }

    /** Loads a state document and makes it the state that the stage returns to. */
    void readState (const juce::XmlElement& document)
    {
        if (const auto* triode = document.getFirstChildElement())
            root.readState (*triode);

        if (const auto* subtrees = document.getChildByName ("subtrees"))
        {
            const auto* element = subtrees->getFirstChildElement();
            const auto next = [&] { return element != nullptr ? element = element->getNextElement() : nullptr; };
            wdf::readState (networks.grid, element);
            wdf::readState (networks.cathode, next());
            wdf::readState (networks.plate, next());
        }
        keepAsRest();
    }

    /** Finds the direct currents that flow with nothing at the input, and charges every capacitor accordingly. */
    void settle()
    {
        TubeSolver direct (networks.grid.R, wdf::directResistance (networks.cathode),
                           wdf::directResistance (networks.plate));
        direct.solveExactly (0.0, 0.0, Schematic::supply);
        wdf::charge (networks.cathode, direct.Vk);
        wdf::charge (networks.plate, direct.Vp);
        root.solver.rest (direct.x);
        step (0.0);
        keepAsRest();
    }

    /** Back to the state that was read, as if nothing had ever been played. */
    void reset() noexcept
    {
        networks = rest;
        root.solver.rest (restingCurrent);
    }

    /** Goes on from where another circuit of the same rate stands. */
    void takeStateOf (const WdfTriodeCircuit& other) noexcept
    {
        networks = other.networks;
        root = other.root;
    }

    /** Call it once a block: the table that is there now, or null to solve every sample. */
    void useTable (const TubeTableSet* table) noexcept
    {
        if (table != root.solver.getTable())
            root.solver.setTable (table, restingWaves[0], restingWaves[1], restingWaves[2]);
    }

    /** A node of the plate network whose voltage is of interest. It must exist. */
    const WdfNode& node (const char* name) const
    {
        const auto* found = wdf::find (networks.plate, name);
        jassert (found != nullptr);
        return *found;
    }

    const Networks& getNetworks() const noexcept { return networks; }
    const WdfTriodeRoot& getRoot() const noexcept { return root; }

private:
    void keepAsRest() noexcept
    {
        rest = networks;
        restingCurrent = root.solver.x;
        std::copy (std::begin (root.a), std::end (root.a), restingWaves);
    }

    Networks networks, rest;
    WdfTriodeRoot root;
    double restingWaves[3] {}, restingCurrent = 0.0;
};

}
