#pragma once

#include "ui/editor/amp/AmpHeadTables.h"
#include "ui/editor/amp/Carousel.h"
#include "ui/editor/amp/ValueLabel.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/buttons/StateButtons.h"

namespace norx
{

/** An amplifier's faceplate with its knobs, switches and lamps, as its table describes them. */
class AmpHead : public Carousel::Item
{
public:
    AmpHead (const AmpHeadTable&, ControlContext, ValueLabel&);

private:
    QvRadioGroup channels;
    ControlSet controls;
};

}
