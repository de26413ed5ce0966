#pragma once

#include "ui/editor/shell/QvAutomationContentV1.h"
#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/QvWindowWhite.h"

namespace norx
{

/** The window in which a parameter is given a MIDI controller. Whoever makes it places and shows it. */
class QvAutomationWindowV1 : public QvWindowWhite
{
public:
    QvAutomationWindowV1 (MoxParameterList&, int parameterIndex);

private:
    QvAutomationContentV1 content;
    QvTooltipWindow tooltips;
};

}
