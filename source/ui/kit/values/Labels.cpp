#include "ui/kit/values/Labels.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/ReadOnlyHandler.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/NumberEntry.h"
#include "ui/kit/windows/WindowFamily.h"

namespace norx
{

FXLabel::FXLabel (const ControlSpec& spec, FieldStyle fieldStyle) : QvImageControl (spec.picture), style (fieldStyle)
{
    applySpec (*this, spec);
    setLookAndFeel (&getLookAndFeelV1());
    setMinimumHorizontalScale (1.0f);
    setRepaintsOnMouseActivity (true);
}

void FXLabel::paint (juce::Graphics& g)
{
    const auto hovered = isEnabled() && isMouseOver (true);
    const auto state = isBeingEdited() ? FieldState::active : hovered ? FieldState::hovered : FieldState::resting;

    if (image.isValid())
    {
        const auto strip = FrameStrip::forHeight (image, getHeight(), { 1, 3 });
        strip.draw (g, strip.size() == 3 ? (int) state : 0, getLocalBounds());
    }
    else if (hasWhiteLook (*this))
    {
        drawWhiteField (g, getLocalBounds(), style, state);
    }
    else if (hovered && isEditable())
    {
        drawHoverOverlay (g, getLocalBounds());
    }

    Label::paint (g);
}

void FXLabel::mouseUp (const juce::MouseEvent& e)
{
    if (isShowing())        // Escape may have closed the window since the press
        Label::mouseUp (e);
}

/** While it is typed into, the framework takes it for a modal window. */
bool FXLabel::canModalEventBeSentToComponent (const juce::Component* other) { return isFreeOfModalWindows (other); }

void FXLabel::editorShown (juce::TextEditor* entry)
{
    styleEntry (*entry, getFontForLanguage (baseFontSpec.createFont()), juce::Colours::black,
                juce::Justification::centred);
    entry->setIndents (0, 4);
    Label::editorShown (entry);
}

FXLabelWhite::FXLabelWhite (const ControlSpec& spec, FieldStyle fieldStyle) : FXLabel (spec, fieldStyle)
{
    setColour (textColourId, juce::Colours::black);
    setFont (getBodyFont());
    setLookAndFeel (&getLookAndFeelWhite());
}

void FXLabelWhite::editorShown (juce::TextEditor* entry)
{
    styleEntry (*entry, getLookAndFeel().getLabelFont (*this), juce::Colours::black, juce::Justification::left);
    entry->setInputRestrictions (200);          // a file can be called so; a book would take minutes to paint
    Label::editorShown (entry);
}

//==============================================================================
namespace
{
class TitledLabelHandler : public juce::AccessibilityHandler
{
public:
    explicit TitledLabelHandler (juce::Label& wrapped)
        : AccessibilityHandler (
            wrapped, wrapped.isEditable() ? juce::AccessibilityRole::editableText : juce::AccessibilityRole::label,
            getActions (wrapped), { createReadOnlyValue ([&wrapped] { return wrapped.getText(); }) }),
          label (wrapped)
    {
    }

    juce::String getTitle() const override { return label.getTitle() + " " + label.getText(); }
    juce::String getHelp() const override { return label.getTooltip(); }

    juce::AccessibleState getCurrentState() const override
    {
        // Without a state of its own, the label leaves the focus to its editor.
        return label.isBeingEdited() ? juce::AccessibleState() : AccessibilityHandler::getCurrentState();
    }

private:
    static juce::AccessibilityActions getActions (juce::Label& wrapped)
    {
        juce::AccessibilityActions actions;
        if (wrapped.isEditable())
            actions.addAction (juce::AccessibilityActionType::press, [&wrapped] { wrapped.showEditor(); });
        return actions;
    }

    juce::Label& label;
};
}

QvSimpleLabel::QvSimpleLabel (const ControlSpec& spec, const juce::String& initialText) : Label ({}, initialText)
{
    applySpec (*this, spec);
}

std::unique_ptr<juce::AccessibilityHandler> QvSimpleLabel::createAccessibilityHandler()
{
    return std::make_unique<TitledLabelHandler> (*this);
}

//==============================================================================
ReadonlyLabelAccessible::ReadonlyLabelAccessible (const juce::Font& textFont, juce::Colour textColour,
                                                  juce::Justification placement)
    : font (textFont), colour (textColour), justification (placement)
{
    setWantsKeyboardFocus (true);
    setInterceptsMouseClicks (false, false);
}

void ReadonlyLabelAccessible::setTexts (const juce::String& title, const juce::String& text)
{
    titleText = title;

    if (std::exchange (shownText, text) != text)
        repaint();
}

std::unique_ptr<juce::AccessibilityHandler> ReadonlyLabelAccessible::createAccessibilityHandler()
{
    return createReadOnlyHandler (*this, [this] { return titleText + ":" + shownText; });
}

void ReadonlyLabelAccessible::paint (juce::Graphics& g)
{
    g.setFont (getFontForText (shownText, font));
    g.setColour (colour);
    g.drawText (shownText, getLocalBounds(), justification, false);
}

}
