#pragma once

#include "amp/models/Voicing.h"
#include "amp/stages/knobs/MasterControl.h"

namespace norx
{

/** The "57 Tweed". Its knobs run from 1 to 12. */
class QvGuitarAmp57D final : public AmpProcessor
{
public:
    QvGuitarAmp57D();

    SingleValueControl gain { 3.5 }, tone { 6 };
    MasterControl master;

private:
    Voicing voicing;
};

}
