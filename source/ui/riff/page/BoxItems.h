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

/** With any modifiers. Key codes aren't characters: cut down to one, the number pad's 6 is an "f" on Windows. */
inline bool isLetterKey (const juce::KeyPress& key, char letter)
{
    return key == juce::KeyPress (letter, key.getModifiers(), 0);
}

/** After a control was used, the keys edit the riff again. */
inline void takeKeysBack (juce::Component& page)
{
    if (page.isShowing())
        page.grabKeyboardFocus();
}

}
