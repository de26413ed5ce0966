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

/** What a number is typed into. A key that can't be part of one leaves it as it was, also while it is selected, and a
    double click selects all of it, not only the digits on one side of the point. */
class NumberEditor final : public juce::TextEditor
{
public:
    /** Unless others are named, it takes the characters that toPlainNumber reads. */
    explicit NumberEditor (const juce::String& charactersToTake = "-0123456789.,:kK", int maxLength = 0)
        : characters (charactersToTake)
    {
        setInputRestrictions (maxLength, characters);
    }

    void insertTextAtCaret (const juce::String& text) override
    {
        if (text.isEmpty() || text.containsAnyOf (characters))
            TextEditor::insertTextAtCaret (text);
    }

    void mouseDoubleClick (const juce::MouseEvent&) override { selectAll(); }

private:
    const juce::String characters;
};

/** A number that was clicked and takes digits and arrows from then on, until another one is used. */
class ChosenNumber
{
public:
    virtual ~ChosenNumber() = default;
    virtual bool isBeingTyped() const = 0;
};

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
