/*
 * Builds the equaliser's page and joins its curve panel to one row of controls. The panel holds
 * the selection and the band settings; updateBandControls() points the row at the selected band's
 * parameters, and updateTypeControls() picks the controls that suit its type. Edits go into the
 * parameter values, while solo goes to the displays object. The timer feeds the spectra and the
 * output meter from the equaliser's history, whose capture setLive() switches.
 */
#include "ui/effects/equaliser/QvEQUIV1.h"

#include "ui/effects/common/EffectColours.h"
#include "ui/kit/values/BoxRows.h"
#include "ui/kit/values/Sliders.h"

namespace norx
{

using namespace BinaryData;

namespace
{

constexpr int makeup = "FX-EQ-MakeupGain"_param;
constexpr auto logarithmic = QvTextSlider::Scale::logarithmic;

// Two places of the row are shared: the band's type decides which control stands there.
constexpr Bounds gainPlace { 666, 269, 60, 26 }, qPlace { 729, 269, 60, 26 };

// The rows for a band name no parameter of their own, because the one they edit changes with the
// selection.
constexpr ControlSpec bandSwitchRow { FXSwitch02_png, { 492, 269, 26, 26 }, "EQOnOff" },
    soloRow { FXSwitchSolo_png, { 521, 269, 26, 26 }, "EQSolo" }, typeRow { noPicture, { 550, 269, 50, 26 }, "EQFT" },
    frequencyRow { noPicture, { 603, 269, 60, 26 }, "EQFreq", noParameter, 1.0, "Frequency Slider" },
    gainRow { noPicture, gainPlace, "EQGain", noParameter, 0.1, "Gain Slider" },
    slopeRow { IconSelection_png, gainPlace, "EQGain" },
    qRow { noPicture, qPlace, "EQQ", noParameter, 0.01, "Q Slider" },
    upperRow { noPicture, qPlace, "EQFreqEx", noParameter, 1.0, "Frequency Slider" },
    removeRow { FXSwitchX_png, { 792, 269, 26, 26 }, "EQRemove" }, chooserRow { noPicture, { 430, 242, 305, 26 } };

// In the order of FilterType.
constexpr Picture typePictures[] = { FXFilterLocut_png,   FXFilterLoshelf_png, FXFilterPeak_png,
                                     FXFilterHishelf_png, FXFilterHicut_png,   FXFilterBandpass_png };
constexpr const char* typeNames[] = { "LCF", "LSF", "PF", "HSF", "HCF", "BPF" };

/** Its pictures are translucent, and it opens over the numbers of the frequency scale. */
struct TypeChooser final : QvImageIndexButton
{
    using QvImageIndexButton::QvImageIndexButton;

    void paint (juce::Graphics& g) override
    {
        g.setColour (Palette::darkGround);
        g.fillRoundedRectangle (getLocalBounds().toFloat(), Palette::cornerSize);
    }
};

}

QvEQUIV1::QvEQUIV1 (const EffectsContext& effects, juce::OpenGLContext& openGL)
    : EffectEditorBase (effects, openGL,
                        { FXBGEQ_png, "FX-EQ-Toggle"_param, "FX-EQ-Freq-Ex8"_param, PresetKind::FxEq, 20 }),
      outputMeter (controls.add<FXMeter> ({ Meter02_png, { 1242, 40, 35, 225 }, "OutMeter" })),
      bandName (addName ({ 464, 269, 30, 26 })), bandSwitch (controls.add<FXStateButton> (bandSwitchRow)),
      soloSwitch (controls.add<FXStateButton> (soloRow)), typeButton (controls.add<FXImageButton> (typeRow)),
      frequencyField (addField (frequencyRow, "Hz", logarithmic)), gainField (addField (gainRow, "dB")),
      qField (addField (qRow)), upperFrequencyField (addField (upperRow, "Hz", logarithmic)),
      slopeBox (controls.add<FXComboBox> (slopeRow, juce::StringArray { "6", "12", "18", "24", "30", "36" })),
      removeButton (controls.add<FXClickButton> (removeRow)),
      typeChooser (controls.add<TypeChooser> (chooserRow, std::span (typePictures)))
{
    // Places 0 and 1 put the lines and the curves behind the controls made earlier, so the type
    // chooser, which begins at y 242 within the curve area, opens in front.
    addAndMakeVisible (frequencyLines, 0);
    addAndMakeVisible (curvePanel, 1);
    controls.add<FXSlider> ({ FXSlider01_png, { 1252, 38, 14, 229 }, "ManuGain", makeup, 0.1 });
    addField ({ noPicture, { 1242, 279, 35, 26 }, "ManuGain", makeup, 0.1, "EQGainMakeupVSlider" });

    // The same tenth root as in a Ctrl drag of a point, which gives the low values most of the
    // travel.
    qField.setSkewFactor (0.1);
    typeChooser.setVisible (false);

    for (int type = 0; type < (int) std::size (typeNames); ++type)
        typeChooser.setItemTooltip (type, juce::translate (typeNames[type]));

    // updateBandControls() leaves the type controls alone while no band is selected. A default
    // band sorts them out here, so that two don't show in one place.
    updateTypeControls ({});
    connectBandControls();
    // With true the presses on child components arrive here as well, which mouseDown() needs to
    // close the chooser.
    addMouseListener (this, true);
    context.displays.getSampleRateChanges().addChangeListener (this);
}

QvEQUIV1::~QvEQUIV1()
{
    // Listening and capture both end here, while the members that setLive() resets still exist.
    context.displays.getSampleRateChanges().removeChangeListener (this);
    setLive (false);
}

void QvEQUIV1::connectBandControls()
{
    curvePanel.onSelection = [this] { updateBandControls(); };
    typeButton.onClick = [this] { typeChooser.setVisible (true); };
    // The choice goes through changeType(), since other parameters may have to change along with
    // the type.
    typeChooser.writeInstead = [this] (float type) { changeType ((FilterType) (int) type); };
    removeButton.onClick = [this] { removeBand(); };

    soloSwitch.onClick = [this] {
        // -1 ends the solo. The refresh that follows brings the panel and the locked controls into
        // line at once.
        context.displays.soloBand (soloSwitch.getToggleState() ? curvePanel.getSelectedBand() : -1);
        refresh();
    };

    onRowChosen (slopeBox, [this] (int row) {
        // Rows count from 0 and orders from 1: row 3, "24", is stored as order 4, at 6 dB an
        // octave for each order.
        if (const auto band = curvePanel.getSelectedBand(); band >= 0)
            values.set (BandParameter::order + band, (float) (row + 1));
    });
}

void QvEQUIV1::mouseDown (const juce::MouseEvent& e)
{
    // The event may come from a child, so its position is converted first. A press inside the
    // chooser must leave it open for the choice to be made.
    if (! typeChooser.getBounds().contains (e.getEventRelativeTo (this).getPosition()))
        typeChooser.setVisible (false);
}

//==============================================================================
void QvEQUIV1::refresh()
{
    // The panel goes first, because updateBandControls() reads its selection and its copy of the
    // band.
    curvePanel.refresh();
    updateBandControls();
}

void QvEQUIV1::updateBandControls()
{
    const auto band = curvePanel.getSelectedBand();
    const auto isSolo = band >= 0 && band == context.displays.getSoloBand();

    showSelected (bandSwitch, BandParameter::enabled, band);
    showSelected (typeChooser, BandParameter::type, band);
    showSelected (frequencyField, BandParameter::frequency, band);
    showSelected (gainField, BandParameter::gain, band, ! isSolo);
    showSelected (qField, BandParameter::q, band);
    showSelected (upperFrequencyField, BandParameter::upperFrequency, band);

    for (auto* control : std::initializer_list<juce::Component*> { &bandName, &soloSwitch, &typeButton, &removeButton })
        control->setEnabled (band >= 0);

    // A soloed band is locked in slope here, just as a drag leaves its gain alone.
    slopeBox.setEnabled (band >= 0 && ! isSolo);
    soloSwitch.setToggleState (isSolo, juce::dontSendNotification);

    // Without a band the name and the type controls stay as they were last shown; only their
    // enabled state has changed.
    if (band < 0)
        return;

    bandName.setText ("Q" + juce::String (band + 1), juce::dontSendNotification);
    // Band 0 reads "Q1" and takes colour 1.
    bandName.setColour (juce::Label::textColourId, pointColours[band + 1]);
    updateTypeControls (curvePanel.getBand (band));
}

void QvEQUIV1::updateTypeControls (const EqBand& band)
{
    const auto hasGain = EqGeometry::hasGain (band.type);

    typeButton.setImage (typeChooser.getNormalFrame ((int) band.type));
    describeControl (frequencyField, juce::translate (band.isBandPass() ? "EQFreqLf" : "EQFreq"));
    gainField.setVisible (hasGain);
    slopeBox.setVisible (! hasGain);
    // This field and the upper frequency share qPlace, so their two conditions must not hold
    // together.
    qField.setVisible (hasGain || (band.isPassBand() && band.order > 1));       // 6 dB an octave can't resonate
    upperFrequencyField.setVisible (band.isBandPass());

    // An open list is left alone, so a refresh can't change its row while the user is choosing.
    if (! slopeBox.isPopupActive())
        showRow (slopeBox, band.order - 1);
}

void QvEQUIV1::changeType (FilterType type)
{
    // A band must be selected, as -1 is no valid index. The type button, which opens the chooser,
    // is disabled without one. The band is copied, so the writes below can't alter what is
    // compared.
    const auto index = curvePanel.getSelectedBand();
    const auto band = curvePanel.getBand (index);

    // Leaving the types with a gain clears it and starts at order 2: a peak at +4 dB turned into a
    // low cut has 0 dB and 12 dB an octave.
    if (EqGeometry::hasGain (band.type) && ! EqGeometry::hasGain (type))
    {
        values.set (BandParameter::gain + index, 0.0f);
        values.set (BandParameter::order + index, 2.0f);

        // A peak at 1000 Hz becomes a band from 1000 to 1200 Hz; near the top the upper edge stops
        // at highestHz.
        if (type == FilterType::bandPass)
            values.set (BandParameter::upperFrequency + index, std::min (1.2f * band.frequency, EqBand::highestHz));
    }
    else if (type == FilterType::lowShelf || type == FilterType::highShelf)
    {
        // At 0 dB a shelf would change nothing, so it starts with an audible gain.
        values.set (BandParameter::gain + index, 6.0f);
    }

    // Written last, so that whoever reacts to the new type finds the gain, order and upper
    // frequency that belong to it.
    values.set (BandParameter::type + index, (float) type);
}

void QvEQUIV1::removeBand()
{
    const auto band = curvePanel.getSelectedBand();

    if (band < 0)
        return;

    // The solo has to end before its band goes, or it would stay on a band that is no longer
    // placed.
    if (band == context.displays.getSoloBand())
        context.displays.soloBand (-1);

    values.setOn (BandParameter::activated + band, false);
}

//==============================================================================
void QvEQUIV1::setLive (bool live)
{
    context.displays.getEqualiserHistory().setCaptureEnabled (live);
    // Spectra and meter start empty at either switch, so nothing from an earlier run stays on
    // show.
    spectra.reset();
    outputMeter.setValues (meterFloorDb, meterFloorDb);
}

void QvEQUIV1::timerCallback()
{
    auto& unit = context.displays.getEqualiserHistory();
    spectra.readFrames (unit);

    // Left and right are popped as a pair, and only once points are waiting.
    if (havePoints (unit.getLevels()))
        outputMeter.setValues (unit.levelLeft.popPoint(), unit.levelRight.popPoint());
}

}
