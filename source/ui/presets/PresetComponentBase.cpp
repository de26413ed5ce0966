/*
 * Builds and places the buttons of a preset bar in one of two looks, and derives the bar's size
 * from them. Derived classes supply the name button and attach the actions; nothing here reacts to
 * a click.
 */
#include "ui/presets/PresetComponentBase.h"

#include "ui/kit/looks/QvLookAndFeelWhite.h"

namespace norx
{

using namespace BinaryData;

// The name button is used without a check, so it must not be null.
PresetComponentBase::PresetComponentBase (Look look, std::unique_ptr<juce::TextButton> nameButtonToUse, int gap)
    : previousButton (
        { .picture = look == Look::white ? WhiteIconPrev_png : RiffButtonPre_png, .tooltip = "PresetPrev" }),
      nextButton ({ .picture = look == Look::white ? WhiteIconNext_png : RiffButtonNext_png, .tooltip = "PresetNext" }),
      saveButton ({ .picture = look == Look::white ? WhiteIconSave_png : PresetSave2_png, .tooltip = "PresetSave" }),
      nameButton (std::move (nameButtonToUse))
{
    const auto isWhite = look == Look::white;
    const auto space = isWhite ? 3 : 2;

    // Each position builds on the button before, so a gap shifts all that follows. Dark without a
    // gap puts the name at 28, next at 230 and save at 258, 284 wide in all; a gap of 28 makes
    // that 312.
    previousButton.setBounds (0, 0, 26, 26);
    nameButton->setBounds (previousButton.getRight() + space + gap, 0, 200, 26);
    nextButton.setBounds (nameButton->getRight() + space, 0, 26, 26);
    saveButton.setBounds (nextButton.getRight() + (isWhite ? 6 : 2), 0, 26, 26);
    setSize (saveButton.getRight(), 26);

    for (auto* button : { &previousButton, &nextButton, &saveButton })
    {
        if (isWhite)
            button->setLookAndFeel (&getLookAndFeelWhite());
        else
            button->setOverlayAboveImage();

        addAndMakeVisible (button);
    }

    addAndMakeVisible (*nameButton);
    setLoadTooltip ("PresetLoad");
}

void PresetComponentBase::setLoadTooltip (const char* key)
{
    nameButton->setTooltip (juce::translate (key));     // screen readers go on calling it by the preset's name
}

}
