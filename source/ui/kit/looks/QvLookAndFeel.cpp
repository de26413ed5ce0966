/*
 * Gives menus, tooltips, scroll bars, buttons, text editors, combo boxes and title bars their
 * colours and shapes. The constructor loads a table of colours into the look, and the drawing
 * methods fetch them by id at the time of drawing. Where they ask the control, a colour set on it
 * wins over the table; where they ask the look, it doesn't. Slider boxes and title bar buttons
 * start from what LookAndFeel_V3 does and change parts of it.
 */
#include "ui/kit/looks/QvLookAndFeel.h"

#include "ui/kit/Shared.h"
#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/looks/LookColours.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{

// clang-format off
constexpr LookColour labelColours[]
{
    { juce::PopupMenu::textColourId,                    { 0xff000000 } },
    { juce::PopupMenu::backgroundColourId,              { 0xffd2d2d2 } },
    { juce::PopupMenu::highlightedTextColourId,         { 0xff000000 } },
    { juce::PopupMenu::highlightedBackgroundColourId,   { 0xffffffff } },
    { juce::TooltipWindow::backgroundColourId,          { 0xff006092 } },
    { juce::TooltipWindow::outlineColourId,             Palette::accent },
    { juce::TooltipWindow::textColourId,                { 0xffe8e8e8 } },
    { juce::ScrollBar::thumbColourId,                   { 0xff006092 } },
    { juce::ScrollBar::trackColourId,                   { 0xff1c1616 } },
    { juce::ScrollBar::backgroundColourId,              { 0xff1c1616 } },
    { juce::Label::textColourId,                        { 0xffffffff } },
    { juce::TextButton::textColourOnId,                 { 0xffe8e8e8 } },
    { juce::TextButton::textColourOffId,                { 0xffe8e8e8 } },
    { juce::TextButton::buttonColourId,                 { 0xff3c3737 } },
    { juce::TextButton::buttonOnColourId,               { 0xff3c3737 } },
    { juce::TextEditor::backgroundColourId,             { 0x0cffffff } },
    { juce::TextEditor::highlightColourId,              { 0xff316ac5 } },
    { juce::TextEditor::highlightedTextColourId,        { 0xffffffff } },
    { juce::TextEditor::outlineColourId,                Palette::accent },
    { juce::ComboBox::outlineColourId,                  { 0x80d7aa5f } },
    { juce::ComboBox::buttonColourId,                   { 0x0dffffff } },
    { juce::ComboBox::backgroundColourId,               { 0x0dffffff } },
    { juce::ComboBox::textColourId,                     { 0xffffffff } },
    { juce::ComboBox::arrowColourId,                    { 0x80d7aa5f } },
    { juce::ListBox::outlineColourId,                   { 0xff494545 } },
    { juce::ListBox::backgroundColourId,                { 0x00000000 } },
};

// These are set on the text box itself, so there they win over the look's own text editor colours:
// its outline is 0xffeb9b0f and not the accent.
constexpr LookColour sliderBoxColours[]
{
    { juce::TextEditor::textColourId,                   { 0xff000000 } },
    { juce::TextEditor::backgroundColourId,             { 0xcfffffff } },
    { juce::TextEditor::highlightColourId,              { 0xff316ac5 } },
    { juce::TextEditor::highlightedTextColourId,        { 0xffffffff } },
    { juce::TextEditor::outlineColourId,                { 0xffeb9b0f } },
    { juce::TextEditor::focusedOutlineColourId,         Palette::accent },
};
// clang-format on

}

QvLookAndFeel::QvLookAndFeel() { applyColours (*this, labelColours); }

juce::TextLayout QvLookAndFeel::layoutPlainTooltipText (const juce::String& text, juce::Colour colour)
{
    juce::AttributedString attributed;
    attributed.setJustification (juce::Justification::centred);
    attributed.append (text, juce::Font (13.0f), colour);

    juce::TextLayout layout;
    // Text wider than 400 pixels is broken into lines of about equal length, so that no single
    // short word is left on the last one.
    layout.createLayoutWithBalancedLineLengths (attributed, 400.0f);
    return layout;
}

void QvLookAndFeel::drawTooltip (juce::Graphics& g, const juce::String& text, int width, int height)
{
    const juce::Rectangle<int> area (width, height);

    g.fillAll (findColour (juce::TooltipWindow::backgroundColourId));
    g.setColour (findColour (juce::TooltipWindow::outlineColourId));
    g.drawRect (area);
    layoutPlainTooltipText (text, findColour (juce::TooltipWindow::textColourId)).draw (g, area.toFloat());
}

// Paints from back to front: the ground, a rounded slot with a shade along its far side, and the
// thumb with a thin dark edge. One body serves both directions, with the helpers below choosing
// the axis.
void QvLookAndFeel::drawScrollbar (juce::Graphics& g, juce::ScrollBar& bar, int x, int y, int width, int height,
                                   bool isVertical, int thumbStart, int thumbSize, bool, bool)
{
    const auto area = juce::Rectangle<int> (x, y, width, height).toFloat();
    // A bar at least 16 pixels thick leaves a pixel free round the slot. At 16 the slot is 14
    // thick and the thumb, a further pixel in on each side, 12; at 15 they are 15 and 13.
    const auto indent = std::min (width, height) >= 16 ? 1.0f : 0.0f;
    // A point at this share of the bar's thickness: from left to right if it is vertical, from top
    // to bottom if not.
    const auto across = [&] (float share) {
        return area.getRelativePoint (isVertical ? share : 0.0f, isVertical ? 0.0f : share);
    };
    const auto rounded = [isVertical] (juce::Rectangle<float> r) {
        juce::Path path;
        // The radius is half the thickness, which makes the ends half circles.
        path.addRoundedRectangle (r, (isVertical ? r.getWidth() : r.getHeight()) / 2.0f);
        return path;
    };

    g.fillAll (bar.findColour (juce::ScrollBar::backgroundColourId));

    const auto slot = rounded (area.reduced (indent));
    g.setColour (bar.findColour (juce::ScrollBar::trackColourId));
    g.fillPath (slot);
    // The shade starts clear at 60% of the thickness and reaches about a tenth of black at the far
    // edge (0x19 of 0xff). It is laid over the slot, so the track colour has to be filled first.
    g.setGradientFill ({ juce::Colour(), across (0.6f), juce::Colour (0x19000000), across (1.0f), false });
    g.fillPath (slot);

    // With no thumb to show, the empty slot is still drawn.
    if (thumbSize <= 0)
        return;

    // The thumb's start and size run along the bar; position and thickness across it come from the
    // bar's own area.
    const auto thumbArea = isVertical ? juce::Rectangle<int> (x, thumbStart, width, thumbSize)
                                      : juce::Rectangle<int> (thumbStart, y, thumbSize, height);
    const auto thumb = rounded (thumbArea.toFloat().reduced (indent + 1.0f));
    g.setColour (bar.findColour (juce::ScrollBar::thumbColourId));
    g.fillPath (thumb);
    g.setColour (juce::Colour (0x4c000000));
    g.strokePath (thumb, juce::PathStrokeType (0.4f));
}

//==============================================================================
juce::Font QvLookAndFeel::getTextButtonFont (juce::TextButton&, int height)
{
    // The size goes in two steps and doesn't follow the height: a button 16 high gets 12, one 17
    // high gets 15.
    return createSystemFont ("Verdana", "Regular", height <= 16 ? 12.0f : 15.0f);
}

void QvLookAndFeel::drawButtonBackground (juce::Graphics& g, juce::Button& button, const juce::Colour& colour,
                                          bool highlighted, bool down)
{
    // Pressed goes before hovered, as a pressed button is usually both. Hovering replaces the
    // colour's alpha with 0.75 and doesn't multiply it, so a colour fainter than that becomes
    // stronger under the mouse.
    g.setColour (down ? colour.contrasting (0.2f) : highlighted ? colour.withAlpha (Palette::hoverOpacity) : colour);
    g.fillRoundedRectangle (button.getLocalBounds().toFloat(), 1.0f);
}

void QvLookAndFeel::drawTextEditorOutline (juce::Graphics& g, int width, int height, juce::TextEditor& editor)
{
    using Editor = juce::TextEditor;

    if (! editor.isEnabled())
        return;

    // Focus in a child of the editor counts too. A read-only editor keeps the ordinary outline
    // even with the focus, since nothing can be typed there.
    const auto isTypedIn = editor.hasKeyboardFocus (true) && ! editor.isReadOnly();
    g.setColour (editor.findColour (isTypedIn ? Editor::focusedOutlineColourId : Editor::outlineColourId));
    g.drawRect (0, 0, width, height);

    const auto shadow = editor.findColour (Editor::shadowColourId).withMultipliedAlpha (isTypedIn ? 0.75f : 1.0f);
    g.setOpacity (1.0f);
    // The bevel is made two pixels higher than the editor, which pushes most of its lower edge out
    // of sight. For a height of 20 its three bottom rows are 21, 20 and 19, and only 19 is inside;
    // the top and the sides keep all three.
    drawBevel (g, 0, 0, width, height + 2, 3, shadow, shadow);
}

void QvLookAndFeel::drawComboBox (juce::Graphics& g, int width, int height, bool, int buttonX, int buttonY,
                                  int buttonWidth, int buttonHeight, juce::ComboBox& box)
{
    g.fillAll (box.findColour (juce::ComboBox::backgroundColourId));
    g.setColour (box.findColour (juce::ComboBox::outlineColourId));
    g.drawRect (0, 0, width, height);

    juce::Path arrows;
    // One arrow up and one down, in a unit square that is then scaled to the button and moved to
    // it. For a button of 20 x 20 at (80, 0), the upper tip (0.5, 0.25) lands on (90, 5).
    arrows.addTriangle (0.5f, 0.25f, 0.7f, 0.45f, 0.3f, 0.45f);
    arrows.addTriangle (0.5f, 0.75f, 0.7f, 0.55f, 0.3f, 0.55f);

    const auto button = juce::Rectangle<int> (buttonX, buttonY, buttonWidth, buttonHeight).toFloat();
    // Multiplying keeps the colour's own transparency: an alpha of 0x80 falls to about 0x26 when
    // the box is disabled.
    g.setColour (box.findColour (juce::ComboBox::arrowColourId).withMultipliedAlpha (box.isEnabled() ? 1.0f : 0.3f));
    g.fillPath (arrows,
                juce::AffineTransform::scale (button.getWidth(), button.getHeight()).translated (button.getPosition()));
}

juce::Label* QvLookAndFeel::createSliderTextBox (juce::Slider& slider)
{
    auto* box = LookAndFeel_V3::createSliderTextBox (slider);
    box->setFont (juce::Font (11.0f));
    box->setTooltip (slider.getTooltip());
    // Must follow the base call, which sets some of the same ids. The label passes its text editor
    // colours on to the editor that it opens for typing.
    applyColours (*box, sliderBoxColours);
    return box;
}

void QvLookAndFeel::drawTableHeaderBackground (juce::Graphics& g, juce::TableHeaderComponent&)
{
    g.fillAll (findColour (juce::ScrollBar::backgroundColourId));
}

void QvLookAndFeel::drawPopupMenuBackground (juce::Graphics& g, int width, int height)
{
    g.fillAll (findColour (juce::PopupMenu::backgroundColourId));
    // The same grey as the menu background in the table, so the border shows only where that
    // background has been changed.
    g.setColour (juce::Colour (0xffd2d2d2));
    g.drawRect (0, 0, width, height);
}

//==============================================================================
void QvLookAndFeel::drawDocumentWindowTitleBar (juce::DocumentWindow& window, juce::Graphics& g, int width, int height,
                                                int spaceX, int spaceWidth, const juce::Image* icon, bool onLeft)
{
    const auto isActive = window.isActiveWindow();
    const juce::Font font ((float) height * 0.65f, juce::Font::bold);

    g.fillAll (window.getBackgroundColour());

    if (icon != nullptr && icon->isValid())
    {
        const auto iconHeight = (int) font.getHeight();
        // The icon keeps its proportions at the height of the text, with 4 pixels added to its
        // width. In a bar 24 high the font is 15.6, so an icon of 32 x 32 is drawn 15 high in a
        // space of 19.
        const auto iconWidth = icon->getWidth() * iconHeight / icon->getHeight() + 4;
        // Capped at the space there is, which also keeps the upper limit in the next line from
        // falling below the lower one.
        const auto needed = std::min (spaceWidth, font.getStringWidth (window.getName()) + iconWidth);
        // Otherwise the icon's place is reckoned by centring icon and name together in the whole
        // bar, then moving them into the free space: with a width of 400 and 100 needed, x is 150
        // if the space allows it.
        const auto x = onLeft ? spaceX : juce::jlimit (spaceX, spaceX + spaceWidth - needed, (width - needed) / 2);

        g.setOpacity (isActive ? 1.0f : 0.6f);
        g.drawImageWithin (*icon, x, (height - iconHeight) / 2, iconWidth, iconHeight,
                           juce::RectanglePlacement::centred);
    }

    constexpr int textId = juce::DocumentWindow::textColourId;
    // A text colour given to the window or to this look is used as it is, active or not. Only
    // without one is it derived from the background, with less contrast for an inactive window.
    g.setColour (window.isColourSpecified (textId) || isColourSpecified (textId)
                     ? window.findColour (textId)
                     : window.getBackgroundColour().contrasting (isActive ? 0.7f : 0.4f));
    g.setFont (font);
    // The name starts at the left edge whatever the icon's place, and is shortened with an
    // ellipsis beyond 300 pixels.
    g.drawText (window.getName(), 0, 0, 300, height, juce::Justification::centredLeft);
}

juce::Button* QvLookAndFeel::createDocumentWindowButton (int type)
{
    // Only the close button has a picture of its own; the other types are left to the base class.
    // The caller takes over the button that is returned.
    if (type == juce::DocumentWindow::closeButton)
        return new QvClickButton ({ .picture = BinaryData::WhiteIconClose_png });

    return LookAndFeel_V3::createDocumentWindowButton (type);
}

void QvLookAndFeel::positionDocumentWindowButtons (juce::DocumentWindow& window, int x, int y, int width, int height,
                                                   juce::Button* minimise, juce::Button* maximise, juce::Button* close,
                                                   bool)
{
    // The last argument is fixed, so the buttons stand on the right even if the caller asks for
    // the left.
    LookAndFeel_V3::positionDocumentWindowButtons (window, x, y, width, height, minimise, maximise, close, false);
}

QvLookAndFeel& getLabelLookAndFeel() { return Shared<QvLookAndFeel>::get(); }

}
