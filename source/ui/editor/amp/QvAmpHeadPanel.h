#pragma once

#include "ui/editor/PageContexts.h"
#include "ui/editor/amp/Carousel.h"
#include "ui/editor/amp/ValueLabel.h"
#include "ui/kit/buttons/StateButtons.h"

namespace norx
{

/** The head view of the amp page: one faceplate, with arrows and dots that choose another. An amplifier that is chosen
    here brings its own cabinet; one from a preset doesn't. */
class QvAmpHeadPanel : public juce::Component, private QvAutomationControl
{
public:
    QvAmpHeadPanel (const AmpPageContext&, ValueLabel&);

    void resized() override { heads.setBounds (getLocalBounds()); }

private:
    void addDots();
    void selectModel (int model);
    void parameterChanged() override;
    void modelIsShown (int model);

    ValueLabel& valueLabel;
    int shownModel = -1;
    Carousel heads;
    QvRadioGroup dots;
    ControlSet controls;
};

}
