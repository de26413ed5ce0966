#pragma once

#include "ui/kit/ControlSpec.h"

namespace norx
{

/** The base of all buttons: a row's picture, place and tooltip, under a pointing hand. The page hears of a click
    through onClick; setButtonText gives it a text and setImage a picture that was made at run time. */
class PictureButton : public juce::Button, public QvImageControl
{
public:
    explicit PictureButton (const ControlSpec&);

protected:
    /** Fills the button with the upper or the lower half of its picture. */
    void drawHalf (juce::Graphics&, bool lower) const;
    void drawText (juce::Graphics&, const juce::String&) const;

    /** Opens a menu above or below this button, in its look. */
    void showMenu (juce::PopupMenu, std::function<void (int)> answer);
};

}
