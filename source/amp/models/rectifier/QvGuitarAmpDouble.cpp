/*
 * Runs the three channels of the rectifier amplifier and sends each block to the selected one.
 * Before a block plays, the shared table pointers are renewed, so that tables finished in the
 * background come into use without a rebuild. All circuits live in one object, which a new sample
 * rate replaces as a whole while the settings carry over.
 */
#include "amp/models/rectifier/QvGuitarAmpDouble.h"

#include "amp/models/rectifier/DualRectifierCh1.h"
#include "amp/models/rectifier/DualRectifierCh2Ch3.h"
#include "amp/nodes/SwitchableNodes.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace norx
{

using namespace MesaDouble3CH;

struct QvGuitarAmpDouble::Channels
{
    explicit Channels (float sampleRate) : rate (sampleRate) {}

    const float rate;
    // Declared before the channels, which take it by reference: it is rewritten in place, and a
    // tube stage sees the change at its next block.
    TriodeTablesInUse tablesInUse {};
    DualRectifierCh1 channel1 { rate, tablesInUse };
    DualRectifierCh2 channel2 { rate, tablesInUse };
    DualRectifierCh3 channel3 { rate, tablesInUse };
    const std::array<RectifierChannel*, 3> all { &channel1, &channel2, &channel3 };
    SwitchableNodes playing { { all.begin(), all.end() } };
};

QvGuitarAmpDouble::QvGuitarAmpDouble() : channels (std::make_unique<Channels> (sampleRate))
{
    selectChannel (3);
    QvGuitarAmpDouble::reset();
}

QvGuitarAmpDouble::~QvGuitarAmpDouble() = default;

void QvGuitarAmpDouble::selectChannel (int number) { channels->playing.select (std::clamp (number, 1, 3) - 1); }

// The number has to be 1 to 3, since it becomes an index as it is.
RectifierChannel& QvGuitarAmpDouble::channel (int number) { return *channels->all[(std::size_t) (number - 1)]; }

void QvGuitarAmpDouble::loadTables() { tables->load(); }

void QvGuitarAmpDouble::chooseTables() noexcept
{
    const auto usable = ! nonRealtime && sampleRate == TriodeTables::sampleRate;
    channels->tablesInUse = usable ? tables->getReady() : TriodeTablesInUse {};
}

void QvGuitarAmpDouble::process (const Block& block)
{
    chooseTables();
    channels->playing.process (block);
}

void QvGuitarAmpDouble::rateChanged()
{
    // The old channels live until the end of the method, because their settings are read below.
    const auto old = std::exchange (channels, std::make_unique<Channels> (sampleRate));
    for (std::size_t i = 0; i < old->all.size(); ++i)
        channels->all[i]->copySettings (*old->all[i]);
    channels->playing.select (old->playing.getSelected());
    reset();     // no fade is owed to settings that were there before
}

void QvGuitarAmpDouble::reset() { channels->playing.reset(); }

}
