#pragma once

#include "ui/kit/values/BoxRows.h"

#include <functional>

namespace norx
{

/** Replaces a box's items by the translations of a table's keys. An item's id is its row + 1. */
template <typename Table, typename GetKey = std::identity>
void setTranslatedItems (juce::ComboBox& box, const Table& table, GetKey getKey = {})
{
    box.clear (juce::dontSendNotification);
    int id = 0;

    for (const auto& row : table)
    {
        ++id;

        if (const auto text = juce::translate (std::invoke (getKey, row)); text.isNotEmpty())
            box.addItem (text, id);
    }
}

}
