#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** A text that screen readers can read and not change. */
std::unique_ptr<juce::AccessibilityValueInterface> createReadOnlyValue (std::function<juce::String()> getText);

/** Presents a component to screen readers as a label whose value is a text. */
std::unique_ptr<juce::AccessibilityHandler> createReadOnlyHandler (juce::Component&,
                                                                   std::function<juce::String()> getText);

}
