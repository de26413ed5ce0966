#include "ui/editor/shell/QvAutomationWindowV1.h"

namespace norx
{

QvAutomationWindowV1::QvAutomationWindowV1 (MoxParameterList& parameters, int parameterIndex)
    : QvWindowWhite ("CPC"), content (parameters, parameterIndex, *this), tooltips (*this, parameters.settings)
{
    setContentNonOwned (&content, true);
    setLeastSize (380, 400);
}

}
