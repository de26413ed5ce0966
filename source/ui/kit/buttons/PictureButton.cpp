/*
 * What the picture buttons share: the setup from a spec, drawing one half of a two-frame picture,
 * drawing a caption, and opening a menu in enough columns to fit beside the button.
 */
#include "ui/kit/buttons/PictureButton.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Questions.h"

namespace norx
{

/** So many that the menu fits above or below its button. Over it, the second press of a double click would choose. */
static int getNumMenuColumns (const juce::Component& button, int numItems)
{
    const auto place = button.getScreenBounds();
    const auto* display = juce::Desktop::getInstance().getDisplays().getDisplayForRect (place);

    if (display == nullptr)
        return 1;

    int width = 0, rowHeight = 0;
    // Only the row height is used; the empty text is no separator.
    button.getLookAndFeel().getIdealPopupMenuItemSize ({}, false, 0, width, rowHeight);

    const auto screen = display->totalArea;
    constexpr int margins = 12;
    // The larger of the gaps above and below counts. For a button from 700 to 720 on a screen 1080
    // high that is 700 - 12 = 688; rows of 20 give 34, and 50 items need (50 + 33) / 34 = 2
    // columns.
    const auto room = std::max (place.getY() - screen.getY(), screen.getBottom() - place.getBottom()) - margins;
    const auto rows = std::max (1, room / rowHeight);
    return (numItems + rows - 1) / rows;
}

PictureButton::PictureButton (const ControlSpec& spec) : Button ({}), QvImageControl (spec.picture)
{
    applySpec (*this, spec);
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
}

void PictureButton::drawHalf (juce::Graphics& g, bool lower) const
{
    FrameStrip (image, 2).draw (g, lower ? 1 : 0, getLocalBounds());
}

void PictureButton::drawText (juce::Graphics& g, const juce::String& caption) const
{
    if (caption.isEmpty())
        return;

    g.setFont (font);
    g.setColour (textColour);
    // The text box keeps the button's size and is moved as a whole, so textX and textY also shift
    // centred text.
    g.drawText (caption, getLocalBounds().withPosition (textX, textY), justification, false);
}

void PictureButton::showMenu (juce::PopupMenu menu, std::function<void (int)> answer)
{
    // The row height was measured in this same look, so the column count suits the menu.
    menu.setLookAndFeel (&getLookAndFeel());
    const auto columns = getNumMenuColumns (*this, menu.getNumItems());
    const auto options = juce::PopupMenu::Options().withTargetComponent (this).withMinimumNumColumns (columns);
    Questions::showMenu (*this, menu, options, std::move (answer));
}

}
