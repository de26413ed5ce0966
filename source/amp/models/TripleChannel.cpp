/*
 * Builds a signal path for each mode of a channel and puts them behind one switch, followed by the
 * master control. The modes share the channel's knobs, and the first mode supplies the gain's
 * initial value, so a table needs at least one.
 */
#include "amp/models/TripleChannel.h"

#include "amp/models/BassBoost.h"
#include "amp/models/ParallelPaths.h"

#include <algorithm>
#include <optional>

namespace norx
{

namespace
{
using namespace rows;

// clang-format off
constexpr FilterRow boostFilters[]
{
    highPass (100, 1, 3),
    lowPass  (270, 1, 4)
};
// clang-format on
}

struct TripleChannel::Mode final : AmpProcessor
{
    Mode (const TripleChannelTable::Mode& table, TripleChannel& channel)
        : boost ({ -18, boostFilters }),
          voicing (table.voicing, { &channel.gain, &channel.bass, &channel.middle, &channel.treble, &channel.presence },
                   &boost.getDrive())
    {
        if (table.hasBassBoost)
            addChild (boostedPath.emplace (voicing, boost));
        else
            addChild (voicing);
    }

    // Stands before the voicing, which takes its drive on construction.
    BassBoost boost;
    Voicing voicing;
    std::optional<ParallelPaths> boostedPath;
};

TripleChannel::TripleChannel (const TripleChannelTable& table)
    : gain (table.modes.front().voicing.gain.initialValue), master (makeKnobCurve ({ 10, 5, 0 }, { 9, 0, -18 }), 5)
{
    std::vector<AmpProcessor*> nodes;
    for (const auto& mode : table.modes)
        nodes.push_back (modes.emplace_back (std::make_unique<Mode> (mode, *this)).get());

    // The switch takes its nodes when it is built, so it has to wait for the modes.
    modeSwitch.emplace (nodes).select (table.initialMode);
    addChild (*modeSwitch);
    addChild (master);
}

// Defined here because the unique_ptrs need the complete Mode to delete it.
TripleChannel::~TripleChannel() = default;

void TripleChannel::setMode (int mode) { modeSwitch->select (std::clamp (mode, 0, (int) modes.size() - 1)); }

}
