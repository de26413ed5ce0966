#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** A number with so many decimals, or in its shortest form for none. What rounds to zero has no sign. */
inline juce::String formatNumber (double value, int decimals)
{
    const juce::String text (value, decimals);
    return text.containsOnly ("-0.") ? text.removeCharacters ("-") : text;
}

/** Fills a label's editor with a number, selected, and lets it take nothing else. */
inline void beginNumberEntry (juce::TextEditor& editor, const juce::String& text)
{
    editor.setText (text, false);
    editor.setInputRestrictions (0, "-0123456789.");
    editor.selectAll();
}

/** Gives a label's editor its letters, and puts its line at half height. */
inline void styleEntry (juce::TextEditor& editor, const juce::Font& font, juce::Colour colour,
                        juce::Justification horizontal)
{
    editor.setJustification (horizontal.getOnlyHorizontalFlags() | juce::Justification::top);
    editor.applyFontToAllText (font);
    editor.applyColourToAllText (colour);
    editor.setColour (juce::CaretComponent::caretColourId, colour);
    editor.setBorder ({});
    editor.setIndents ((int) font.getHeight() / 2, (editor.getHeight() - (int) font.getHeight()) / 2);
}

}
