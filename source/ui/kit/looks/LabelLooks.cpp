/*
 * Adjusts how labels are placed and drawn for two special cases, and hands out a shared instance
 * of each look.
 */
#include "ui/kit/looks/LabelLooks.h"

#include "ui/kit/Shared.h"

namespace norx
{

void QvLookAndFeelNoLabel::positionComboBoxText (juce::ComboBox& box, juce::Label& label)
{
    label.setBounds (box.getLocalBounds());
    label.setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

void ValueLabelLookAndFeel::drawLabel (juce::Graphics& g, juce::Label& label)
{
    // While the label is edited, its text editor shows the text, and drawing it here would show it
    // twice.
    if (! label.isBeingEdited())
        drawLabelText (g, label, label.getFont());
}

QvLookAndFeelNoLabel& getLookAndFeelNoLabel() { return Shared<QvLookAndFeelNoLabel>::get(); }
ValueLabelLookAndFeel& getValueLabelLookAndFeel() { return Shared<ValueLabelLookAndFeel>::get(); }

}
