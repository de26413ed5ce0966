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

/** A typed number as the framework reads it, whether its decimals follow a comma or a point, and without separators of
    thousands. Only a field of whole numbers can mean those by a single one ("12,000"), if it has room for so many. Of a
    ratio ("4:1") it is the first number, and "2.5k" are thousands, as on the scale of the equaliser. */
inline juce::String toPlainNumber (const juce::String& text, double interval, double maximum)
{
    const auto typed = text.upToFirstOccurrenceOf (":", false, false).trim();
    const auto thousands = typed.upToFirstOccurrenceOf ("k", false, true);
    if (thousands != typed && thousands.isNotEmpty() && thousands.containsOnly ("-0123456789., "))
        return juce::String (1000.0 * toPlainNumber (thousands, 0.0, maximum).getDoubleValue());

    const auto last = typed.lastIndexOfAnyOf (".,");
    const auto whole = typed.substring (0, last).removeCharacters (".,"), rest = typed.substring (last + 1);

    if (last < 0)
        return typed;

    if (typed.indexOfAnyOf (".,") != last && ! (typed.containsChar ('.') && typed.containsChar (',')))
        return typed.replaceCharacter (',', '.');           // no number at all

    const auto isWhole = interval >= 1.0 && rest.length() == 3 && typed.indexOfAnyOf (".,") == last;
    return isWhole && (whole + rest).getDoubleValue() <= maximum ? whole + rest : whole + "." + rest;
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
