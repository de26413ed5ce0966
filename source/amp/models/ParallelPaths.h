#pragma once

#include "amp/nodes/AmpProcessor.h"

#include <array>

namespace norx
{

/** Gives two stages the same input and adds their outputs. */
class ParallelPaths final : public AmpProcessor
{
public:
    ParallelPaths (AmpProcessor& firstPath, AmpProcessor& secondPath);

    void process (const Block&) override;

private:
    AmpProcessor &first, &second;
    std::array<float, maxBlockSize> left, right;
};

}
