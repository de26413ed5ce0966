#include "ui/kit/buttons/IndexButtons.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Painting.h"

namespace norx
{

QvIndexButton::QvIndexButton (ControlContext context, const ControlSpec& spec, juce::StringArray names)
    : Bound (context, spec, spec), itemNames (std::move (names))
{
    followParameter();
}

void QvIndexButton::setIndex (int index)
{
    currentIndex = index;
    repaint();
}

void QvIndexButton::enableHoverOverlay()        { hoverOverlay = true; }
void QvIndexButton::showValue (float value)     { setIndex ((int) value); }

void QvIndexButton::resetTo (float defaultValue)
{
    Bound::resetTo (defaultValue);
    juce::NullCheckedInvocation::invoke (onClick);
}

void QvIndexButton::clicked()
{
    const auto first = isBound() ? (int) getParameter()->minValue : 0;
    const auto last = isBound() ? (int) getParameter()->maxValue
                                : FrameStrip::forHeight (image, getHeight()).size() - 1;
    if (last < first)
        return;

    setIndex (currentIndex < last ? std::max (first, currentIndex + 1) : first);
    writeParameter ((float) currentIndex);
}

void QvIndexButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    if (highlighted && hoverOverlay)
        drawHoverOverlay (g, getLocalBounds());

    g.setOpacity (highlighted ? Palette::hoverOpacity : 1.0f);
    FrameStrip::forHeight (image, getHeight()).draw (g, currentIndex, getLocalBounds());
    drawText (g, itemNames[currentIndex]);
}

//==============================================================================
QvPopUpIndexButton::QvPopUpIndexButton (ControlContext context, const ControlSpec& spec, juce::StringArray names,
                                        const juce::String& prefix)
    : QvIndexButton (context, spec, std::move (names)), textPrefix (prefix)
{
    setImage ({});
}

bool QvPopUpIndexButton::isMenuShowing() const noexcept     { return menuShowing; }

void QvPopUpIndexButton::clicked()
{
    if (! isBound())
        return;

    juce::PopupMenu menu;
    for (auto value = std::max (0, (int) getParameter()->minValue); value <= (int) getParameter()->maxValue; ++value)
        menu.addItem (value + 1, getItemName (value), true, value == getIndex());

    menuShowing = true;
    setToggleState (true, juce::dontSendNotification);
    showCompactMenu (menu, [this] (int id) { menuItemChosen (id); });
}

void QvPopUpIndexButton::menuItemChosen (int id)
{
    menuShowing = false;
    setToggleState (false, juce::dontSendNotification);

    if (id == 0)
        return;

    setIndex (id - 1);
    writeParameter ((float) getIndex());
}

juce::String QvPopUpIndexButton::getItemName (int value) const
{
    return itemNames.isEmpty() ? juce::String (value + 1) : itemNames[value];
}

void QvPopUpIndexButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    g.setOpacity (highlighted ? 0.5f : 1.0f);
    g.drawImageAt (image, 0, getToggleState() ? -image.getHeight() / 2 : 0);
    drawText (g, textPrefix + getItemName (getIndex()));
}

}
