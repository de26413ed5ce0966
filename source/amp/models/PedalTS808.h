#pragma once

#include "amp/models/Voicing.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** A mild overdrive with little bass. */
class PedalTS808 final : public AmpProcessor
{
public:
    PedalTS808();

    SingleValueControl tone { 5 }, drive { 5 };
    MasterControl level;

private:
    Voicing voicing;
};

}
