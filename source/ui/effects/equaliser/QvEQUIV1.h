/*
 * Declares the equaliser's page, which ties the curve panel, the spectra and a row of controls to
 * one selected band. The selection lives in curvePanel alone; the methods here ask it for the band
 * before they read or write parameters. A change of sample rate leads to the same refresh() as the
 * page's other updates.
 */
#pragma once

#include "ui/effects/common/EffectEditorBase.h"
#include "ui/effects/equaliser/EQControlPanel.h"
#include "ui/effects/equaliser/EQGLCore.h"
#include "ui/effects/equaliser/FrequencyLines.h"
#include "ui/kit/buttons/ImageSelectors.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/displays/Meters.h"
#include "ui/kit/values/ComboBoxes.h"

namespace norx
{

/** The equaliser's editor: curves and points over the spectra, and below them one row of controls, which shows the
    band that is selected there. */
class QvEQUIV1 final : public EffectEditorBase, private juce::ChangeListener
{
public:
    QvEQUIV1 (const EffectsContext&, juce::OpenGLContext&);
    ~QvEQUIV1() override;

    void timerCallback() override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    void refresh() override;
    void setLive (bool) override;
    void changeListenerCallback (juce::ChangeBroadcaster*) override { refresh(); }      // another sample rate

    void connectBandControls();
    void updateBandControls();
    void updateTypeControls (const EqBand&);
    void changeType (FilterType);
    void removeBand();

    FrequencyLines frequencyLines;
    // Built from members of the base class, which exist before these and outlive them.
    EQControlPanel curvePanel { values, context.displays };
    EQGLCore spectra { display };

    // These references are bound in the constructor to what the base's controls hand out.
    FXMeter& outputMeter;
    FXLabel& bandName;
    FXStateButton &bandSwitch, &soloSwitch;
    FXImageButton& typeButton;
    QvTextSlider &frequencyField, &gainField, &qField, &upperFrequencyField;
    FXComboBox& slopeBox;
    FXClickButton& removeButton;
    QvImageIndexButton& typeChooser;
};

}
