#include "ui/kit/values/ValueLabels.h"

#include "base/Utilities.h"
#include "ui/kit/looks/QvLookAndFeel.h"
#include "ui/kit/values/NumberEntry.h"

namespace norx
{

QvLabel::QvLabel (const ControlSpec& spec, const juce::String& suffixText)
    : QvImageControl (spec.picture), suffix (suffixText)
{
    applySpec (*this, spec);
    setLookAndFeel (&getLabelLookAndFeel());
    setFont (juce::Font (11.0f));
    setJustificationType (juce::Justification::centred);
}

void QvLabel::setSuffix (const juce::String& newSuffix)
{
    suffix = newSuffix;

    if (numberText.isNotEmpty())
        updateText (juce::dontSendNotification);
}

void QvLabel::setTextWithAffixes (const juce::String& valueText, juce::NotificationType notification)
{
    numberText = valueText;
    updateText (notification);
}

void QvLabel::updateText (juce::NotificationType notification)
{
    // Setting a text ends the typing, even the text that is there: a late word of an old change mustn't do that.
    if (const auto text = numberText + suffix; text != getText())
        setText (text, notification);
}

void QvLabel::paint (juce::Graphics& g)
{
    g.drawImageAt (image, 0, 0);
    Label::paint (g);
}

juce::TextEditor* QvLabel::createEditorComponent() { return new NumberEditor(); }

void QvLabel::editorShown (juce::TextEditor* entry)
{
    using Editor = juce::TextEditor;

    // clang-format off
    constexpr struct { int id; juce::uint32 onPicture, plain; } colours[] =
    {
        { Editor::backgroundColourId,       0x00ffffff, 0xcfffffff },
        { Editor::highlightColourId,        0xff316ac5, 0xff316ac5 },
        { Editor::highlightedTextColourId,  0xffffffff, 0xffffffff },
        { Editor::outlineColourId,          0x00ffffff, 0xffeb9b0f },
        { Editor::focusedOutlineColourId,   0x00ffffff, 0xff00b0ec }
    };
    // clang-format on

    entry->setLookAndFeel (&getLabelLookAndFeel());

    for (const auto& colour : colours)
        entry->setColour (colour.id, juce::Colour (image.isValid() ? colour.onPicture : colour.plain));

    entry->applyColourToAllText (image.isValid() ? juce::Colour (0xffd2d2d2)
                                                 : entry->findColour (Editor::textColourId));
    entry->applyFontToAllText (getLookAndFeel().getLabelFont (*this));
    entry->setText (numberText, false);
    entry->selectAll();
    Label::editorShown (entry);
}

void QvLabel::textEditorReturnKeyPressed (juce::TextEditor& entry)
{
    checkTypedText (entry);
    Label::textEditorReturnKeyPressed (entry);
}

void QvLabel::textEditorFocusLost (juce::TextEditor& entry)
{
    checkTypedText (entry);
    Label::textEditorFocusLost (entry);
}

//==============================================================================
static bool isPlainNumber (const juce::String& text)
{
    return text.containsAnyOf ("0123456789") && text.lastIndexOfChar ('-') <= 0
        && text.indexOfChar ('.') == text.lastIndexOfChar ('.') && ! text.startsWithChar ('.')
        && ! text.endsWithChar ('.');
}

void QvSliderAndKnobLabel::setSlider (QvSliderAndKnob* newSlider)
{
    if (slider != nullptr)
        slider->setValueLabel (nullptr);

    slider = newSlider;

    if (slider != nullptr)
    {
        setEditable (true, false, false);
        setSuffix (slider->getTextValueSuffix());
        slider->setValueLabel (this);
    }
}

void QvSliderAndKnobLabel::checkTypedText (juce::TextEditor& entry)
{
    const auto typed = slider != nullptr ? toPlainNumber (entry.getText(), slider->getInterval(), slider->getMaximum())
                                         : juce::String();
    const auto value = typed.getDoubleValue();

    // The text as it was shown is no change, even where it rounds the value.
    const auto isNewValue = slider != nullptr && isPlainNumber (typed) && typed != numberText
                         && value != slider->getValue() && (float) value >= (float) slider->getMinimum()
                         && (float) value <= (float) slider->getMaximum();
    entry.setText (isNewValue ? typed : getText(), false);
}

void QvSliderAndKnobLabel::textWasEdited()
{
    if (slider == nullptr)
        return;

    slider->setValueAsDrag (getText().getDoubleValue());
    setTextWithAffixes (slider->getValueText(), juce::dontSendNotification);
}

}
