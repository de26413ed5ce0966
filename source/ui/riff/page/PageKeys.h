#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

/** On the riff page the keys edit the riff, except while a control is typed into. */
namespace norx
{

/** After a control was used, or when the page comes onto the screen. */
inline void takeKeysBack (juce::Component& page)
{
    if (page.isShowing())
        page.grabKeyboardFocus();
}

}
