#pragma once

#include "amp/nodes/AmpProcessor.h"

namespace norx
{

/** A soft clipper without parameters: x / (1 + |x|). */
class ANModel final : public AmpProcessor
{
public:
    void process (const Block&) override;
};

}
