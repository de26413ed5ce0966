/*
 * Builds one filter per table row, in table order, and adds each as a child.
 */
#include "amp/stages/FilterChain.h"

namespace norx
{

FilterChain::FilterChain (std::span<const FilterRow> table, float rate)
{
    sampleRate = rate;
    for (const auto& [type, frequency, q, gainDb, order] : table)
    {
        // Each filter has its own allocation, so references to it survive when the vector grows.
        auto& filter = *filters.emplace_back (std::make_unique<QvAmpFilter>());
        filter.setup (type, rate, frequency, q, gainDb, order);
        addChild (filter);
    }
}

}
