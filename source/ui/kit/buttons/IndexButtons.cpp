/*
 * Buttons that hold a whole number and draw the frame with that number. A click on the plain one
 * steps on and wraps round at the end, while the derived one lists the values in a menu; both go
 * through setIndex and then write the parameter. Values that arrive through showValue are shown
 * without being written back.
 */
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

void QvIndexButton::enableHoverOverlay() { hoverOverlay = true; }
void QvIndexButton::showValue (float value) { setIndex ((int) value); }

// A reset also calls onClick, so the page hears of it as it does of a click.
void QvIndexButton::resetTo (float defaultValue)
{
    Bound::resetTo (defaultValue);
    juce::NullCheckedInvocation::invoke (onClick);
}

void QvIndexButton::clicked()
{
    const auto first = isBound() ? (int) getParameter()->minValue : 0;
    // Without a parameter the number of frames sets the range.
    const auto last =
        isBound() ? (int) getParameter()->maxValue : FrameStrip::forHeight (image, getHeight()).size() - 1;
    if (last < first)
        return;

    // In a range from 0 to 2, 1 goes to 2 and 2 back to 0. The maximum lifts an index from below
    // the range to its first value.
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
void QvPopUpIndexButton::clicked()
{
    if (! isBound())
        return;

    juce::PopupMenu menu;
    // Ids are the value + 1, since 0 stands for a dismissed menu; a negative value would break
    // that, so the list starts at 0 or above.
    for (auto value = std::max (0, (int) getParameter()->minValue); value <= (int) getParameter()->maxValue; ++value)
        menu.addItem (value + 1, itemNames[value], true, value == getIndex());

    menuShowing = true;
    repaint();
    showMenu (menu, [this] (int id) { menuItemChosen (id); });
}

void QvPopUpIndexButton::menuItemChosen (int id)
{
    // Cleared before the id is tested, so that a dismissed menu resets it too.
    menuShowing = false;
    repaint();

    if (id == 0)
        return;

    setIndex (id - 1);
    writeParameter ((float) getIndex());
}

}
