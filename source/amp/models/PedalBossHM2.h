#pragma once

#include "amp/models/Voicing.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** A heavy distortion in three bands. */
class PedalBossHM2 final : public AmpProcessor
{
public:
    PedalBossHM2();

    SingleValueControl distortion { 5 };
    SingleValueControl bass { 0 }, treble { 0 };    // on the panel only: no stage follows them
    MasterControl level;

private:
    Voicing voicing;
};

}
