#pragma once

#include "ui/editor/PageContexts.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Knobs.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/kit/windows/WhiteComponent.h"

namespace norx
{

/** What the pages of the settings window share: frames and captions from two tables, and the white controls. Dragging
    a page moves the window. */
class SettingsPage : public DraggableComponent
{
public:
    /** Across the page. */
    struct Frame
    {
        int top, height;
    };

    struct Caption
    {
        const char* key;                // translated as it is painted
        Bounds bounds;
        int justification = juce::Justification::centredLeft;
    };

    void paint (juce::Graphics&) override;

protected:
    SettingsPage (juce::Component& window, const SettingsContext&, std::span<const Frame>, std::span<const Caption>);

    struct BarWithNumber
    {
        QvSliderH& bar;
        QvTextSlider& number;
    };

    /** The row is the bar's; its name, a translation key, is what screen readers call both. */
    BarWithNumber addBarWithNumber (const ControlSpec&, int numberX);

    void addCheckBox (Bounds, const char* tooltip, int parameter);
    void addCheckBox (Bounds, const char* tooltip, bool isOn, std::function<void (bool)> onChange);
    void addTextButton (Bounds, const char* text, const char* tooltip, std::function<void()> onClick);

    QvSimpleComboBox& addList (Bounds, const juce::StringArray& items, int selected,
                               std::function<void (int index)> onChange);

    /** For the next start of the plug-in. */
    static void storeFlag (const juce::String& key, bool isTrue);

    const SettingsContext context;
    UserSettings& settings;
    ControlSet controls;

private:
    const std::span<const Frame> frames;
    const std::span<const Caption> captions;
};

}
