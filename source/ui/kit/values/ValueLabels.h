#pragma once

#include "ui/kit/values/QvSliderAndKnob.h"

namespace norx
{

/** A number and its suffix; only the number is edited. The picture, if any, is its ground. */
class QvLabel : public juce::Label, public QvImageControl
{
public:
    explicit QvLabel (const ControlSpec& = {}, const juce::String& suffixText = {});

    using juce::Label::setFont;

    void setSuffix (const juce::String&);
    void setTextWithAffixes (const juce::String& valueText, juce::NotificationType);

protected:
    /** May put the editor's text right before it is taken. */
    virtual void checkTypedText (juce::TextEditor&) {}

    void paint (juce::Graphics&) override;
    juce::TextEditor* createEditorComponent() override;
    void editorShown (juce::TextEditor*) override;
    void textEditorReturnKeyPressed (juce::TextEditor&) override;
    void textEditorFocusLost (juce::TextEditor&) override;

    juce::String numberText;

private:
    void updateText (juce::NotificationType);

    juce::String suffix;
};

/** Shows the value of a knob or slider. A typed number within its range is given to it, and so to its parameter. */
class QvSliderAndKnobLabel : public QvLabel
{
public:
    using QvLabel::QvLabel;

    void setSlider (QvSliderAndKnob*);          // or null; either may be deleted first

protected:
    void checkTypedText (juce::TextEditor&) override;
    void textWasEdited() override;

private:
    SafePointer<QvSliderAndKnob> slider;
};

}
