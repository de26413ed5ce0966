#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

/** On the riff page the keys edit the riff, except while a control is typed into. */
namespace norx
{

/** With any modifiers. Key codes aren't characters: cut down to one, the number pad's 6 is an "f" on Windows. */
inline bool isLetterKey (const juce::KeyPress& key, char letter)
{
    return key == juce::KeyPress (letter, key.getModifiers(), 0);
}

/** After a control was used, or when the page comes onto the screen. */
inline void takeKeysBack (juce::Component& page)
{
    if (page.isShowing())
        page.grabKeyboardFocus();
}

}
