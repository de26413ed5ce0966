#pragma once

#include "ui/kit/ControlSpec.h"
#include "ui/kit/Painting.h"

namespace norx
{

/** A field of the effect editors, or an icon. Frames: one; or at rest, hovered, being edited. */
class FXLabel : public juce::Label, public QvImageControl
{
public:
    explicit FXLabel (const ControlSpec& = {}, FieldStyle = FieldStyle::outlined);

    using juce::Label::setFont;

    bool canModalEventBeSentToComponent (const juce::Component*) override;

protected:
    void paint (juce::Graphics&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void editorShown (juce::TextEditor*) override;

private:
    const FieldStyle style;
};

/** A field of the white windows. */
class FXLabelWhite : public FXLabel
{
public:
    explicit FXLabelWhite (const ControlSpec& = {}, FieldStyle = FieldStyle::outlined);

protected:
    void editorShown (juce::TextEditor*) override;
};

/** A plain label, which screen readers announce by its title and its text. */
class QvSimpleLabel : public juce::Label
{
public:
    explicit QvSimpleLabel (const ControlSpec& = {}, const juce::String& initialText = {});

    std::unique_ptr<juce::AccessibilityHandler> createAccessibilityHandler() override;
};

/** The text of a table's cell: screen readers can reach it, and the mouse passes through. */
class ReadonlyLabelAccessible : public juce::Component
{
public:
    ReadonlyLabelAccessible (const juce::Font&, juce::Colour, juce::Justification);

    void setTexts (const juce::String& title, const juce::String& text);

    std::unique_ptr<juce::AccessibilityHandler> createAccessibilityHandler() override;

    void paint (juce::Graphics&) override;

private:
    const juce::Font font;
    const juce::Colour colour;
    const juce::Justification justification;
    juce::String titleText, shownText;
};

}
