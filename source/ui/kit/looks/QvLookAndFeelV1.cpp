/*
 * Supplies JUCE with fonts, sizes and drawing for menus, combo box labels, tooltips and scroll
 * bars. Measuring and drawing have to agree: a menu item is translated and given its font in the
 * same way for both, and one function lays out the tooltip text for both. Placing a tooltip also
 * records which quarter of the parent area the mouse is in, and the later drawing mirrors the
 * balloon accordingly. Fonts are asked for at each call, while the colours are put into the look
 * once, on construction.
 */
#include "ui/kit/looks/QvLookAndFeelV1.h"

#include "base/Language.h"
#include "ui/kit/Shared.h"
#include "ui/kit/looks/LookColours.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/windows/QvAlertWindow.h"

namespace norx
{

namespace
{

// clang-format off
constexpr LookColour pageColours[]
{
    { juce::PopupMenu::backgroundColourId,              { 0xffeeeeee } },
    { juce::PopupMenu::highlightedBackgroundColourId,   Palette::menuHighlight },
    { juce::PopupMenu::textColourId,                    { 0xff000000 } },
    { juce::ComboBox::textColourId,                     Palette::text },
    { juce::ComboBox::outlineColourId,                  { 0xffffffff } },
    { juce::ComboBox::backgroundColourId,               { 0xffd2d2d2 } },
    { juce::Label::textColourId,                        Palette::text },
    { juce::TextEditor::textColourId,                   { 0xffffffff } },
    { juce::TextEditor::backgroundColourId,             { 0x00000000 } },
    { juce::TextEditor::highlightColourId,              Palette::deepAccent },
    { juce::TextEditor::highlightedTextColourId,        { 0xffffffff } },
    { juce::TextEditor::outlineColourId,                { 0x00ffffff } },
    { juce::TextEditor::focusedOutlineColourId,         { 0x00000000 } },
    { juce::Slider::textBoxTextColourId,                { 0xffffffff } },
    { juce::TextButton::textColourOnId,                 Palette::text },
    { juce::ScrollBar::thumbColourId,                   Palette::darkPanel },
    { juce::TooltipWindow::backgroundColourId,          { 0xffffee8a } },
    { juce::TooltipWindow::outlineColourId,             { 0xff000000 } },
    { juce::TooltipWindow::textColourId,                { 0xff000000 } },
};
// clang-format on

constexpr int rightHalf = 1, lowerHalf = 2;

/** Names and numbers keep their Latin face among Chinese items. */
juce::Font getFontForMenuText (const juce::String& text, const juce::Font& withoutLanguage)
{
    // UTF-8 needs one byte for an ASCII character and more for others, so equal counts mean pure
    // ASCII: "EQ 2" has 4 bytes and 4 characters, while one Chinese character alone takes at least
    // 3 bytes. An empty text passes too.
    if (isChinese() && text.getNumBytesAsUTF8() == (size_t) text.length())
        return bodyFontSpecEnglish.createFont();

    // The caller's font counts only while the language number is negative; otherwise the body font
    // is the starting point.
    return getLanguage() >= 0 ? getFontForText (text, getBodyFont()) : withoutLanguage;
}

// Shared by the text and the outline of a label, so that both fade by the same factor when it is
// disabled.
float getLabelOpacity (const juce::Label& label) { return label.isEnabled() ? 1.0f : Palette::disabledOpacity; }

}

QvLookAndFeelV1::QvLookAndFeelV1() : tickImage (getCachedImage (BinaryData::PresetSelect_png))
{
    // A derived look's constructor runs after this one, so the colours it sets replace these and
    // the others stay in force.
    applyColours (*this, pageColours);
}

juce::Font QvLookAndFeelV1::getValueFont() { return baseFontSpec.createFont(); }
juce::Colour QvLookAndFeelV1::getValueTextColour() { return Palette::text; }
juce::Font QvLookAndFeelV1::getPopupMenuFont() { return baseFontSpec.createFont(); }
juce::Font QvLookAndFeelV1::getComboBoxFont (juce::ComboBox&) { return baseFontSpec.createFont(); }
juce::Font QvLookAndFeelV1::getLabelFont (juce::Label&) { return baseFontSpec.createFont(); }
juce::Font QvLookAndFeelV1::getTextButtonFont (juce::TextButton&, int) { return getBodyFont(); }

//==============================================================================
juce::Font QvLookAndFeelV1::getPopupMenuItemFont (const juce::String& text)
{
    return getFontForMenuText (text, getPopupMenuFont());
}

void QvLookAndFeelV1::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (findColour (juce::PopupMenu::backgroundColourId));
    g.setColour (juce::Colour (0xffc8c8c8));
    g.drawRect (0, 0, width, height);
}

void QvLookAndFeelV1::drawPopupMenuItem (juce::Graphics& g, const juce::Rectangle<int>& area, bool isSeparator,
                                         bool isActive, bool isHighlighted, bool isTicked, bool,
                                         const juce::String& text, const juce::String&, const juce::Drawable* icon,
                                         const juce::Colour*)
{
    // A separator is just a gap: it still gets 24 pixels from getIdealPopupMenuItemSize, and the
    // menu's background shows through.
    if (isSeparator)
        return;

    const auto inner = area.reduced (1);

    if (isHighlighted)
    {
        g.setColour (findColour (juce::PopupMenu::highlightedBackgroundColourId));
        g.fillRect (inner);
    }

    // One factor serves both the text and the icon, so an inactive item fades as a whole to 30
    // percent.
    const auto opacity = isActive ? 1.0f : 0.3f;
    g.setColour (findColour (juce::PopupMenu::textColourId).withMultipliedAlpha (opacity));

    if (icon != nullptr)
    {
        // The icon is shown in a square of half its own height, centred vertically. A drawable 32
        // high gives a side of 16; in an item 24 high, inner is 22 high and the square starts 3
        // pixels below its top. A drawable that isn't square gets stretched.
        const int side = icon->getHeight() / 2;
        const juce::Rectangle<int> square (inner.getX(), inner.getY() + (inner.getHeight() - side) / 2, side, side);
        icon->drawWithin (g, square.toFloat(), juce::RectanglePlacement::stretchToFit, opacity);
    }
    else if (isTicked)
    {
        // Reached only without an icon, so a ticked item that has one shows no tick.
        drawImageAtHalfSize (g, inner.getX() + 1, inner.getCentreY() - 11, tickImage);
    }

    // Translation comes first because the choice of font depends on the characters that are really
    // shown.
    const auto shown = translateItemText (text);
    const auto font = getPopupMenuItemFont (shown);
    // Caps the font for low items: at a height of 24 the limit is about 18.5, and smaller fonts
    // stay as they are.
    g.setFont (font.withHeight (std::min (font.getHeight(), (float) area.getHeight() / 1.3f)));
    // The indent keeps the text clear of the icon or tick: 22 * 5 / 4 gives 27 pixels for an item
    // 24 high. The minimum stops it at the item's own width, so a very narrow item is left with an
    // empty text area.
    g.drawFittedText (shown, inner.withTrimmedLeft (std::min (inner.getWidth(), inner.getHeight() * 5 / 4)),
                      juce::Justification::centredLeft, 1);
}

void QvLookAndFeelV1::drawPopupMenuSectionHeader (juce::Graphics& g, const juce::Rectangle<int>& area,
                                                  const juce::String& name)
{
    // With a negative language number neither branch applies, and the font already set in the
    // graphics context stays.
    if (getLanguage() == Language::english)
        g.setFont (baseFontSpec.createFont().withHeight (14.0f));
    else if (getLanguage() >= 0)
        g.setFont (getBodyFont());

    g.setColour (findColour (juce::PopupMenu::headerTextColourId));
    // The text stands at the bottom of the upper four fifths, which leaves a gap to the first item
    // below: in an area 30 high it ends at 24.
    g.drawFittedText (translateItemText (name), area.getX() + 12, area.getY(), area.getWidth() - 16,
                      area.getHeight() * 4 / 5, juce::Justification::bottomLeft, 1);
}

void QvLookAndFeelV1::getIdealPopupMenuItemSize (const juce::String& text, bool isSeparator, int, int& width,
                                                 int& height)
{
    const auto shown = translateItemText (text);
    // Measured with the same text and font that drawPopupMenuItem uses. Of the 44 extra pixels, 2
    // go to the inset and 27 to the indent, which leaves 15 to spare on the right. A change to the
    // indent there needs a matching change here.
    width = isSeparator ? 150 : getPopupMenuItemFont (shown).getStringWidth (shown) + 44;
    height = 24;
}

//==============================================================================
void QvLookAndFeelV1::positionComboBoxText (juce::ComboBox& box, juce::Label& label)
{
    // A box of this type gets a label with empty bounds, so the label shows no text over it.
    const auto showsPictures = dynamic_cast<QvComboBoxV1*> (&box) != nullptr;
    // These boxes are recognised by component name, so renaming one brings back the full font
    // height.
    const auto isCramped = box.getName() == "seqQuantizeBox" || box.getName() == "seqTimeSignatureBox";
    // Room for the arrow is set aside only from a width of 60 on: a box 100 wide gets a label of
    // 80, one 59 wide a label of the full 59.
    const auto arrowWidth = box.getWidth() >= 60 ? 20 : 0;
    const auto font = getComboBoxFont (box);

    label.setBounds (showsPictures ? juce::Rectangle<int>() : box.getLocalBounds().withTrimmedRight (arrowWidth));
    label.setFont (isCramped ? font.withHeight (14.0f) : font);
    label.setJustificationType (box.getJustificationType());
}

juce::PopupMenu::Options QvLookAndFeelV1::getOptionsForComboBoxPopupMenu (juce::ComboBox& box, juce::Label& label)
{
    // For a box without items the index is -1, for which JUCE returns an empty text; the width
    // below is then just the margin of 50.
    const auto last = box.getItemText (box.getNumItems() - 1);
    // The result is a lower limit, since the menu grows by itself when other items need more. The
    // empty font stands for JUCE's default and is used only while the language number is negative.
    const auto width = getFontForMenuText (last, {}).getStringWidth (last) + 50;

    // The framework lays the item that must be visible over the box and cuts the list at the screen's edge: a long
    // list at the bottom of the screen would shrink to a line or two. The first items are in sight without that.
    constexpr int itemsAlwaysInSight = 16;
    // Indices start at 0, so the seventeenth item is the first to count as far down. With nothing
    // selected the index is -1 and the test fails.
    const auto isFarDown = box.getSelectedItemIndex() >= itemsAlwaysInSight;

    // The framework's options already name the selected item and the box's width, so the calls
    // after it must come last to replace them. An ID of 0 means that no item has to be visible.
    return LookAndFeel_V3::getOptionsForComboBoxPopupMenu (box, label)
        .withItemThatMustBeVisible (isFarDown ? box.getSelectedId() : 0)
        .withMinimumWidth (std::max (box.getWidth(), width));
}

void QvLookAndFeelV1::drawLabelText (juce::Graphics& g, const juce::Label& label, const juce::Font& font)
{
    const auto area = label.getBorderSize().subtractedFrom (label.getLocalBounds());
    // As many lines as fit, but at least one: an area 40 high holds two lines of a font 15 high,
    // and one 10 high still gets a line.
    const auto lines = std::max (1, (int) ((float) area.getHeight() / font.getHeight()));

    g.setFont (getFontForText (label.getText(), font));
    g.setColour (label.findColour (juce::Label::textColourId).withMultipliedAlpha (getLabelOpacity (label)));
    g.drawFittedText (label.getText(), area, label.getJustificationType(), lines, label.getMinimumHorizontalScale());
}

void QvLookAndFeelV1::drawLabel (juce::Graphics& g, juce::Label& label)
{
    // A label without a parent gives a null pointer here and so keeps its own font. Inside such a
    // box the body font replaces whatever font was set on the label.
    const auto isInComboBox = dynamic_cast<QvSimpleComboBox*> (label.getParentComponent()) != nullptr;

    // While the label is being edited its text editor lies on top. This look gives editors no
    // background, so the label's own text would show through.
    if (! label.isBeingEdited())
        drawLabelText (g, label, isInComboBox ? getBodyFont() : label.getFont());

    g.setColour (label.findColour (juce::Label::outlineColourId).withMultipliedAlpha (getLabelOpacity (label)));
    g.drawRect (label.getLocalBounds());
}

//==============================================================================
juce::TextLayout QvLookAndFeelV1::layoutTooltipText (const juce::String& text, juce::Colour colour)
{
    juce::AttributedString attributed;
    attributed.setJustification (juce::Justification::centredLeft);
    attributed.append (text, getFontForText (text, getBodyFont()), colour);

    juce::TextLayout layout;
    // Lines are at most 400 pixels wide and broken so that they come out about equally long,
    // instead of leaving a single word on the last one.
    layout.createLayoutWithBalancedLineLengths (attributed, 400.0f);
    return layout;
}

juce::Rectangle<int> QvLookAndFeelV1::getTooltipBounds (const juce::String& text, juce::Point<int> mouse,
                                                        juce::Rectangle<int> parentArea)
{
    // A mouse exactly on a centre line counts as left or upper.
    const auto isRight = mouse.x > parentArea.getCentreX(), isLow = mouse.y > parentArea.getCentreY();
    // Kept for createTooltipBalloon, so the bounds must be asked for before the tooltip is drawn.
    // The upper right quarter gives 1, the lower left 2, the lower right 3.
    tooltipQuadrant = (isRight ? rightHalf : 0) | (isLow ? lowerHalf : 0);

    // The colour has no influence on the size, so any will do for measuring.
    const auto layout = layoutTooltipText (text, juce::Colours::black);
    // drawTooltip takes 15 pixels off each side, 30 in all; the other 4 here and 2 in the height
    // are slack, which also absorbs the fraction lost in the cast.
    const auto width = (int) (layout.getWidth() + 34.0f);
    const auto height = (int) (layout.getHeight() + 32.0f);

    // The tooltip opens towards the middle of the parent area: with the mouse at x = 900 in the
    // right half and a width of 200 it starts at 688, ending 12 pixels before the mouse. The final
    // constraint moves it back inside if it still sticks out.
    return juce::Rectangle<int> (isRight ? mouse.x - width - 12 : mouse.x + 4,
                                 isLow ? mouse.y - height - 6 : mouse.y + 10, width, height)
        .constrainedWithin (parentArea);
}

juce::Path QvLookAndFeelV1::createTooltipBalloon (float width, float height) const
{
    constexpr float edge = 5.0f, curve = 12.0f, spike = 18.0f;

    juce::Path balloon;         // with the spike at the top left; the other three are its mirror images
    // The body lies 5 pixels inside the bounds, and only the spike reaches out to the corner at 0,
    // 0.
    balloon.startNewSubPath (width - edge, curve);
    balloon.quadraticTo (width - edge, edge, width - curve, edge);
    balloon.lineTo (spike, edge);
    balloon.lineTo (0.0f, 0.0f);
    balloon.lineTo (edge, spike);
    balloon.lineTo (edge, height - curve);
    balloon.quadraticTo (edge, height - edge, curve, height - edge);
    balloon.lineTo (width - curve, height - edge);
    balloon.quadraticTo (width - edge, height - edge, width - edge, height - curve);
    balloon.closeSubPath();

    // Scaling by -1 about the centre mirrors the shape within its own bounds: x becomes width - x,
    // so in quadrant 1 the spike's tip moves from 0, 0 to width, 0. Quadrant 0 scales by 1 and
    // changes nothing.
    balloon.applyTransform (juce::AffineTransform::scale ((tooltipQuadrant & rightHalf) != 0 ? -1.0f : 1.0f,
                                                          (tooltipQuadrant & lowerHalf) != 0 ? -1.0f : 1.0f,
                                                          width / 2.0f, height / 2.0f));
    return balloon;
}

void QvLookAndFeelV1::drawTooltip (juce::Graphics& g, const juce::String& text, int width, int height)
{
    const auto area = juce::Rectangle<int> (width, height).toFloat();

    g.setColour (findColour (juce::TooltipWindow::backgroundColourId));
    g.fillPath (createTooltipBalloon (area.getWidth(), area.getHeight()));
    layoutTooltipText (text, findColour (juce::TooltipWindow::textColourId)).draw (g, area.reduced (15.0f));
}

//==============================================================================
void QvLookAndFeelV1::drawScrollbar (juce::Graphics& g, juce::ScrollBar& bar, int, int, int, int, bool isVertical,
                                     int thumbStart, int thumbSize, bool isMouseOver, bool)
{
    g.fillAll (bar.findColour (juce::ScrollBar::backgroundColourId));

    // The thumb's thickness and offset are fixed and fit the default bar width of 15, with 5
    // pixels free on either side. Only its start and length along the bar come from the caller.
    const auto thumb = isVertical
                         ? juce::Rectangle<int> (5, thumbStart, 5, thumbSize)
                         : juce::Rectangle<int> (thumbStart, 5, thumbSize, bar.getName() == "TabHScrollBar" ? 6 : 5);
    const auto colour = bar.findColour (juce::ScrollBar::thumbColourId);

    g.setColour (isMouseOver ? colour.brighter (0.25f) : colour);
    g.fillRoundedRectangle (thumb.toFloat(), 4.0f);
}

juce::Slider::SliderLayout QvLookAndFeelV1::getSliderLayout (juce::Slider& slider)
{
    // Only vertical faders get an area for the slider itself, and it is the whole component. The
    // text box is left empty for every style.
    const auto isFader = slider.getSliderStyle() == juce::Slider::LinearVertical;
    return { isFader ? slider.getLocalBounds() : juce::Rectangle<int>(), {} };
}

juce::AlertWindow* QvLookAndFeelV1::createAlertWindow (const juce::String& title, const juce::String& message,
                                                       const juce::String& first, const juce::String& second,
                                                       const juce::String& third, juce::MessageBoxIconType iconType,
                                                       int numButtons, juce::Component* associated)
{
    juce::StringArray texts (first, second, third);
    // Keeps the first numButtons texts but never fewer than one: 2 drops the third, and 0 still
    // leaves the first, so the window has a button to close it with.
    texts.removeRange (std::max (1, numButtons), texts.size());
    // Ownership passes to the caller.
    return new QvAlertWindow (title, message, texts, iconType, associated);
}

//==============================================================================
QvLookAndFeelV1& getLookAndFeelV1() { return Shared<QvLookAndFeelV1>::get(); }

QvLookAndFeelV1& findLookAndFeelV1 (const juce::Component& component)
{
    // The look may be inherited from a parent or be the application's default. QvLookAndFeel
    // derives straight from LookAndFeel_V3, so the cast fails for it and the pages' look is
    // returned.
    auto* own = dynamic_cast<QvLookAndFeelV1*> (&component.getLookAndFeel());
    return own != nullptr ? *own : getLookAndFeelV1();
}

}
