#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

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

inline int getRow (const juce::ComboBox& box)           { return box.getSelectedId() - 1; }

/** The property in which a box keeps the row that its owner knows of. */
constexpr auto knownRowProperty = "knownRow";

/** Selects by the row of the table, and tells nobody. A box reports a choice one message after it was made: in between,
    the choice isn't overwritten. */
inline void showRow (juce::ComboBox& box, int row)
{
    auto* known = box.getProperties().getVarPointer (knownRowProperty);

    if (known != nullptr && getRow (box) >= 0 && getRow (box) != (int) *known)
        return;

    box.setSelectedId (row + 1, juce::dontSendNotification);

    if (known != nullptr)
        *known = getRow (box);
}

/** Calls back with the row that the user has chosen. From here on the box is set with showRow only. */
inline void onRowChosen (juce::ComboBox& box, std::function<void (int)> callback)
{
    box.getProperties().set (knownRowProperty, getRow (box));

    box.onChange = [&box, chosen = std::move (callback)]
    {
        box.getProperties().set (knownRowProperty, getRow (box));

        if (getRow (box) >= 0)
            chosen (getRow (box));
    };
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
