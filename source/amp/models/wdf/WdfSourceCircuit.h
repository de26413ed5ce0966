#pragma once

#include "amp/models/wdf/WdfTree.h"

namespace norx
{

/** The root of a linear circuit: an ideal voltage source across the whole tree. */
struct WdfIdealSourceRoot
{
    double reflect (double incident) const noexcept { return twiceE - incident; }

    double twiceE = 0.0;
};

/** A linear circuit under an ideal voltage source. Audio thread, except for building it. */
template <class Tree>
class WdfSourceCircuit
{
public:
    explicit WdfSourceCircuit (const Tree& networkUnderSource) : tree (networkUnderSource) {}

    WdfSourceCircuit (const WdfSourceCircuit&) = delete;
    WdfSourceCircuit& operator= (const WdfSourceCircuit&) = delete;

    /** One sample with the source at this voltage. */
    void step (double volts) noexcept
    {
        root.twiceE = 2.0 * volts;
        tree.gather();
        tree.scatter (root.reflect (tree.b));
        finishWaves();
    }

    /** The state after the source has stood at this voltage for ever. */
    void settle (double volts) noexcept { wdf::charge (tree, volts); }

    /** Goes on from where another circuit of the same rate stands. */
    void takeStateOf (const WdfSourceCircuit& other) noexcept { tree = other.tree; }

    /** A node whose voltage is of interest. It must exist. */
    const WdfNode& node (const char* name) const
    {
        const auto* found = wdf::find (tree, name);
        jassert (found != nullptr);
        return *found;
    }

private:
    Tree tree;
    WdfIdealSourceRoot root;
};

}
