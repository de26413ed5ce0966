#include "amp/models/wdf/TubeTableSet.h"

#include "amp/models/wdf/TubeSolver.h"
#include "base/files/ReplaceFile.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace norx
{

static_assert (std::endian::native == std::endian::little, "table files are little-endian and read as they are");

/*  A table file is an int32 0 and then, for every block: the marker, three int32 counts (cathode, plate, grid), six
    float32 limits (low and high of each axis) and the float32 values. */
namespace
{
constexpr int marker = (int) 0xfefefefe;
constexpr juce::int64 leadSize = 4, blockHeaderSize = 40;
}

int TubeTableGrid::Axis::count() const noexcept { return (int) std::round ((high - low) / step) + 1; }

TubeTableSet::Axis::Axis (const TubeTableGrid::Axis& axis) noexcept
    : low (axis.low), high (axis.high), step ((high - low) / (float) (axis.count() - 1)), perStep (1.0f / step),
      count (axis.count())
{
}

bool TubeTableSet::Axis::contains (double value) const noexcept
{
    const auto isAbove = [] (float larger, float smaller) {
        const auto rounding = std::numeric_limits<float>::epsilon() * std::max (std::abs (larger), std::abs (smaller));
        return larger - smaller > rounding;
    };
    const auto v = (float) value;
    return isAbove (v, low) && isAbove (high, v);
}

TubeTableSet::Block::Block (const TubeTableGrid& points)
    : cathode (points.cathode), plate (points.plate), grid (points.grid),
      values ((std::size_t) cathode.count * plate.count * grid.count)
{
}

TubeTableSet::TubeTableSet (std::span<const TubeTableGrid> grids) : blocks (grids.begin(), grids.end()) {}

std::unique_ptr<TubeTableSet> TubeTableSet::compute (TubeSolver solver, std::span<const TubeTableGrid> grids,
                                                     std::stop_token stop)
{
    std::unique_ptr<TubeTableSet> set (new TubeTableSet (grids));
    const auto at = [] (const Axis& axis, int index) { return axis.low + (float) index * axis.step; };

    for (auto& block : set->blocks)
    {
        auto value = block.values.begin();
        for (int i = 0; i < block.cathode.count; ++i)
            for (int j = 0; j < block.plate.count; ++j)
            {
                if (stop.stop_requested())
                    return {};

                for (int k = 0; k < block.grid.count; ++k)
                {
                    solver.solveExactly (at (block.grid, k), at (block.cathode, i), at (block.plate, j));
                    *value++ = (float) solver.x;
                }
            }
    }
    return set;
}

std::unique_ptr<TubeTableSet> TubeTableSet::loadFromFile (const juce::File& file, std::span<const TubeTableGrid> grids)
{
    auto expectedSize = leadSize;
    for (const auto& [cathode, plate, grid] : grids)
        expectedSize += blockHeaderSize + 4 * juce::int64 { cathode.count() } * plate.count() * grid.count();

    juce::FileInputStream in (file);
    if (! in.openedOk() || in.getTotalLength() != expectedSize)
        return {};

    in.readInt();
    std::unique_ptr<TubeTableSet> set (new TubeTableSet (grids));
    for (auto& block : set->blocks)
    {
        auto matches = in.readInt() == marker;
        for (const auto* axis : { &block.cathode, &block.plate, &block.grid })
            matches &= in.readInt() == axis->count;
        for (const auto* axis : { &block.cathode, &block.plate, &block.grid })
        {
            matches &= in.readFloat() == axis->low;
            matches &= in.readFloat() == axis->high;
        }

        const auto bytes = 4 * block.values.size();
        if (! matches || in.read (block.values.data(), (int) bytes) != (int) bytes)
            return {};

        // minus a plate current: 1 marks a point that an older version could not solve
        if (! std::all_of (block.values.begin(), block.values.end(), [] (float x) { return std::abs (x) < 1.0f; }))
            return {};
    }
    return set;
}

bool TubeTableSet::writeToFile (const juce::File& file) const
{
    return replaceFile (file, [this] (juce::OutputStream& out) {
        out.writeInt (0);
        for (const auto& block : blocks)
        {
            out.writeInt (marker);
            for (const auto* axis : { &block.cathode, &block.plate, &block.grid })
                out.writeInt (axis->count);
            for (const auto* axis : { &block.cathode, &block.plate, &block.grid })
            {
                out.writeFloat (axis->low);
                out.writeFloat (axis->high);
            }
            out.write (block.values.data(), 4 * block.values.size());
        }
        return true;
    });
}

std::optional<double> TubeTableSet::lookup (double ak, double ap, double ag) const noexcept
{
    for (const auto& block : blocks)
        if (block.cathode.contains (ak) && block.plate.contains (ap) && block.grid.contains (ag))
            return block.interpolate (ak, ap, ag);

    return {};
}

double TubeTableSet::Block::interpolate (double ak, double ap, double ag) const noexcept
{
    struct Cell
    {
        Cell (const Axis& axis, double value) noexcept
        {
            const auto position = (value - axis.low) * axis.perStep;
            index = std::clamp ((int) position, 0, axis.count - 2);
            fraction = position - index;
        }

        int index;
        double fraction;
    };

    const Cell k (cathode, ak), p (plate, ap), g (grid, ag);
    const auto alongGrid = [&] (int i, int j) {
        const auto* value = values.data() + ((std::size_t) i * plate.count + j) * grid.count + g.index;
        return value[0] + g.fraction * (value[1] - value[0]);
    };
    const auto alongPlate = [&] (int i) {
        const auto first = alongGrid (i, p.index);
        return first + p.fraction * (alongGrid (i, p.index + 1) - first);
    };
    const auto first = alongPlate (k.index);
    return first + k.fraction * (alongPlate (k.index + 1) - first);
}

}
