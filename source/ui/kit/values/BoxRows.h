#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** For boxes whose items have their row + 1 as id. */
inline int getRow (const juce::ComboBox& box) { return box.getSelectedId() - 1; }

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

    box.onChange = [&box, chosen = std::move (callback)] {
        box.getProperties().set (knownRowProperty, getRow (box));

        if (getRow (box) >= 0)
            chosen (getRow (box));
    };
}

}
