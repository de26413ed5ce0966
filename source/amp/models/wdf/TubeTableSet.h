#pragma once

#include <memory>
#include <optional>
#include <span>
#include <stop_token>
#include <vector>

#include <juce_core/juce_core.h>

namespace norx
{

class TubeSolver;

/** Where the points of one block of a triode table lie: the waves that arrive at cathode, plate and grid, in volts. */
struct TubeTableGrid
{
    struct Axis
    {
        float low, high, step;

        int count() const noexcept;
    };

    Axis cathode, plate, grid;
};

/** Solutions of a triode stage over a grid of incident waves, in one or more blocks that don't overlap. Filled once,
    then only read: any number of stages may look into it at the same time. */
class TubeTableSet
{
public:
    /** Solves every point. Takes up to seconds; returns null when it is told to stop. */
    static std::unique_ptr<TubeTableSet> compute (TubeSolver, std::span<const TubeTableGrid>, std::stop_token = {});

    /** Null unless the file holds exactly the blocks of these grids, complete and with plausible values. */
    static std::unique_ptr<TubeTableSet> loadFromFile (const juce::File&, std::span<const TubeTableGrid>);

    /** Writes the table beside the file and moves it into place, so that no reader ever sees half a table. */
    bool writeToFile (const juce::File&) const;

    /** The solver's x between the eight points around these waves; nothing when no block holds them. A point on the
        edge of a block is outside. */
    std::optional<double> lookup (double ak, double ap, double ag) const noexcept;

private:
    struct Axis
    {
        explicit Axis (const TubeTableGrid::Axis&) noexcept;

        bool contains (double value) const noexcept;

        float low, high, step, perStep;
        int count;
    };

    struct Block
    {
        explicit Block (const TubeTableGrid&);

        double interpolate (double ak, double ap, double ag) const noexcept;

        Axis cathode, plate, grid;
        std::vector<float> values; // the grid axis varies fastest
    };

    explicit TubeTableSet (std::span<const TubeTableGrid>);

    std::vector<Block> blocks;
};

}
