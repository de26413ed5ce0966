#include "tab/player/BorrowedParameters.h"

#include <algorithm>
#include <cmath>

namespace norx
{

BorrowedParameters::BorrowedParameters()
{
    for (const auto index : indices)
        forget (index);
}

size_t BorrowedParameters::slotOf (int index)
{
    return (size_t) (std::ranges::find (indices, index) - indices.begin());
}

void BorrowedParameters::forget (int index)      { usersValues[slotOf (index)] = NAN; }

void BorrowedParameters::set (ParameterAccess& parameters, int index, float value)
{
    const auto present = parameters.parameterValue (index);
    if (value == present)
        return;

    if (! getUsersValue (index).has_value())
        usersValues[slotOf (index)] = present;
    parameters.setParameterValue (index, value, false);
}

void BorrowedParameters::giveBack (ParameterAccess& parameters)
{
    for (const auto index : indices)
        if (const auto value = getUsersValue (index))
        {
            parameters.setParameterValue (index, *value, false);
            forget (index);
        }
}

std::optional<float> BorrowedParameters::getUsersValue (int index) const
{
    const auto slot = slotOf (index);
    const auto value = slot < indices.size() ? usersValues[slot].load() : NAN;
    return std::isnan (value) ? std::nullopt : std::optional (value);
}

}
