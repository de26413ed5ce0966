#include "ui/kit/values/ComboBoxes.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/looks/LabelLooks.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

QvSimpleComboBox::QvSimpleComboBox (const ControlSpec& spec, FieldStyle fieldStyle)
    : arrowImage (getCachedImage (spec.picture)), style (fieldStyle)
{
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
    setJustificationType (juce::Justification::centred);
    setLookAndFeel (&getLookAndFeelV1());
    applySpec (*this, spec);
}

void QvSimpleComboBox::lookAndFeelChanged()
{
    ComboBox::lookAndFeelChanged();

    for (auto* newLabel : getChildren())
    {
        newLabel->setMouseCursor (juce::MouseCursor::ParentCursor);
        newLabel->setMouseClickGrabsKeyboardFocus (false);
    }
}

bool QvSimpleComboBox::isHovered() const
{
    // While its list is open, the box is told nothing of the mouse.
    return isEnabled() && (isPopupActive() ? getLocalBounds().contains (getMouseXYRelative()) : isMouseOver (true));
}

void QvSimpleComboBox::paint (juce::Graphics& g)
{
    const auto strip = FrameStrip::forHeight (arrowImage, getHeight(), { 2, 3 });
    const auto arrowArea = getLocalBounds().removeFromRight (arrowImage.getWidth() / 2);

    if (strip.size() == 3)
    {
        const auto state = ! isHovered()   ? FieldState::resting
                         : isPopupActive() ? FieldState::active
                                           : FieldState::hovered;
        drawWhiteField (g, getLocalBounds(), style, state);
        strip.draw (g, (int) state, arrowArea);
    }
    else if (isHovered())
    {
        if (strip.size() == 2 && hasWhiteLook (*this))
            drawWhiteField (g, getLocalBounds(), FieldStyle::flat, FieldState::resting);
        else
            drawHoverOverlay (g, getLocalBounds());

        strip.draw (g, isPopupActive() ? 1 : 0, arrowArea);
    }
}

//==============================================================================
QvSimpleCustomComboBox::QvSimpleCustomComboBox (const ControlSpec& spec) : QvSimpleComboBox (spec)
{
    setLookAndFeel (&getLookAndFeelNoLabel());
}

void QvSimpleCustomComboBox::setDisplayText (const juce::String& textWhileDisabled)
{
    displayText = textWhileDisabled;
    repaint();
}

void QvSimpleCustomComboBox::paint (juce::Graphics& g)
{
    if (isEnabled())
        QvSimpleComboBox::paint (g);

    if (getText().isEmpty())
        return;

    g.setColour (Palette::text.withAlpha (isEnabled() ? 1.0f : Palette::disabledOpacity));
    g.setFont (getBodyFont());
    g.drawText (isEnabled() ? getText() : displayText, getLocalBounds().withTrimmedRight (arrowImage.getWidth() / 2),
                getJustificationType());
}

//==============================================================================
FXComboBox::FXComboBox (ControlContext context, const ControlSpec& spec, const juce::StringArray& items)
    : Bound (context, spec, spec)
{
    shortcuts.assignment = false;
    addListener (this);
    setItems (items);
}

void FXComboBox::setItems (const juce::StringArray& items)
{
    clear (juce::dontSendNotification);
    addItemList (items, 1);
    followParameter();
}

void FXComboBox::showValue (float value)
{
    if ((int) value >= 0)
        setSelectedId ((int) value + 1, juce::dontSendNotification);
}

void FXComboBox::resetTo (float defaultValue) { setSelectedId ((int) defaultValue + 1, juce::sendNotificationSync); }

void FXComboBox::comboBoxChanged (juce::ComboBox*)
{
    if (const auto id = getSelectedId(); id > 0)
        writeParameter ((float) (id - 1));
}

//==============================================================================
QvComboBoxV1::QvComboBoxV1 (ControlContext context, const ControlSpec& spec, const juce::StringArray& items)
    : FXComboBox (context, spec, items)
{
    shortcuts.assignment = true;
    setColour (textColourId, juce::Colours::transparentBlack);
}

void QvComboBoxV1::addItemImage (ImageData picture) { addItemImage (getCachedImage (picture)); }

void QvComboBoxV1::addItemImage (const juce::Image& picture)
{
    itemImages.add (picture);
    repaint();
}

void QvComboBoxV1::paint (juce::Graphics& g)
{
    const auto first = itemImages.isEmpty() ? arrowImage : itemImages.getFirst();

    if (first.isValid())
    {
        const auto shown = itemImages.isEmpty() ? first : itemImages[std::max (0, getSelectedId() - 1)];

        if (first.getHeight() == 4 * getHeight())
        {
            FrameStrip (shown, 2).draw (g, isHovered() ? 1 : 0, getLocalBounds());
            return;
        }

        g.drawImage (shown, getLocalBounds().toFloat());
    }
    else
    {
        const auto isKey = getText().length() > 2 && getText().startsWith ("__");

        g.setFont (isKey ? bodyFontSpecChinese.createFont() : getLookAndFeel().getComboBoxFont (*this));
        g.setColour (isKey ? juce::Colour (Palette::text) : juce::Colours::white);
        g.drawText (translateItemText (getText()), getLocalBounds(), juce::Justification::centred);
    }

    if (isHovered())
        drawHoverOverlay (g, getLocalBounds());
}

}
