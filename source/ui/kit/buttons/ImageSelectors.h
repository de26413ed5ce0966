#pragma once

#include "ui/kit/ParameterBinding.h"
#include "ui/kit/buttons/PlainToggles.h"

#include <span>

namespace norx
{

/** A row of pictures that the page shows on demand; choosing one writes it, sends a change message and hides the row.
    Frames of each: at rest, selected. */
class QvImageIndexButton : public Bound<juce::Component>
{
public:
    QvImageIndexButton (ControlContext, const ControlSpec&, std::span<const BinaryData::Picture> itemPictures);
    ~QvImageIndexButton() override;

    int getSelectedIndex() const noexcept;
    void setItemTooltip (int index, const juce::String&);

    juce::Image getNormalFrame (int index) const;       // null outside the row

protected:
    void showValue (float) override;
    void resized() override;

private:
    void choose (int index);
    juce::Rectangle<int> getItemSize() const;
    juce::Rectangle<int> getNaturalBounds() const;      // of the whole row

    juce::OwnedArray<QvSimpleStateButton> items;
    juce::Array<juce::Image> itemImages;
    int selectedIndex = 0;
};

/** Shows the picture of the selected item and offers the names of all in a menu; onClick tells of a choice. Frames of
    each: at rest, hovered. */
class QvPopupImageIndexButton : public PictureButton
{
public:
    struct Item
    {
        const char* name;           // a translation key
        juce::Image picture;
    };

    QvPopupImageIndexButton (const ControlSpec&, std::vector<Item>);

    void setSelectedIndex (int);        // tells nobody
    int getSelectedIndex() const noexcept;
    void setMenuWidth (int);
    void menuItemChosen (int id);       // the index + 1; 0: dismissed

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
    void internalClickCallback (const juce::ModifierKeys&) override;

private:
    class CustomTextComponent;

    const std::vector<Item> items;
    int selectedIndex = -1, menuWidth = 130;
};

}
