#include "ui/editor/shell/QvAutomationWindowV1.h"

#include "ui/kit/Screen.h"

namespace norx
{

QvAutomationWindowV1::QvAutomationWindowV1 (MoxParameterList& parameters, int parameterIndex)
    : QvWindowWhite ("CPC"), content (parameters, parameterIndex, *this), tooltips (*this, parameters.settings)
{
    constexpr int leastWidth = 380, leastHeight = 400;
    const auto display = getMainDisplayArea();

    setContentNonOwned (&content, true);
    setResizeLimits (leastWidth, leastHeight, std::max (leastWidth, display.getWidth()),
                     std::max (leastHeight, display.getHeight()));
}

}
