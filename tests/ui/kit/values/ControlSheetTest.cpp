#include "../ControlBench.h"
#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/buttons/ImageSelectors.h"
#include "ui/kit/buttons/IndexButtons.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvMultipleSlidersV1.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/kit/values/Sliders.h"
#include "ui/kit/values/ValueLabels.h"

namespace norx
{
namespace
{

using namespace BinaryData;

constexpr int sheetWidth = 1000, rowHeight = 78, pan = "M-Pan"_param;
constexpr std::initializer_list<const char*> items { "1/8", "1/16" };

/** Controls side by side. Its picture has a row for each state: at rest, hovered, pressed, used and disabled. */
struct Sheet : ControlBench
{
    explicit Sheet (bool white) : ControlBench (sheetWidth, rowHeight)
    {
        ground.setColour (juce::Label::backgroundColourId, white ? juce::Colour (0xffe8e8e8) : juce::Colour());
        ground.setLookAndFeel (&plainLook);
        ground.setBounds (page.getLocalBounds());
        page.addAndMakeVisible (ground);
        page.setLookAndFeel (white ? &getLookAndFeelWhite() : &getLookAndFeelV1());
    }

    template <typename Control, typename... Args>
    Control& add (Picture picture, int w, int h, int parameter = noParameter, Args&&... more)
    {
        auto& control = controls.add<Control> ({ picture, { x, 2, w, h }, nullptr, parameter, 0.1 }, more...);
        shown.push_back (&control);
        x += control.getWidth() + 8;
        return control;
    }

    void use (juce::Component& control)
    {
        if (auto* box = dynamic_cast<juce::ComboBox*> (&control))
            driver.select (*box, box->getItemText (1));
        else if (dynamic_cast<juce::Slider*> (&control) != nullptr && dynamic_cast<QvTextSlider*> (&control) == nullptr)
            dragBy (control, 30, -30);
        else
            driver.click (driver.centreOf (control));
    }

    void draw (const juce::String& name)
    {
        juce::ImageComponent view;
        juce::Image picture (juce::Image::RGB, 2 * sheetWidth, 2 * 5 * rowHeight, true);
        picture.clear (picture.getBounds(), Palette::darkGround);
        auto atActualSize = picture.rescaled (sheetWidth, 5 * rowHeight);

        for (auto* control : shown)
        {
            const auto area = control->getBounds().withY (0).withHeight (rowHeight).expanded (4, 0);
            const auto centre = driver.centreOf (*control);
            int row = 0;

            const auto copyRow = [&] {
                for (const auto scale : { 1, 2 })
                    juce::Graphics (scale == 1 ? atActualSize : picture)
                        .drawImageAt (page.createComponentSnapshot (area, true, (float) scale), scale * area.getX(),
                                      scale * row * rowHeight);
                ++row;
            };

            driver.moveTo ({ 0, 0 });
            EXPECT_FALSE (isBlank (*control)) << typeid (*control).name();
            copyRow();
            driver.moveTo (centre);
            copyRow();

            // A list or a menu would open a window.
            const auto opens = dynamic_cast<juce::ComboBox*> (control) != nullptr;
            if (! opens)
                driver.press (centre);
            copyRow();
            if (! opens)
                driver.release();

            if (dynamic_cast<juce::Button*> (control) == nullptr && control->isVisible() && ! isTypedIn())
                use (*control);

            if (auto* button = dynamic_cast<juce::Button*> (control))
                button->setState (juce::Button::buttonNormal);      // a quick click flashes for a moment

            control->setVisible (true);
            driver.moveTo ({ 0, 0 });
            copyRow();

            if (isTypedIn())
                driver.pressKey (juce::KeyPress::escapeKey);

            control->setEnabled (false);
            copyRow();
            setFromOutside (pan, 0.0f);
        }

        view.setSize (sheetWidth, 5 * rowHeight);
        const PageDriver viewer (view);
        view.setImage (atActualSize);
        viewer.savePicture (name + "-100");
        view.setImage (picture);
        viewer.savePicture (name + "-200", 2.0f);
    }

    bool isTypedIn() const { return ! driver.findAll<juce::TextEditor>().empty(); }

    static bool isBlank (juce::Component& control)
    {
        const auto picture = control.createComponentSnapshot (control.getLocalBounds());

        for (int y = 0; y < picture.getHeight(); ++y)
            for (int column = 0; column < picture.getWidth(); ++column)
                if (! picture.getPixelAt (column, y).isTransparent())
                    return false;
        return true;
    }

    juce::LookAndFeel_V4 plainLook;
    juce::Label ground;
    ControlSet controls { page, context };
    std::vector<juce::Component*> shown;
    int x = 4;
};

TEST (ControlSheet, Buttons)
{
    constexpr Picture filters[] = { FXFilterLocut_png, FXFilterPeak_png, FXFilterHicut_png };
    const std::vector<QvPopupImageIndexButton::Item> pickups { { "Neck", getCachedImage (MenuLibraryNeck01_png) } };
    Sheet sheet (false);

    sheet.add<QvClickButton> (AMPArrow02_png, 22, 38);
    sheet.add<QvPopUpClickButtonV1> (RiffButtonFile_png, 26, 26);
    sheet.add<QvStateButton> (ArtHP_png, 30, 30);
    sheet.add<QvStateButton> (ButtonOSF_png, 52, 34);
    sheet.add<QvStateButton> (JC120Button01_png, 27, 45);
    sheet.add<QvStateIndicator> (JC120Light01_png, 23, 23).setOn (true);
    sheet.add<QvRadioButton> (StrumSEQ01_png, 26, 26, noParameter, nullptr, 1);
    sheet.add<QvIndexButton> (ButtonLegato_png, 52, 34);
    sheet.add<QvIndexButton> (NORXPickup_png, 53, 53);
    sheet.add<QvPopUpIndexButton> (noPicture, 52, 20, "M-Capo"_param, juce::StringArray ("None", "Fret 1"));
    sheet.add<QvImageIndexButton> (noPicture, 152, 26, noParameter, filters);
    sheet.add<QvPopupImageIndexButton> (noPicture, 44, 27, noParameter, pickups).setSelectedIndex (0);
    sheet.add<FXClickButton> (PianoUndo_png, 26, 26);
    sheet.add<FXClickTextButton> (BlackControlButton01_png, 90, 20, noParameter, "Generate")
        .setTextColour (Palette::text);
    sheet.add<FXImageButton> (WhiteTitleAMP_png, 27, 27);
    sheet.add<FXRadioButton> (FXMenuComp_png, 35, 35);
    sheet.add<FXStateButton> (RiffButtonMetro_png, 26, 26);
    sheet.add<QvDStateButton> (RiffButtonNext_png, 26, 26);
    sheet.draw ("buttons");
}

TEST (ControlSheet, Values)
{
    Sheet sheet (false);

    sheet.add<QvKnob> (Knob01_png, 54, 58, pan);
    sheet.add<QvKnob> (JC120Knob01_png, 53, 53, pan);
    sheet.add<QvKnob> (Slider02_png, 13, 74, pan);
    sheet.add<QvBender> (Wheel01_png, 11, 66, pan);
    sheet.add<QvTuner> (NORXTuner01_png, 29, 43, pan);
    sheet.add<FXSlider> (FXSlider01_png, 14, 74, pan);
    sheet.add<QvTextSlider> (noPicture, 70, 26, pan).setTextValueSuffix ("dB");
    sheet.add<FXComboBox> (IconSelection_png, 80, 26, "M-Capo"_param, items);
    sheet.add<QvComboBoxV1> (noPicture, 60, 26, "S-Transpose"_param, items);

    auto& microphones = sheet.add<QvComboBoxV1> (noPicture, 26, 26, "S-Chord Mode"_param, items);
    microphones.addItemImage (MicModeDI_png);
    microphones.addItemImage (MicModeMS_png);

    auto& custom = sheet.add<QvSimpleCustomComboBox> (IconSelection_png, 90, 26);
    custom.addItemList (items, 1);
    custom.setSelectedId (1);
    custom.setDisplayText ("Host");

    auto& label = sheet.add<QvLabel> (noPicture, 60, 20, noParameter, " ms");
    label.setTextWithAffixes ("12.5", juce::dontSendNotification);
    label.setEditable (true);

    sheet.add<FXLabel> (FXSwitchPan_png, 26, 26);
    sheet.draw ("values");
}

TEST (ControlSheet, WhiteWindows)
{
    Sheet sheet (true);

    sheet.add<FXClickButton> (WhiteIconClose_png, 26, 26);
    sheet.add<QvDualStateButton> (WhiteIconMax1_png, 26, 26, noParameter, WhiteIconMax2_png);
    sheet.add<QvSimpleStateButton> (WhiteControlCheckbox_png, 15, 15);
    sheet.add<QvRadioButton> (WhiteControlRatio_png, 15, 15, noParameter, nullptr, 1);
    sheet.add<FXClickTextButton> (noPicture, 70, 24, noParameter, "Save");

    auto& preset = sheet.add<FXClickTextButton> (noPicture, 80, 26, noParameter, "A very long name*");
    preset.setFlatStyle();
    preset.setKeepStar();

    for (const auto style : { FieldStyle::outlined, FieldStyle::flat })
    {
        auto& box = sheet.add<QvSimpleComboBox> (WhiteIconSelection_png, 80, 26, noParameter, style);
        box.setLookAndFeel (&getLookAndFeelWhite());
        box.addItemList (items, 1);
        box.setSelectedId (1);

        auto& label = sheet.add<FXLabelWhite> (noPicture, 80, 26, noParameter, style);
        label.setText ("Name", juce::dontSendNotification);
        label.setEditable (true);
    }

    sheet.add<RowTextSlider> (noPicture, 45, 26, pan);
    sheet.add<QvSliderH> (noPicture, 80, 20, pan);
    sheet.add<QvMultipleSlidersV1> (noPicture, 200, 26, noParameter, std::vector { 120, 63, 47, 20 });
    sheet.draw ("white");
}

}
}
