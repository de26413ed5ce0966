#pragma once

#include "amp/stages/BassBoostCore.h"
#include "amp/stages/FilterChain.h"

namespace norx
{

struct BassBoostTable
{
    float outputLevel;                      // dB
    std::span<const FilterRow> filters;     // behind the drive
};

/** The driven bass that some amplifiers play beside their main path. */
class BassBoost final : public AmpProcessor
{
public:
    explicit BassBoost (const BassBoostTable& table);

    /** For knobs to bind to. */
    QvAmpCompressorWrap& getDrive() { return core.getDrive(); }

private:
    BassBoostCore core;
    FilterChain filters;
};

}
