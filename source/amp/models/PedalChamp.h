#pragma once

#include "amp/models/Voicing.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** A smooth overdrive that loses bass and treble as it is turned up. */
class PedalChamp final : public AmpProcessor
{
public:
    PedalChamp();

    SingleValueControl drive { 0 };
    MasterControl level;

private:
    Voicing voicing;
};

}
