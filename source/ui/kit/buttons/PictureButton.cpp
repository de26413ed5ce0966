#include "ui/kit/buttons/PictureButton.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Questions.h"

namespace norx
{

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
    g.drawText (caption, getLocalBounds().withPosition (textX, textY), justification, false);
}

void PictureButton::showCompactMenu (juce::PopupMenu menu, std::function<void (int)> answer)
{
    menu.setLookAndFeel (&getLookAndFeel());
    Questions::showMenu (*this, menu, juce::PopupMenu::Options().withStandardItemHeight (15), std::move (answer));
}

}
