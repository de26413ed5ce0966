#include "ui/editor/amp/ValueLabel.h"

#include "ui/kit/looks/LabelLooks.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/NumberEntry.h"

namespace norx
{

ValueLabel::ValueLabel (Bounds place) : QvSliderAndKnobLabel ({ .bounds = place })
{
    setLookAndFeel (&getValueLabelLookAndFeel());
    setFont (baseFontSpec.createFont());
    setRepaintsOnMouseActivity (true);
    clear();
}

void ValueLabel::clear()
{
    setSlider (nullptr);
    setEditable (false);
    setSuffix ({});
    setTextWithAffixes ("VALUE", juce::dontSendNotification);
}

void ValueLabel::paint (juce::Graphics& g)
{
    constexpr float cornerSize = 13.0f;

    g.setColour (juce::Colour (0x40000000));
    g.fillRoundedRectangle (getLocalBounds().toFloat(), cornerSize);

    if (isMouseOver())
    {
        g.setColour (Palette::hoverOverlay);
        g.fillRoundedRectangle (getLocalBounds().toFloat(), cornerSize);
    }

    QvSliderAndKnobLabel::paint (g);
}

void ValueLabel::editorShown (juce::TextEditor* entry)
{
    using Editor = juce::TextEditor;

    QvSliderAndKnobLabel::editorShown (entry);

    // White letters need the label's own dark ground.
    for (const auto id : { Editor::backgroundColourId, Editor::outlineColourId, Editor::focusedOutlineColourId })
        entry->setColour (id, juce::Colours::transparentBlack);

    styleEntry (*entry, getFont(), juce::Colours::white, juce::Justification::centred);
}

void ValueLabel::textWasEdited()
{
    const juce::ScopedValueSetter applying (applyingTypedValue, true);
    QvSliderAndKnobLabel::textWasEdited();
}

}
