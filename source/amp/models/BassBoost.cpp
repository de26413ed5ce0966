/*
 * Chains the bass core, set to the table's level, into the table's filters.
 */
#include "amp/models/BassBoost.h"

namespace norx
{

BassBoost::BassBoost (const BassBoostTable& table) : core (0, table.outputLevel, 1), filters (table.filters)
{
    addChild (core);
    addChild (filters);
}

}
