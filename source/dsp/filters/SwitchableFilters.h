#pragma once

#include "dsp/filters/RBJFilter.h"

#include <memory>

namespace norx
{

/** A view of a list of filters that runs them as one. The list stays its owner's, who edits it between blocks. */
class SwitchableFilters final : public RBJFilter
{
public:
    using List = std::vector<std::shared_ptr<RBJFilter>>;

    explicit SwitchableFilters (const List& list) : filters (list) {}

    void processStereo (int numSamples, float* const* channels) override
    {
        for (auto& filter : filters)
            filter->processStereo (numSamples, channels);
    }

    void processMono (int numSamples, float* samples) override
    {
        for (auto& filter : filters)
            filter->processMono (numSamples, samples);
    }

    // A view is only played: nobody asks it for a response, and its filters are reset by their owner.
    void processChannel (int, const float*, float*, int) override {}
    void getMagnitudeResponseDb (const std::vector<float>&, std::vector<float>&) const override {}
    float getMagnitude (float) const override { return 0.0f; }
    void reset() override {}

private:
    const List& filters;
};

inline std::shared_ptr<SwitchableFilters> makeSwitchableFilters (const SwitchableFilters::List& list)
{
    return std::make_shared<SwitchableFilters> (list);
}

} // namespace norx
