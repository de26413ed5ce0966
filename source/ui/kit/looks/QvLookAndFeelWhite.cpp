/*
 * Adapts the page look to white windows: it replaces fonts, some colours, the menu's frame,
 * shadows, title bar buttons and table headers, and inherits the remaining drawing from
 * QvLookAndFeelV1. A document window first asks for its buttons and takes ownership of them, then
 * has them placed at each layout. Placing therefore has to cope with null for a button that the
 * window lacks.
 */
#include "ui/kit/looks/QvLookAndFeelWhite.h"

#include "ui/kit/Shared.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/looks/LookColours.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{

// clang-format off
constexpr LookColour whiteColours[]         // where they differ from the pages'
{
    { juce::PopupMenu::backgroundColourId,      Palette::field },
    { juce::ComboBox::textColourId,             { 0xff000000 } },
    { juce::Label::textColourId,                { 0xff000000 } },
    { juce::TextEditor::textColourId,           Palette::accent },
    { juce::TextEditor::highlightColourId,      Palette::accent },
    { juce::Slider::textBoxTextColourId,        { 0xff0000ff } },
    { juce::ListBox::backgroundColourId,        { 0x00ffffff } },
    { juce::TextButton::textColourOnId,         { 0xff000000 } },
    { juce::ToggleButton::textColourId,         { 0xff000000 } },
    { juce::ScrollBar::backgroundColourId,      { 0xfffafafa } },
    { juce::ScrollBar::thumbColourId,           { 0xbf000000 } },
};
// clang-format on

}

// The base constructor has already applied the pages' colours, so an ID missing from this table,
// such as the menu's highlight, keeps its value from there.
QvLookAndFeelWhite::QvLookAndFeelWhite() { applyColours (*this, whiteColours); }

juce::Font QvLookAndFeelWhite::getValueFont() { return mediumFontSpec.createFont(); }
juce::Colour QvLookAndFeelWhite::getValueTextColour() { return Palette::deepAccent; }
juce::Font QvLookAndFeelWhite::getPopupMenuFont() { return bodyFontSpecEnglish.createFont(); }
juce::Font QvLookAndFeelWhite::getComboBoxFont (juce::ComboBox&) { return bodyFontSpecEnglish.createFont(); }
juce::Font QvLookAndFeelWhite::getLabelFont (juce::Label&) { return getBodyFont(); }

// An opaque component promises to cover its whole area with solid colour; this withdraws the
// promise for menu windows.
void QvLookAndFeelWhite::preparePopupMenuWindow (juce::Component& window) { window.setOpaque (false); }

void QvLookAndFeelWhite::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (findColour (juce::PopupMenu::backgroundColourId));
    g.setColour (juce::Colours::white);
    g.drawRect (0, 0, width, height);
}

//==============================================================================
std::unique_ptr<juce::DropShadower> QvLookAndFeelWhite::createDropShadowerForComponent (juce::Component& component)
{
    // Rests on the tooltip window's component name, which must stay "tooltip" for this to work.
    // Null means no shadow.
    if (component.getName() == "tooltip")       // the shadow would be that of a rectangle, not of the balloon
        return nullptr;

    return std::make_unique<juce::DropShadower> (juce::DropShadow (juce::Colour (0x66000000), 10, { 0, 2 }));
}

juce::Button* QvLookAndFeelWhite::createDocumentWindowButton (int type)
{
    using namespace BinaryData;
    // The pointer is used without a test at the end, so each branch has to supply a button.
    juce::Button* button = nullptr;

    if (type == juce::DocumentWindow::closeButton)
        button = new FXClickButton ({ .picture = WhiteIconClose_png, .tooltip = "__close" });
    else if (type == juce::DocumentWindow::maximiseButton)
        button = new QvDualStateButton ({ .picture = WhiteIconMax1_png, .tooltip = "__maximize" }, WhiteIconMax2_png);
    else
        button = QvLookAndFeelV1::createDocumentWindowButton (type);

    button->setAlwaysOnTop (true);              // a white window's content reaches under its title bar
    return button;
}

void QvLookAndFeelWhite::positionDocumentWindowButtons (juce::DocumentWindow& window, int x, int y, int width,
                                                        int height, juce::Button* minimise, juce::Button* maximise,
                                                        juce::Button* close, bool onLeft)
{
    // These windows are picked by name and ignore the title bar area passed in.
    if (juce::StringArray ("Edit", "presetWindow", "CPC").contains (window.getName()))
    {
        // Each number is the distance from the window's right edge to the button's left edge: in a
        // window 900 wide, close starts at 858, maximise at 822 and minimise at 785.
        for (const auto& [button, fromRight] : { std::pair (close, 42), { maximise, 78 }, { minimise, 115 } })
            if (button != nullptr)
                button->setBounds (window.getWidth() - fromRight, 22, 26, 26);

        return;
    }

    // Takes the offset off the height so that the bar ends at height: with y = 4 and height = 30
    // it is 26 high. A negative y doesn't make it higher than height.
    juce::Rectangle<int> bar (x, y, width, std::min (height, height - y));
    const auto buttonWidth = bar.getHeight() * 6 / 5;

    // Each button cuts its strip off the bar, so the order runs from the outer edge inwards. Close
    // is outermost on either side; on the right the row reads minimise, maximise, close from left
    // to right. A missing button takes no room, and the next one moves up.
    for (auto* button : { close, onLeft ? minimise : maximise, onLeft ? maximise : minimise })
        if (button != nullptr)
            button->setBounds (onLeft ? bar.removeFromLeft (buttonWidth) : bar.removeFromRight (buttonWidth));
}

//==============================================================================
void QvLookAndFeelWhite::drawTableHeaderBackground (juce::Graphics& g, juce::TableHeaderComponent&)
{
    g.fillAll (juce::Colour (0xffeeeeee));
}

void QvLookAndFeelWhite::drawTableHeaderColumn (juce::Graphics& g, juce::TableHeaderComponent& header,
                                                const juce::String& name, int, int width, int height, bool, bool,
                                                int flags)
{
    using Header = juce::TableHeaderComponent;

    g.setColour (juce::Colour (0xffd8d8d8));
    // The divider on the column's right edge is always 23 pixels long, whatever the header's
    // height.
    g.fillRect (width - 1, 1, 1, 23);

    auto area = juce::Rectangle<int> (width, height).reduced (4, 0);

    if ((flags & (Header::sortedForwards | Header::sortedBackwards)) != 0)
    {
        juce::Path arrow;
        // The base lies on y = 0 and y grows downwards, so -0.8 makes the arrow point up for a
        // forward sort and 0.8 down for a backward one.
        arrow.addTriangle (0.0f, 0.0f, 0.5f, (flags & Header::sortedForwards) != 0 ? -0.8f : 0.8f, 1.0f, 0.0f);

        // Removing the strip also narrows the area for the name, so the two can't overlap. In a
        // header 24 high the strip is 12 wide, and the arrow is fitted into 8 by 20 with its
        // proportions kept.
        const auto place = area.removeFromRight (height / 2).reduced (2).toFloat();
        g.setColour (juce::Colour (0x99000000));
        g.fillPath (arrow, arrow.getTransformToScaleToFit (place, true));
    }

    g.setColour (juce::Colours::black);
    g.setFont (getTableHeaderFont());
    // Justification goes by the name of the whole header, so all its columns are aligned alike.
    g.drawText (juce::translate (name), area,
                header.getName() == "centerLeft" ? juce::Justification::centredLeft : juce::Justification::centred);
}

void QvLookAndFeelWhite::drawStretchableLayoutResizerBar (juce::Graphics& g, int, int, bool, bool isMouseOver,
                                                          bool isDragged)
{
    // Dragging counts like hovering, so the bar keeps its highlight when the mouse runs ahead of
    // it.
    g.fillAll (Palette::field.withAlpha (isMouseOver || isDragged ? Palette::hoverOpacity : 1.0f));
}

QvLookAndFeelWhite& getLookAndFeelWhite() { return Shared<QvLookAndFeelWhite>::get(); }

}
