#pragma once

#include "ui/kit/Painting.h"
#include "ui/kit/ParameterBinding.h"

namespace norx
{

/** A drop-down list whose picture is the arrow at its right end. Frames: at rest, hovered, open, on a white field; or
    closed, open, shown only under the mouse. */
class QvSimpleComboBox : public juce::ComboBox
{
public:
    explicit QvSimpleComboBox (const ControlSpec&, FieldStyle = FieldStyle::flat);

    void paint (juce::Graphics&) override;
    void mouseEnter (const juce::MouseEvent&) override { repaint(); }
    void mouseExit (const juce::MouseEvent&) override { repaint(); }
    void lookAndFeelChanged() override;

protected:
    bool isHovered() const;

    juce::Image arrowImage;

private:
    const FieldStyle style;
};

/** Writes its text itself, and a fixed one while it is disabled. */
class QvSimpleCustomComboBox : public QvSimpleComboBox
{
public:
    explicit QvSimpleCustomComboBox (const ControlSpec&);

    void setDisplayText (const juce::String& textWhileDisabled);

    void paint (juce::Graphics&) override;

private:
    juce::String displayText;
};

/** A list for a parameter: the item with id v + 1 stands for the value v. It has no assignment click. */
class FXComboBox : public Bound<QvSimpleComboBox>, private juce::ComboBox::Listener
{
public:
    FXComboBox (ControlContext, const ControlSpec&, const juce::StringArray& items = {});

    /** Replaces the items, which get the ids 1, 2, ..., and selects the parameter's. */
    void setItems (const juce::StringArray&);

protected:
    void showValue (float) override;
    void resetTo (float defaultValue) override;

private:
    void comboBoxChanged (juce::ComboBox*) override;
};

/** Shows the selected item as a picture, or as its translated text if there are none. Frames: one; or at rest,
    hovered. */
class QvComboBoxV1 : public FXComboBox
{
public:
    QvComboBoxV1 (ControlContext, const ControlSpec&, const juce::StringArray& items = {});

    /** The picture for the next value. */
    void addItemImage (ImageData);
    void addItemImage (const juce::Image&);

    void paint (juce::Graphics&) override;

private:
    juce::Array<juce::Image> itemImages;
};

}
