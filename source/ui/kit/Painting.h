#pragma once

#include "ui/kit/looks/Palette.h"

namespace norx
{

/** The veil over a control under the mouse. Leaves the context's colour and opacity as they were. */
void drawHoverOverlay (juce::Graphics&, juce::Rectangle<int> area);

enum class FieldStyle { outlined, flat };
enum class FieldState { resting, hovered, active };        // active: open, pressed or being typed in

/** The ground of a box, field or button in the white windows. Leaves colour and opacity as they were. */
void drawWhiteField (juce::Graphics&, juce::Rectangle<int> area, FieldStyle, FieldState);

/** The text of a menu item. One that begins with "__" is a key; if it has no translation, it is tried without "Win". */
juce::String translateItemText (const juce::String&);

}
