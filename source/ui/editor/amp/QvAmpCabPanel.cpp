/*
 * Puts the cabinet view together from back to front: the cabinet carousel, the microphone
 * pictures, the mixer's background and its symbols, the arrows, the selectors and names, and at
 * last the mixer's strips. The selectors hold the state, and their onParameterChange brings
 * pictures and names in line with it. The carousel's arrows take the opposite way: a slide reports
 * its choice to the cabinet selector, whose own callback then finds that cabinet already current.
 * The tables are indexed by parameter value, so their order must not change.
 */
#include "ui/editor/amp/QvAmpCabPanel.h"

#include "base/SharedTables.h"
#include "base/parameters/ChoiceNames.h"
#include "ui/kit/displays/Indicators.h"
#include "ui/kit/looks/LabelLooks.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Labels.h"

namespace norx
{

namespace
{

using namespace BinaryData;
namespace at = CabinetBounds;

// Both in the order of their names.
// clang-format off
constexpr struct { Picture picture, icon; } cabinetRows[] =
{
    { _57Cab_png,        CabGuitar57_png },
    { TwinCab_png,       CabGuitarTwin_png },
    { _65DelightCab_png, CabGuitar65D_png },
    { JC120Cab_png,      CabGuitarJC120_png },
    { JCM800Cab_png,     CabGuitar1960A_png },
    { JCM800Cab60B_png,  CabGuitar1960B_png },
    { TripleCab_png,     CabGuitarRecto_png },
    { TripleRi_png,      CabGuitarRecti_png }
};
// clang-format on

PicturePreloader::Pictures getCabinetPictures()
{
    PicturePreloader::Pictures pictures;

    // The carousel's index is the row number, and so the value of the cabinet parameter.
    for (const auto& row : cabinetRows)
        pictures.push_back (row.picture);

    return pictures;
}

// clang-format off
constexpr struct { Picture sides[2], icon; } microphoneRows[] =
{
    { { Mic57La_png,   Mic57Ra_png },   CabMicSM57_png },
    { { Mic421La_png,  Mic421Ra_png },  CabMicMD421_png },
    { { MicU87La_png,  MicU87Ra_png },  CabMicU87_png },
    { { Mic414La_png,  Mic414Ra_png },  CabMicC414_png },
    { { Mic414sLa_png, Mic414sRa_png }, CabMic414s_png },
    { { Mic609La_png,  Mic609Ra_png },  CabMic609_png },
    { { Mic121La_png,  Mic121Ra_png },  CabMic121_png },
    { { Mic160La_png,  Mic160Ra_png },  CabMic160_png }
};
// clang-format on

/** The menu keeps dynamic, condenser and ribbon microphones together. */
constexpr int microphonesInMenu[] = { 0, 1, 5, 2, 4, 3, 6, 7 };

}

PicturePreloader::Pictures QvAmpCabPanel::getPictures (const QvParameterList& parameters)
{
    // Gives a reference to the row that the parameter's value selects; the return type is spelled
    // out because a plain auto would copy the row.
    const auto getRow = [&parameters] (auto& rows, int index) -> auto& {
        return rows[(size_t) parameters[index].getInt()];
    };

    // Microphone 1 is the left one and takes the first of the two sides, microphone 2 the second.
    return { getRow (cabinetRows, "AMP-Cabinet Type Index"_param).picture,
             getRow (microphoneRows, "AMP-Cabinet Mic1 Index"_param).sides[0],
             getRow (microphoneRows, "AMP-Cabinet Mic2 Index"_param).sides[1],
             CabMix5Bg01_png,
             CabMixKnob01_png,
             CabMixSlider01_png };
}

QvAmpCabPanel::QvAmpCabPanel (const AmpPageContext& context, ValueLabel& valueLabel)
    : cabinets ({ at::cabinet, at::leftArrow, at::rightArrow }, getCabinetPictures(), context.parameters.settings,
                [] (int cabinet) { return std::make_unique<Carousel::Item> (cabinetRows[cabinet].picture); }),
      controls (*this, context.controls)
{
    addAndMakeVisible (cabinets);

    for (auto& picture : microphonePictures)
    {
        // The first of the two pictures belongs to microphone 1, and the index in this array is
        // the channel number that addMicrophoneSelector uses.
        picture.setBounds (&picture == &microphonePictures.front() ? at::leftMicrophone : at::rightMicrophone);
        // The pictures overlap the cabinet and are only to be looked at, so clicks pass through
        // them.
        picture.setInterceptsMouseClicks (false, false);
        addAndMakeVisible (picture);
    }

    // Added before the symbols, selectors and strips, which all lie within its bounds and would be
    // covered by it otherwise.
    controls.add<QvSimpleImageComponent> ({ CabMix5Bg01_png, at::mixer });
    controls.add<QvSimpleImageComponent> ({ CabRoom01_png, at::source (CabinetMixer::room) });
    controls.add<QvSimpleImageComponent> ({ CabDI01_png, at::source (CabinetMixer::direct) });
    cabinets.addArrows (controls);

    addMicrophoneSelector (CabinetMixer::mic1, "LMicSelect", "AMP-Cabinet Mic1 Index"_param);
    addMicrophoneSelector (CabinetMixer::mic2, "RMicSelect", "AMP-Cabinet Mic2 Index"_param);
    addName (CabinetMixer::room, "ROOM");
    addName (CabinetMixer::direct, "DI");
    addCabinetSelector();

    mixer.emplace (*this, context.controls, valueLabel);
}

// The selectors leave the text empty and fill it in whenever their choice changes; for this they
// keep the returned reference, which stays good as long as the control set holds the label.
juce::Label& QvAmpCabPanel::addName (int channel, const juce::String& text)
{
    auto& label = controls.add<QvSimpleLabel> ({ .bounds = at::name (channel) }, text);
    label.setLookAndFeel (&getValueLabelLookAndFeel());
    label.setFont (baseFontSpec.createFont());
    label.setJustificationType (juce::Justification::centred);
    label.setBorderSize ({});
    return label;
}

void QvAmpCabPanel::addMicrophoneSelector (int channel, const char* tooltip, int parameter)
{
    auto& selector = controls.add<QvComboBoxV1> ({ noPicture, at::source (channel), tooltip, parameter });

    // An item's ID is the microphone's row plus 1, since a combo box takes ID 0 for no selection.
    // The place in the menu can't serve as the row: the third entry is microphone 5, with ID 6.
    for (const auto microphone : microphonesInMenu)
        selector.addItem (microphoneNames[microphone], microphone + 1);

    for (const auto& row : microphoneRows)
        selector.addItemImage (row.icon);

    // A parameter value of 5 selects ID 6. No notification is needed, as the callback is set below
    // and then called by hand.
    selector.setSelectedId ((int) selector.getParameterValue() + 1, juce::dontSendNotification);

    // The label is made once, when the lambda is created, and not at each call.
    selector.onParameterChange = [this, channel, &selector, &label = addName (channel)] {
        const auto chosen = selector.getSelectedId() - 1;
        // Without a selection the ID is 0 and chosen becomes -1, which leaves the picture empty
        // instead of reading before the table.
        const auto isKnown = juce::isPositiveAndBelow (chosen, std::size (microphoneRows));

        microphonePictures[(size_t) channel].setImage (isKnown ? getCachedImage (microphoneRows[chosen].sides[channel])
                                                               : juce::Image());
        label.setText (selector.getText(), juce::dontSendNotification);
    };

    selector.onParameterChange();
}

void QvAmpCabPanel::addCabinetSelector()
{
    // Here the items stand in the order of the table, so the item index is the cabinet's number
    // and needs no IDs.
    auto& selector = controls.add<QvComboBoxV1> (
        { noPicture, at::source (CabinetMixer::master), "CabSelect", "AMP-Cabinet Type Index"_param },
        toStringArray (cabinetNames));
    for (const auto& row : cabinetRows)
        selector.addItemImage (row.icon);

    selector.onParameterChange = [this, &selector, &label = addName (CabinetMixer::master)] {
        // Switches without a slide, whether the cabinet comes from the menu or from elsewhere.
        // After a slide by the arrows it does nothing, because the carousel has set its index
        // already.
        cabinets.show (selector.getSelectedItemIndex());
        // Keeps what follows the first hyphen: "A-B-C" would become "B-C", and a name without a
        // hyphen would leave the label empty.
        label.setText (selector.getText().fromFirstOccurrenceOf ("-", false, false), juce::dontSendNotification);
    };

    selector.onParameterChange();
    cabinets.onChoice = [&selector] (int index) { selector.setSelectedItemIndex (index, juce::sendNotificationSync); };
}

}
