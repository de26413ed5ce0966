#include "ui/editor/settings/SettingsPage.h"

#include "base/files/ConfigStore.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

using namespace BinaryData;

SettingsPage::SettingsPage (juce::Component& window, const SettingsContext& windowContext,
                            std::span<const Frame> frameRows, std::span<const Caption> captionRows)
    : DraggableComponent (&window), context (windowContext), settings (context.parameters.settings),
      controls (*this, context.controls), frames (frameRows), captions (captionRows)
{
    setWantsKeyboardFocus (true);       // or a click would give the keys to its first button or list
}

void SettingsPage::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xffd4d4d4));

    for (const auto& frame : frames)
        g.drawRoundedRectangle (juce::Rectangle (17, frame.top, 543, frame.height).toFloat().translated (0.5f, 0.5f),
                                Palette::cornerSize, 1.0f);

    g.setColour (juce::Colours::black);
    g.setFont (getBodyFont());

    for (const auto& caption : captions)
        g.drawText (juce::translate (caption.key), caption.bounds, caption.justification);
}

SettingsPage::BarWithNumber SettingsPage::addBarWithNumber (const ControlSpec& barRow, int numberX)
{
    auto numberRow = barRow;
    numberRow.bounds = { numberX, barRow.bounds.y, 30, barRow.bounds.h };

    const BarWithNumber added { controls.add<QvSliderH> (barRow), controls.add<QvTextSlider> (numberRow) };
    added.bar.setMouseDragSensitivity (barRow.bounds.w);
    added.bar.setTitle (juce::translate (barRow.name));
    added.number.setTitle (juce::translate (barRow.name));
    return added;
}

void SettingsPage::addCheckBox (Bounds place, const char* tooltip, int parameter)
{
    controls.add<FXStateButton> ({ WhiteControlCheckbox_png, place, tooltip, parameter });
}

void SettingsPage::addCheckBox (Bounds place, const char* tooltip, bool isOn, std::function<void (bool)> onChange)
{
    auto& box = controls.add<QvSimpleStateButton> ({ WhiteControlCheckbox_png, place, tooltip });
    box.setToggleState (isOn, juce::dontSendNotification);
    box.onClick = [&box, changed = std::move (onChange)] { changed (box.getToggleState()); };
}

void SettingsPage::addTextButton (Bounds place, const char* text, const char* tooltip, std::function<void()> onClick)
{
    auto& button = controls.add<FXClickTextButton> ({ WhiteControlButton01_png, place, tooltip }, TRANS (text));
    button.setLookAndFeel (&getLookAndFeelWhite());
    button.setTextColour (juce::Colours::black);
    button.onClick = std::move (onClick);
}

QvSimpleComboBox& SettingsPage::addList (Bounds place, const juce::StringArray& items, int selected,
                                         std::function<void (int)> onChange)
{
    auto& list = controls.add<QvSimpleComboBox> ({ WhiteIconSelection_png, place }, FieldStyle::outlined);
    list.setLookAndFeel (&getLookAndFeelWhite());
    list.addItemList (items, 1);
    list.setSelectedItemIndex (selected, juce::dontSendNotification);
    list.onChange = [&list, changed = std::move (onChange)] { changed (list.getSelectedItemIndex()); };
    return list;
}

void SettingsPage::storeFlag (const juce::String& key, bool isTrue) { setPreference (key, isTrue ? "true" : "false"); }

}
