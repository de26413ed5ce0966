#pragma once

#include "ui/kit/looks/QvLookAndFeelV1.h"

namespace norx
{

/** For a combo box that paints its own text: its label covers it and draws nothing. */
class QvLookAndFeelNoLabel : public QvLookAndFeelV1
{
public:
    void positionComboBoxText (juce::ComboBox&, juce::Label&) override;
    void drawLabel (juce::Graphics&, juce::Label&) override {}
};

/** For a label that paints its own ground: the text alone, without an outline. */
class ValueLabelLookAndFeel : public QvLookAndFeelV1
{
public:
    void drawLabel (juce::Graphics&, juce::Label&) override;
};

QvLookAndFeelNoLabel& getLookAndFeelNoLabel();
ValueLabelLookAndFeel& getValueLabelLookAndFeel();

}
