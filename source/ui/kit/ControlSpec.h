#pragma once

#include "ui/kit/Bounds.h"
#include "ui/kit/Pictures.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

inline constexpr BinaryData::Picture noPicture { -1 };
inline constexpr int noParameter = -1;

/** One row of a page's table of controls. A control takes what concerns it and ignores the rest. */
struct ControlSpec
{
    BinaryData::Picture picture = noPicture;
    Bounds bounds {};                   // without a width: the page places the control itself
    const char* tooltip = nullptr;      // a translation key; without one, the parameter's help text
    int parameter = noParameter;
    double interval = 0.0;              // of a slider; 0: whole numbers if the parameter is one, else stepless
    const char* name = nullptr;         // of the component
};

/** Gives a component the name, bounds and tooltip of its row. Screen readers call it by the tooltip's first line, or
    else by its name. Buttons and lists get the keys through Tab only: after a click, Return and the arrows are meant
    for something else. */
void applySpec (juce::Component&, const ControlSpec&);

/** Sets a tooltip, already translated, and what screen readers say with it. */
void describeControl (juce::Component&, const juce::String& tooltip);

}
